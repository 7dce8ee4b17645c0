#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"
#include "Game/Rewards/Strategies/IdleRewards.h"

// What the player shows rather than spends. The "id" in a model's data says which one it is.
namespace Tarrowby {

// A bare quantity names none, and is only announced. The game has nowhere to keep these yet, so a model is handed back
// for its substitute.
class CosmeticReward : public AnnouncedReward {
public:
    using AnnouncedReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<CosmeticReward> type);
};

class AvatarWearableReward final : public CosmeticReward {
public:
    static void Describe(TypeDescription<AvatarWearableReward> type);
};

// The pictures of a profile go by their ids. One that is named becomes the player's, without an announcement.
class PlayerIconReward : public AnnouncedReward {
public:
    using AnnouncedReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;
    WeakReference GetAssetFromModel(const Norvex::RewardModel *model, std::string_view assetKey) const override;
    static void Describe(TypeDescription<PlayerIconReward> type);

protected:
    virtual void Unlock(const std::string &id) const = 0;
};

class PlayerAvatarReward final : public PlayerIconReward {
public:
    WeakReference GetAsset(std::string_view id) const override;
    static void Describe(TypeDescription<PlayerAvatarReward> type);

private:
    void Unlock(const std::string &id) const override;
};

class PlayerFrameReward final : public PlayerIconReward {
public:
    WeakReference GetAsset(std::string_view id) const override;
    static void Describe(TypeDescription<PlayerFrameReward> type);

private:
    void Unlock(const std::string &id) const override;
};

// Stands for several wearables, and has no model of its own.
class AvatarWearableGroupReward : public AwaitedReward {
public:
    std::shared_ptr<Norvex::RewardModel> Generate(int32_t, bool) override { return nullptr; }
    static void Describe(TypeDescription<AvatarWearableGroupReward> type);

private:
    // For a player who has them all.
    std::optional<Norvex::RewardModel> fallbackReward;
};

class AvatarWearableCollectionReward final : public AvatarWearableGroupReward {
public:
    static void Describe(TypeDescription<AvatarWearableCollectionReward> type);
};

class AvatarWearableCategoryReward final : public AvatarWearableGroupReward {
public:
    static void Describe(TypeDescription<AvatarWearableCategoryReward> type);

private:
    WeakReference categoryReference;
};

}
