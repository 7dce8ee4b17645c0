/*
 * Draws the event's map badge from its model and decides which sliding notices may play on it.
 * UpdateProgress, the refresh timer and a change of rank all lead to UpdateProgressHelper, which
 * picks rank, banner and animator trigger by the player-facing state, renews the subscriptions and
 * leaves the last word on the bottom text to UpdateTimer. For the notices, IsSliderPlayable
 * compares what the player has seen with what is true now, and PlaySlideOut plays one and records
 * it as seen. Those records live in the model, its player component and its streak coordinator,
 * not in the badge.
 */
#include "Game/EventKit/Contests/RankingBadge.h"
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemModel.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The badge of "The last baker": the player's rank, and the time left of the current step. Sliding notices tell that
// the event has begun, that he has climbed or fallen, and that his next win counts more.
class BattleLeaderboardGemBadge final : public StandardEventModelBadge<BattleLeaderboardGemModel>,
                                        public BadgeWithRankingNotices,
                                        public IStandardizedMultiplierProgressionBar {
public:
    // Each id needs three things: an entry in SliderIds, a condition in IsSliderPlayable and a
    // branch in PlaySlideOut.
    static constexpr std::string_view STARTED_SLIDER = "battleLeaderboardGemStarted";
    static constexpr std::string_view RANK_DOWN_SLIDER = "battleLeaderboardGemRankDown";
    static constexpr std::string_view RANK_UP_SLIDER = "battleLeaderboardGemRankUp";
    static constexpr std::string_view MULTIPLIER_SLIDER = "battleLeaderboardGemMultProgressBar";

    void Show() override;
    void Deactivate() override;

    // --- Points that were won since the map was last seen ---

    void PlayMapAnimations() override;
    Sprite *GetProgressSprite() const override { return progressSprite.Get(); }

    // --- Notices ---

    std::vector<std::string> SliderIds() const override {
        return {std::string(STARTED_SLIDER), std::string(RANK_DOWN_SLIDER), std::string(RANK_UP_SLIDER),
                std::string(MULTIPLIER_SLIDER)};
    }
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;
    void UpdateBadgeRankText() override;

    // --- The streak's bar ---

    Tarrowby::MultiplierWinStreakProgressCoordinator *MultiplierWinStreakProgressCoordinator() const override {
        return EventModel() ? EventModel()->Coordinator() : nullptr;
    }
    // The return type is qualified because, inside the class, the method's own name hides the type
    // of the same name.
    Tarrowby::StandardizedMultiplierProgressionBarView *StandardizedMultiplierProgressionBarView() const override {
        return progressionBar.Get();
    }
    // The multiplier notice counts as shown only when the bar has finished its progress animation.
    void AnimateProgressInBehaviorComplete() override { OnSliderShowComplete(); }

    static void Describe(TypeDescription<BattleLeaderboardGemBadge> type);

protected:
    void OnEnabled() override;
    void UpdateProgress() override;
    int64_t GetEventTimeLeftToBeDisplayed() const override { return EventModel() ? EventModel()->ShownTimeLeft() : 0; }
    void UpdateTimer(int64_t timeLeft) override;
    // Not zero under the same condition that lets PlayMapAnimations start a flight of points.
    float GetAnimationTimeInternal() const override {
        return Player() && Player()->ShouldAnimateScoreChange() ? 1.7f : 0;
    }

private:
    IBattleLeaderboardGemPlayer *Player() const {
        return EventModel() ? EventModel()->GetComponent<IBattleLeaderboardGemPlayer>() : nullptr;
    }
    // Notices are limited to these two states; a badge that is locked, claimable or ended plays
    // none.
    bool IsRunning() const { return State() == PlayerFacingStates::START || State() == PlayerFacingStates::PROGRESS; }

    void UpdateProgressHelper(bool isSetUpForAnimation);
    // Passes false, so the current rank appears at once, even if a notice about it is still to
    // come.
    void Redraw() { UpdateProgressHelper(false); }
    // Fits the signature of OnRankChanged. Both arguments can be ignored, since the redraw reads
    // the ranks from the player component.
    void RedrawAfterRankChange(int32_t, int32_t) { Redraw(); }
    void Follow();
    void Unfollow();
    void ShowRank(int32_t ordinal);
    void ShowBanner(std::string_view textKey, const Color &color);

    Ref<StandardBadgeView> view;
    Ref<SceneObject> lockObject;
    // Tints of the bottom container while time is left; the second replaces the first when the
    // model reports low time.
    Color progressBottomContainerColor, progressBottomContainerColorOnLowTime;
    Color claimBottomContainerColor, endBottomContainerColor;
    Ref<Sprite> progressSprite;
    Ref<Tarrowby::StandardizedMultiplierProgressionBarView> progressionBar;
};

// --- Lifecycle ---

void BattleLeaderboardGemBadge::OnEnabled() {
    StandardEventModelBadge::OnEnabled();
    ResetAnimator();
    progressionBar->Cleanup();
}

void BattleLeaderboardGemBadge::Deactivate() {
    StandardEventModelBadge::Deactivate();
    OnSliderHideComplete();
    RemoveUpdateHandlers();
    RemoveUpdateQuestBadgeTimer();
    RemoveStandardizedEventLayerOnStateChanged();
    RemoveStandardizedEventLayerOnTerminated();
    // The delegates point to this badge, so they must not stay in the model's signals once it is
    // out of use.
    Unfollow();
}

void BattleLeaderboardGemBadge::Show() {
    PlaySlideIn(onSliderHideComplete);
    StandardEventModelBadge::Show();
}

// Needs an event model; UpdateProgressHelper has checked that before. It runs on every redraw, so
// the old handlers are removed first. Otherwise each redraw would add one more, and a single
// signal would redraw the badge several times.
void BattleLeaderboardGemBadge::Follow() {
    Unfollow();
    if (auto *orchestrator = EventModel()->GetComponent<IBattleLeaderboardGemOrchestrator>())
        orchestrator->RefreshTimerUpdated.Add(Delegate(this, &BattleLeaderboardGemBadge::Redraw));
    if (auto *player = Player())
        player->OnRankChanged.Add(Delegate(this, &BattleLeaderboardGemBadge::RedrawAfterRankChange));
}

void BattleLeaderboardGemBadge::Unfollow() {
    // Without a model there is no way to reach the components that hold the handlers.
    if (!EventModel())
        return;
    if (auto *orchestrator = EventModel()->GetComponent<IBattleLeaderboardGemOrchestrator>())
        orchestrator->RefreshTimerUpdated.Remove(Delegate(this, &BattleLeaderboardGemBadge::Redraw));
    if (auto *player = Player())
        player->OnRankChanged.Remove(Delegate(this, &BattleLeaderboardGemBadge::RedrawAfterRankChange));
}

// --- What the badge shows ---

void BattleLeaderboardGemBadge::UpdateProgress() {
    StandardEventModelBadge::UpdateProgress();
    UpdateProgressHelper(true);
}

void BattleLeaderboardGemBadge::UpdateProgressHelper(bool isSetUpForAnimation) {
    const BattleLeaderboardGemModel *model = EventModel();
    if (!model)
        return;
    StandardizedBadgeTweenController()->ResetTween();
    // Clears the rank first, because only the branches for PROGRESS, CLAIM and END set it again.
    // In any other state the icon stays without a number.
    view->ToggleMainIconTextBacking(false);
    view->SetMainIconTextText("");
    const PlayerFacingStates state = State();
    const bool isClaimable = state == PlayerFacingStates::CLAIM;
    lockObject->SetActive(state == PlayerFacingStates::LOCKED);
    view->SetLayout({.HasRewardPip = isClaimable});

    const IBattleLeaderboardGemPlayer *player = Player();
    const int32_t rank = player ? player->CurrentRankOrdinal() : 0;
    if (state == PlayerFacingStates::PROGRESS) {
        // If a notice about a new rank is still to slide in, shows the old rank until then.
        const bool isChanging = isSetUpForAnimation && model->SeenMapBadgeStartedAnim() &&
                                (IsSliderPlayable(RANK_UP_SLIDER) || IsSliderPlayable(RANK_DOWN_SLIDER));
        // 'player' can't be null when isChanging is true, as IsSliderPlayable returns false
        // without one. If the rank goes from 8 to 5, an update for the animation shows 8, and a
        // plain redraw shows 5.
        ShowRank(isChanging ? player->PreviousRankOrdinal() : rank);
        Trigger(CLAIM_IDLE_COMPLETE_TRIGGER);
    } else if (isClaimable) {
        ShowRank(rank);
        ShowBanner(CLAIM_KEY, claimBottomContainerColor);
        // The pip shows 1 however many rewards are waiting.
        view->SetRewardPipCount(1);
        Trigger(CLAIM_IDLE_TRIGGER);
    } else if (state == PlayerFacingStates::END) {
        ShowRank(rank);
        ShowBanner(END_KEY, endBottomContainerColor);
        Trigger(CLAIM_IDLE_COMPLETE_TRIGGER);
    }
    Follow();
    // Runs last and may replace the banner set above, since it judges by unclaimed rewards and
    // acknowledgements, not by the state.
    UpdateTimer(GetEventTimeLeftToBeDisplayed());
}

// Shows no rank if 'ordinal' is 0.
void BattleLeaderboardGemBadge::ShowRank(int32_t ordinal) {
    view->ToggleMainIconTextBacking(ordinal >= 1);
    view->SetMainIconTextText(ordinal >= 1 ? ToText(ordinal) : "");
}

// Replaces an old rank that was kept for a notice with the current one.
void BattleLeaderboardGemBadge::UpdateBadgeRankText() {
    if (const auto *player = Player())
        ShowRank(player->CurrentRankOrdinal());
}

// Takes a translation key, not the finished text.
void BattleLeaderboardGemBadge::ShowBanner(std::string_view textKey, const Color &color) {
    view->SetBottomContainerText(Services::Translation()->Translate(textKey));
    view->SetBottomContainerImageTint(color);
}

void BattleLeaderboardGemBadge::UpdateTimer(int64_t timeLeft) {
    const BattleLeaderboardGemModel *model = EventModel();
    if (!model)
        return;
    // The order is a priority: unclaimed rewards come before an unseen result, and both hide the
    // countdown.
    if (model->HasUnclaimedRewardsNow())
        return ShowBanner(CLAIM_KEY, claimBottomContainerColor);
    // The player hasn't seen the result of the last step yet.
    if (!model->SurvivalAcknowledged() || !model->EliminatedAcknowledged())
        return ShowBanner(END_KEY, endBottomContainerColor);
    view->SetBottomContainerText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft));
    // Ended time is tested before low time, so 0 ms gets the end color even if the model still
    // reports low time.
    view->SetBottomContainerImageTint(timeLeft <= 0          ? endBottomContainerColor
                                      : model->IsOnLowTime() ? progressBottomContainerColorOnLowTime
                                                             : progressBottomContainerColor);
}

void BattleLeaderboardGemBadge::PlayMapAnimations() {
    IBattleLeaderboardGemPlayer *player = Player();
    if (!player || !player->ShouldAnimateScoreChange())
        return;
    // The difference is taken before the score is marked as presented. With a previous score of 90
    // and a current one of 120, 30 points fly in.
    FlyIn(int32_t(player->CurrentScore() - player->PreviousScore()));
    player->MarkScorePresented();
}

// --- Notices ---

bool BattleLeaderboardGemBadge::IsSliderPlayable(std::string_view sliderId) const {
    const BattleLeaderboardGemModel *model = EventModel();
    const IBattleLeaderboardGemPlayer *player = Player();
    if (!model || !player || !IsRunning())
        return false;
    if (sliderId == STARTED_SLIDER)
        return !model->SeenMapBadgeStartedAnim();
    // Smaller ordinals are better, and 0 means no rank. From 5 to 8 is a fall, from 5 to 3 a
    // climb. From 0 to 4 the number grows too, but a first rank is no fall, hence the test of
    // 'before'. The climb needs no such test, as no rank is below 0.
    const int32_t before = player->PreviousRankOrdinal(), now = player->CurrentRankOrdinal();
    if (sliderId == RANK_DOWN_SLIDER)
        return player->ShouldAnimateRankChange() && before != 0 && now > before;
    if (sliderId == RANK_UP_SLIDER)
        return player->ShouldAnimateRankChange() && now < before;
    const auto *streak = model->Coordinator();
    // With a next key of 3 and a last animated key of 2 the notice may play. PlaySlideOut then
    // stores 3, so it waits until the next key is 4 or more.
    return sliderId == MULTIPLIER_SLIDER && streak &&
           streak->GetNextWinStreakKeyOnLevelWin() > streak->LastBadgeWinStreakKeyIntAnimated();
}

void BattleLeaderboardGemBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    BattleLeaderboardGemModel *model = EventModel();
    if (!model)
        Services::GetLogger<BattleLeaderboardGemBadge>().Warn(
            "BattleLeaderboardGemBadge PlaySlideOut TryGetEventModel failed");
    if (!model || !IsRunning()) {
        // The caller is told at once that nothing was shown. Past this point the callback belongs
        // to BeginNotice, so it must not be called here again.
        onComplete(false);
        return;
    }
    BeginNotice(std::move(onComplete));
    if (sliderId == STARTED_SLIDER) {
        // Besides stopping a repeat, this flag lets UpdateProgressHelper hold back a new rank for
        // its notice; until it is set, the current rank is shown.
        model->SetSeenMapBadgeStartedAnim(true);
        SlideOutStarted();
    } else if (sliderId == RANK_DOWN_SLIDER) {
        SlideOutRankDown();
        Player()->MarkRankPresented();
    } else if (sliderId == RANK_UP_SLIDER) {
        SlideOutRankUp();
        Player()->MarkRankPresented();
    } else if (auto *streak = model->Coordinator(); streak && sliderId == MULTIPLIER_SLIDER) {
        Trigger(PROGRESSION_BAR_FLY_OUT_TRIGGER);
        // Stores the same key that IsSliderPlayable compares, so the notice isn't offered again
        // for this step of the streak.
        streak->SetLastBadgeWinStreakKeyIntAnimated(streak->GetNextWinStreakKeyOnLevelWin());
    }
}

void BattleLeaderboardGemBadge::Describe(TypeDescription<BattleLeaderboardGemBadge> type) {
    using Self = BattleLeaderboardGemBadge;
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::view, &Self::lockObject, &Self::progressBottomContainerColor,
                &Self::progressBottomContainerColorOnLowTime, &Self::claimBottomContainerColor,
                &Self::endBottomContainerColor, &Self::progressSprite, &Self::progressionBar>();
    // Base names only StandardEventModelBadge, so the notices are described by a call of their
    // own.
    DescribeNotices(type);
}
DESCRIBED_TYPE(BattleLeaderboardGemBadge, "Tarrowby.BattleLeaderboardGemBadge")

}
