#include "Game/Player/Stats.h"

namespace Tarrowby {

void Stats::UpdateWinLoseStreak(bool isWon) const {
    const int32_t streak = WinLoseStreak();
    Set("winLoseStreak", isWon ? std::max(streak, 0) + 1 : std::min(streak, 0) - 1);
}

}
