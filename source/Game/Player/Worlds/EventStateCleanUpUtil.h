#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// Takes finished quests and old competitions out of the player's state, which would else grow for good.
struct EventStateCleanUpUtil {
    // By the configuration.
    static bool Enabled();
    static bool IsOnline();
    static bool AlreadyRun();
    // Once in a run of the game, at the first call at which it is enabled and online.
    static void Execute();

    // Those that are rewarded, expired or locked and that the backend no longer has, a week after their end. Without an
    // end they stay.
    static void CleanQuests();
    // Those that began more than four weeks ago, once the backend has answered without them.
    static void CleanPVP();
    static void CleanPVP(const Dictionary &answer);
    static void Save();
};

}
