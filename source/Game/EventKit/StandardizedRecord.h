#pragma once

#include "Game/EventKit/TerminationControl.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Geometry.h"

namespace Tarrowby {

// The settings and the state that every standardized event has. Model derives from this, and has ConfigData<T>,
// GetStateData<T> and SetStateData.
//
// An event that is to be removed after its end creates a TerminationChecker, and calls MarkDeactivated when it ends.
template <typename Model>
class StandardizedRecord : public IStandardizedState, public IStandardizedEventConfig {
public:
    static constexpr std::string_view completedAtTimestampKey = "completedAtTimestamp";
    static constexpr int64_t defaultEventCompletionTimestamp = 0;

    int32_t LevelsToTerminate() const final { return Setting<int32_t>("levelsToTerminate", 2); }
    int64_t TimeToTerminateMax() const final { return Setting<int64_t>("timeToTerminateMax", 604'800'000); }
    int64_t TimeToTerminateInPlay() const final { return Setting<int64_t>("timeToTerminateInPlay", 600'000); }
    bool AutoPopupOnActivate() const final { return Setting<bool>("autoPopOnActivate", false); }
    bool AutoPopupOnDeactivate() const final { return Setting<bool>("autoPopOnDeactivate", false); }

    bool EventWasStarted() const final { return Stored<bool>(EVENT_WAS_STARTED, false); }
    void SetEventWasStarted(bool value) final { Store(EVENT_WAS_STARTED, value); }
    bool IsTerminated() const final { return Stored<bool>(IS_TERMINATED, false); }
    void SetIsTerminated(bool value) final { Store(IS_TERMINATED, value); }
    int32_t TerminateLevelsPlayed() const final { return Stored<int32_t>(TERMINATE_LEVELS_PLAYED, 0); }
    void SetTerminateLevelsPlayed(int32_t value) final { Store(TERMINATE_LEVELS_PLAYED, value); }
    bool PendingAutoPopOnEndState() const final { return Stored<bool>(PENDING_AUTO_POP_ON_END_STATE, true); }
    void SetPendingAutoPopOnEndState(bool value) final { Store(PENDING_AUTO_POP_ON_END_STATE, value); }

    // Whether the event's popup may open by itself: the event has begun anew, and the player hasn't seen it yet.
    bool ActivationAutoPopReady() const { return Stored<bool>("activationAutoPopReady", false); }
    void SetActivationAutoPopReady(bool value) {
        if (ActivationAutoPopReady() != value)
            Store("activationAutoPopReady", value);
    }

    // When the event ended, in Unix seconds; 0 before.
    int64_t EventCompletionTimestamp() const {
        return Stored<int64_t>(completedAtTimestampKey, defaultEventCompletionTimestamp);
    }
    void SetEventCompletionTimestamp(int64_t value) { Store(completedAtTimestampKey, value); }

protected:
    void MarkDeactivated() {
        SetEventCompletionTimestamp(Norvex::TimeFormat::NowCached());
        if (TerminationChecker)
            TerminationChecker->CheckTermination();
    }
    // Prepares the next round. Writes only what differs.
    void ResetStandardizedState() {
        if (IsTerminated())
            SetIsTerminated(false);
        if (EventWasStarted())
            SetEventWasStarted(false);
        if (!PendingAutoPopOnEndState())
            SetPendingAutoPopOnEndState(true);
        if (TerminateLevelsPlayed() != 0)
            SetTerminateLevelsPlayed(0);
        if (EventCompletionTimestamp() != defaultEventCompletionTimestamp)
            SetEventCompletionTimestamp(defaultEventCompletionTimestamp);
    }

    std::unique_ptr<TerminationControl> TerminationChecker;

private:
    const Model &Self() const { return static_cast<const Model &>(*this); }
    template <typename T>
    T Setting(std::string_view name, T defaultValue) const {
        return Self().template ConfigData<T>(name, defaultValue);
    }
    template <typename T>
    T Stored(std::string_view name, T defaultValue) const {
        return Self().template GetStateData<T>(name, defaultValue);
    }
    void Store(std::string_view name, const Value &value) { static_cast<Model &>(*this).SetStateData(name, value); }
};

// How the time that is left is shown.
struct StandardizedTimer {
    static constexpr Color defaultTimerColor{1 / 255.0f, 119 / 255.0f, 1};
    static constexpr Color lowTimeTimerColor{1, 0, 0};

    static std::string TimerText(int64_t timeLeft) {
        return Norvex::TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft);
    }
    static const Color &TimerColor(bool isOnLowTime) { return isOnLowTime ? lowTimeTimerColor : defaultTimerColor; }
};

}
