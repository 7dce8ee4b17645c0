#pragma once

#include "Engine/State/UntypedDictionaryWrapper.h"

namespace Tarrowby {

// What the player has done over all levels.
class Stats final : public Norvex::StateDictionaryWrapper {
public:
    Stats() : StateDictionaryWrapper({"stats"}) {}

    int32_t Stars() const { return GetOrSetDefault<int32_t>("stars", 0); }
    void SetStars(int32_t value) const { Set("stars", value); }
    int32_t BeatenLevels() const { return GetOrSetDefault<int32_t>("beatenLevels", 0); }
    void SetBeatenLevels(int32_t value) const { Set("beatenLevels", value); }
    int32_t FirstAttemptWins() const { return GetOrSetDefault<int32_t>("firstAttemptWins", 0); }
    void SetFirstAttemptWins(int32_t value) const { Set("firstAttemptWins", value); }
    int32_t TotalRoundsPlayed() const { return GetOrSetDefault<int32_t>("totalRoundsPlayed", 0); }
    void SetTotalRoundsPlayed(int32_t value) const { Set("totalRoundsPlayed", value); }
    // In Unix seconds.
    int64_t LastUnlockedLevelTimestamp() const { return GetOrSetDefault<int64_t>("lastUnlockedLevelTimestamp", 0); }
    void SetLastUnlockedLevelTimestamp(int64_t value) const { Set("lastUnlockedLevelTimestamp", value); }

    // Wins in a row. A level that is being played has broken the streak until it is won.
    int32_t CurrentWinStreak() const { return GetOrSetDefault<int32_t>("currentWinStreak", 0); }
    void SetCurrentWinStreak(int32_t value) const { Set("currentWinStreak", value); }
    // Wins in a row, or losses as a negative number.
    int32_t WinLoseStreak() const { return GetOrSetDefault<int32_t>("winLoseStreak", 0); }
    void UpdateWinLoseStreak(bool isWon) const;

    // What is counted on boards, by whoever counts it.
    Dictionary Board() const { return GetSubDictionary("board", true); }
};

}
