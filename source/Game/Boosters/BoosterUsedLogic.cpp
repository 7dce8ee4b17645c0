/*
 * Starts each turn's state afresh: aimed if either input holds a value, and not yet used.
 */
#include "Game/Boosters/BoosterUsedLogic.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BoosterUsedLogic::OnResolveStart() {
    state = {.isAimed = IInputHandler<Vector2Int>::InputValue() || IInputHandler<MatchGame::DualVector2>::InputValue()};
}

DESCRIBED_TYPE(MatchGame::MechanicListDefinitionOf<BoosterUsedLogic>, "Tarrowby.BoosterUsedLogicDefinition")

}
