#include "Game/Pets/Costumes/CostumeLookup.h"

namespace Tarrowby {

std::string CostumeLookup::IdIn(const Norvex::RewardModel &reward) {
    const Value *id = reward.FindData("id");
    return id ? TryConvert<std::string>(*id).value_or("") : "";
}

WearableDefinition *CostumeLookup::WearableOf(const Norvex::RewardModel &reward) {
    const std::string id = IdIn(reward);
    const WardrobeModule *wardrobe = id.empty() ? nullptr : WardrobeModule::Find();
    return wardrobe ? wardrobe->GetWearable(id) : nullptr;
}

WearableCollectionDefinition *CostumeLookup::CollectionOf(std::string_view id) {
    const WardrobeModule *wardrobe = id.empty() ? nullptr : WardrobeModule::Find();
    if (!wardrobe)
        return nullptr;
    if (WearableCollectionDefinition *collection = wardrobe->GetCollection(id))
        return collection;
    const WearableDefinition *wearable = wardrobe->GetWearable(id);
    return wearable ? wardrobe->GetCollectionFromWearable(*wearable) : nullptr;
}

}
