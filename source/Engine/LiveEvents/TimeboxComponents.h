#pragma once

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Services/BusHandlers.h"
#include "Foundation/Asset.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Text/Label.h"

// Components that designers bind to a timebox by its id.
namespace Norvex {

// Counts a timebox down as "1:02:03:04", with days and hours only while there are any. Starts with the component, and
// follows extensions of the timebox.
class EventTimer final : public Component {
public:
    static void Describe(TypeDescription<EventTimer> type);

protected:
    void OnStart() override { CheckForEvents(); }

private:
    static constexpr int64_t SECONDS = 1;
    static constexpr int64_t MINUTES = 60;
    static constexpr int64_t HOURS = 3600;
    static constexpr int64_t DAYS = 86400;

    void CheckForEvents();
    void StopTimer();
    Routine UpdateTimer(int64_t endTime);
    // Appends the remaining time in units of `interval` seconds, modulo `period`. For hours, the period is 24, since
    // days are shown separately.
    static void AddElement(std::string &text, int64_t remaining, int64_t interval, int64_t period = INT64_MAX);
    void OnTimeboxEventUpdated(TimeboxEventUpdatedEvent &event);

    std::string eventName;
    Ref<Label> text;
    Routine timer;
    BusHandlers handlers;
};

// Calls what designers have wired to the start and the end of a timebox.
class TimeboxEventHandler final : public Component {
public:
    static void Describe(TypeDescription<TimeboxEventHandler> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStart() override;

private:
    void EnableEvent();
    void DisableEvent();
    void OnTimeboxEventStarted(TimeboxEventStartedEvent &event);
    void OnTimeboxEventFinished(TimeboxEventFinishedEvent &event);

    std::string eventName;
    EventList onEventEnabled;
    EventList onEventDisabled;
    bool eventEnabled = false;
    BusHandlers handlers;
};

class ITimeboxEventStrategy {
public:
    virtual ~ITimeboxEventStrategy() = default;
    virtual const std::string &EventName() const = 0;
};

// Decides what happens to running timeboxes when a new one begins.
class TimeboxEventStrategy : public DataAsset, public ITimeboxEventStrategy {
public:
    const std::string &EventName() const override { return eventName; }
    virtual void ProcessWithExistingEvents(const ITimeboxService::Timebox &newEvent,
                                           const std::vector<ITimeboxService::Timebox> &activeEvents) = 0;
    virtual void OnEventStarted() { onEventStarted.Invoke(); }

    static void Describe(TypeDescription<TimeboxEventStrategy> type);

private:
    std::string eventName;
    EventList onEventStarted;
};

}
