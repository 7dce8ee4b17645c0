#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

// Rewards that the player shows rather than spends. The "id" in a model's data says which one is meant.
namespace Tarrowby {

// Unlocks the profile picture or frame that the model names. Only a new one is announced.
class PlayerIconReward : public AnnouncedReward {
public:
    using AnnouncedReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;
    WeakReference GetAssetFromModel(const Norvex::RewardModel *model, std::string_view assetKey) const override;
    static void Describe(TypeDescription<PlayerIconReward> type);

protected:
    virtual bool Unlock(const std::string &id) const = 0;
};

class PlayerAvatarReward final : public PlayerIconReward {
public:
    WeakReference GetAsset(std::string_view id) const override;
    static void Describe(TypeDescription<PlayerAvatarReward> type);

private:
    bool Unlock(const std::string &id) const override;
};

class PlayerFrameReward final : public PlayerIconReward {
public:
    WeakReference GetAsset(std::string_view id) const override;
    static void Describe(TypeDescription<PlayerFrameReward> type);

private:
    bool Unlock(const std::string &id) const override;
};

}
