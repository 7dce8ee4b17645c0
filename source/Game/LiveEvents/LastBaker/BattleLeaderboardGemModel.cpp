/*
 * Runs a leaderboard event that puts players out step by step, from its start to the final reward.
 * ValidateAndStart finds the run in progress and remembers it, and Activate saves the run's ids in
 * the user event's state. Refresh uses those ids to fetch the run again, lets the orchestrator
 * evaluate the player's rank, and closes the event once nothing is left to claim or show. Score
 * updates take a shorter path: the coordinator reports a new total, and only the gain goes to the
 * orchestrator. The step and time calculations rest on leaderboardEvent, and fall back to neutral
 * values until that run is known.
 */
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemModel.h"

#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemOrchestratorComponent.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemPlayerComponents.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemRewardsComponent.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemTracking.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/TimeLeft.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

// --- Components ---

IEventModel *BattleLeaderboardGemComponent::EventModel() const { return model; }
// The cast gives null for any other kind of model, so components must check 'model' before they
// use it.
void BattleLeaderboardGemComponent::SetEventModel(IEventModel *newModel) {
    model = dynamic_cast<BattleLeaderboardGemModel *>(newModel);
}
void BattleLeaderboardGemComponent::Describe(TypeDescription<BattleLeaderboardGemComponent> type) {
    type.Base<DataAsset>().Abstract();
}
DESCRIBED_TYPE(BattleLeaderboardGemComponent, "Tarrowby.BattleLeaderboardGemComponent")

BattleLeaderboardGemOrchestratorComponent *BattleLeaderboardGemModel::Orchestrator() const {
    return GetComponent<BattleLeaderboardGemOrchestratorComponent>();
}
MultiplierWinStreakProgressCoordinator *BattleLeaderboardGemModel::Coordinator() const {
    return GetComponent<MultiplierWinStreakProgressCoordinator>();
}

// Without the component the state counts as LOCKED, which IsInStep takes to mean that no step is
// running for the player.
PlayerFacingStates BattleLeaderboardGemModel::CachedPlayerFacingState() const {
    const auto *state = GetComponent<BattleLeaderboardGemPlayerFacingStateComponent>();
    return state ? state->CurrentState() : PlayerFacingStates::LOCKED;
}
// An event without a rewards component has nothing to claim, so it can't hold up
// ShouldForceRewardNow.
bool BattleLeaderboardGemModel::HasUnclaimedRewardsNow() const {
    const auto *rewards = GetComponent<BattleLeaderboardGemRewardsComponent>();
    return rewards && rewards->HasClaimableNow();
}

// --- What designers set ---

std::string BattleLeaderboardGemModel::ConfigLeaderboardId() const {
    const std::string id = CustomData().OverrideLeaderboardId;
    return id.empty() ? "BattleLeaderboardGemModel" : id;
}
std::optional<std::string> BattleLeaderboardGemModel::ConfigSegment() const {
    const std::string segment = CustomData().OverrideSegment;
    return segment.empty() ? std::nullopt : std::optional(segment);
}

// --- Lifecycle ---

void BattleLeaderboardGemModel::Initialize(UserEvent userEvent) {
    AbstractGemModel::Initialize(std::move(userEvent));
    InitializeComponents();
}

void BattleLeaderboardGemModel::InitializeComponents() {
    // The flag is set by the same expression that tests it, so the setup runs once however often
    // this is called.
    if (std::exchange(initializedComponents, true))
        return;
    AbstractGemModel::InitializeComponents();
    InitializeMultiplierWinStreakProgressCoordinator();
}

// False means that the event can't start, and neither callback will be called. True only means
// that the leaderboards service has been asked; the result comes later through 'success' or
// 'fail'.
bool BattleLeaderboardGemModel::ValidateAndStart(StartSucceeded success, StartFailed fail) {
    const BattleLeaderboardGemCustomData customData = CustomData();
    TypedLogger().Info("BattleLeaderboardGemModel ValidateAndStart: customData: {0}", customData.ToString());

    // A missing progression manager counts as the wrong world, so an event that requires the
    // rainbow run doesn't start without it.
    const auto *progression = ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    if (customData.RainbowRunRequired && (!progression || progression->Type() != WorldType::RAINBOW_RUN))
        return false;
    if (customData.EliminationStepDurationMs < 1)
        return false;
    // Each step but the last eliminates players, so there must be one threshold fewer than steps.
    // A duration of 259200000 with steps of 86400000 gives 3 steps, and needs 2 thresholds. The
    // check for a duration below 1 has to come first, since this divides by it.
    const int64_t steps = Duration() / customData.EliminationStepDurationMs;
    if (int64_t(customData.EliminationRankThresholds.size()) != steps - 1) {
        TypedLogger().Error(
            "BattleLeaderboardGemModel ValidateAndStart failed due to invalid EliminationRankThresholds count!");
        return false;
    }

    // Runs when the service has found a run. With a StartDate of 5000 and steps of 1000, a player
    // can join up to and including 6000; from 6001 on, 'fail' is called without an exception.
    const auto start = [this, success, fail](const LeaderboardRun &run) {
        if (run.StartDate + EliminationStepDurationMs() < ServersTime::Now().UnixMilliseconds())
            return fail(*this, nullptr);
        // Must be stored before the client is asked to start, since Activate takes the run from
        // here.
        validateAndStartLeaderboardEvent = run;
        Client().Start(*this, success, fail);
    };
    const auto giveUp = [this, fail](const std::exception_ptr &error) {
        fail(*this,
             std::make_exception_ptr(Error("Uncommon case - BattleLeaderboardGemModel ValidateAndStart no inProgress "
                                           "LeaderboardEvent found for BattleLeaderboardGemModel, exception: " +
                                               MessageOf(error),
                                           error)));
    };
    ServiceRef<LeaderboardsServiceWrapper>()->GetInProgressLeaderboardEvent(ConfigLeaderboardId(), {this, start},
                                                                            {this, giveUp});
    return true;
}

void BattleLeaderboardGemModel::Activate() {
    AbstractGemModel::Activate();
    // Without a valid run nothing is written to the state, so the ids stay empty and no start is
    // tracked.
    if (!LeaderboardsServiceUtil::IsValid(validateAndStartLeaderboardEvent)) {
        TypedLogger().Error("BattleLeaderboardGemModel Activate: validateAndStartLeaderboardEventId is null or empty!");
        return;
    }
    const auto *stats = ServiceRef<User>()->GetComponent<Stats>();
    // Only a positive override replaces the player's real streak. With 0 or less the streak comes
    // from the stats, or is 0 if there are none.
    const int32_t override = ConfigData<int32_t>("startingWinStreakOverride", 0);
    SetStateData("currentWinStreak", override > 0 ? override : stats ? stats->CurrentWinStreak() : 0);
    // Saved in the state so that Refresh can ask for this same run later, when leaderboardEvent
    // may be empty again.
    SetStateData("leaderboardId", validateAndStartLeaderboardEvent.Id);
    SetStateData("leaderboardEventId", validateAndStartLeaderboardEvent.EventId);
    leaderboardEvent = validateAndStartLeaderboardEvent;

    // Tracking gets the model itself, so the state and the run above have to be filled in first.
    if (auto *tracking = GetComponent<BattleLeaderboardGemTracking>())
        tracking->TrackStart(*this);
    TrackProgress(0, ROUND_START);
}

// An exception_ptr can only be inspected by rethrowing it. The pointer must not be null, which
// std::rethrow_exception doesn't allow.
static bool IsRunGone(const std::exception_ptr &error) {
    try {
        std::rethrow_exception(error);
    } catch (const LeaderboardEventNotFound &) {
        return true;
    } catch (...) {
        return false;
    }
}

void BattleLeaderboardGemModel::Refresh() {
    AbstractGemModel::Refresh();
    // States are compared by their order: anything before InProgress has no run to fetch yet.
    if (GemUserEvent()->State < GemUserEventState::InProgress)
        return;
    // Done again on each refresh, since the user event's state and last observed score, on which
    // the subscription depends, may have changed.
    InitializeMultiplierWinStreakProgressCoordinator();

    const std::string id = LeaderboardId(), eventId = LeaderboardEventId();
    const auto evaluate = [this](const LeaderboardRun &run) {
        // Has to be read before the next line overwrites the run. It is true only if no valid run
        // was known until now.
        const bool isNews = !LeaderboardsServiceUtil::IsValid(leaderboardEvent);
        leaderboardEvent = run;
        RefreshAndEvaluateThenMaybeCleanup(isNews);
    };
    const auto giveUp = [this, id, eventId](const std::exception_ptr &error) {
        TypedLogger().Warn("Refresh: LeaderboardEvent with id: {0} eventId: {1} not found (likely pruned). with "
                           "exception: {2}",
                           id, eventId, MessageOf(error));
        // Cleans up only if the run is gone. After any other error it may still exist, and the player's prizes with it.
        if (IsRunGone(error))
            CleanUpIfDone();
    };
    ServiceRef<LeaderboardsServiceWrapper>()->GetLeaderboardEvent(id, eventId, {this, evaluate}, {this, giveUp});
}

// Expects leaderboardEvent to be set already. Both the timer and the evaluation read the run from
// the model.
void BattleLeaderboardGemModel::RefreshAndEvaluateThenMaybeCleanup(bool isNews) {
    BattleLeaderboardGemOrchestratorComponent *orchestrator = Orchestrator();
    if (!orchestrator)
        return;
    orchestrator->RefreshTimer();
    const auto evaluated = orchestrator->RefreshAndEvaluateNow();
    // The evaluation may finish after the model has gone, hence the check of 'self'. The event is
    // closed only after a successful evaluation, since that may still earn rewards which the
    // player has to claim first. After a failure the event stays open.
    evaluated->Then([self = Ref(this), isNews] {
        if (!self)
            return;
        // If the ranking was opened without a connection, it can show the other players now.
        if (isNews)
            self->Orchestrator()->RaiseRefreshTimerUpdated();
        if (self->ShouldForceRewardNow())
            self->ForceRewarded();
    });
    evaluated->Catch({this, [this](const std::exception_ptr &error) {
                          TypedLogger().Warn("RefreshAndEvaluateThenMaybeCleanup Fail! with message: {0}",
                                             MessageOf(error));
                      }});
}

void BattleLeaderboardGemModel::Dispose() {
    AbstractGemModel::Dispose();
    // After this, no score update or end of a step should reach a model that has been disposed of.
    if (auto *coordinator = Coordinator())
        coordinator->UnsubscribeFromScoreUpdates();
    TrackProgress(0, ROUND_END);
    if (auto *orchestrator = Orchestrator())
        orchestrator->StopTimer();
}

// --- Score ---

void BattleLeaderboardGemModel::InitializeMultiplierWinStreakProgressCoordinator() {
    MultiplierWinStreakProgressCoordinator *coordinator = Coordinator();
    if (!coordinator)
        return;
    // This runs at setup and again on each Refresh, so the earlier subscription is removed before
    // a new one is made. It also goes if the check below then decides against subscribing.
    coordinator->UnsubscribeFromScoreUpdates();
    const auto settings = ConfigData<Dictionary>("progressCoordinatorConfig", nullptr);
    coordinator->SetData(
        *CreateProgressCoordinatorDataContext(ProgressCoordinatorIds::MULTIPLIER_WIN_STREAK, settings));
    // The streak is counted even after the player is out.
    if (GemUserEvent()->State != GemUserEventState::InProgress && !Eliminated())
        return;
    // The coordinator has to start from the same number as coordinatorTotal, because gains are
    // calculated as the difference between the two. If both start at 40 and the next total is 55,
    // the gain is 15.
    coordinatorTotal = int32_t(LastObservedScore());
    coordinator->SubscribeToScoreUpdates(coordinatorTotal,
                                         Delegate(this, &BattleLeaderboardGemModel::OnScoreUpdateCallback));
}

void BattleLeaderboardGemModel::OnScoreUpdateCallback(int32_t newTotal) {
    // The stored total moves on even if the gain is then dropped because the player is out.
    // Otherwise a later update would count the same points again.
    const int32_t scoreGain = newTotal - std::exchange(coordinatorTotal, newTotal);
    BattleLeaderboardGemOrchestratorComponent *orchestrator = Orchestrator();
    if (Eliminated() || !orchestrator)
        return;
    const auto evaluated = orchestrator->RefreshAndEvaluateWithScoreNow(scoreGain);
    // Progress is tracked only once the evaluation has succeeded, so that the record is made from
    // the refreshed state.
    evaluated->Then([self = Ref(this), scoreGain] {
        if (self)
            self->TrackProgress(scoreGain, SCORE_UPDATE);
    });
    evaluated->Catch({this, [this](const std::exception_ptr &error) {
                          TypedLogger().Warn("OnScoreUpdateCallback Fail! with message: {0}", MessageOf(error));
                      }});
}

void BattleLeaderboardGemModel::TrackProgress(int32_t scoreGain, std::string_view action) {
    if (auto *tracking = GetComponent<BattleLeaderboardGemTracking>())
        tracking->TrackProgress(*this, scoreGain, action);
}

// --- Steps ---

int32_t BattleLeaderboardGemModel::StepsUntil(int64_t time) const {
    // A step below 1 would make the division meaningless, so it gives 0, as an unknown run does.
    const int64_t step = EliminationStepDurationMs();
    if (step < 1 || !LeaderboardsServiceUtil::IsValid(leaderboardEvent))
        return 0;
    // Rounds down rather than towards zero, which matters before the run begins. With a StartDate
    // of 5000 and steps of 1000, a time of 7500 gives 2, and 4500 gives -1, where a plain cast
    // would give 0.
    return int32_t(std::floor(double(time - leaderboardEvent.StartDate) / double(step)));
}

// Steps are counted from 0. The number isn't capped, so it rises above LastStep once the run is
// over.
int32_t BattleLeaderboardGemModel::CurrentStep() const { return StepsUntil(ServersTime::Now().UnixMilliseconds()); }
// Looks one step back in time. With a start of 5000 and steps of 1000, 5400 gives -1, since no
// step has ended, and 6400 gives 0.
int32_t BattleLeaderboardGemModel::CurrentEliminationStep() const {
    return StepsUntil(ServersTime::Now().UnixMilliseconds() - EliminationStepDurationMs());
}
// For a run from 5000 to 8000 with steps of 1000 this is 2, the third step. A run shorter than one
// step still has step 0.
int32_t BattleLeaderboardGemModel::LastStep() const {
    return std::max(0, StepsUntil(leaderboardEvent.EndDate - EliminationStepDurationMs()));
}
// For the same run from 5000 to 8000 this is 1. A run of a single step gives -1: it eliminates
// nobody.
int32_t BattleLeaderboardGemModel::LastEliminationStep() const {
    return StepsUntil(leaderboardEvent.EndDate - 2 * EliminationStepDurationMs());
}
bool BattleLeaderboardGemModel::IsLastStep() const {
    // The run must be checked first: while it is unknown, both step numbers are 0 and would seem
    // to match.
    return LeaderboardsServiceUtil::IsValid(leaderboardEvent) && CurrentStep() == LastStep();
}

// The end of the current step minus the present time. With a start of 5000, steps of 1000 and a
// time of 7300, step 2 ends at 8000, so 700 is left. Before the run begins the step is -1, and the
// result is the time until the beginning.
int64_t BattleLeaderboardGemModel::CurrentStepTimeLeft() const {
    const int64_t current = CurrentStep();
    if (!LeaderboardsServiceUtil::IsValid(leaderboardEvent) || current > LastStep())
        return 0;
    return leaderboardEvent.StartDate + EliminationStepDurationMs() * (current + 1) -
           ServersTime::Now().UnixMilliseconds();
}

// Falls back on the event's own time if the run is unknown. This lets CleanUpIfDone close an event
// whose run no longer exists.
int64_t BattleLeaderboardGemModel::LeaderboardEventTimeLeft() const {
    return LeaderboardsServiceUtil::IsValid(leaderboardEvent) ? MillisecondsLeft(leaderboardEvent.EndDate) : TimeLeft();
}

// Whether the player is still in, and a step is running. False while the run isn't known, such as without a connection.
bool BattleLeaderboardGemModel::IsInStep() const {
    return !Eliminated() && CachedPlayerFacingState() != PlayerFacingStates::LOCKED && CurrentStepTimeLeft() > 0;
}

// During a step, the time left is judged against the step's length; otherwise against the length
// of the whole event.
bool BattleLeaderboardGemModel::IsOnLowTime() const {
    return IsInStep() ? ILowTimeProvider::IsOnLowTime(CurrentStepTimeLeft(), EliminationStepDurationMs())
                      : ILowTimeProvider::IsOnLowTime(TimeLeft(), Duration());
}

std::string BattleLeaderboardGemModel::TranslatedTitle() const {
    return Services::Translation()->Translate("battleLeaderboard_title");
}

// --- End of the event ---

void BattleLeaderboardGemModel::TryMarkFinalRewardsEvaluated() {
    if (LeaderboardEventTimeLeft() < 1)
        SetStateData("finalRewardsEvaluated", true);
}

void BattleLeaderboardGemModel::TryAcknowledgeFinalPresentation() {
    // A presentation forced by a developer must not mark the real one as seen.
    if (LeaderboardEventTimeLeft() < 1 && !HasDebugPresentationState())
        SetStateData("finalAcknowledged", true);
}

// All of this must hold before the event may be closed, or the player could lose a prize or miss
// the final presentation. FinalAcknowledged is true by default, so it holds the event back only if
// false has been stored.
bool BattleLeaderboardGemModel::ShouldForceRewardNow() const {
    return IsRunning() && !HasUnclaimedRewardsNow() && LeaderboardEventTimeLeft() <= 0 && FinalRewardsEvaluated() &&
           FinalAcknowledged();
}

// The mark has to come first, since ShouldForceRewardNow requires it. Before the end of the time
// it isn't set, and the event stays open.
void BattleLeaderboardGemModel::CleanUpIfDone() {
    TryMarkFinalRewardsEvaluated();
    if (ShouldForceRewardNow())
        ForceRewarded();
}

// 'force' skips every check, including the one for unclaimed rewards.
void BattleLeaderboardGemModel::HandleRewarded(bool force) {
    if (force || ShouldForceRewardNow())
        ForceRewarded();
}

void BattleLeaderboardGemModel::ForceRewarded() {
    // The managers are refreshed only after the client has succeeded. A failure is just logged and
    // changes no state here, so a later Refresh or HandleRewarded can try again.
    const auto follow = [] {
        if (const ServiceRef<IEventModelInstanceManager> models; models)
            models->RefreshEventModelInstanceManagers();
    };
    Client().ForceRewarded(*this, follow,
                           {this, [this] { TypedLogger().Error("BattleLeaderboardGemModel OnForceRewardedFail"); }});
}

void BattleLeaderboardGemModel::Describe(TypeDescription<BattleLeaderboardGemModel> type) {
    // The names must match those that ConfigData is asked for in this class.
    type.Base<AbstractGemModel>().Mark(EventSettings()
                                           .Reads<BattleLeaderboardGemCustomData>()
                                           .Has<int32_t>("startingWinStreakOverride")
                                           .Has<Dictionary>("progressCoordinatorConfig", ProgressCoordinatorSettings())
                                           .Has<int64_t>("eliminationStepDurationMs"));
}
DESCRIBED_TYPE(BattleLeaderboardGemModel, "Tarrowby.BattleLeaderboardGemModel")

}
