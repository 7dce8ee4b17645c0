#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

namespace Tarrowby {

// The "id" in a model's data names an airship, which becomes the player's and his current one. A key that the catalogue
// lacks is logged, and nothing is granted. A bare quantity is only announced.
class AirshipRewardBase : public AnnouncedReward {
public:
    using AnnouncedReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<AirshipRewardBase> type);

protected:
    // The one that is meant where the model names none.
    virtual const std::string &UnnamedAirshipKey() const = 0;
    virtual void OnGranted(Norvex::IRewardSource *source) {}

    // That of the last grant.
    std::string currentAirshipKey = "airship_default";
};

// The key of an airship is that of its sprite. The new one flies over the map at once.
class AirshipReward final : public AirshipRewardBase {
public:
    WeakReference GetAsset(std::string_view) const override { return FindSprite(currentAirshipKey); }
    WeakReference GetAssetFromModel(const Norvex::RewardModel *model, std::string_view assetKey) const override;

    static void Describe(TypeDescription<AirshipReward> type);

private:
    const std::string &UnnamedAirshipKey() const override { return currentAirshipKey; }
    void OnGranted(Norvex::IRewardSource *source) override;
};

// An airship with pictures of its own. Where a model names none, the strategy's key does.
class AirshipPastryPassReward final : public AirshipRewardBase {
public:
    // The model names the airship, without which it has no picture.
    std::shared_ptr<Norvex::RewardModel> Generate(int32_t count, bool doValidation) override;
    WeakReference GetAssetFromModel(const Norvex::RewardModel *model, std::string_view assetKey) const override;
    static void Describe(TypeDescription<AirshipPastryPassReward> type);

private:
    const std::string &UnnamedAirshipKey() const override { return key; }
};

}
