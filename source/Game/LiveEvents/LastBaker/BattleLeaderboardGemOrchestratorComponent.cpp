/*
 * Keeps the player's rank, score and rewards in step with the leaderboards service. Each
 * evaluation first sends points that are still kept on the device, reads the player's entry again,
 * and only then passes the snapshot to the player, elimination, rewards and state components. The
 * score component records which points are unsent and which were sent without a known answer, so
 * that a lost answer neither loses points nor counts them twice. Timers, new scores and requests
 * for pages of the ranking all lead to this same flow. Work goes on in futures, so callbacks check
 * that the component and its model still exist.
 */
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemOrchestratorComponent.h"

#include "Game/Accounts/ServerTimeService.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemEliminationComponent.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemModel.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemPlayerComponents.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemRewardsComponent.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "CommonSdk/Collections/StorageDictionary.h"
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "LeaderboardsSdk/LeaderboardsService.h"

#include <sstream>

namespace Tarrowby {

using namespace Norvex;
using Kelvane::CommonSdk::FuturePtr;
using Kelvane::CommonSdk::IExecutor;
using Kelvane::CommonSdk::SettableFuturePtr;
using Kelvane::LeaderboardsSdk::LeaderboardEntry;
using Kelvane::LeaderboardsSdk::LeaderboardsService;
using Kelvane::LeaderboardsSdk::RankLeaderboard;

static IExecutor &MainExecutor() { return *Kelvane::CommonSdk::CommonInjector::Create()->Executor().Value(); }

// --- When a step ends ---

void BattleLeaderboardGemOrchestratorComponent::RefreshTimer() {
    // The old routine is stopped first, so that only one waits at a time. If no time is left or
    // the run is unknown, none is started.
    StopTimer();
    const int64_t left = model ? model->CurrentStepTimeLeft() : 0;
    // Waits one second beyond the end of the step. With 700 ms left it wakes after 1700 ms, when
    // CurrentEliminationStep already names the step that has just ended.
    if (left > 0)
        refreshTimerRoutine = Services::Async()->StartRoutine(
            WaitForEndOfStep(Ref(this), ServersTime::Now() + TimeSpan::FromMilliseconds(left + 1000)));
}

// Waits until a point in time, not for a number of seconds, since the device may sleep meanwhile.
Routine BattleLeaderboardGemOrchestratorComponent::WaitForEndOfStep(Ref<BattleLeaderboardGemOrchestratorComponent> self,
                                                                    DateTime end) {
    co_await WaitUntil([end] { return ServersTime::Now() >= end; });
    // The component may have gone during the wait.
    if (self)
        self->OnRefreshTimer();
}

void BattleLeaderboardGemOrchestratorComponent::OnRefreshTimer() {
    // Listeners are told only after a successful evaluation, so that they find the new state.
    RefreshAndEvaluateNow()->Then([self = Ref(this)] {
        if (self)
            self->RaiseRefreshTimerUpdated();
    });
}

// --- The player's rank and score ---

std::exception_ptr BattleLeaderboardGemOrchestratorComponent::Obstacle(std::string_view operation) const {
    // Returns null if nothing is in the way. Callers rely on this check before they use 'model'.
    if (!model)
        return std::make_exception_ptr(Error(Format("{0} model is null or invalid", operation)));
    // If the device's clock is off, or the servers haven't told their time yet, it isn't known which step runs.
    const int64_t serverTime = ServiceRef<ServerTimeService>()->GetServerTimestamp();
    // Both times are in seconds. The absolute value catches a clock that is ahead as well as one
    // that is behind.
    const int64_t difference = std::abs(serverTime - ServersTime::Now().UnixSeconds());
    if (difference <= SERVER_TIME_SERVICE_MAX_OFFSET_SECONDS)
        return nullptr;
    return std::make_exception_ptr(
        Error(Format("{0} CheckServerTimeService check failed! Difference (seconds) is: {1}", operation, difference)));
}

// The future is returned at once and completed later. Failures, including an obstacle found right
// here, arrive as its exception and aren't thrown.
FuturePtr<bool> BattleLeaderboardGemOrchestratorComponent::RefreshAndEvaluateNow() {
    const auto evaluated = MainExecutor().CreateSettableFuture();
    if (const std::exception_ptr obstacle = Obstacle("RefreshAndEvaluateNow")) {
        evaluated->SetException(obstacle);
        return evaluated;
    }
    const Action read(this, [this, evaluated] { ReadAndEvaluate(evaluated, false); });
    const auto *score = model->GetComponent<BattleLeaderboardGemScoreComponent>();
    // Fails for an offline copy of the event, since it may lack a score that another device has saved.
    const auto readIfFresh = [read, evaluated](const IGemModel &fetched) {
        if (fetched.GemUserEvent()->Offline)
            evaluated->SetException(std::make_exception_ptr(Error("The event has not been answered")));
        else
            read();
    };
    // If an earlier request was never answered, the user event is fetched first. SendKept compares
    // its last observed score with the score before the request, and an old copy could lead it to
    // the wrong conclusion.
    if (score && score->HasUnanswered())
        ServiceRef<GemServiceWrapper>()->GetUserEvent(*model, {this, readIfFresh}, read);
    else
        read();
    return evaluated;
}

// Sends kept points first, so that nobody is judged by an incomplete score.
void BattleLeaderboardGemOrchestratorComponent::ReadAndEvaluate(const SettableFuturePtr<bool> &evaluated,
                                                                bool isLastTry) {
    // This also runs after a wait, so the model is checked again.
    if (!model)
        return evaluated->SetException(std::make_exception_ptr(Error("The event has gone")));
    const auto evaluate = [this, evaluated, isLastTry](const LeaderboardEventPlayerSnapshot &snapshot) {
        // SendKept returns null if nothing has to be sent. Only then is the snapshot complete, and
        // the player may be judged by it.
        auto *score = model ? model->GetComponent<BattleLeaderboardGemScoreComponent>() : nullptr;
        const FuturePtr<bool> addition = score ? score->SendKept(snapshot) : nullptr;
        if (!addition) {
            HandleRefreshFlow(snapshot);
            return evaluated->SetValue(true);
        }
        // The snapshot is out of date once points have been sent, so the entry is read again. A
        // first failure allows one more try, in which the new snapshot may show that the points
        // were counted after all. A second failure in a row ends with an exception. A success
        // clears the mark, so points gained meanwhile get their own two tries.
        addition->Then([self = Ref(this), evaluated, isLastTry](bool isAdded) {
            if (self && (isAdded || !isLastTry))
                self->ReadAndEvaluate(evaluated, !isAdded);
            else
                evaluated->SetException(std::make_exception_ptr(Error("The score was not taken")));
        });
    };
    const auto giveUp = [this, evaluated](const std::exception_ptr &error) {
        Services::GetLogger<BattleLeaderboardGemOrchestratorComponent>().Warn(
            "BattleLeaderboardGemOrchestratorComponent RefreshAndEvaluateNow caught exception {0}", MessageOf(error));
        evaluated->SetException(error);
    };
    ServiceRef<LeaderboardsServiceWrapper>()->GetCurrentPlayerData(model->LeaderboardEvent(), model->ConfigSegment(),
                                                                   {this, evaluate}, {this, giveUp});
}

FuturePtr<bool> BattleLeaderboardGemOrchestratorComponent::RefreshAndEvaluateWithScoreNow(int32_t scoreIncrement) {
    // The points are kept before anything can fail. If the clock is off or there is no connection,
    // a later evaluation sends them.
    if (auto *score = model ? model->GetComponent<BattleLeaderboardGemScoreComponent>() : nullptr)
        score->Keep(scoreIncrement);
    if (const std::exception_ptr obstacle = Obstacle("RefreshAndEvaluateWithScoreNow"))
        return Kelvane::CommonSdk::FailedFuture(MainExecutor(), obstacle);
    // The failure is logged here and still reaches the caller, whose own Then is skipped.
    return RefreshAndEvaluateNow()->Catch([](const std::exception_ptr &error) {
        Services::GetLogger<BattleLeaderboardGemOrchestratorComponent>().Error(
            "BattleLeaderboardGemOrchestratorComponent RefreshAndEvaluateWithScoreNow caught exception {0}",
            MessageOf(error));
    });
}

// The order matters: elimination finds the steps that the rewards depend on, and the state shown
// to the player is worked out last, from what the others have changed.
void BattleLeaderboardGemOrchestratorComponent::HandleRefreshFlow(const LeaderboardEventPlayerSnapshot &snapshot) {
    if (!model)
        return;
    if (auto *player = model->GetComponent<BattleLeaderboardGemPlayerComponent>())
        player->ApplySnapshot(snapshot);
    // Stays empty without an elimination component, and then no step brings a reward.
    std::vector<BattleLeaderboardGemEliminationData> steps;
    if (auto *elimination = model->GetComponent<BattleLeaderboardGemEliminationComponent>())
        steps = elimination->ApplySnapshot(snapshot);
    if (auto *rewards = model->GetComponent<BattleLeaderboardGemRewardsComponent>()) {
        rewards->EarnEliminationRewards(steps, snapshot.HasCurrent);
        rewards->EarnFinalRankRewards(snapshot.Rank, snapshot.Score, snapshot.HasCurrent);
    }
    if (auto *state = model->GetComponent<BattleLeaderboardGemPlayerFacingStateComponent>())
        state->RefreshPlayerFacingStateNow();
}

// --- Pages of the ranking ---

static const LeaderboardEntry *FindLocalPlayer(const std::vector<LeaderboardEntry> &entries) {
    // The result points into 'entries', so it is valid only while that vector exists and isn't
    // changed. Null means that the player isn't on this page.
    const auto found = std::ranges::find(entries, PlayerProfileUtil::LocalPlayerId(), &LeaderboardEntry::Id);
    return found == entries.end() ? nullptr : &*found;
}

// Logs a failure, and passes it on.
static FuturePtr<RankLeaderboard> Logged(const FuturePtr<RankLeaderboard> &page, std::string_view operation) {
    return page->Catch([operation](const std::exception_ptr &error) {
        Services::GetLogger<BattleLeaderboardGemOrchestratorComponent>().Error(
            "BattleLeaderboardGemOrchestratorComponent {0} caught exception {1}", operation, MessageOf(error));
    });
}

BattleLeaderboardGemOrchestratorComponent::Page
BattleLeaderboardGemOrchestratorComponent::AskForPage(std::function<Page()> ask) {
    // Callers must have checked Obstacle, since the model is used here without a test.
    const auto *score = model->GetComponent<BattleLeaderboardGemScoreComponent>();
    if (!score || !score->HasKept())
        return ask();
    // With points still kept, the page would show too low a score for the player, so they are sent
    // first. If that fails, the page fails too.
    return RefreshAndEvaluateNow()->Then([self = Ref(this), ask = std::move(ask)] {
        // 'ask' uses the component through a plain pointer, so it may run only after this check.
        if (!self || !self->model)
            throw Error("The event has gone");
        return ask();
    });
}

BattleLeaderboardGemOrchestratorComponent::Page
BattleLeaderboardGemOrchestratorComponent::GetPlayersLeaderboardByPlayerHelper(uint32_t window) {
    static constexpr std::string_view operation = "GetPlayersLeaderboardByPlayerHelper";
    if (const std::exception_ptr obstacle = Obstacle(operation))
        return Kelvane::CommonSdk::FailedFuture<RankLeaderboard>(MainExecutor(), obstacle);
    const auto ask = [this, window] {
        return LeaderboardsService::Service()->GetPlayersLeaderboardForPlayer(model->LeaderboardEvent(),
                                                                              model->ConfigSegment(), window);
    };
    // This page is built around the player, so it also serves as a fresh snapshot. If the player
    // isn't on it, they count as having no entry, and the empty snapshot is passed on. The page
    // itself is returned unchanged.
    return Logged(AskForPage(ask)->Then([self = Ref(this)](const RankLeaderboard &page) {
        const LeaderboardEntry *own = FindLocalPlayer(page.Entries);
        if (self)
            self->HandleRefreshFlow(own ? LeaderboardEventPlayerSnapshot{true, own->Rank, own->Score}
                                        : LeaderboardEventPlayerSnapshot::Empty());
        return page;
    }),
                  operation);
}

BattleLeaderboardGemOrchestratorComponent::Page
BattleLeaderboardGemOrchestratorComponent::GetPlayersLeaderboardByRankHelper(uint32_t rank, uint32_t window) {
    static constexpr std::string_view operation = "GetPlayersLeaderboardByRankHelper";
    if (const std::exception_ptr obstacle = Obstacle(operation))
        return Kelvane::CommonSdk::FailedFuture<RankLeaderboard>(MainExecutor(), obstacle);

    // Takes the page by value, since it may have to add an entry to it.
    const auto addOwnEntry = [self = Ref(this)](RankLeaderboard page,
                                                const Kelvane::LeaderboardsSdk::Leaderboard &top) {
        // The player has no entry in the ranking, so there is nothing to add or to evaluate.
        if (!top.ContainsCurrent())
            return page;
        const LeaderboardEntry &own = top.Current;
        if (self)
            self->HandleRefreshFlow({true, own.Rank, own.Score});
        // The player's entry is added only if its rank lies within the page. On a page with ranks
        // 11 to 20, rank 15 is added and rank 25 isn't. The new entry goes to the back, whatever
        // its rank.
        int32_t best = 0, worst = 0;
        if (LeaderboardsServiceUtil::TryGetMinAndMaxRankForEntries(page.Entries, best, worst) && own.Rank >= best &&
            own.Rank <= worst)
            page.Entries.push_back(own);
        return page;
    };
    const auto complete = [self = Ref(this), addOwnEntry](const RankLeaderboard &page) -> FuturePtr<RankLeaderboard> {
        // A page that already has the player needs no second request, and is returned without an
        // evaluation.
        if (!self || !self->model || FindLocalPlayer(page.Entries))
            return Kelvane::CommonSdk::CompletedFuture(MainExecutor(), page);
        // Asked only for the player's own entry, which comes with the answer as Current; the
        // entries at the top aren't used.
        return LeaderboardsService::Service()
            ->GetPlayersLeaderboard(self->model->LeaderboardEvent(), self->model->ConfigSegment(), 0, 1)
            ->Then([page, addOwnEntry](const Kelvane::LeaderboardsSdk::Leaderboard &top) {
                return addOwnEntry(page, top);
            });
    };
    const auto ask = [this, rank, window] {
        return LeaderboardsService::Service()->GetPlayersLeaderboardByRank(model->LeaderboardEvent(), rank,
                                                                           model->ConfigSegment(), window);
    };
    return Logged(AskForPage(ask)->Then(complete), operation);
}

void BattleLeaderboardGemOrchestratorComponent::ClaimAllClaimableRewardRecords() {
    if (!model)
        return;
    // Claiming comes first, since it can change the state that is worked out below.
    if (auto *rewards = model->GetComponent<BattleLeaderboardGemRewardsComponent>())
        rewards->ClaimAllClaimableRewardRecords();
    if (auto *state = model->GetComponent<BattleLeaderboardGemPlayerFacingStateComponent>())
        state->RefreshPlayerFacingStateNow();
}

void BattleLeaderboardGemOrchestratorComponent::Describe(
    TypeDescription<BattleLeaderboardGemOrchestratorComponent> type) {
    type.Base<BattleLeaderboardGemComponent>();
}
DESCRIBED_TYPE(BattleLeaderboardGemOrchestratorComponent, "Tarrowby.BattleLeaderboardGemOrchestratorComponent")

// --- Score ---

FuturePtr<bool> BattleLeaderboardGemScoreComponent::AddScoreNow(int32_t scoreIncrement) {
    using namespace Kelvane::CommonSdk;
    // Nothing to add counts as success, and no request is made.
    if (scoreIncrement < 1)
        return CompletedFuture(MainExecutor(), true);
    if (!model)
        return FailedFuture(MainExecutor(), std::make_exception_ptr(Error(
                                                "battleLeaderboardGemModel LeaderboardEvent is null or invalid")));
    if (!LeaderboardsServiceUtil::IsValid(model->LeaderboardEvent()))
        return CompletedFuture(MainExecutor(), true);
    const auto request =
        Kelvane::LeaderboardsSdk::ScoreBuilder::Create(scoreIncrement).WithSegment(model->ConfigSegment()).Build();
    // A failure becomes the value false instead of an exception, so that ReadAndEvaluate can try
    // again. False doesn't prove that the points weren't counted, since only the answer may have
    // been lost. Confirm runs before the result is passed on, so the next read finds these points
    // settled.
    return LeaderboardsService::Service()
        ->AddScore(model->LeaderboardEvent(), request)
        ->Then([self = Ref(this)] {
            if (self)
                self->Confirm();
            return true;
        })
        ->Recover([](const std::exception_ptr &error) {
            Services::GetLogger<BattleLeaderboardGemScoreComponent>().Warn(
                "BattleLeaderboardGemScoreComponent addScore failed: {0}", MessageOf(error));
            return false;
        });
}

static std::shared_ptr<Kelvane::CommonSdk::IStorageDictionary> KeptScores() {
    return Kelvane::CommonSdk::CommonInjector::Create()->StorageDictionaryFactory()->Create("LastBaker");
}

BattleLeaderboardGemScoreComponent::Kept BattleLeaderboardGemScoreComponent::Read() const {
    // Points are stored under the user event's Uuid, so those of one event can't end up in
    // another.
    const auto text = model ? KeptScores()->TryGetValue(model->GemUserEvent()->Uuid) : std::nullopt;
    Kept kept;
    // The text holds three numbers: unsent points, sent points, and the score before they were
    // sent. "10 15 40" means that 10 are waiting and 15 were sent at a score of 40. Missing or
    // unreadable text counts as nothing kept.
    if (std::istringstream numbers(text.value_or("")); !(numbers >> kept.Unsent >> kept.Sent >> kept.ScoreBefore))
        return {};
    return kept;
}

// Needs a model, which callers have to make sure of. If no points are left, no text is stored, and
// ScoreBefore is dropped with them.
void BattleLeaderboardGemScoreComponent::Write(const Kept &kept) const {
    const bool isEmpty = kept.Unsent < 1 && kept.Sent < 1;
    KeptScores()->Set(model->GemUserEvent()->Uuid,
                      isEmpty ? std::nullopt
                              : std::optional(Format("{0} {1} {2}", kept.Unsent, kept.Sent, kept.ScoreBefore)));
}

void BattleLeaderboardGemScoreComponent::Keep(int32_t scoreIncrement) {
    if (!model || scoreIncrement < 1)
        return;
    // Only the unsent points grow. A request may be under way, and its numbers must stay as they
    // were when it was sent.
    Kept kept = Read();
    kept.Unsent += scoreIncrement;
    Write(kept);
}

// Sent points count as kept until the leaderboard is known to have them.
bool BattleLeaderboardGemScoreComponent::HasKept() const {
    const Kept kept = Read();
    return kept.Unsent > 0 || kept.Sent > 0;
}

bool BattleLeaderboardGemScoreComponent::HasUnanswered() const {
    // While a request is running, its answer can still come. Without one, as after a restart of
    // the game, sent points are in doubt.
    return Read().Sent > 0 && (!addition || addition->IsDone());
}

// Notes that the leaderboard has counted the points sent last.
void BattleLeaderboardGemScoreComponent::Confirm() {
    if (!model)
        return;
    // Reads the unsent points again, since some may have been gained while the request was
    // running. The sent ones are cleared.
    Write({.Unsent = Read().Unsent});
    // From now on, IsActive no longer depends on elimination or on the time left.
    if (!model->SubmittedScore())
        model->SetSubmittedScore(true);
}

FuturePtr<bool> BattleLeaderboardGemScoreComponent::SendKept(const LeaderboardEventPlayerSnapshot &snapshot) {
    // Only one request runs at a time. A second one would send the same points again.
    if (addition && !addition->IsDone())
        return addition;
    Kept kept = Read();
    // If 15 points were sent at a score of 40, a score of 55 shows that they were counted.
    const bool hasCounted = snapshot.Score == kept.ScoreBefore + kept.Sent;
    // A matching score isn't enough if the state had already observed more than ScoreBefore, since
    // the rise may then come from points saved elsewhere. If the points can't be shown to have
    // been counted, they join the unsent ones and are sent again.
    if (kept.Sent > 0 && hasCounted && model->LastObservedScore() <= kept.ScoreBefore)
        Confirm();
    else
        kept.Unsent += kept.Sent;
    if (kept.Unsent < 1)
        return nullptr;
    // After the end of the run, leftover points are dropped. The null result lets the evaluation
    // go on to the final rank.
    if (model->LeaderboardEventTimeLeft() < 1) {
        Write({});
        return nullptr;
    }
    // Written before the request starts, so that a lost answer can be resolved later. With 15
    // unsent points at a score of 40, "0 15 40" is stored.
    Write({.Sent = kept.Unsent, .ScoreBefore = snapshot.Score});
    return addition = AddScoreNow(kept.Unsent);
}

void BattleLeaderboardGemScoreComponent::Describe(TypeDescription<BattleLeaderboardGemScoreComponent> type) {
    type.Base<BattleLeaderboardGemComponent>();
}
DESCRIBED_TYPE(BattleLeaderboardGemScoreComponent, "Tarrowby.BattleLeaderboardGemScoreComponent")

}
