#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

// What the player shows rather than spends. The "id" in a model's data says which one it is.
namespace Tarrowby {

// The pictures of a profile go by their ids. One that is named becomes the player's, and is announced if it is new.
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
