#pragma once

#include "Game/Configuration/Tuning/MoveModifiers.h"
#include "Game/Configuration/Tuning/TuningRoot.h"

namespace Tarrowby {

// The ratio after so many failed attempts at a level. Curves list these in rising order.
struct AttemptsData {
    int32_t attempts = 0;
    int32_t changeRatio = 0;
    void FromObject(const Value &value);
};
struct AttemptsDataCurve {
    std::vector<AttemptsData> curve;
    void FromObject(const Value &value);
};

// The ratio for a level that was first tried so many days ago. Curves list these in rising order.
struct TimeGapData {
    int32_t timeGap = 0;
    int32_t changeRatio = 0;
    void FromObject(const Value &value);
};
struct TimeGapDataCurve {
    std::vector<TimeGapData> curve;
    void FromObject(const Value &value);
};

// For a player who was away for so many hours: the ratio until his first win, that until the second, and so on.
struct ReturningPlayerData {
    int32_t hours = 0;
    std::vector<int32_t> untilWinsRatios;
    void FromObject(const Value &value);
};

// Of the ratios that the entry's own settings give, the highest counts. What the tables of StatisticModifiers give is
// added to it.
struct DynamicColorWeightsEntry : LevelRangeTuningEntry, StatisticModifiers {
    // Days without a purchase after which a payer has lapsed.
    int32_t lapsedPayerDays = 0;
    AttemptsDataCurve attemptsData;
    TimeGapDataCurve timeGapCurve;
    std::vector<ReturningPlayerData> returningPlayerData;
    // The ratio for a level that begins with a booster. The next pgbCooldown levels get none.
    int32_t pgbChangeRatio = 0;
    int32_t pgbCooldown = 0;

    void FromObject(const Value &value);
};

// For whom the colours of a level move towards their dynamic weights, and by how many percent.
class DynamicColorWeightsConfig final : public TuningRoot<DynamicColorWeightsEntry> {
public:
    static void Describe(TypeDescription<DynamicColorWeightsConfig> type);
};

}
