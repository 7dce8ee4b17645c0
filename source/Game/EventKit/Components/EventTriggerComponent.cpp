/*
 * Counts levels won and lost in a row and latches the first configured condition that these
 * streaks meet. Initialize takes the conditions, restores the saved streaks and subscribes to the
 * level events. Each counted win or loss then updates the streaks, saves them and evaluates the
 * conditions. The event model must be set before Initialize, because the saved values are reached
 * through stateDataHolder.
 */
#include "Game/EventKit/Components/EventTriggerComponent.h"

#include "Game/EventKit/Coordinators/ProgressEligibilityConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using Norvex::ServiceRef;

static Norvex::TypedLogger &TriggerLogger() { return Norvex::Services::GetLogger<EventTriggerComponent>(); }

// --- Watching for the conditions ---

void EventTriggerComponent::Initialize(const std::vector<TriggerCondition> &conditions) {
    if (conditions.empty()) {
        TriggerLogger().Error("[EventTriggerComponent] Initialize called with empty triggers list");
        return;
    }
    if (isSubscribed) {
        TriggerLogger().Warn(
            "[EventTriggerComponent] Initialize called but already initialized and tracking. Skipping.");
        return;
    }
    triggerConditions = conditions;
    // Loading comes before subscribing, so that the handlers count on from the saved streaks.
    LoadState();
    StartTracking();
}

void EventTriggerComponent::StartTracking() {
    using namespace MatchGame;
    // A second set of handlers would count each level twice.
    if (isSubscribed) {
        TriggerLogger().Warn("[EventTriggerComponent] Already subscribed to events");
        return;
    }
    if (triggerConditions.empty()) {
        TriggerLogger().Error("[EventTriggerComponent] Cannot start tracking - not initialized");
        return;
    }
    handlers.Add<LevelLoadComplete>(this, &EventTriggerComponent::OnLevelLoadComplete);
    handlers.Add<LevelPreWinEvent>(this, &EventTriggerComponent::OnLevelWon);
    handlers.Add<LevelLoseEvent>(this, &EventTriggerComponent::OnLevelLost);
    // Quitting counts as a loss, so it also ends a winning streak.
    handlers.Add<LevelQuitEvent>(this, &EventTriggerComponent::OnLevelQuit);
    isSubscribed = true;
}

void EventTriggerComponent::StopTracking() {
    // The conditions and streaks stay in memory, so StartTracking can resume without another
    // Initialize.
    handlers.Remove();
    isSubscribed = false;
}

void EventTriggerComponent::ResetTrigger() {
    // Only the latch is cleared, and nothing is evaluated here. With a "winStreak" of 3 and three
    // wins so far, the next counted win makes 4 and triggers again.
    triggerConditionMet = false;
    triggeredByType.clear();
    SaveState();
}

// --- Streaks ---

bool EventTriggerComponent::CanMakeProgress() const {
    // Without this restriction every level counts. With it, level data, a user and that user's
    // level progression must all be present before CountsForProgress is asked.
    if (!latestDefaultProgressionOnly)
        return true;
    const ServiceRef<User> user;
    return ServiceRef<ILevelDataPayload>() && user && user->GetComponent<ILevelProgressionManager>() &&
           CountsForProgress(nullptr, true);
}

void EventTriggerComponent::OnLevelLoadComplete() {
    if (!CanMakeProgress())
        return;
    // Taken at the start of the level, because a loss sets cachedWinStreak to 0 before the
    // conditions are evaluated.
    previousWinStreak = cachedWinStreak;
    SaveState();
}

void EventTriggerComponent::OnLevelWon() {
    if (!CanMakeProgress())
        return;
    ++cachedWinStreak;
    cachedLoseStreak = 0;
    // Saved before evaluating, since Evaluate saves only when a condition is met.
    SaveState();
    Evaluate();
}

void EventTriggerComponent::OnLevelLost() {
    if (!CanMakeProgress())
        return;
    cachedWinStreak = 0;
    ++cachedLoseStreak;
    SaveState();
    Evaluate();
}

void EventTriggerComponent::Evaluate() {
    // Once a condition has triggered, later ones can't replace it until ResetTrigger. If several
    // are met at once, the first in the configured list wins.
    if (triggerConditionMet)
        return;
    const auto met =
        std::ranges::find_if(triggerConditions, [this](const TriggerCondition &condition) { return IsMet(condition); });
    if (met == triggerConditions.end())
        return;
    triggeredByType = met->Type;
    triggerConditionMet = true;
    SaveState();
}

bool EventTriggerComponent::IsMet(const TriggerCondition &condition) const {
    const std::string type = ToLower(condition.Type);
    if (type == "winstreak")
        return cachedWinStreak >= condition.Point;
    if (type == "losestreak")
        return cachedLoseStreak >= condition.Point;
    // With a Point of 3, three wins and then a loss meet this: the fourth level loads with
    // previousWinStreak at 3, and losing it makes cachedLoseStreak 1. A fourth win leaves
    // cachedLoseStreak at 0, so it doesn't trigger.
    if (type == "lossafterwinstreak" || type == "lossafterws")
        return previousWinStreak >= condition.Point && cachedLoseStreak >= 1;
    TriggerLogger().Error("[EventTriggerComponent] Unknown trigger type: {0}", condition.Type);
    return false;
}

// --- Saved state ---

void EventTriggerComponent::LoadState() {
    // The fallback's type decides which type is read. Without a stateDataHolder every value
    // becomes its fallback.
    const auto read = [this]<typename T>(std::string_view key, T otherwise) {
        return stateDataHolder ? stateDataHolder->GetStateData<T>(key, otherwise) : otherwise;
    };
    cachedWinStreak = read(STREAK_TRIGGER_WIN_STREAK, 0);
    cachedLoseStreak = read(STREAK_TRIGGER_LOSE_STREAK, 0);
    previousWinStreak = read(STREAK_TRIGGER_PREVIOUS_WIN_STREAK, 0);
    triggerConditionMet = read(STREAK_TRIGGER_CONDITION_MET, false);
    triggeredByType = read(STREAK_TRIGGER_TRIGGERED_BY, std::string());
}

void EventTriggerComponent::SaveState() {
    if (!stateDataHolder)
        return;
    stateDataHolder->SetStateData(STREAK_TRIGGER_WIN_STREAK, cachedWinStreak);
    stateDataHolder->SetStateData(STREAK_TRIGGER_LOSE_STREAK, cachedLoseStreak);
    stateDataHolder->SetStateData(STREAK_TRIGGER_PREVIOUS_WIN_STREAK, previousWinStreak);
    stateDataHolder->SetStateData(STREAK_TRIGGER_CONDITION_MET, triggerConditionMet);
    stateDataHolder->SetStateData(STREAK_TRIGGER_TRIGGERED_BY,
                                  triggeredByType.empty() ? Value() : Value(triggeredByType));
}

void EventTriggerComponent::Describe(TypeDescription<EventTriggerComponent> type) {
    using Self = EventTriggerComponent;
    type.Base<DataAsset>().Interface<Norvex::IEventModelHolder>().Fields<&Self::latestDefaultProgressionOnly>();
}
DESCRIBED_TYPE(EventTriggerComponent, "Tarrowby.EventTriggerComponent")

}
