#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

#include "Engine/Services/Logging/TypedLogger.h"

// Rewards that are clothes for the pets. The "id" in a model's data says which; a bare quantity names none, and gives
// none.
namespace Tarrowby {

class WearableCategoryDefinition;
class WearableDefinition;

// One piece. Nothing is announced of one that the player owns already. Without a wardrobe the model is handed back for
// its substitute.
class AvatarWearableReward final : public AnnouncedReward {
public:
    using AnnouncedReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<AvatarWearableReward> type);
};

// Stands for several pieces. Each is granted, and announced, as a reward of its own.
class AvatarWearableGroupReward : public Norvex::RewardStrategy {
public:
    using RewardStrategy::Apply;
    void Apply(int32_t, Norvex::IRewardSource *, Norvex::RewardModels &) override {}
    std::shared_ptr<Norvex::RewardModel> Generate(int32_t, bool) override { return nullptr; }

    static void Describe(TypeDescription<AvatarWearableGroupReward> type);

protected:
    // The data also says what it belongs to.
    static void GrantPiece(const WearableDefinition &wearable, std::string_view groupKey, Value group,
                           Norvex::IRewardSource *source);
    // For a player who has them all.
    void GrantFallback(Norvex::IRewardSource *source, Norvex::CallSite site = std::source_location::current()) const;

private:
    std::optional<Norvex::RewardModel> fallbackReward;
};

// A whole collection.
class AvatarWearableCollectionReward final : public AvatarWearableGroupReward {
public:
    using AvatarWearableGroupReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<AvatarWearableCollectionReward> type);
};

// So many pieces of a category that the player doesn't own yet, by chance.
class AvatarWearableCategoryReward final : public AvatarWearableGroupReward {
public:
    using AvatarWearableGroupReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<AvatarWearableCategoryReward> type);

private:
    void ApplyCategoryReward(Norvex::IRewardSource *source) const;

    WeakReference categoryReference;
    // None until the first grant.
    Ref<WearableCategoryDefinition> category;
};

}
