#pragma once

#include "Game/Pets/Wardrobe/WardrobeModule.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

// Finds a reward's clothes by the "id" in the reward's data. Returns null if there are no such clothes, or no wardrobe.
struct CostumeLookup {
    static std::string IdIn(const Norvex::RewardModel &reward);
    static WearableDefinition *WearableOf(const Norvex::RewardModel &reward);
    // The picture of any reward, clothes or not. AmountOf returns a text such as "150", but an empty one for clothes.
    static WeakReference PictureOf(const Norvex::RewardModel &reward);
    static std::string AmountOf(const Norvex::RewardModel &reward);
    // Whether the player has a pet that could wear something.
    static bool HasAnyPet();
    // The collection with this id, otherwise the collection to which the garment with this id belongs.
    static WearableCollectionDefinition *CollectionOf(std::string_view id);
};

}
