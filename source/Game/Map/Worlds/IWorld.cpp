#include "Game/Map/Worlds/IWorld.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AbstractWorld::Describe(TypeDescription<AbstractWorld> type) { type.Base<AbstractComponentBinder>(); }
DESCRIBED_TYPE(AbstractWorld, "Tarrowby.AbstractWorld")

}
