#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/Player/Records/SeasonPasses.h"

namespace Tarrowby {

// A pass may be paid when its season is over, has been opened already, or has no definition, such as through a slip in
// the calendar. Then it waits for the next season that it can open, beside the quests, which forget what they had.
// Until the servers have told the time nobody knows which season that is, so it waits for them, too.
struct PaidSeasons : SeasonPasses {
    // Where there is no season that could take the tokens.
    static void Keep(std::string_view seasonId, int32_t tokens);
    // One is paid that has not opened any season yet.
    static bool IsWaiting(std::string_view seasonId);
    // The player learns which one it will open. He must not pay again.
    static bool TellIfWaiting(std::string_view seasonId);
    // Once the token has been granted. Whether it has opened the present season.
    static bool TakeUp(BaseTBQuestModel &season);
    // When a season has begun, without any token.
    static void Open(BaseTBQuestModel &season);
    // When its definition is there, perhaps again.
    static void GoOn(BaseTBQuestModel &season, const Action &whenOpened);
};

}
