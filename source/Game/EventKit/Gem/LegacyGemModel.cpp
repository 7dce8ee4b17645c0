/*
 * Carries a user event from its setup to its closing: it sends scores and claims to the servers,
 * reports progress to the tracking component, and measures progress against what the player last
 * saw. Each refresh looks at the event's state and takes at most the next steps towards its end,
 * so closing may need several refreshes. Failed requests are logged, and those made for a caller
 * also call its failure callback. Subclasses join in through the virtual hooks, whose order in the
 * setup matters.
 */
#include "Game/EventKit/Gem/LegacyGemModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/Flow/Greeting.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

// --- Beginning and removal ---

void LegacyGemModel::Initialize(UserEvent userEvent) {
    // The base class comes first, then services, then components with their listeners. The
    // progress baseline is taken last because Progress() is virtual and may need what the earlier
    // steps set up.
    ConfiguredGemModel::Initialize(std::move(userEvent));
    InitializeServices();
    InitializeComponents();
    RefreshLastProgress();
}

void LegacyGemModel::InitializeComponents() {
    ConfiguredGemModel::InitializeComponents();
    AddEventListeners();
}

void LegacyGemModel::Activate() {
    ConfiguredGemModel::Activate();
    OnActivate();
}

void LegacyGemModel::OnActivate() {
    TypedLogger().Info("Gem Event started {0}", GemUserEvent()->Id);
    TrackActivation();
}

void LegacyGemModel::Dispose() {
    ConfiguredGemModel::Dispose();
    RemoveEventListeners();
}

std::string LegacyGemModel::UserEventClassName() const {
    return GemUserEventExtensions::GetClassName(*GemUserEvent()).value_or("");
}

void LegacyGemModel::RefreshLastProgress() {
    previouslyCompleted = false;
    previouslyExpired = false;
    // Goes through the virtual setter, so a subclass that overrides it learns of the reset too.
    SetMilestoneReached(false);
    // The current progress becomes the baseline. If it is 0.4 now, HasProgressed stays false until
    // progress exceeds 0.4 or a subclass sets previouslyCompleted.
    lastProgress = Progress();
}

void LegacyGemModel::TrackActivation() {
    // A model without a tracking component simply reports nothing.
    if (auto *tracking = GetComponent<IEventTracking>())
        tracking->Activate(*this);
}
void LegacyGemModel::TrackProgress() {
    if (auto *tracking = GetComponent<IEventTracking>())
        tracking->Progress(*this);
}

// --- Requests to the servers ---

int32_t LegacyGemModel::RawScore(std::string_view scoreName) const {
    const int32_t *score = GemUserEvent()->Scores ? GemUserEvent()->Scores->Find(scoreName) : nullptr;
    return score ? *score : 0;
}

void LegacyGemModel::IncrementScore(int32_t delta, const std::string &scoreName, Action success, Action fail) {
    // The request carries the new total, not the difference: a score of 7 and a delta of 3 send
    // 10. A score that doesn't exist yet starts from 0. The captured value is also what the
    // warning shows, even if the event has been replaced by then.
    const int32_t current = RawScore(scoreName);
    Client().UpdateScore(
        {this, scoreName, current + delta},
        {this,
         [this, success] {
             TrackProgress();
             success();
         }},
        {this, [this, delta, scoreName, current, fail] {
             TypedLogger().Warn(
                 "Failed to increment Event score. EventId: {0}, ScoreName: {1}, CurrentScore: {2},  ScoreDelta: {3}",
                 GemUserEvent()->Id, scoreName, current, delta);
             fail();
         }});
}

std::vector<std::string> LegacyGemModel::RewardsIdsToClaim() const {
    return GemUtil::GetAvailableRewardIds(GemUserEvent().get());
}

void LegacyGemModel::CollectPendingReward(CollectPendingRewardSuccessCallback success, Action fail) {
    // Captured for the callbacks, because the list is computed from the current event and claimed
    // rewards drop out of it. The caller thus learns which ids were requested.
    const std::vector<std::string> ids = RewardsIdsToClaim();
    if (ids.empty())
        return fail();
    Client().ClaimReward({this, ids},
                         {this,
                          [this, ids, success] {
                              TrackProgress();
                              success(ids);
                          }},
                         {this, [this, ids, fail] {
                              TypedLogger().Error("Failed to collect GEM pending rewards. EventId: {0}, RewardIds: {1}",
                                                  GemUserEvent()->Id, Join(",", ids));
                              fail();
                          }});
}

void LegacyGemModel::UpdateUserEvent(Action success, Action fail) {
    Client().UpdateUserEvent(nullptr, GemUserEvent(), std::move(success),
                             {this, [this, fail] {
                                  TypedLogger().Warn("Failed to update user event. EventId: {0}", GemUserEvent()->Id);
                                  fail();
                              }});
}

// --- The event's end ---

void LegacyGemModel::Refresh() {
    ConfiguredGemModel::Refresh();
    // Holds on to the event that is being examined, since the model's own may be replaced during
    // the cleanup.
    const UserEvent event = GemUserEvent();
    // An event without an end date is never over by time. With 0 milliseconds left it is not over
    // yet.
    const bool isOver = event->EndsAt && MillisecondsLeft(event->EndsAt->UnixMilliseconds()) < 0;
    // An event without rewards counts as having all of them awarded, so it is closed before its
    // time is up.
    if (event->State == GemUserEventState::InProgress && (isOver || GemUtil::AllRewardsAwarded(*event)))
        CleanupInProgressState();
    // Reads the event anew, so a state that the step above has already changed to completed is
    // handled in the same refresh.
    if (GemUserEvent()->State == GemUserEventState::Completed)
        CleanupCompletedState();
}

void LegacyGemModel::CleanupInProgressState() {
    // Completing must wait until nothing is left to claim. After this claim, a later refresh finds
    // the list empty and goes on to complete the event.
    if (!RewardsIdsToClaim().empty())
        return ClaimPendingRewards({});
    Client().Complete(*this, Delegate(this, &LegacyGemModel::OnComplete),
                      {this, [this] {
                           TypedLogger().Warn("Attempt to Complete gem Model failed. EventId: {0}", GemUserEvent()->Id);
                       }});
}

void LegacyGemModel::CleanupCompletedState() {
    // Nothing tests for an empty list here, because the termination is announced only from the
    // claim's success callback.
    ClaimPendingRewards([] { Services::Event()->Dispatch<GemModelTerminatedEvent>(); });
}

void LegacyGemModel::ClaimPendingRewards(Action success) {
    Client().ClaimReward(
        {this, RewardsIdsToClaim()},
        [success] {
            Greeting::GoOn();
            success();
        },
        {this, [this] { TypedLogger().Warn("Fail to collect pending rewards. EventId: {0}", GemUserEvent()->Id); }});
}

void LegacyGemModel::OnComplete() {
    TypedLogger().Info("Gem Event completed {0}", GemUserEvent()->Id);
    Services::Event()->Dispatch<GemModelTerminatedEvent>();
}

void LegacyGemModel::Describe(TypeDescription<LegacyGemModel> type) {
    // These names repeat MAP_BADGE_PRIORITY and WELCOME_SCREEN_PRIORITY, by which the getters read
    // the settings. Change them together.
    type.Base<ConfiguredGemModel>().Abstract().Mark(
        EventSettings().Has<int32_t>("mapBadgePriority", "welcomeScreenPriority"));
}
DESCRIBED_TYPE(LegacyGemModel, "Tarrowby.LegacyGemModel")

}
