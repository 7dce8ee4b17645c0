#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"

namespace Tarrowby {

// A pass may be paid when its season is over, or has been opened already. Then it opens the next one, and waits for
// that beside what the quest forgets when it begins anew.
struct PaidSeasons {
    static constexpr std::string_view TOKEN = "SeasonPassToken";
    static constexpr std::string_view PAID_AHEAD = "seasonsPaidAhead";

    // Once the token has been granted. Whether it has opened the present season.
    static bool TakeUp(BaseTBQuestModel &season);
    // When a season has begun, without any token.
    static void Open(BaseTBQuestModel &season);
};

}
