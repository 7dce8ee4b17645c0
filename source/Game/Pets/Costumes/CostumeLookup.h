#pragma once

#include "Game/Pets/Wardrobe/WardrobeModule.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

// Finds the clothes that rewards name by the "id" in their data. None where there is no such one, or no wardrobe.
struct CostumeLookup {
    static std::string IdIn(const Norvex::RewardModel &reward);
    static WearableDefinition *WearableOf(const Norvex::RewardModel &reward);
    // Of the piece. What isn't clothes has the usual picture of its kind, and an amount such as "150".
    static WeakReference PictureOf(const Norvex::RewardModel &reward);
    static std::string AmountOf(const Norvex::RewardModel &reward);
    // There is somebody who could wear something.
    static bool HasAnyPet();
    // The collection of that name, or else the one to which the piece belongs.
    static WearableCollectionDefinition *CollectionOf(std::string_view id);
};

}
