#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

#include "Engine/Services/Logging/TypedLogger.h"

// Rewards that are clothes for the pets. The "id" in a model's data says which piece or collection, so the overload of
// Apply that takes a count instead of a model gives nothing.
namespace Tarrowby {

class WearableCategoryDefinition;
class WearableDefinition;

// Gives one piece. A piece that the player owns already is not announced. If he has no WardrobeModule, he gets the
// reward's substitute.
class AvatarWearableReward final : public AnnouncedReward {
public:
    using AnnouncedReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<AvatarWearableReward> type);
};

// A reward that stands for several pieces. Each piece is granted, and announced, as a reward of its own.
class AvatarWearableGroupReward : public Norvex::RewardStrategy {
public:
    using RewardStrategy::Apply;
    void Apply(int32_t, Norvex::IRewardSource *, Norvex::RewardModels &) override {}
    std::shared_ptr<Norvex::RewardModel> Generate(int32_t, bool) override { return nullptr; }

    static void Describe(TypeDescription<AvatarWearableGroupReward> type);

protected:
    // Grants one piece as a reward. The reward's data also names the group that the piece belongs to.
    static void GrantPiece(const WearableDefinition &wearable, std::string_view groupKey, Value group,
                           Norvex::IRewardSource *source);
    // Grants the substitute that a player gets who owns all the pieces already.
    void GrantFallback(Norvex::IRewardSource *source, Norvex::CallSite site = std::source_location::current()) const;

private:
    std::optional<Norvex::RewardModel> fallbackReward;
};

// Gives all pieces of a collection.
class AvatarWearableCollectionReward final : public AvatarWearableGroupReward {
public:
    using AvatarWearableGroupReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<AvatarWearableCollectionReward> type);
};

// Gives random pieces of a category that the player doesn't own yet, as many as the quantity.
class AvatarWearableCategoryReward final : public AvatarWearableGroupReward {
public:
    using AvatarWearableGroupReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<AvatarWearableCategoryReward> type);

private:
    void ApplyCategoryReward(Norvex::IRewardSource *source) const;

    WeakReference categoryReference;
    // Null until the first grant.
    Ref<WearableCategoryDefinition> category;
};

}
