/*
 * Turns the "id" in a reward's data into wardrobe definitions, and picks what to display for a
 * reward. PictureOf and AmountOf both build on WearableOf: a reward that it resolves to a garment
 * gets the garment's own picture and no amount, while other rewards fall back to their reward
 * strategy and the tooltip table.
 */
#include "Game/Pets/Costumes/CostumeLookup.h"

#include "Game/Pets/PetModules.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

std::string CostumeLookup::IdIn(const Norvex::RewardModel &reward) {
    const Value *id = reward.FindData("id");
    // A missing id and one that can't be converted to text both give an empty string, which the
    // lookups below take as no id.
    return id ? TryConvert<std::string>(*id).value_or("") : "";
}

WearableDefinition *CostumeLookup::WearableOf(const Norvex::RewardModel &reward) {
    const std::string id = IdIn(reward);
    const WardrobeModule *wardrobe = id.empty() ? nullptr : WardrobeModule::Find();
    return wardrobe ? wardrobe->GetWearable(id) : nullptr;
}

WeakReference CostumeLookup::PictureOf(const Norvex::RewardModel &reward) {
    if (const WearableDefinition *wearable = WearableOf(reward))
        return wearable->uiSprite;
    const Norvex::IRewardStrategy *strategy = FindRewardStrategy(reward.Key);
    return strategy ? strategy->GetAssetFromModel(&reward, RewardAssetKeys::ICON) : WeakReference();
}

std::string CostumeLookup::AmountOf(const Norvex::RewardModel &reward) {
    return WearableOf(reward) ? ""
                              : GenericRewardToolTipRewardTable::GetRewardValueTextFromRewardType(
                                    GenericRewardToolTipRewardTable::GetType(reward.Key), reward.Quantity);
}

bool CostumeLookup::HasAnyPet() {
    const Norvex::ServiceRef<IPetAvatarManager> pets;
    const auto *unlocks = pets ? pets->GetModule<PetUnlockModule>() : nullptr;
    return unlocks && unlocks->IsAnyPetUnlocked();
}

WearableCollectionDefinition *CostumeLookup::CollectionOf(std::string_view id) {
    const WardrobeModule *wardrobe = id.empty() ? nullptr : WardrobeModule::Find();
    if (!wardrobe)
        return nullptr;
    // Collections are tried before garments, so an id that names both gives the collection with
    // that id.
    if (WearableCollectionDefinition *collection = wardrobe->GetCollection(id))
        return collection;
    const WearableDefinition *wearable = wardrobe->GetWearable(id);
    return wearable ? wardrobe->GetCollectionFromWearable(*wearable) : nullptr;
}

}
