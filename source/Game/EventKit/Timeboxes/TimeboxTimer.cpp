/*
 * Keeps a label showing the time left in one timebox, found by eventName. Start and update events,
 * and the end of the app's initialization, lead to a fresh lookup; an active timebox then has the
 * label rewritten by SecondTicker, an inactive one stops that.
 */
#include "Game/EventKit/Timeboxes/TimeboxTimer.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void TimeboxTimer::OnCreated() {
    Services::Event()->AddEventHandler<TimeboxEventStartedEvent>(this, &TimeboxTimer::OnTimeboxChanged);
    Services::Event()->AddEventHandler<TimeboxEventUpdatedEvent>(this, &TimeboxTimer::OnTimeboxChanged);
    Services::Blockade()->WhenNotBlocked(BlockadeType::AppInitialized, Delegate(this, &TimeboxTimer::CheckForEvent));
}

void TimeboxTimer::CheckForEvent() {
    state = ServiceRef<ITimeboxService>()->GetEvent(eventName);
    // The timebox may be null, as before it begins. The ticker is then left too, even if it was
    // never followed.
    if (state && state->IsActive())
        StartTimer();
    else
        SecondTicker::Leave({this, &TimeboxTimer::OnSecond});
}

void TimeboxTimer::StartTimer() {
    if (!timer)
        return;
    // Fills the label now instead of at the first tick.
    UpdateLabel();
    SecondTicker::Follow({this, &TimeboxTimer::OnSecond});
}

void TimeboxTimer::UpdateLabel() {
    timer->SetText(TimeFormat::SecondsToHumanReadable(state ? state->TimeLeft() : 0, TimePrecision::Days));
}

void TimeboxTimer::OnSecond() {
    // A tick while the component is disabled changes nothing. The next one after it is enabled
    // catches up, as the time left is read afresh.
    if (IsActiveAndEnabled())
        UpdateLabel();
}

void TimeboxTimer::OnTimeboxChanged(AbstractTimeboxEventEvent &event) {
    if (event.Model && event.Model->Id() == eventName)
        CheckForEvent();
}

void TimeboxTimer::Describe(TypeDescription<TimeboxTimer> type) {
    type.Base<Component>().Fields<&TimeboxTimer::eventName, &TimeboxTimer::timer>();
}
DESCRIBED_TYPE(TimeboxTimer, "Tarrowby.TimeboxTimer")

}
