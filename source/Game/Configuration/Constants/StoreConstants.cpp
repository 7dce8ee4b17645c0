/*
 * Finds the entry point for a booster by asking for its group, in-game first, then pre-game, then
 * event-specific; a name in two groups would get the earlier one.
 */
#include "Game/Configuration/Constants/StoreConstants.h"

#include "Game/Player/Boosters.h"

namespace Tarrowby::Store {

std::string_view StoreEntryPoints::BoosterEntry(std::string_view name) {
    if (Boosters::IsInGameBooster(name))
        return INGAME_BOOSTER;
    if (Boosters::IsPreGameBooster(name))
        return PREGAME_BOOSTER;
    return Boosters::IsEventSpecificBooster(name) ? EVENT_SPECIFIC_BOOSTER : "";
}

bool StoreEntryPoints::IsBoosterEntry(std::string_view entryPoint) {
    return entryPoint == INGAME_BOOSTER || entryPoint == PREGAME_BOOSTER || entryPoint == EVENT_SPECIFIC_BOOSTER;
}

}
