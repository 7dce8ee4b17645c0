#pragma once

#include "Game/Configuration/Tuning/MoveModifiers.h"
#include "Game/Configuration/Tuning/TuningRoot.h"

namespace Tarrowby {

// After this many failed attempts at a level, its colour weights move changeRatio percent towards its dynamic weights.
// Curves list these in rising order.
struct AttemptsData {
    int32_t attempts = 0;
    int32_t changeRatio = 0;
    void FromObject(const Value &value);
};
struct AttemptsDataCurve {
    std::vector<AttemptsData> curve;
    void FromObject(const Value &value);
};

// How far a level's colour weights are changed timeGap days after the first attempt. Curves list these in rising order.
struct TimeGapData {
    int32_t timeGap = 0;
    int32_t changeRatio = 0;
    void FromObject(const Value &value);
};
struct TimeGapDataCurve {
    std::vector<TimeGapData> curve;
    void FromObject(const Value &value);
};

// How far a level's colour weights are changed for a player who was away for at least `hours`. The first ratio applies
// until the first win, the second until the second win, and so on.
struct ReturningPlayerData {
    int32_t hours = 0;
    std::vector<int32_t> untilWinsRatios;
    void FromObject(const Value &value);
};

// How far the colour weights are changed in a range of levels. Of all ratios below that apply to the player, only the
// highest counts, and the StatisticModifiers are added to it.
struct DynamicColorWeightsEntry : LevelRangeTuningEntry, StatisticModifiers {
    // Days without a purchase after which a payer has lapsed.
    int32_t lapsedPayerDays = 0;
    AttemptsDataCurve attemptsData;
    TimeGapDataCurve timeGapCurve;
    std::vector<ReturningPlayerData> returningPlayerData;
    // How many percent the colour weights move towards the dynamic weights in a game that begins with a booster. In the
    // next pgbCooldown games, boosters don't move them.
    int32_t pgbChangeRatio = 0;
    int32_t pgbCooldown = 0;

    void FromObject(const Value &value);
};

// How many percent a level's colour weights move towards its dynamic weights, and for which players.
class DynamicColorWeightsConfig final : public TuningRoot<DynamicColorWeightsEntry> {
public:
    static void Describe(TypeDescription<DynamicColorWeightsConfig> type);
};

}
