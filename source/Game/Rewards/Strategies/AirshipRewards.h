#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

namespace Tarrowby {

// Grants the airship whose key is the "id" in the model's data, and makes it the player's current one. Apply with a
// count instead of a model grants nothing, and only announces the reward.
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

    // The airship key that Apply used last.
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

// Grants the airship with the reward's key, unless the RewardModel names another. Designers list the reward's pictures
// in its `assets`.
class AirshipPastryPassReward final : public AirshipRewardBase {
public:
    // Returns a model that names the airship. A model without one has no picture.
    std::shared_ptr<Norvex::RewardModel> Generate(int32_t count, bool doValidation) override;
    WeakReference GetAssetFromModel(const Norvex::RewardModel *model, std::string_view assetKey) const override;
    static void Describe(TypeDescription<AirshipPastryPassReward> type);

private:
    const std::string &UnnamedAirshipKey() const override { return key; }
};

}
