/*
 * Describes the driver to the type system under its registered name, with its base and no fields.
 */
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbComponentDriver.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BiscaneClimbComponentDriver::Describe(TypeDescription<BiscaneClimbComponentDriver> type) {
    type.Base<AbstractComponentDriver>();
}
DESCRIBED_TYPE(BiscaneClimbComponentDriver, "Tarrowby.BiscaneClimbComponentDriver")

}
