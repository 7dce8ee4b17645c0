/*
 * Grants clothes for the pets, as one piece, a whole collection or random pieces of a category.
 * The group strategies don't unlock pieces themselves: they send each one through the reward
 * service as a wearable reward with its own id, and give a substitute when there is nothing to
 * grant. A single piece is unlocked in the wardrobe first, then listeners are told, and then the
 * reward is announced.
 */
#include "Game/Pets/Costumes/WearableRewards.h"

#include "Game/Events/PetEvents.h"
#include "Game/Pets/Costumes/CostumeLookup.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static void TellOfNewWearables() {
    PetNewWearableStateChange change;
    change.Cleared = false;
    Services::Event()->Dispatch(change);
}

// Without a wardrobe the model goes to the fallback list, for the caller to replace. An unknown
// piece or one already owned ends with a log entry, and nothing is unlocked or announced. A
// quantity of 3 is logged and still unlocks one piece.
void AvatarWearableReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    WardrobeModule *wardrobe = WardrobeModule::Find();
    if (!wardrobe) {
        fallbackList.push_back(model);
        return;
    }
    TypedLogger &logger = Services::GetLogger<AvatarWearableReward>();
    const std::string id = CostumeLookup::IdIn(model);
    if (model.Quantity > 1)
        logger.Warn("Attempted to reward > 1 of the same avatar wearable: {0}", id);
    const WearableDefinition *wearable = wardrobe->GetWearable(id);
    if (!wearable) {
        logger.Error("Attempted to reward unknown avatar wearable: {0}", id);
        return;
    }
    if (wardrobe->Has(*wearable)) {
        logger.Warn("Attempted to reward avatar wearable: {0}, that is already unlocked", id);
        return;
    }
    // Unlocked before the event goes out, so that listeners already find the piece in the
    // wardrobe.
    wardrobe->Unlock(*wearable);
    TellOfNewWearables();
    AnnouncedReward::Apply(model, source, fallbackList);
}

// --- Several pieces ---

void AvatarWearableGroupReward::GrantPiece(const WearableDefinition &wearable, std::string_view groupKey, Value group,
                                           IRewardSource *source) {
    // Loads the picture early, so that it is there when the wearable is shown.
    if (!wearable.uiSprite.IsEmpty())
        Services::Asset()->Load<Sprite>(wearable.uiSprite);
    const Dictionary data{{"id", wearable.Name()}};
    data.Set(groupKey, std::move(group));
    // The name under "id" is what the strategy for single pieces looks up. The quantity is 1, as a
    // piece can be owned just once.
    ServiceRef<IRewardService>()->Apply(RewardModel(std::string(AvatarRewards::WEARABLE), 1, data), source);
}

// The default argument for the site is evaluated at the call, so the log names the place that
// asked for the substitute.
void AvatarWearableGroupReward::GrantFallback(IRewardSource *source, CallSite site) const {
    if (fallbackReward)
        ServiceRef<IRewardService>()->Apply(*fallbackReward->Clone(), source);
    else
        Services::GetLogger(Type::OfObject(*this)).Error({"Attempting to reward undefined default payout", site});
}

void AvatarWearableCollectionReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &) {
    TypedLogger &logger = Services::GetLogger<AvatarWearableCollectionReward>();
    const std::string id = CostumeLookup::IdIn(model);
    if (model.Quantity > 1)
        logger.Warn("Attempted to reward > 1 of the same avatar wearable collection: {0}", id);
    WardrobeModule *wardrobe = WardrobeModule::Find();
    const WearableCollectionDefinition *collection = wardrobe ? wardrobe->GetCollection(id) : nullptr;
    // Has is reached only with a collection, and so with a wardrobe. An unknown collection and a
    // missing wardrobe get the substitute just as an owned collection does.
    if (!collection || wardrobe->Has(*collection))
        return GrantFallback(source);
    for (const Ref<WearableDefinition> &wearable : collection->wearables) {
        if (!wearable) {
            logger.Error("Attempting to reward unknown wearable from collection");
            return;
        }
        GrantPiece(*wearable, "collection", collection->nameKey, source);
    }
    // The collection is recorded in addition to its pieces, after all of them have been granted.
    // The check above relies on this record the next time.
    wardrobe->Unlock(*collection);
    TellOfNewWearables();
}

// Loads the category synchronously, so that the wearables are saved together with the payment for them.
void AvatarWearableCategoryReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &) {
    // Loaded once and then kept for later grants. With an empty reference the category stays null.
    if (!category && !categoryReference.IsEmpty())
        category = Services::Asset()->LoadSync<WearableCategoryDefinition>(categoryReference);
    // Draws anew for each unit, after the piece before it has been sent to the reward service. If
    // one piece is left and the quantity is 3, the player gets that piece and two substitutes. A
    // quantity of 0 grants nothing.
    for (int32_t i = 0; i < model.Quantity; ++i)
        ApplyCategoryReward(source);
}

void AvatarWearableCategoryReward::ApplyCategoryReward(IRewardSource *source) const {
    const WardrobeModule *wardrobe = WardrobeModule::Find();
    const WearableDefinition *wearable = wardrobe ? wardrobe->SelectRandomWearable(category.Get(), true) : nullptr;
    if (wearable)
        GrantPiece(*wearable, "category", Value::Box(category), source);
    else
        GrantFallback(source);
}

DESCRIBED_STRATEGY(AvatarWearableReward, AnnouncedReward)
void AvatarWearableGroupReward::Describe(TypeDescription<AvatarWearableGroupReward> type) {
    // Described on the shared base, so that the collection and the category each have a substitute
    // of their own.
    type.Base<RewardStrategy>().Fields<&AvatarWearableGroupReward::fallbackReward>();
}
DESCRIBED_STRATEGY(AvatarWearableCollectionReward, AvatarWearableGroupReward)
void AvatarWearableCategoryReward::Describe(TypeDescription<AvatarWearableCategoryReward> type) {
    // The loaded category is not listed, since Apply fills it from the reference.
    type.Base<AvatarWearableGroupReward>().Fields<&AvatarWearableCategoryReward::categoryReference>();
}
DESCRIBED_TYPE(AvatarWearableCategoryReward, "Tarrowby.AvatarWearableCategoryReward")

}
