/*
 * Decides whether a reminder about a live event can be queued, and when it is due. CanQueue
 * remembers the first suitable event, GetEndTime and Delay read it, and GetInitialQueueTime
 * forgets it again, so they have to be called in that order. Before the app is initialised,
 * nothing is chosen.
 */
#include "Game/Notifications/Kinds/BaseLocalNotification.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void BaseLocalNotification::OnEnabled() {
    Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &BaseLocalNotification::Initialize));
}

// --- Live events ---

bool EventNotification::CanQueue() {
    // Cleared before any early return, so that a failed check leaves no event from an earlier call
    // behind.
    currentEventModel = nullptr;
    if (!BaseLocalNotification::CanQueue())
        return false;
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    if (!events || !eventModelType)
        return false;
    for (Norvex::IEventModel *event : events->GetEventsByType(*eventModelType)) {
        if (!CheckConditions(*event))
            continue;
        currentEventModel = event;
        return true;
    }
    return false;
}

// TimeLeft is in milliseconds, and the division drops the rest. With timeInSeconds at 7200,
// 7200999 ms gives 7200 and is refused, while 7201000 ms gives 7201 and passes. An empty list of
// validators accepts the event.
bool EventNotification::CheckConditions(Norvex::IEventModel &eventModel) const {
    return eventModel.IsActive() && eventModel.TimeLeft() / 1000 > timeInSeconds &&
           std::ranges::all_of(validators, [&](const auto &validator) { return validator->IsDataValid(&eventModel); });
}

std::optional<DateTime> EventNotification::GetEndTime(const DateTime &now) {
    return currentEventModel ? std::optional(now + TimeSpan::FromMilliseconds(double(currentEventModel->TimeLeft())))
                             : std::nullopt;
}

DateTime EventNotification::GetInitialQueueTime(const DateTime &now) {
    // The delay has to be computed before the event is forgotten, since EventBeforeEndNotification
    // reads the event in Delay.
    const DateTime time = now + TimeSpan::FromSeconds(Delay());
    currentEventModel = nullptr;
    return time;
}

// With 10000 seconds left and timeInSeconds at 3600, the reminder is due in 6400. CheckConditions
// has made sure that the result is above zero; without a chosen event it is 0.
int64_t EventBeforeEndNotification::Delay() const {
    return currentEventModel ? currentEventModel->TimeLeft() / 1000 - timeInSeconds : 0;
}

// --- Descriptions ---

void BaseLocalNotification::Describe(TypeDescription<BaseLocalNotification> type) {
    type.Base<BaseNotification>().Abstract();
}
void DelayNotification::Describe(TypeDescription<DelayNotification> type) {
    type.Base<BaseLocalNotification>().Fields<&DelayNotification::delayInSeconds>();
}
void EventNotification::Describe(TypeDescription<EventNotification> type) {
    type.Base<BaseLocalNotification>()
        .Fields<&EventNotification::timeInSeconds, &EventNotification::eventModelType,
                &EventNotification::validators>();
}
void EventBeforeEndNotification::Describe(TypeDescription<EventBeforeEndNotification> type) {
    type.Base<EventNotification>();
}
DESCRIBED_TYPE(DelayNotification, "Tarrowby.DelayNotification")
DESCRIBED_TYPE(EventNotification, "Tarrowby.EventNotification")
DESCRIBED_TYPE(EventBeforeEndNotification, "Tarrowby.EventBeforeEndNotification")

}
