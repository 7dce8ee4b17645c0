/*
 * Holds what small event games share: how long they stay active, what their badge is told, and how
 * they are closed and paid. A coordinator reports running totals, which CountGains turns into
 * single gains. OnTimerComplete completes an event that is still in progress, while CloseAndPay
 * closes it together with its prizes and blocks further calls until the answer arrives.
 */
#include "Game/EventKit/Gem/SmallGameGemModel.h"

#include "Game/EventKit/Coordinators/IProgressCoordinatorComponent.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"

namespace Tarrowby {

using namespace Norvex;

// After its end, the event stays active for three more days, and then as long as the player has something left in it.
// For a player who has neither opened it nor won anything for it, it is over at once.
bool SmallGameGemModel::IsActive() const {
    static constexpr int64_t toldFor = 3 * 86'400'000;
    const auto &end = GemUserEvent()->EndsAt;
    if (!AbstractGemModel::IsActive())
        return false;
    // An event without an end date gets no further test, nor does one that is still running.
    if (!end || HasTimeLeft())
        return true;
    // For example, if the event ends on day 10, a player who took part keeps it until day 13 in
    // any case, and after that only while HasSomethingLeft is true.
    const bool hasTakenPart = !InStartState() || GetStateData<bool>(PLAYED, false);
    return hasTakenPart &&
           (LastHeardTime::MillisecondsLeft(end->UnixMilliseconds() + toldFor) > 0 || HasSomethingLeft());
}

int32_t SmallGameGemModel::GetLastProgress(bool clear) {
    // With clear, the gain is handed out once: a second call returns 0 until SetLastProgress sets
    // a new one.
    return clear ? std::exchange(lastScoreDelta, 0) : lastScoreDelta;
}

void SmallGameGemModel::OnTimerComplete() {
    if (GemUserEvent()->State != GemUserEventState::InProgress)
        return;
    const Action tell(this, &SmallGameGemModel::TellBadge);
    Client().Complete(*this, tell, tell);
}

bool SmallGameGemModel::IsInvitationDue() const {
    const PlayerFacingStates state = CurrentState();
    return IsActive() && (state == PlayerFacingStates::START || state == PlayerFacingStates::PROGRESS) &&
           !GetStateData<bool>(START_POPUP_SEEN, false);
}

// The two flags are checked separately, since a player may have left the start state by playing
// levels before he sees the popup. The badge is told only if this call ends the start state.
void SmallGameGemModel::StartPopupShown() {
    if (!GetStateData<bool>(START_POPUP_SEEN, false))
        SetStateData(START_POPUP_SEEN, true);
    if (!InStartState())
        return;
    SetInStartState(false);
    TellBadge();
}

void SmallGameGemModel::CountGains(IProgressCoordinatorComponent &coordinator, Delegate<void(int32_t gain)> onGain) {
    // The earlier subscriber goes first, and counting restarts at 0. If the coordinator then
    // reports totals of 5 and 12, onGain gets 5 and 7. A falling total gives a negative gain,
    // which SetLastProgress would turn into 0.
    coordinator.UnsubscribeFromScoreUpdates();
    lastTotal = 0;
    coordinator.SubscribeToScoreUpdates(
        lastTotal, {this, [this, onGain](int32_t total) { onGain(total - std::exchange(lastTotal, total)); }});
}

// --- Guides ---

bool SmallGameGemModel::HasSeenGuide(const std::string &tutorial) {
    const ServiceRef<User> user;
    return !user || user->Tutorials().HasCompleted(tutorial);
}

void SmallGameGemModel::MarkGuide(const std::string &tutorial, bool isSeen) {
    const ServiceRef<User> user;
    if (!user)
        return;
    user->Tutorials().SetCompleted(tutorial, isSeen);
    user->ApplyChanges();
}

// --- The event's end ---

void SmallGameGemModel::CloseAndPay(const std::vector<OwedPrize> &prizes, Delegate<void(bool isClosed)> onComplete) {
    // A call made while another is pending is dropped, and its onComplete is never called.
    if (std::exchange(completing, true))
        return;
    // The event's model may be removed before the server has answered.
    const Ref<SmallGameGemModel> game(this);
    // The flag is cleared before onComplete, so the callback no longer finds the event closing.
    // onComplete runs even if the model is gone, so it must not rely on the model.
    const auto onClosed = [game, onComplete] {
        if (game)
            game->completing = false;
        onComplete(true);
        if (game)
            game->TellBadge();
        if (const ServiceRef<IEventModelInstanceManager> events; events)
            events->RefreshEventModelInstanceManagers();
    };
    // The state is captured before the request and put back before onComplete, so the callback
    // sees the event as it was.
    const auto onRefused = [game, onComplete, before = GemUserEvent()->State] {
        if (game) {
            game->completing = false;
            game->GemUserEvent()->State = before;
        }
        onComplete(false);
    };
    Client().CloseAndPay(*this, prizes, onClosed, onRefused);
}

void SmallGameGemModel::Describe(TypeDescription<SmallGameGemModel> type) { type.Base<AbstractGemModel>().Abstract(); }
DESCRIBED_TYPE(SmallGameGemModel, "Tarrowby.SmallGameGemModel")

}
