#pragma once

#include "Game/Configuration/Tuning/EveryoneHardDeltaConfig.h"
#include "Game/Tuning/ModifierChoice.h"
#include "Game/Tuning/TunedPlayer.h"

namespace Tarrowby {

// Turns the player's recent history into one factor on the moves of a level.
class EveryoneHardDeltaTuningAdapter final : public RootTuningAdapter<EveryoneHardDeltaConfig> {
public:
    // For a debug screen. They serve one level, and also stand in for what a step requires, but never for its table.
    struct Overrides : StatisticOverrides {
        bool ENABLE_OVERRIDES = false;
        int32_t TIMEDIFF_OVERRIDE = 0;
        int32_t WINSTREAK_OVERRIDE = 0;
        int32_t LOSSES_OVERRIDE = 0;
        int32_t PASSED_HOURS_OVERRIDE = 0;
        int32_t LAPSED_ACTIVATE_DAYS_OVERRIDE = 0;
        bool REACH_EOC_OVERRIDE = false;
        bool TUNING_EOC_OVERRIDE = false;
    };
    Overrides overrides;
    // By the age of the newest episode, or of the rainbow run.
    struct LevelMoveModifier {
        std::string_view type;
        int32_t tier;
        int32_t period;
        float change;
    };

    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;
    // What the last call has chosen.
    const std::optional<Entry> &CurConfig() const { return curConfig; }

    // Those of its tables that are in force since the last call, for reports.
    std::optional<AverageWinsModifier> currentAverageWinsModifier;
    std::optional<PurchasesModifier> currentPurchasesModifier;
    std::optional<NewContentModifier> currentNewContentModifier;
    std::optional<NewSessionModifier> currentNewSessionModifier;
    std::optional<ConsecutiveWinsModifier> currentConsecutiveWinsModifier;
    std::optional<ConsecutiveLossesModifier> currentConsecutiveLossesModifier;
    std::optional<LevelMoveModifier> currentLevelMoveModifier;

private:
    void ForgetModifiers();
    void ApplyModifiers(const std::optional<LevelMoveModifier> &age, MatchGame::EveryoneHardDeltaTuningData &record);
    std::optional<LevelMoveModifier> GetLevelMoveModifierData(int32_t levelId, int64_t &timeDiff) const;
    const WinstreakMoveChange *ChooseWinStreak() const;
    const NewContentModifier *ChooseNewContent() const;
    const LapsedModifier *ChooseLapsed() const;
    TuningStatistics Statistics() const { return {player.user, overrides.ENABLE_OVERRIDES ? &overrides : nullptr}; }
    std::string GetAdapterDetails() const;
    std::string GetStatsDetails() const;

    std::optional<Entry> curConfig;
    NewSessionHelp newSession{std::numeric_limits<float>::epsilon()};
};

}
