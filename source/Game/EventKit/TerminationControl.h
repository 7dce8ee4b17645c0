#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Services/BusHandlers.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Removes an event that has ended: after some levels, some time of play or some time at all, whichever comes first, but
// not while something of it is still to be shown or paid. One that expired before it was started goes at once.
class TerminationControl : public Target {
public:
    // All of them belong to the event, which owns this. It is told through its layer.
    TerminationControl(const Norvex::IEventModel &model, const IStandardizedEventConfig &config,
                       IStandardizedState &state, Norvex::IStandardizedEventLayer *layer);
    ~TerminationControl() override;

    // For when the event ends, or may have ended before. What can't go yet is looked after from now on.
    bool CheckTermination();
    bool CanTerminate() const;
    void Terminate();

protected:
    virtual bool IsExpired() const = 0;
    // In Unix milliseconds.
    virtual int64_t GetEndTime() const = 0;
    virtual bool CanGetEndTime() const { return true; }
    // It is over for the player.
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

// That of the standardized events. It counts from when the event was completed, if that came before its end.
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

// What such rules look at, in milliseconds where it is a time.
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

// The same three rules for an event that asks by itself whether it is time to go.
class TerminationRequirementsChecker : public Target {
public:
    explicit TerminationRequirementsChecker(ITerminationRequirementsCheckerInfo &info);

    bool ShouldTerminate() const;

    // For tools. All but the first say "not over yet" until the event is over.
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
