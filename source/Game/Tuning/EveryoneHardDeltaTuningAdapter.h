#pragma once

#include "Game/Configuration/Tuning/EveryoneHardDeltaConfig.h"
#include "Game/Tuning/ModifierChoice.h"
#include "Game/Tuning/TunedPlayer.h"

namespace Tarrowby {

// Turns the player's recent history into one factor on the moves of a level.
class EveryoneHardDeltaTuningAdapter final : public RootTuningAdapter<EveryoneHardDeltaConfig> {
public:
    // Statistics that testers enter in place of the player's, for the next level only. They count even where the real
    // ones wouldn't, such as a win streak while its event isn't running.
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
    // Changes the number of moves in the newest episode, or in the rainbow run, for some time after it was unlocked.
    struct LevelMoveModifier {
        std::string_view type;
        int32_t tier;
        int32_t period;
        float change;
    };

    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;
    // The entry that the last Apply has chosen.
    const std::optional<Entry> &CurConfig() const { return curConfig; }

    // The modifiers that the last Apply has used, for reports.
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
