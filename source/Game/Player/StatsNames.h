#pragma once

#include <string_view>

namespace Tarrowby {

// All that stands under "stats" in the player's state: what Stats keeps there, its records, and the Tournaments. The
// expressions of designers may ask for no other name.
inline constexpr std::string_view STATS_NAMES[] = {"stars",
                                                   "beatenLevels",
                                                   "firstAttemptWins",
                                                   "totalRoundsPlayed",
                                                   "roundsWithRuns",
                                                   "lastUnlockedLevelTimestamp",
                                                   "currentWinStreak",
                                                   "winLoseStreak",
                                                   "goldMedalCount",
                                                   "diamondStarsCount",
                                                   "currentReturningPlayerIndex",
                                                   "currentReturningPlayerWins",
                                                   "biscaneClimbTiersWins",
                                                   "biscaneClimbChampionWins",
                                                   "hintWordCount",
                                                   "bingoV2BingosCompleted",
                                                   "kenoCardsSubmitted",
                                                   "kenoMatchesMade",
                                                   "board",
                                                   "purchaseStats",
                                                   "adTracking",
                                                   "adViews",
                                                   "globalAdViews",
                                                   "tournaments"};

}
