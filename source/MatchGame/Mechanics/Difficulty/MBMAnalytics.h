#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

#include "Foundation/Value.h"

namespace MatchGame {

struct MBMAnalyticsState {
    struct Move {
        int32_t number;
        // The share of the goals that is reached, and how many explosive blocks have broken in the move.
        float goalProgress;
        int32_t explosiveness;
    };

    int32_t baseMovesGiven = 0;
    int32_t previousExplosiveness = 0;
    std::vector<Move> moves;
};

// Records the progress of every move, for the level's analytics.
class MBMAnalytics final : public MechanicOf<MechanicSettings, MBMAnalyticsState> {
public:
    static constexpr std::string_view T_PROG = "tProg";
    static constexpr std::string_view E_PROG = "eProg";

    using MechanicOf::MechanicOf;
    void Initialize() override;
    bool Apply(Queue &queue) override;

    int32_t BaseMovesGiven() const { return state.baseMovesGiven; }
    // The progress and the explosiveness of each move, by its number: {"0": {"tProg": "0.25", "eProg": 3}, ...}
    Dictionary MoveByMoveAnalyticsObj() const;

private:
    void RecordMove();
};

}
