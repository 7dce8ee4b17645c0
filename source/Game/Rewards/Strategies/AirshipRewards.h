#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

namespace Tarrowby {

// Grants the airship that the "id" in a model's data names, and makes it the current one. An unknown key is logged, and
// nothing is granted. A bare quantity is only announced.
class AirshipRewardBase : public AnnouncedReward {
public:
    using AnnouncedReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<AirshipRewardBase> type);

protected:
    // The airship to grant if the model names none.
    virtual const std::string &UnnamedAirshipKey() const = 0;
    virtual void OnGranted(Norvex::IRewardSource *source) {}

    // The airship of the last grant.
    std::string currentAirshipKey = "airship_default";
};

// An airship whose picture is the sprite with the airship's key. A new airship flies over the map at once.
class AirshipReward final : public AirshipRewardBase {
public:
    WeakReference GetAsset(std::string_view) const override { return FindSprite(currentAirshipKey); }
    WeakReference GetAssetFromModel(const Norvex::RewardModel *model, std::string_view assetKey) const override;

    static void Describe(TypeDescription<AirshipReward> type);

private:
    const std::string &UnnamedAirshipKey() const override { return currentAirshipKey; }
    void OnGranted(Norvex::IRewardSource *source) override;
};

// An airship with pictures of its own. If a model names no airship, the strategy's key does.
class AirshipPastryPassReward final : public AirshipRewardBase {
public:
    // Adds the airship to the model's data, without which the reward has no picture.
    std::shared_ptr<Norvex::RewardModel> Generate(int32_t count, bool doValidation) override;
    WeakReference GetAssetFromModel(const Norvex::RewardModel *model, std::string_view assetKey) const override;
    static void Describe(TypeDescription<AirshipPastryPassReward> type);

private:
    const std::string &UnnamedAirshipKey() const override { return key; }
};

}
