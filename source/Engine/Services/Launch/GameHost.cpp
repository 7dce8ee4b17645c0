/*
 * Holds the one GameHost that the whole process shares.
 */
#include "Engine/Services/Launch/GameHost.h"

#include "Foundation/ProcessState.h"

namespace Norvex {

static constinit ProcessWide<GameHost> gameHost;

GameHost &GameHost::Current() { return gameHost.Get(); }

}
