#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Services/BusHandlers.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Removes an ended event after a number of levels, a time in play or a time in all, whichever comes first, but not
// while it still has something to show or to pay. One that the player never started is removed at once.
class TerminationControl : public Target {
public:
    // All arguments belong to the event, which owns this object. The layer removes the event.
    TerminationControl(const Norvex::IEventModel &model, const IStandardizedEventConfig &config,
                       IStandardizedState &state, Norvex::IStandardizedEventLayer *layer);
    ~TerminationControl() override;

    // Removes the event if it can already go, and returns whether it could; if not, watches until it can. Called when
    // the event ends, or may have ended before.
    bool CheckTermination();
    bool CanTerminate() const;
    void Terminate();

protected:
    virtual bool IsExpired() const = 0;
    // In Unix milliseconds.
    virtual int64_t GetEndTime() const = 0;
    virtual bool CanGetEndTime() const { return true; }
    // Whether the event is over for the player.
    virtual bool IsEventOnDeactivatedState() const { return model.TimeLeft() < 1; }

private:
    bool IsExpiredAndNeverStarted() const { return IsExpired() && !state.EventWasStarted(); }
    bool InternalShouldTerminate() const;
    void OnLevelLoadComplete();
    void StartTerminationChecker();
    void StopTerminationChecker();
    Routine WatchForTermination();

    const Norvex::IEventModel &model;
    const IStandardizedEventConfig &config;
    IStandardizedState &state;
    Norvex::IStandardizedEventLayer *const layer;
    Routine terminationChecker;
    Norvex::BusHandlers handlers;
};

// The TerminationControl of standardized events. Its times run from the event's end, or from its completion if that
// came earlier.
template <typename Event>
class StandardizedTerminationControl : public TerminationControl {
public:
    explicit StandardizedTerminationControl(Event &event)
        : TerminationControl(event, event, event, &event), event(event) {}

protected:
    bool IsEventOnDeactivatedState() const final {
        return TerminationControl::IsEventOnDeactivatedState() || event.EventComplete();
    }
    int64_t GetEndTime() const final {
        const int64_t completedAt = event.EventComplete() ? event.EventCompletionTimestamp() : 0;
        return completedAt ? completedAt * 1000 : event.EndTimeMs();
    }

    Event &event;
};

// The data for the rules of TerminationRequirementsChecker. Times are in milliseconds.
class ITerminationRequirementsCheckerInfo {
public:
    virtual ~ITerminationRequirementsCheckerInfo() = default;
    virtual bool IsEventActive() const = 0;
    virtual bool IsEventOver() const = 0;
    virtual int64_t EventOverTimestampMs() const = 0;
    virtual int32_t SettingsLevelsToTerminate() const = 0;
    virtual int64_t SettingsTimeToTerminateInPlay() const = 0;
    virtual int64_t SettingsTimeToTerminateMax() const = 0;
    virtual int32_t PersistedLevelsPlayedAfterEventOver() const = 0;
    virtual void SetPersistedLevelsPlayedAfterEventOver(int32_t value) = 0;
};

// Tells an ended event when to remove itself: after enough levels, enough time in play or enough time overall.
class TerminationRequirementsChecker : public Target {
public:
    explicit TerminationRequirementsChecker(ITerminationRequirementsCheckerInfo &info);

    bool ShouldTerminate() const;

    // For testers' tools. Until the event is over, the functions that return a text say "not over yet".
    bool DebugIsEventOver() const { return info.IsEventOver(); }
    std::string DebugCheckTerminateOnLevelsPlayedString() const;
    std::string DebugCheckTerminateOnSessionDurationString() const;
    std::string DebugCheckTerminateOnOverallTimeString() const;
    std::string DebugGetSessionDurationInMillisecondsString() const;
    std::string DebugGetTerminationTimeInMillisecondsString() const;

private:
    void OnLevelLoadComplete();
    struct Rules;
    Rules RulesNow() const;

    ITerminationRequirementsCheckerInfo &info;
};

}
