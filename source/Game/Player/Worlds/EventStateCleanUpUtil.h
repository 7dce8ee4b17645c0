#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// Removes finished quests and old competitions from the player's state, which would grow for good otherwise.
struct EventStateCleanUpUtil {
    // Whether the configuration enables the clean-up.
    static bool Enabled();
    static bool IsOnline();
    static bool AlreadyRun();
    // Cleans up once in a run of the game: at the first call while Enabled and IsOnline are true.
    static void Execute();

    // Removes quests that ended over a week ago and that the backend no longer defines, if they are rewarded, expired
    // or locked. Quests without an end stay.
    static void CleanQuests();
    // Removes competitions that began more than four weeks ago, unless the backend's answer still lists them.
    static void CleanPVP();
    static void CleanPVP(const Dictionary &answer);
    static void Save();
};

}
