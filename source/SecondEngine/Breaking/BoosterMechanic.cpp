/*
 * Describes the abstract booster base to the type system, with onApply as a field and Apply as a
 * handler.
 */
#include "SecondEngine/Breaking/BoosterMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void BoosterMechanic::Describe(TypeDescription<BoosterMechanic> type) {
    type.Base<Mechanic>().Abstract().Fields<&BoosterMechanic::onApply>().Mark(Handlers<&BoosterMechanic::Apply>());
}
DESCRIBED_TYPE(BoosterMechanic, "PuzzleGame.BoosterMechanic")

}
