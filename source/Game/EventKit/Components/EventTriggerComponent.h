#pragma once

#include "Game/EventKit/Components/GemModelHolder.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

// A row of wins or losses that brings something on.
struct TriggerCondition {
    // In any letter case: "winStreak", "loseStreak", or for a loss after that many wins "lossAfterWinStreak" or
    // "lossAfterWS".
    std::string Type;
    int32_t Point = 0;
};

// A component of an event that waits for the player to win or lose several levels in a row. That it has happened stays
// true, also over a restart, until somebody resets it.
class EventTriggerComponent final : public DataAsset, public GemModelHolder {
public:
    static constexpr std::string_view STREAK_TRIGGER_WIN_STREAK = "streakTrigger_winStreak";
    static constexpr std::string_view STREAK_TRIGGER_LOSE_STREAK = "streakTrigger_loseStreak";
    static constexpr std::string_view STREAK_TRIGGER_PREVIOUS_WIN_STREAK = "streakTrigger_previousWinStreak";
    static constexpr std::string_view STREAK_TRIGGER_CONDITION_MET = "streakTrigger_conditionMet";
    static constexpr std::string_view STREAK_TRIGGER_TRIGGERED_BY = "streakTrigger_triggeredBy";

    // Begins to watch. The first condition that holds counts.
    void Initialize(const std::vector<TriggerCondition> &conditions);
    void Initialize(std::string type, int32_t point) { Initialize({TriggerCondition{std::move(type), point}}); }
    void StartTracking();
    void StopTracking();
    // The streaks go on.
    void ResetTrigger();

    bool IsTriggerConditionMet() const { return triggerConditionMet; }
    // As it is configured; empty until then.
    const std::string &GetTriggeredByType() const { return triggeredByType; }
    int32_t GetCurrentWinStreak() const { return cachedWinStreak; }
    int32_t GetCurrentLoseStreak() const { return cachedLoseStreak; }
    // Whether the level that is played counts.
    bool CanMakeProgress() const;

    void LoadState();
    void SaveState();

    static void Describe(TypeDescription<EventTriggerComponent> type);

protected:
    void OnDestroyed() override { StopTracking(); }

private:
    void OnLevelLoadComplete();
    void OnLevelWon();
    void OnLevelLost();
    void OnLevelQuit() { OnLevelLost(); }
    void Evaluate();
    bool IsMet(const TriggerCondition &condition) const;

    bool latestDefaultProgressionOnly = true;

    std::vector<TriggerCondition> triggerConditions;
    int32_t cachedWinStreak = 0;
    int32_t cachedLoseStreak = 0;
    // When the present level began.
    int32_t previousWinStreak = 0;
    bool isSubscribed = false;
    bool triggerConditionMet = false;
    std::string triggeredByType;
    Norvex::BusHandlers handlers;
};

}
