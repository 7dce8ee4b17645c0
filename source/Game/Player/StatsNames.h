#pragma once

#include <string_view>

namespace Tarrowby {

// The keys under "stats" in the player's state, from Stats, its records and Tournaments. Designers' expressions may use
// no other key.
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
