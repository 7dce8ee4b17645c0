/*
 * Drives a competition that the player joins and whose prize he claims himself. SetEventModel
 * binds the layer to a model, its saved state and its settings. After that, the methods and bus
 * handlers change the saved flags and call CheckStateChange, which derives the player's state anew
 * and announces it if it differs. A routine waits for the event's end and then forces a check, so
 * that the prize can turn up.
 */
#include "Game/EventKit/Pvp/StandardizedPvpEventLayer.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Pvp/BasePVPTracking.h"
#include "Game/EventKit/Pvp/PvpTerminationControl.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void StandardizedPvpConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .ReadDefaulted("levelsToTerminate", levelsToTerminate, 2)
        .ReadDefaulted("timeToTerminateMax", timeToTerminateMax, 604'800'000)
        .ReadDefaulted("timeToTerminateInPlay", timeToTerminateInPlay, 600'000)
        .ReadDefaulted("autoPopOnActivate", autoPopOnActivate, false)
        .ReadDefaulted("autoPopOnDeactivate", autoPopOnDeactivate, false);
}

// Constructor and destructor are defined here because the unique_ptr member needs the complete
// PvpTerminationControl, which the header only declares.
StandardizedPvpEventLayer::StandardizedPvpEventLayer() = default;
// The routine reads members through "this", so it has to stop before they go.
StandardizedPvpEventLayer::~StandardizedPvpEventLayer() { checkRewardOnExpireRoutine.Stop(); }

void StandardizedPvpEventLayer::SetEventModel(IEventModel *model) {
    using Self = StandardizedPvpEventLayer;
    basicPvpModel = dynamic_cast<BasicPVPModel *>(model);
    // The control holds references to the old model and state, so it goes before they are
    // replaced.
    terminationControl.reset();
    if (!basicPvpModel)
        return;
    state = dynamic_cast<StandardizedBasePvpState *>(basicPvpModel->State());
    // Without this, binding a second model would leave each handler registered twice.
    handlers.Remove();
    handlers.Add<StandardizedPvpFinalCalledClaimSuccessfully>(this, &Self::OnFinalClaimCalled);
    handlers.Add<PVPControllerGetGroupComplete>(this, &Self::OnGroupComplete);
    handlers.Add<PVPControllerGetGroupFailed>(this, &Self::OnGroupFailed);
    config = {};
    config.FromObject(basicPvpModel->ConfigTree());
    if (state) {
        terminationControl = std::make_unique<PvpTerminationControl>(*basicPvpModel, config, *state, this);
        terminationControl->CheckTermination();
    }
    checkRewardOnExpireRoutine.Stop();
    // An event that is already over gets no routine. Without an event, the routine's condition
    // holds from the start, so it goes on to ForceCheck without waiting for an end.
    if (const IPVPEvent *event = basicPvpModel->PvpEvent(); !event || !event->IsExpired())
        checkRewardOnExpireRoutine = Services::Async()->StartRoutine(CheckRewardOnExpire());
    // Set directly rather than through CheckStateChange: binding a model reports to tracking but
    // raises no state change.
    currentState = CalculateState();
    DispatchTaskUpdate();
}

Routine StandardizedPvpEventLayer::CheckRewardOnExpire() {
    // Waits by the clock, since frames stand still while the device sleeps.
    co_await WaitUntil([this] { return !basicPvpModel->PvpEvent() || basicPvpModel->PvpEvent()->IsExpired(); });
    ServiceRef<IPVPController>()->ForceCheck();
}

// --- State ---

PlayerFacingStates StandardizedPvpEventLayer::CalculateState() const {
    using enum PlayerFacingStates;
    const IPVPEvent *event = basicPvpModel ? basicPvpModel->PvpEvent() : nullptr;
    // These cases come before the prize, so a terminated event, or one that ended before the
    // player joined, is END even if a prize is pending.
    if (!event || !state || state->IsTerminated() || (event->IsExpired() && !state->EventWasStarted()))
        return END;
    if (HasFinalRewardPendingClaim())
        return CLAIM;
    if (!state->EventWasStarted())
        return START;
    // A joined event that has expired stays in PROGRESS until OnFinalClaimCalled has noted the
    // claim call; only then is it END. If a prize turns up in between, CLAIM above takes
    // precedence.
    return event->IsExpired() && state->HasCalledClaimOnceAfterExpire() ? END : PROGRESS;
}

void StandardizedPvpEventLayer::CheckStateChange() {
    const PlayerFacingStates newState = CalculateState();
    // The new state is stored before anyone is told, so listeners that ask for CurrentState see
    // it, and a nested call with the same result ends here.
    if (std::exchange(currentState, newState) == newState)
        return;
    DispatchTaskUpdate();
    RaiseStateChanged();
}

void StandardizedPvpEventLayer::DispatchTaskUpdate() {
    if (auto *tracking = basicPvpModel ? basicPvpModel->GetComponent<BasePVPTracking>() : nullptr)
        tracking->Progress(*basicPvpModel);
}

void StandardizedPvpEventLayer::StartEvent() {
    if (!state)
        return;
    // Set before the dispatch, since the handlers for the answer clear it; setting it afterwards
    // could undo an answer that came at once.
    isStarting = true;
    state->SetHasRequestedToStart(true);
    ServiceRef<User>()->ApplyChanges();
    PVPControllerGetGroup getGroup;
    getGroup.eventId = basicPvpModel->Id();
    Services::Event()->Dispatch(getGroup);
}

void StandardizedPvpEventLayer::OnGroupComplete(PVPControllerGetGroupComplete &event) {
    if (!basicPvpModel || event.EventId != basicPvpModel->Id())
        return;
    isStarting = false;
    // CalculateState reads this flag, so it must be set before the check below, which can then
    // move from START to PROGRESS.
    if (state)
        state->SetEventWasStarted(true);
    CheckStateChange();
}

void StandardizedPvpEventLayer::OnGroupFailed(PVPControllerGetGroupFailed &event) {
    // Only the waiting ends. EventWasStarted stays as it was, so a player who hadn't joined still
    // hasn't.
    if (basicPvpModel && event.EventId == basicPvpModel->Id())
        isStarting = false;
}

void StandardizedPvpEventLayer::OnFinalClaimCalled(StandardizedPvpFinalCalledClaimSuccessfully &event) {
    if (!basicPvpModel || event.EventId != basicPvpModel->Id())
        return;
    // A claim call during the event doesn't count as the final one. An event that is gone is
    // treated as expired.
    if (const IPVPEvent *pvpEvent = basicPvpModel->PvpEvent(); state && (!pvpEvent || pvpEvent->IsExpired()))
        state->SetHasCalledClaimOnceAfterExpire(true);
    CheckStateChange();
}

void StandardizedPvpEventLayer::TerminateEvent() {
    if (!state || state->IsTerminated())
        return;
    // Saved first, so the state is already END when listeners hear of the termination. The check
    // above keeps a second call from raising it again.
    state->SetIsTerminated(true);
    CheckStateChange();
    RaiseTerminated();
}

// --- Popups and warnings ---

bool StandardizedPvpEventLayer::MustPopOnActivate() const {
    const bool isRunning = currentState == PlayerFacingStates::START || currentState == PlayerFacingStates::PROGRESS;
    // The time is tested too because PROGRESS also covers an expired event that still awaits its
    // final claim.
    return isRunning && basicPvpModel->TimeLeft() > 0 && config.AutoPopupOnActivate() && !state->IsKnown();
}

void StandardizedPvpEventLayer::MarkAsKnown() {
    if (!state || state->IsKnown())
        return;
    state->SetIsKnown(true);
    ServiceRef<User>()->ApplyChanges();
}

bool StandardizedPvpEventLayer::MustPopOnDeactivate() const {
    const IPVPEvent *event = basicPvpModel ? basicPvpModel->PvpEvent() : nullptr;
    if (!event || !event->IsExpired())
        return false;
    // A pending prize opens the popup whatever AutoPopupOnDeactivate says; that setting governs
    // only the END popup below.
    if (currentState == PlayerFacingStates::CLAIM)
        return HasFinalRewardPendingClaim();
    // A player who never took part isn't told of the end.
    return currentState == PlayerFacingStates::END && config.AutoPopupOnDeactivate() && state &&
           state->EventWasStarted() && state->PendingAutoPopOnEndState();
}

bool StandardizedPvpEventLayer::IsOnLowTime() const {
    const IPVPEvent *event = basicPvpModel ? basicPvpModel->PvpEvent() : nullptr;
    if (!event)
        return false;
    // An event of one hour is low on time for its last 15 minutes; one of eight hours would have a
    // quarter of two hours, which is capped at 30 minutes.
    const auto quarter = int64_t(float(event->EndTime() - event->StartTime()) * 0.25f);
    return basicPvpModel->TimeLeft() <= std::min(quarter, ThirtyMinutesInMilliseconds);
}

// --- The prize ---

const FinalReward *StandardizedPvpEventLayer::OwnFinalReward() const {
    IPVPGroup *group = basicPvpModel ? basicPvpModel->PvpGroup() : nullptr;
    return group ? group->FinalRewards().Find(PVPGroup::UserId()) : nullptr;
}

bool StandardizedPvpEventLayer::HasFinalRewardPendingClaim() const {
    const FinalReward *reward = OwnFinalReward();
    // An empty reward doesn't count, so a player who won nothing isn't held in CLAIM.
    return reward && !reward->Rewards().empty() && reward->ackedAt < 1 && !claimedPendingFinalReward;
}

bool StandardizedPvpEventLayer::ClaimFinalReward() {
    // Kept for the return value, since a successful claim makes the prize no longer pending. The
    // result is also true if granting threw.
    const bool isPending = HasFinalRewardPendingClaim();
    if (isPending) {
        try {
            basicPvpModel->GrantFinalReward(OwnFinalReward(), true, false);
            // Reached only if granting didn't throw; after a failure there, the prize stays
            // pending and can be claimed again.
            claimedPendingFinalReward = true;
            // A player who claims the prize knows of the end, so the popup that announces it needn't open any more.
            if (state) {
                state->SetPendingAutoPopOnEndState(false);
                ServiceRef<User>()->ApplyChanges();
            }
        } catch (...) {
            CaughtExceptionLogger::Error<StandardizedPvpEventLayer>();
        }
    }
    CheckStateChange();
    return isPending;
}

void StandardizedPvpEventLayer::Describe(TypeDescription<StandardizedPvpEventLayer> type) {
    type.Base<DataAsset>().Mark(StandardizedSettings());
}
DESCRIBED_TYPE(StandardizedPvpEventLayer, "Tarrowby.StandardizedPvpEventLayer")

}
