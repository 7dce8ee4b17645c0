/*
 * Finds the low-time provider of an event's model, and gives each player-facing state a text name.
 */
#include "Engine/LiveEvents/EventLayers.h"

#include "Foundation/Describe.h"

namespace Norvex {

// Defined outside the header, which only forward-declares IEventModel; Find needs the full class.
ILowTimeProvider *ILowTimeProvider::GetProviderFromModel(IEventModel *model) {
    return model ? model->Find<ILowTimeProvider>() : nullptr;
}

DESCRIBED_ENUM(PlayerFacingStates, "Norvex.PlayerFacingStates", {"START", PlayerFacingStates::START},
               {"PROGRESS", PlayerFacingStates::PROGRESS}, {"CLAIM", PlayerFacingStates::CLAIM},
               {"END", PlayerFacingStates::END}, {"LOCKED", PlayerFacingStates::LOCKED})

}
