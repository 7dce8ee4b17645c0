#pragma once

#include "Game/EventKit/Components/GemModelHolder.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

// A streak of wins or losses that triggers something.
struct TriggerCondition {
    // "winStreak", "loseStreak", or "lossAfterWinStreak" (also "lossAfterWS") for a loss after "Point" wins. Upper and
    // lower case don't matter.
    std::string Type;
    int32_t Point = 0;
};

// Notices when the player wins or loses several levels in a row. Remembers it until ResetTrigger is called, even over a
// restart.
class EventTriggerComponent final : public DataAsset, public GemModelHolder {
public:
    static constexpr std::string_view STREAK_TRIGGER_WIN_STREAK = "streakTrigger_winStreak";
    static constexpr std::string_view STREAK_TRIGGER_LOSE_STREAK = "streakTrigger_loseStreak";
    static constexpr std::string_view STREAK_TRIGGER_PREVIOUS_WIN_STREAK = "streakTrigger_previousWinStreak";
    static constexpr std::string_view STREAK_TRIGGER_CONDITION_MET = "streakTrigger_conditionMet";
    static constexpr std::string_view STREAK_TRIGGER_TRIGGERED_BY = "streakTrigger_triggeredBy";

    // Begins to watch for the conditions. The first that is met triggers.
    void Initialize(const std::vector<TriggerCondition> &conditions);
    void Initialize(std::string type, int32_t point) { Initialize({TriggerCondition{std::move(type), point}}); }
    void StartTracking();
    void StopTracking();
    // Waits for the conditions again. Keeps the numbers of wins and losses in a row.
    void ResetTrigger();

    bool IsTriggerConditionMet() const { return triggerConditionMet; }
    // The type of the condition that was met, as configured; empty until then.
    const std::string &GetTriggeredByType() const { return triggeredByType; }
    int32_t GetCurrentWinStreak() const { return cachedWinStreak; }
    int32_t GetCurrentLoseStreak() const { return cachedLoseStreak; }
    // Whether the current level counts towards the streaks.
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
    // The streak when the current level began.
    int32_t previousWinStreak = 0;
    bool isSubscribed = false;
    bool triggerConditionMet = false;
    std::string triggeredByType;
    Norvex::BusHandlers handlers;
};

}
