/*
 * Derives the one state that the player sees from the event's own state, its remaining time and
 * the progress of its tasks. NewState only works the state out; CalculatePlayerFacingState
 * compares it with the last one and announces a change, so listeners can be called in the middle
 * of a read. The settings and the started flag belong to the model, while the last state, the
 * announced number of claims and the termination values are kept here.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialGemStandardizedEventLayer.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

IEventModel *DailySpecialGemStandardizedEventLayer::EventModel() const { return dailySpecials; }
void DailySpecialGemStandardizedEventLayer::SetEventModel(IEventModel *model) {
    dailySpecials = dynamic_cast<DailySpecialGemModel *>(model);
}

template <typename T>
T DailySpecialGemStandardizedEventLayer::Setting(std::string_view name) const {
    return dailySpecials ? dailySpecials->ConfigData<T>(name, T()) : T();
}
// The header only declares the template, but its inline getters use it with these three types. A
// setting of another type needs its own line here, or the program won't link.
template int32_t DailySpecialGemStandardizedEventLayer::Setting(std::string_view name) const;
template int64_t DailySpecialGemStandardizedEventLayer::Setting(std::string_view name) const;
template bool DailySpecialGemStandardizedEventLayer::Setting(std::string_view name) const;

// --- Player-facing state ---

bool DailySpecialGemStandardizedEventLayer::HasPendingRewardToClaim() const {
    return dailySpecials && dailySpecials->GetClaimableTaskCount() > 0;
}

std::optional<PlayerFacingStates> DailySpecialGemStandardizedEventLayer::NewState() const {
    using enum PlayerFacingStates;
    const PlayerFacingStates over = HasPendingRewardToClaim() ? CLAIM : END;
    // A missing model is treated as Rewarded, so the cases that use the model are reached only
    // when there is one.
    switch (dailySpecials ? dailySpecials->GemUserEvent()->State : GemUserEventState::Rewarded) {
    case GemUserEventState::Upcoming:
    case GemUserEventState::Ready:
    case GemUserEventState::AwaitingGroup:
        return LOCKED;
    case GemUserEventState::InProgress:
        // A claim comes before time and progress: with one of three tasks complete and unclaimed,
        // the state is CLAIM even if hours are left.
        if (over == CLAIM || dailySpecials->TimeLeft() <= 0)
            return over;
        // The order matters for an event without tasks, which passes both checks and so gets
        // START. END here means that all tasks are complete and claimed before the time is up.
        return dailySpecials->HasPlayerMadeNoProgress() ? START : dailySpecials->AllTaskCompleted() ? END : PROGRESS;
    case GemUserEventState::Completed:
        return over;
    case GemUserEventState::Rewarded:
        return END;
    }
    // Reached only for a value outside the cases above; the caller then keeps the last state.
    return std::nullopt;
}

void DailySpecialGemStandardizedEventLayer::CalculatePlayerFacingState() const {
    const PlayerFacingStates newState = NewState().value_or(state);
    const PlayerFacingStates previous = state;
    // CLAIM needs a model, so the pointer can be used here. The number of claims is compared
    // separately because the state alone would hide a change: when a second task is completed,
    // CLAIM stays CLAIM, but 1 becomes 2 and is announced.
    if (newState == PlayerFacingStates::CLAIM) {
        const int32_t claims = dailySpecials->GetClaimableTaskCount();
        if (std::exchange(announcedClaims, claims) != claims)
            Announce(newState);
    }
    if (newState != previous)
        Announce(newState);
}

void DailySpecialGemStandardizedEventLayer::Announce(PlayerFacingStates newState) const {
    // Stored before the signal is raised, so a listener that reads CurrentState gets the new state
    // and doesn't set off the same announcement again.
    state = newState;
    // Const functions call this while they read the state, so a cast is needed to raise the signal.
    const_cast<DailySpecialGemStandardizedEventLayer *>(this)->RaiseStateChanged();
}

bool DailySpecialGemStandardizedEventLayer::IsOnLowTime() const {
    if (!dailySpecials || dailySpecials->GemUserEvent()->State != GemUserEventState::InProgress)
        return false;
    const int64_t timeLeft = dailySpecials->TimeLeft();
    const int64_t duration = dailySpecials->Duration();
    // An event of 24 hours has a quarter of 6 hours, so the limit is 30 minutes; for one of a
    // single hour it is 15 minutes. Once the time is up, it no longer counts as low.
    return timeLeft > 0 && duration > 0 && timeLeft <= std::min(duration / 4, ThirtyMinutesInMilliseconds);
}

bool DailySpecialGemStandardizedEventLayer::MustPopOnActivate() const {
    // The state is read first, so this can raise StateChanged even when the setting is off.
    return CurrentState() == PlayerFacingStates::START && AutoPopupOnActivate();
}

// --- Beginning and end ---

bool DailySpecialGemStandardizedEventLayer::EventWasStarted() const {
    return dailySpecials && dailySpecials->GetStateData<bool>(EVENT_WAS_STARTED, false);
}

void DailySpecialGemStandardizedEventLayer::SetEventWasStarted(bool value) {
    if (dailySpecials)
        return dailySpecials->SetStateData(EVENT_WAS_STARTED, value);
    Services::GetLogger<DailySpecialGemStandardizedEventLayer>().Error(
        "DailySpecialGemStandardizedEventLayer could not persist EventWasStarted as model is not valid!");
}

void DailySpecialGemStandardizedEventLayer::StartEvent() {
    // Saved before the state is calculated, so listeners of a change already find the event
    // started.
    SetEventWasStarted(true);
    if (dailySpecials)
        CalculatePlayerFacingState();
}

void DailySpecialGemStandardizedEventLayer::TerminateEvent() {
    // The flag is set before anyone is told, so a repeated or nested call does nothing. It can
    // also be set from outside: after SetIsTerminated(true) this method announces nothing.
    if (std::exchange(isTerminated, true))
        return;
    RaiseTerminated();
    Services::Event()->Dispatch<GemModelTerminatedEvent>();
}

void DailySpecialGemStandardizedEventLayer::Describe(TypeDescription<DailySpecialGemStandardizedEventLayer> type) {
    type.Base<DataAsset>().Mark(StandardizedSettings());
}
DESCRIBED_TYPE(DailySpecialGemStandardizedEventLayer, "Tarrowby.DailySpecialGemStandardizedEventLayer")

}
