#include "Engine/LiveEvents/EventLayers.h"

#include "Foundation/Describe.h"

namespace Norvex {

DESCRIBED_ENUM(PlayerFacingStates, "Norvex.PlayerFacingStates", {"START", PlayerFacingStates::START},
               {"PROGRESS", PlayerFacingStates::PROGRESS}, {"CLAIM", PlayerFacingStates::CLAIM},
               {"END", PlayerFacingStates::END}, {"LOCKED", PlayerFacingStates::LOCKED})

}
