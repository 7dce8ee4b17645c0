/*
 * Registers a level button type that adds no fields or behaviour to LevelButton.
 */
#include "Game/Map/Island/DefaultIslandButton.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void DefaultIslandButton::Describe(TypeDescription<DefaultIslandButton> type) { type.Base<LevelButton>(); }
DESCRIBED_TYPE(DefaultIslandButton, "Tarrowby.DefaultIslandButton")

}
