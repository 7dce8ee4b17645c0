/*
 * Shows the time an event has left, as a text and a look that are refreshed every second. Follow
 * sets the model, joins or leaves the ticker and refreshes at once, so that no old time stays
 * until the first tick.
 */
#include "Game/EventKit/Level/EventCountdown.h"

#include "Engine/LiveEvents/ILowTimeProvider.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void EventCountdown::Follow(Norvex::IEventModel *newModel) {
    model = newModel;
    Norvex::SecondTicker::Follow({this, &EventCountdown::OnSecond}, bool(model));
    if (model)
        OnSecond();
}

void EventCountdown::OnSecond() {
    // The model can be null by the time of a tick; following null then ends the ticks.
    if (!model)
        return Follow(nullptr);
    const int64_t timeLeft = model->TimeLeft();
    const auto *lowTime = model->Find<Norvex::ILowTimeProvider>();
    // The end is checked first, so with 0 milliseconds left the look is "ended" even if the event
    // still reports low time. Events without a low time provider go straight from "running" to
    // "ended".
    looks->Show(timeLeft <= 0 ? "ended" : lowTime && lowTime->IsOnLowTime() ? "low" : "running");
    timeText->SetText(Norvex::TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft));
}

void EventCountdown::Describe(TypeDescription<EventCountdown> type) {
    type.Base<Component>().Fields<&EventCountdown::timeText, &EventCountdown::looks>();
}
DESCRIBED_TYPE(EventCountdown, "Tarrowby.EventCountdown")

}
