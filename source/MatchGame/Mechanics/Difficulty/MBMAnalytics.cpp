/*
 * Keeps one record per move number with the goal progress and the explosive blocks of that move.
 * Initialize clears the records and takes the first one before play, Apply adds to them, and
 * MoveByMoveAnalyticsObj turns them into a dictionary.
 */
#include "MatchGame/Mechanics/Difficulty/MBMAnalytics.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace MatchGame {

void MBMAnalytics::Initialize() {
    state = {};
    isEnabled = simulator->InitialGoalCount() > 0;
    if (!isEnabled)
        return;
    state.baseMovesGiven = simulator->InitialMoveCount();
    RecordMove();
}

bool MBMAnalytics::Apply(Queue &queue) {
    // The configuration may have enabled this mechanic for a board without goals. There is no progress to record then.
    if (simulator->InitialGoalCount() > 0)
        RecordMove();
    return false;
}

// Needs an initial goal count above 0, as it divides by it. Both callers check this.
void MBMAnalytics::RecordMove() {
    const int32_t number = simulator->IncrementMoveCount();
    const BlockGoalSet *goals = simulator->GetBlockGoalSet();
    const int32_t total = simulator->InitialGoalCount();
    const int32_t left = goals ? goals->TotalGoalCount() : 0;
    const int32_t explosiveness = number < 1 ? 0 : simulator->Services().Explosiveness();
    // The service gives a running count, so each record holds the difference from the one before.
    // Counts of 3 after move 1 and 7 after move 2 are recorded as 3 and 4.
    if (number <= 1)
        state.previousExplosiveness = 0;
    if (!state.moves.empty() && state.moves.back().number == number)
        state.moves.pop_back();
    state.moves.push_back({number, static_cast<float>(total - left) / static_cast<float>(total),
                           explosiveness - state.previousExplosiveness});
    state.previousExplosiveness = explosiveness;
}

Dictionary MBMAnalytics::MoveByMoveAnalyticsObj() const {
    Dictionary moves;
    for (const MBMAnalyticsState::Move &move : state.moves) {
        Dictionary record;
        // Progress is stored as text with at most four decimals, so a third becomes "0.3333".
        record.Set(T_PROG, ToText(move.goalProgress, "0.####"));
        record.Set(E_PROG, move.explosiveness);
        moves.Set(std::to_string(move.number), record);
    }
    return moves;
}

DESCRIBED_TYPE(MechanicDefinitionOf<MBMAnalytics>, "MatchGame.MBMAnalyticsDefinition")

}
