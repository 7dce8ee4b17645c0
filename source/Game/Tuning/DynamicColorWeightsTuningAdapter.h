#pragma once

#include "Game/Configuration/Tuning/DynamicColorWeightsConfig.h"
#include "Game/Tuning/ModifierChoice.h"
#include "Game/Tuning/TunedPlayer.h"

#include "MatchGame/Simulator/MechanicTuningData.h"

namespace Tarrowby {

// Chooses how far the weights of a level's colours move from their usual to their dynamic values. Only for the main
// map's newest level and the rainbow run.
class DynamicColorWeightsTuningAdapter final : public RootTuningAdapter<DynamicColorWeightsConfig> {
public:
    // Values that a debug screen sets. The two switches that begin with ENABLE turn themselves off after one level.
    struct Overrides : StatisticOverrides {
        // Whether the StatisticOverrides replace the player's statistics.
        bool ENABLE_MODIFIER_OVERRIDES = false;

        // Whether the next three values replace the whole result.
        bool ENABLE_OVERRIDES = false;
        int32_t ATTEMPT_OVERRIDE = 0;
        int32_t TIMEGAP_OVERRIDE = 0;
        int32_t RATIO_OVERRIDE = 0;

        bool IGNORE_ATTEMPTS_CURVE = false;
        bool IGNORE_TIME_GAP_CURVE = false;
        bool IGNORE_RETURNING_PLAYER = false;
        bool IGNORE_AVG_WINS_MODIFIER = false;
        bool IGNORE_PURCHASE_MODIFIER = false;
        bool IGNORE_NEW_SESSION_MODIFIER = false;
        bool IGNORE_CONSECUTIVE_WINS_MODIFIER = false;
    };
    Overrides overrides;

    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;

    // Interpolates between the points of the curve. Nullopt before the first point; beyond the last one, its ratio
    // stays.
    static std::optional<int32_t> GetAttemptsRatio(const AttemptsDataCurve &curve, int32_t attempts);
    static std::optional<int32_t> GetTimeGapRatio(const TimeGapDataCurve &curve, int32_t timeGap);

private:
    using Record = MatchGame::DynamicColorWeightsTuningData;

    std::shared_ptr<Record> TakeOverrides();
    // Both also update what they have stored, so they are called once for each level.
    std::optional<int32_t> TakeReturningRatio(const Entry &entry) const;
    std::optional<int32_t> TakePregameBoosterRatio(const Entry &entry);
    void AddModifiers(const Entry &entry, Record &record);

    int32_t currentPGBCooldown = 0;
    NewSessionHelp newSession{1};
};

}
