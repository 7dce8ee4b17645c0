/*
 * Registers the power events under their type names, so that trees of powers can send them by
 * name.
 */
#include "BoardPowers/PowerEvents.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

DESCRIBED_TYPE(PowerActivatedEvent, "BoardPowers.PowerActivatedEvent")
DESCRIBED_TYPE(PowerReadyEvent, "BoardPowers.PowerReadyEvent")
DESCRIBED_TYPE(PowerFinishedEvent, "BoardPowers.PowerFinishedEvent")
DESCRIBED_TYPE(PurchaseRechargeSuccess, "BoardPowers.PurchaseRechargeSuccess")

}
