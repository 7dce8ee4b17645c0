/*
 * Describes the events about pets, their clothes and outfit changes. The definitions they carry
 * are const pointers that start as null.
 */
#include "Game/Events/PetEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(PetAwarded, "Tarrowby.PetAwarded")
DESCRIBED_TYPE(WearablePurchasedEvent, "Tarrowby.WearablePurchasedEvent")
DESCRIBED_TYPE(OutfitChange, "Tarrowby.OutfitChange")
DESCRIBED_TYPE(PetEnableCostumeConfigChangedEvent, "Tarrowby.PetEnableCostumeConfigChangedEvent")
DESCRIBED_TYPE(PetNewWearableStateChange, "Tarrowby.PetNewWearableStateChange")

}
