/*
 * Keeps a currency's temporary mode in step with its timebox. Bind and the started and updated
 * events lead to Follow, which stores the timebox, switches the ticks on or off and reads who
 * granted the time. The time left is worked out from the stored end at each call, so the ticks
 * only wake listeners and count nothing.
 */
#include "Game/Player/Wallet/TimedModifier.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/EventRecords/Timebox.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

DefaultTimedModifier::DefaultTimedModifier(std::string_view eventType, Norvex::Observable &target)
    : eventType(eventType), target(target) {
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::TimeboxEventStartedEvent>(this, &DefaultTimedModifier::OnEventStartedOrUpdated);
    events->AddEventHandler<Norvex::TimeboxEventUpdatedEvent>(this, &DefaultTimedModifier::OnEventStartedOrUpdated);
    events->AddEventHandler<Norvex::TimeboxEventFinishedEvent>(this, &DefaultTimedModifier::OnEventFinished);
    // Both ways into a level record whether the mode runs at that moment. Each new request
    // overwrites the last answer.
    events->AddEventHandler<LoadLevel>(this, &DefaultTimedModifier::OnLevelAskedFor);
    events->AddEventHandler<RestartLevel>(this, &DefaultTimedModifier::OnLevelAskedFor);
}

// With 3 seconds left at the request and 5 seconds of loading, Active() is false but
// ranBeforeLevel still counts. A mode that began after the request counts through Active().
bool DefaultTimedModifier::CountsForNewLevel(const ITimedModifiable &currency) {
    const DefaultTimedModifier *modifier = currency.TimedModifier();
    return modifier && (modifier->Active() || modifier->ranBeforeLevel);
}

int64_t DefaultTimedModifier::TimeLeft() const {
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    // An end of 1000 gives 60 at 940 and 0 at 1005, never a negative number.
    return currentEvent ? std::max(currentEvent->EndTime(), now) - now : 0;
}

void DefaultTimedModifier::Bind(const Timebox &timeboxes) { Follow(timeboxes.Get(eventType)); }

void DefaultTimedModifier::Follow(const Norvex::ITimeboxService::Timebox &model) {
    currentEvent = model;
    const bool isActive = model->IsActive();
    SetTicking(isActive);
    // Cleared when the timebox isn't active, so that the giver of an earlier run isn't reported.
    activationHistory =
        isActive ? Norvex::UntypedDictionaryHelper::TryGet<std::string>(model->Data(), HISTORY) : std::nullopt;
}

void DefaultTimedModifier::SetTicking(bool ticks) {
    isTicking = ticks;
    Norvex::SecondTicker::Follow({this, &DefaultTimedModifier::OnSecond}, ticks);
}

void DefaultTimedModifier::OnEventStartedOrUpdated(Norvex::AbstractTimeboxEventEvent &event) {
    if (event.Model->Id() != eventType)
        return;
    // Must be read before Follow, which overwrites isTicking. A mode that this update ends thus
    // still gets its last notification.
    const bool wasTicking = isTicking;
    Follow(event.Model);
    // The event also comes for timers that don't run, whenever the backend has changed the state.
    if (wasTicking || isTicking)
        target.NotifyListeners();
}

void DefaultTimedModifier::OnEventFinished(Norvex::AbstractTimeboxEventEvent &event) {
    if (event.Model->Id() != eventType)
        return;
    // currentEvent stays, so TimeLeft goes on using its end time.
    SetTicking(false);
    target.NotifyListeners();
    if (eventType == UnlimitedRewardsType::UNLIMITED_LIVES)
        Services::GetLogger<DefaultTimedModifier>().Info("UL ended");
}

void DefaultTimedModifier::OnSecond() {
    // A tick after the time has run out is silent. OnEventFinished tells the listeners about the
    // end.
    if (Active())
        target.NotifyListeners();
}

void DefaultTimedModifier::Describe(TypeDescription<DefaultTimedModifier>) {}
DESCRIBED_TYPE(DefaultTimedModifier, "Tarrowby.DefaultTimedModifier")

bool ITimedModifiable::IsTimeModifierActive() const { return ModifierTimeLeft() > 0; }

// A currency without a modifier counts as one whose mode isn't running.
int64_t ITimedModifiable::ModifierTimeLeft() const { return TimedModifier() ? TimedModifier()->TimeLeft() : 0; }

std::optional<std::string> ITimedModifiable::TimedModifierActivationHistory() const {
    return TimedModifier() ? TimedModifier()->ActivationHistory() : std::nullopt;
}

}
