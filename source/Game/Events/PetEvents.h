#pragma once

#include "Game/Events/FlowEvent.h"

// Events about pets and what they wear.
namespace Tarrowby {

class AvatarDefinition;
class PetDefinition;
class WearableDefinition;

struct PetAwarded : FlowEvent<PetAwarded> {
    const PetDefinition *PetAvatar = nullptr;
};
struct WearablePurchasedEvent : FlowEvent<WearablePurchasedEvent> {
    const WearableDefinition *WearablePurchased = nullptr;
};
// A companion has been dressed anew; null if it may have been any of them.
struct OutfitChange : FlowEvent<OutfitChange> {
    const AvatarDefinition *avatar = nullptr;
};
struct PetEnableCostumeConfigChangedEvent : FlowEvent<PetEnableCostumeConfigChangedEvent> {};
// The mark on the collection that says that there is something new to wear was set, or cleared.
struct PetNewWearableStateChange : FlowEvent<PetNewWearableStateChange> {
    bool Cleared = false;
};

}
