/*
 * Shows the state of a timebox in a scene, as a countdown label or through calls wired to its
 * start and end. Both components find their timebox by eventName, ask ITimeboxService for its
 * present state, and then follow bus events, ignoring those about other timeboxes. An update
 * restarts the countdown with the new end time, while the event handler keeps a flag so that
 * repeated start events have no effect.
 */
#include "Engine/LiveEvents/TimeboxComponents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

void EventTimer::CheckForEvents() {
    const ITimeboxService::Timebox event = ServiceRef<ITimeboxService>()->GetEvent(eventName);
    // Ends the previous countdown and its subscription first, so that after an update no second
    // routine writes to the label.
    StopTimer();
    if (!event->IsActive())
        return;
    handlers.Add<TimeboxEventUpdatedEvent>(this, &EventTimer::OnTimeboxEventUpdated);
    timer = StartRoutine(UpdateTimer(event->EndTime()));
}

void EventTimer::StopTimer() {
    timer.Stop();
    handlers.Remove();
}

void EventTimer::OnTimeboxEventUpdated(TimeboxEventUpdatedEvent &event) {
    if (event.Model->Id() == eventName)
        CheckForEvents();
}

Routine EventTimer::UpdateTimer(int64_t endTime) {
    // Starting from 0 makes the body run at least once for an end time above 0. The pass that
    // reaches the end time still writes "00:00" before the loop ends.
    for (int64_t now = 0; now < endTime;) {
        now = DateTimeUtil::GetUnixTime();
        const int64_t remaining = std::max<int64_t>(0, endTime - now);
        std::string parts;
        AddElement(parts, remaining, DAYS);
        AddElement(parts, remaining, HOURS, DAYS / HOURS);
        AddElement(parts, remaining, MINUTES, HOURS / MINUTES);
        AddElement(parts, remaining, SECONDS, MINUTES);
        text->SetText(parts);
        co_await WaitForSeconds(0.5f);
    }
    handlers.Remove();
}

void EventTimer::AddElement(std::string &text, int64_t remaining, int64_t interval, int64_t period) {
    // Minutes and seconds are shown even at zero. 93784 seconds give 1, 26 % 24 = 2, 1563 % 60 = 3
    // and 4, thus "1:02:03:04"; 75 seconds give "01:15".
    if (interval > MINUTES && remaining < interval)
        return;
    const int64_t value = remaining / interval % period;
    text += (text.empty() ? "" : ":") + Format(interval < DAYS ? "{0:D2}" : "{0}", value);
}

void EventTimer::Describe(TypeDescription<EventTimer> type) {
    type.Base<Component>().Fields<&EventTimer::eventName, &EventTimer::text>();
}
DESCRIBED_TYPE(EventTimer, "Norvex.EventTimer")

void TimeboxEventHandler::OnEnabled() {
    handlers.Add<TimeboxEventStartedEvent>(this, &TimeboxEventHandler::OnTimeboxEventStarted);
    handlers.Add<TimeboxEventFinishedEvent>(this, &TimeboxEventHandler::OnTimeboxEventFinished);
}

void TimeboxEventHandler::OnDisabled() { handlers.Remove(); }

void TimeboxEventHandler::OnStart() {
    // Catches a timebox that was already running before this component subscribed. The flag is
    // checked because a start event may have come first.
    if (!eventEnabled && ServiceRef<ITimeboxService>()->GetEvent(eventName)->IsActive())
        EnableEvent();
}

void TimeboxEventHandler::OnTimeboxEventStarted(TimeboxEventStartedEvent &event) {
    if (!eventEnabled && event.Model->Id() == eventName)
        EnableEvent();
}

void TimeboxEventHandler::OnTimeboxEventFinished(TimeboxEventFinishedEvent &event) {
    if (eventEnabled && event.Model->Id() == eventName)
        DisableEvent();
}

void TimeboxEventHandler::EnableEvent() {
    // The flag changes before the calls, so a start event that they cause doesn't invoke them
    // again.
    eventEnabled = true;
    onEventEnabled.Invoke();
}

void TimeboxEventHandler::DisableEvent() {
    eventEnabled = false;
    onEventDisabled.Invoke();
}

void TimeboxEventHandler::Describe(TypeDescription<TimeboxEventHandler> type) {
    using Self = TimeboxEventHandler;
    type.Base<Component>().Fields<&Self::eventName, &Self::onEventEnabled, &Self::onEventDisabled>();
}
DESCRIBED_TYPE(TimeboxEventHandler, "Norvex.TimeboxEventHandler")

void TimeboxEventStrategy::Describe(TypeDescription<TimeboxEventStrategy> type) {
    type.Base<DataAsset>().Fields<&TimeboxEventStrategy::eventName, &TimeboxEventStrategy::onEventStarted>();
}

}
