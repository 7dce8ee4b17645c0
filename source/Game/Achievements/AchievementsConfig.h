#pragma once

#include "Game/Achievements/AchievementRewardSource.h"

#include "Engine/Services/Configuration/ConfigMap.h"
#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Switches one achievement on, and carries its settings. Always held by a shared_ptr, since events pass it on.
class AchievementModelConfig final : public IAchievementModel {
public:
    // The name by which the model's class is chosen.
    const std::string &Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    std::string DisplayName() const override { return name; }
    std::string Id() const override { return id; }
    void SetId(std::string value) { id = std::move(value); }
    // Set by the code, and not read from the configuration.
    std::string Context() const override { return context; }
    void SetContext(std::string value) { context = std::move(value); }

    bool IsActive() const override { return isActive; }
    bool IsBaseActive() const override { return isActive; }
    bool CanShowComponents() const override { return IsActive(); }
    AchievementConfigSource Source() const override { return source; }
    void SetSource(AchievementConfigSource value) override { source = value; }
    Dictionary Data() const override { return data; }
    void SetData(const Dictionary &value) override { data = value; }
    Norvex::IRewardSource *RewardSource() override { return &rewardSource; }
    const std::vector<Owned<DataAsset>> &Components() const override { return NoComponents(); }

    // Reads an entry of the configuration, and clones its "data".
    void FromObject(const Value &value);

private:
    std::string name;
    std::string id;
    AchievementConfigSource source = AchievementConfigSource::Local;
    std::string context;
    Dictionary data = nullptr;
    bool isActive = false;
    AchievementRewardSource rewardSource{*this};
};

// The settings of all achievements. These are features that stay with a player for good, such as the piece guide.
class AchievementsConfig final : public Norvex::AbstractConfigRoot {
public:
    static constexpr std::string_view KEY = "achievements";
    using Entries = Norvex::ConfigMap<std::shared_ptr<AchievementModelConfig>>;

    // By id. An entry that can't be read is logged and switched off.
    Entries modelConfigs;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<AchievementsConfig> type);
};

}
