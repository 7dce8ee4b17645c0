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
// A companion has been dressed anew. If `avatar` is null, it may have been any of them.
struct OutfitChange : FlowEvent<OutfitChange> {
    const AvatarDefinition *avatar = nullptr;
};
struct PetEnableCostumeConfigChangedEvent : FlowEvent<PetEnableCostumeConfigChangedEvent> {};
// The player has got something new to wear. If Cleared, he has opened the collection instead, and nothing counts as new
// any more.
struct PetNewWearableStateChange : FlowEvent<PetNewWearableStateChange> {
    bool Cleared = false;
};

}
