#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/Player/Records/SeasonPasses.h"

namespace Tarrowby {

// Keeps passes that were paid, but couldn't open their season: it was over, already opened, or had no definition, such
// as through a slip in the calendar. Such a pass waits for the next season that it can open. It is kept outside of the
// quests, which forget their state. Passes also wait until the servers have told the time, since before that nobody
// knows which season is running.
struct PaidSeasons : SeasonPasses {
    // Keeps the tokens of paid passes until a season with this id can use them.
    static void Keep(std::string_view seasonId, int32_t tokens);
    // Whether a paid pass is waiting for a season with this id.
    static bool IsWaiting(std::string_view seasonId);
    // If a paid pass is waiting, tells the player which season it will open, so that he doesn't pay again.
    static bool TellIfWaiting(std::string_view seasonId);
    // Called when the pass's token has been granted. Returns whether it has opened this season; if not, the token is
    // kept.
    static bool TakeUp(BaseTBQuestModel &season);
    // Opens a season that has just begun, if a paid pass is waiting for it. Don't call this for an open season: the
    // pass would be lost.
    static void Open(BaseTBQuestModel &season);
    // Opens the season if a paid pass is waiting for it, once the servers have told the time. Called whenever the
    // season's definition or a new state of the player has arrived.
    static void GoOn(BaseTBQuestModel &season, const Action &whenOpened);
};

}
