/*
 * Draws the badge of a ranking and announces changes of the player's rank and score. A refresh
 * compares the leaderboard's version with the last one played to learn whether there is news, then
 * SetupView draws the badge for the current state. The slider methods tell which notice may play
 * and play it. The rank and score moves last shown are remembered so that they aren't announced
 * twice, until initialization forgets them. The streak badge adds a multiplier bar, whose last
 * shown step is remembered by the coordinator.
 */
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpBadge.h"

#include "Game/EventKit/Coordinators/LeaderboardProgressCoordinators.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/LiveEvents/Leaderboards/BasicGemPvpLeaderboardComponent.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;
using RankingBadge = LeaderboardEventGemPvpBadge;
using StreakBadge = LeaderboardMultiplierGemPvpBadge;

// --- Rank and score changes ---

BasicGemPvpLeaderboardComponent *RankingBadge::Leaderboard(std::string_view operation) const {
    // At most one warning is logged, for the first link that is missing; the operation tells which
    // caller ran into it.
    const LeaderboardEventGemPvpModel *model = EventModel();
    if (!model)
        Warn(std::string(operation) + " TryGetEventModel failed");
    BasicGemPvpLeaderboardComponent *const leaderboard = model ? model->Leaderboard() : nullptr;
    if (model && !leaderboard)
        Warn(std::string(operation) + " basicGemPvpLeaderboardComponent failed");
    return leaderboard;
}

RankingBadge::OwnRow RankingBadge::Row() const {
    // Unlike Leaderboard, this lookup logs nothing. A missing model, ranking or own member gives
    // the same empty row.
    const LeaderboardEventGemPvpModel *model = EventModel();
    const BasicGemPvpLeaderboardComponent *leaderboard = model ? model->Leaderboard() : nullptr;
    return leaderboard ? leaderboard->GetLocalUserWrapperData() : std::nullopt;
}

RankingBadge::Move RankingBadge::RankMove(const OwnRow &row) {
    // An empty row becomes a move from 0 to 0, which ShowRank displays as no rank.
    return row ? Move{row->PreviousWrapper.Rank, row->CurrentWrapper.Rank} : Move();
}
RankingBadge::Move RankingBadge::ScoreMove(const OwnRow &row) {
    return row ? Move{row->PreviousWrapper.Score, row->CurrentWrapper.Score} : Move();
}

// A move is news only if it differs from the one last announced. A row from 5 to 3 is news until
// PlaySlideOut stores it; after that the same row is old, and a later one from 3 to 2 is news
// again.
bool RankingBadge::HasRankChanged() const {
    const OwnRow row = Row();
    const Move move = RankMove(row);
    return move != lastLocalRankAnimated && (!row || move.now != move.before);
}
bool RankingBadge::HasRisen() const {
    // Rank 1 is the best, so a smaller number is a rise: from 5 to 3 is one, from 3 to 5 isn't.
    const Move move = RankMove(Row());
    return move.now < move.before;
}
bool RankingBadge::HasGainedScore() const {
    const Move move = ScoreMove(Row());
    return move != lastLocalScoresAnimated && move.now > move.before;
}

// UpdateProgress sets canAnimateInMapProgress when the leaderboard's version has changed. The
// leaderboard is looked up last because a failed lookup logs a warning, which would be noise in
// states that don't animate.
bool RankingBadge::ValidateAnimations() const {
    return EventModel() && cachedPlayerFacingState == PROGRESS && canAnimateInMapProgress &&
           Leaderboard("PlayMapAnimations");
}

// --- Lifecycle ---

void RankingBadge::OnEnabled() {
    StandardEventModelBadge::OnEnabled();
    ResetAnimator();
}

void RankingBadge::Deactivate() {
    StandardEventModelBadge::Deactivate();
    // Deactivation may come in the middle of a notice, so the end of the slide is reported here
    // and not left to the animation.
    OnSliderHideComplete();
}

void RankingBadge::Show() {
    PlaySlideIn(onSliderHideComplete);
    StandardEventModelBadge::Show();
    AppItemClickedEvent click;
    click.itemID = GetAnalyticsItemID();
    click.category = "badge";
    // Without a layer, the click is still reported, but with no state set.
    if (const auto *layer = IStandardizedEventLayer::GetLayerFromModel(EventModel()))
        click.state = NameOf(layer->CurrentState());
    Services::Event()->Dispatch(click);
}

void RankingBadge::UpdateProgressOnInitialize() {
    const auto *leaderboard = Leaderboard("UpdateProgressOnInitialize");
    if (!leaderboard)
        return;
    BeginRefresh();
    // Takes the present version as already seen, so the next UpdateProgress finds news only if the
    // ranking changes after this.
    lastLeaderboardVersion = leaderboard->LeaderboardVersion();
    // A move remembered from earlier could equal a new one and hide it, so both are cleared.
    lastLocalScoresAnimated = lastLocalRankAnimated = {};
    SetupView(false);
}

void RankingBadge::UpdateProgress() {
    const auto *leaderboard = Leaderboard("UpdateProgress");
    if (!leaderboard)
        return;
    BeginRefresh();
    StandardizedBadgeTweenController()->ResetTween();
    // The stored version isn't advanced here but in PlayMapAnimations. With 7 stored and 8 now,
    // each refresh finds news until the animations have run.
    canAnimateInMapProgress = leaderboard->LeaderboardVersion() != lastLeaderboardVersion;
    SetupView(canAnimateInMapProgress);
}

// --- What the badge shows ---

void RankingBadge::SetupView(bool hasNewsToCome) {
    LeaderboardEventGemPvpModel *const model = Leaderboard("SetupView") ? EventModel() : nullptr;
    if (!model)
        return;
    if (const LeaderboardEventGemPvpProgressViewData *look = model->TryGetViewData())
        progressImage->SetSprite(look->BadgeProgressImage.Get());
    const auto translated = [](std::string_view key) { return Services::Translation()->Translate(key); };
    const OwnRow row = Row();
    const Move rank = RankMove(row);
    switch (cachedPlayerFacingState) {
    case PROGRESS:
        // For a row from 5 to 3 with news to come, the badge keeps showing 5. If the notice of the
        // start hasn't been seen yet, it shows 3 at once.
        view->SetLayout({});
        // Shows the old rank as long as the sliding notice of the new one is still to come.
        ShowRank(hasNewsToCome && model->SeenMapBadgeStartedAnim() ? rank.before : rank.now);
        return ShowBanner(TimeText(model->TimeLeft()),
                          IsOnLowTime() ? progressBottomContainerColorOnLowTime : progressBottomContainerColor);
    case CLAIM:
        view->SetLayout({.HasRewardPip = true});
        view->SetRewardPipCount(1);
        ShowRank(rank.now);
        ShowBanner(translated(CLAIM_KEY), claimBottomContainerColor);
        return Trigger(CLAIM_IDLE_TRIGGER);
    case END:
        view->SetLayout({});
        ShowRank(rank.now);
        ShowBanner(translated(END_KEY), endBottomContainerColor);
        return Trigger(CLAIM_IDLE_COMPLETE_TRIGGER);
    case LOCKED: {
        // Whether only the missing connection keeps the ranking from starting: its prerequisite is fulfilled.
        const bool isOffline = model->PrerequisiteScoreComplete() && !ServiceRef<IConnectionService>()->Connected();
        view->SetLayout({.HasPip = isOffline});
        // Rank 0 hides the number and its backing, as a ranking that hasn't begun has no place to
        // show.
        ShowRank(0);
        ShowBanner(TimeText(model->TimeLeft()), startBottomContainerColor);
        if (isOffline)
            ShowTooltip("all_error_internet_tooltip");
        return;
    }
    case START:
        // The layout, rank and banner stay as they were last drawn.
        return;
    }
}

void RankingBadge::ShowRank(int32_t rank) const {
    view->ToggleMainIconTextBacking(rank >= 1);
    view->SetMainIconTextText(rank >= 1 ? ToText(rank) : "");
}

void RankingBadge::UpdateBadgeRankText() { ShowRank(RankMove(Row()).now); }

// Time left is shown as a timer in any state. Once it has run out, CLAIM gives the claim text, END
// and LOCKED give the end text, and PROGRESS gives an empty text until the state changes.
std::string RankingBadge::TimeText(int64_t timeLeft) const {
    if (timeLeft >= 1)
        return GetTimerText(timeLeft);
    if (cachedPlayerFacingState != CLAIM && cachedPlayerFacingState != END && cachedPlayerFacingState != LOCKED)
        return "";
    return Services::Translation()->Translate(cachedPlayerFacingState == CLAIM ? CLAIM_KEY : END_KEY);
}

void RankingBadge::UpdateTimer(int64_t timeLeft) {
    view->SetBottomContainerText(TimeText(timeLeft));
    // Only the change to the low-time colour is made here; SetupView picks between both colours
    // when it draws PROGRESS.
    if (IsOnLowTime())
        view->SetBottomContainerImageTint(progressBottomContainerColorOnLowTime);
    if (!MustFetchFinalEvent(timeLeft))
        return;
    // The timer is removed before anything is requested, so that later ticks don't ask for the
    // final event again.
    RemoveUpdateQuestBadgeTimer();
    LeaderboardEventGemPvpModel *const model = EventModel();
    if (!model)
        return Warn("UpdateTimer TryGetEventModel failed");
    // A locked ranking hasn't run for the player yet. When its time is up, the event managers are
    // refreshed and no final result is fetched.
    if (cachedPlayerFacingState != LOCKED)
        return FetchFinalEvent(*model);
    if (const ServiceRef<IEventModelInstanceManager> events; events)
        events->RefreshEventModelInstanceManagers();
}

// --- Animations on the map ---

float RankingBadge::GetAnimationTimeInternal() const {
    // Uses the same tests as PlayMapAnimations and the rank notices, so time is set aside only if
    // there is something to animate.
    return ValidateAnimations() && (HasRankChanged() || HasGainedScore()) ? 1.7f : 0;
}

void RankingBadge::PlayMapAnimations() {
    if (!ValidateAnimations())
        return;
    if (HasGainedScore()) {
        // Stored before the points fly, so that HasGainedScore turns false and they fly only once.
        // A move from 40 to 55 sends 15 points.
        lastLocalScoresAnimated = ScoreMove(Row());
        FlyIn(lastLocalScoresAnimated.now - lastLocalScoresAnimated.before);
    }
    // Marks the version as played even if no points were won. canAnimateInMapProgress stays set,
    // so a rank notice can still follow. ValidateAnimations has already made sure that the model
    // and its leaderboard exist.
    lastLeaderboardVersion = EventModel()->Leaderboard()->LeaderboardVersion();
}

Sprite *RankingBadge::GetProgressSprite() const {
    const LeaderboardEventGemPvpModel *model = EventModel();
    if (!model)
        Warn("TryGetProgressSprite failed");
    return model ? model->ProgressSprite() : nullptr;
}

std::vector<std::string> RankingBadge::SliderIds() const {
    const LeaderboardEventGemPvpModel *model = EventModel();
    // These names only fill the list while there is no model: IsSliderPlayable and PlaySlideOut
    // both refuse them until there is one.
    if (!model)
        return {"gemLeaderboardStarted", "gemLeaderboardRankUp", "gemLeaderboardRankDown"};
    return {std::string(model->StartedSliderId()), std::string(model->RankUpSliderId()),
            std::string(model->RankDownSliderId())};
}

bool RankingBadge::IsSliderPlayable(std::string_view sliderId) const {
    const LeaderboardEventGemPvpModel *model = EventModel();
    if (!model || cachedPlayerFacingState != PROGRESS)
        return false;
    // Tested before ValidateAnimations, because this notice depends on its own seen flag and not
    // on a new version of the leaderboard.
    if (sliderId == model->StartedSliderId())
        return !model->SeenMapBadgeStartedAnim();
    if (!ValidateAnimations() || !HasRankChanged())
        return false;
    // One change allows just one of the two rank notices, the one that fits its direction.
    return sliderId == (HasRisen() ? model->RankUpSliderId() : model->RankDownSliderId());
}

void RankingBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    LeaderboardEventGemPvpModel *const model = EventModel();
    if (!model)
        Warn("PlaySlider TryGetEventModel failed");
    const bool isKnown = model && (sliderId == model->StartedSliderId() || sliderId == model->RankUpSliderId() ||
                                   sliderId == model->RankDownSliderId());
    // A notice that won't play must still report false, or the caller would wait for an end that
    // doesn't come.
    if (!isKnown || cachedPlayerFacingState == CLAIM)
        return onComplete(false);
    // The callback is moved away here, so nothing below may call it.
    BeginNotice(std::move(onComplete));
    if (sliderId == model->StartedSliderId()) {
        // Set before the slide begins, so that a notice cut short isn't offered again. From then
        // on SetupView may also hold back a new rank.
        model->SetSeenMapBadgeStartedAnim(true);
        return SlideOutStarted();
    }
    // Storing the move makes HasRankChanged false, so this change isn't offered again. The
    // direction must therefore come from the slider's id below.
    lastLocalRankAnimated = RankMove(Row());
    if (sliderId == model->RankUpSliderId())
        SlideOutRankUp();
    else
        SlideOutRankDown();
}

void RankingBadge::Describe(TypeDescription<LeaderboardEventGemPvpBadge> type) {
    type.Base<StandardEventModelBadge>().Fields<&RankingBadge::progressImage>();
    DescribeNotices(type);
}
DESCRIBED_TYPE(LeaderboardEventGemPvpBadge, "Tarrowby.LeaderboardEventGemPvpBadge")

// --- The badge with the streak's bar ---

void StreakBadge::OnEnabled() {
    LeaderboardEventGemPvpBadge::OnEnabled();
    progressionBarView->Cleanup();
}

void StreakBadge::UpdateProgressOnInitialize() {
    LeaderboardEventGemPvpBadge::UpdateProgressOnInitialize();
    const LeaderboardEventGemPvpModel *model = EventModel();
    if (!model)
        return Warn("UpdateProgressOnInitialize TryGetEventModel failed");
    coordinator = dynamic_cast<LeaderboardMultiplierWinStreakProgressCoordinator *>(
        model->TryGetLeaderboardProgressCoordinatorComponent());
    // Takes the present step of the streak as already shown, so the bar doesn't slide out for wins
    // from before the initialization.
    if (coordinator)
        coordinator->SetLastBadgeWinStreakKeyIntAnimated(coordinator->GetNextWinStreakKeyOnLevelWin());
}

// The ids of the start and of the two rank notices must equal those of the model, because the base
// class compares against the model's ids and refuses a notice that matches none.
std::vector<std::string> StreakBadge::SliderIds() const {
    return {"gemLeaderboardMultStarted", std::string(PROGRESS_BAR_SLIDER), "gemLeaderboardMultRankUp",
            "gemLeaderboardMultRankDown"};
}

bool StreakBadge::IsSliderPlayable(std::string_view sliderId) const {
    const auto *model = dynamic_cast<const LeaderboardMultiplierGemPvpModel *>(EventModel());
    if (!model)
        return false;
    // Passed on before the checks below, since the notice of the start needs neither a change in
    // the ranking nor a coordinator to be playable.
    if (sliderId == model->StartedSliderId())
        return LeaderboardEventGemPvpBadge::IsSliderPlayable(sliderId);
    if (!ValidateAnimations())
        return false;
    if (!coordinator) {
        Warn("IsSliderPlayable LeaderboardMultiplierWinStreakProgressCoordinator failed");
        return false;
    }
    // Only a higher step brings the bar out: with 2 shown last, 3 does, while another 2 or a fall
    // to 0 doesn't.
    if (sliderId == PROGRESS_BAR_SLIDER)
        return coordinator->GetNextWinStreakKeyOnLevelWin() > coordinator->LastBadgeWinStreakKeyIntAnimated();
    return LeaderboardEventGemPvpBadge::IsSliderPlayable(sliderId);
}

void StreakBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    const bool hasModel = dynamic_cast<const LeaderboardMultiplierGemPvpModel *>(EventModel());
    if (!hasModel)
        Warn("PlaySlider TryGetEventModel failed");
    else if (!coordinator)
        Warn("PlaySlider LeaderboardMultiplierWinStreakProgressCoordinator failed");
    if (!hasModel || !coordinator || cachedPlayerFacingState == CLAIM)
        return onComplete(false);
    // The base class takes over the callback and begins the notice itself, so this must return
    // before BeginNotice is called here.
    if (sliderId != PROGRESS_BAR_SLIDER)
        return LeaderboardEventGemPvpBadge::PlaySlideOut(sliderId, std::move(onComplete));
    BeginNotice(std::move(onComplete));
    Trigger(PROGRESSION_BAR_FLY_OUT_TRIGGER);
    // Remembers the step now on show; the bar isn't playable again until the next win would reach
    // a higher one.
    coordinator->SetLastBadgeWinStreakKeyIntAnimated(coordinator->GetNextWinStreakKeyOnLevelWin());
}

void StreakBadge::Describe(TypeDescription<LeaderboardMultiplierGemPvpBadge> type) {
    type.Base<LeaderboardEventGemPvpBadge>().Fields<&StreakBadge::progressionBarView>();
}
DESCRIBED_TYPE(LeaderboardMultiplierGemPvpBadge, "Tarrowby.LeaderboardMultiplierGemPvpBadge")

}
