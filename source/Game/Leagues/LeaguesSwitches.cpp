/*
 * Holds the one set of leagues switches that Get's callers share.
 */
#include "Game/Leagues/LeaguesSwitches.h"

#include "Foundation/ProcessState.h"

namespace Tarrowby {

static constinit ProcessWide<LeaguesSwitches> leaguesSwitches;

LeaguesSwitches &LeaguesSwitches::Get() { return leaguesSwitches.Get(); }

}
