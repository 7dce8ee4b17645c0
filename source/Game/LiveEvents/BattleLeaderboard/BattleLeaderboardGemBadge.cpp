/*
 * Draws the leaderboard's badge on the map and plays its notices. UpdateProgress redraws the face
 * from the model's state and subscribes to the timer and to rank changes, which then trigger
 * further redraws. For a notice, IsSliderPlayable decides whether it is due, PlaySlideOut marks it
 * as presented and sets a trigger, and the animator's clips report back through OnSlideOutComplete
 * and OnSlideInComplete. Those two hand the result to the callbacks kept in onSliderShowComplete
 * and onSliderHideComplete. Deactivate answers callbacks that still wait, and ends the
 * subscriptions.
 */
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"
#include "Game/LiveEvents/BattleLeaderboard/BattleLeaderboardGemModel.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"
#include "Game/Map/Badges/StandardizedBadgeTweens.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

// The player's place in the elimination, and how long its step still lasts. Notices tell that it has begun, that he has
// climbed or fallen, and that his next win counts more; the badge's own animator slides them out.
class BattleLeaderboardGemBadge final : public StandardEventModelBadge<BattleLeaderboardGemModel>,
                                        public IBadgeWithSlider,
                                        public IStandardizedBadgeTweenController,
                                        public IStandardizedMultiplierProgressionBar {
public:
    // A state that OnEnabled plays directly. The names below it, up to PROGRESSION_BAR_FLY_OUT,
    // are triggers, and each of them must also be listed in ResetTriggers.
    static constexpr std::string_view DEFAULT_IDLE_ANINIMATION_STATE = "DefaultIdle";
    static constexpr std::string_view CLAIM_IDLE_TRIGGER = "ClaimIdle";
    static constexpr std::string_view CLAIM_IDLE_COMPLETE_TRIGGER = "ClaimIdleComplete";
    static constexpr std::string_view STARTED_TRIGGER = "Started";
    static constexpr std::string_view GAIN_STARS_TRIGGER = "GainStars";
    static constexpr std::string_view RANK_UP_TRIGGER = "RankUp";
    static constexpr std::string_view RANK_DOWN_TRIGGER = "RankDown";
    static constexpr std::string_view HIDE_SLIDER_TRIGGER = "HideSlider";
    static constexpr std::string_view PROGRESSION_BAR_FLY_OUT = "ProgressionBarFlyOut";
    // Text keys for the label that the three text notices share.
    static constexpr std::string_view STARTED_KEY = "all_started";
    static constexpr std::string_view RANK_UP_KEY = "all_rankup";
    static constexpr std::string_view RANK_DOWN_KEY = "all_rankdown";

    // The ids by which SliderIds offers the notices. IsSliderPlayable and PlaySlideOut compare
    // against them, so a new notice needs a branch in both.
    static constexpr std::string_view STARTED_SLIDER = "battleLeaderboardGemStarted";
    static constexpr std::string_view RANK_DOWN_SLIDER = "battleLeaderboardGemRankDown";
    static constexpr std::string_view RANK_UP_SLIDER = "battleLeaderboardGemRankUp";
    static constexpr std::string_view MULTIPLIER_SLIDER = "battleLeaderboardGemMultProgressBar";

    void Show() override;
    void Deactivate() override;

    // --- Points that were won since the map was last seen ---

    void PlayMapAnimations() override;
    Tarrowby::StandardizedBadgeTweenController *StandardizedBadgeTweenController() const override {
        return standardizedBadgeTweenController.Get();
    }
    // Keeps the value of the last PlayMapAnimations that found a change. It isn't set back to 0
    // afterwards.
    int32_t ScoreDeltaToTween() const override { return scoreDeltaToTween; }
    Sprite *GetProgressSprite() const override { return progressSprite.Get(); }

    // --- Notices ---

    std::vector<std::string> SliderIds() const override {
        return {std::string(STARTED_SLIDER), std::string(RANK_DOWN_SLIDER), std::string(RANK_UP_SLIDER),
                std::string(MULTIPLIER_SLIDER)};
    }
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;
    void PlaySlideIn(Action onComplete) override;
    // Drops the callbacks without calling them, unlike OnSlideInComplete, which answers them.
    void CleanupSlider() override {
        onSliderShowComplete = {};
        onSliderHideComplete = {};
    }
    std::string DebugInfoString() const override { return "badge of " + id + " in " + NameOf(State()); }

    // For the animator's clips.
    void OnSlideOutComplete();
    void OnSlideInComplete();
    void UpdateBadgeRankText();

    // --- The streak's bar ---

    Tarrowby::MultiplierWinStreakProgressCoordinator *MultiplierWinStreakProgressCoordinator() const override {
        return EventModel() ? EventModel()->Coordinator() : nullptr;
    }
    Tarrowby::StandardizedMultiplierProgressionBarView *StandardizedMultiplierProgressionBarView() const override {
        return progressionBar.Get();
    }
    // The streak's bar reports its own end here, which then counts like the end of a text notice:
    // the waiting callback gets true.
    void AnimateProgressInBehaviorComplete() override { OnSlideOutComplete(); }

    static void Describe(TypeDescription<BattleLeaderboardGemBadge> type);

protected:
    void OnEnabled() override;
    void UpdateProgress() override;
    int64_t GetEventTimeLeftToBeDisplayed() const override {
        return EventModel() ? EventModel()->CurrentStepTimeLeft() : 0;
    }
    void UpdateTimer(int64_t timeLeft) override;
    // Asks the same question as PlayMapAnimations, so time is claimed only for a change that would
    // be played.
    float GetAnimationTimeInternal() const override {
        return Player() && Player()->ShouldAnimateScoreChange() ? 1.7f : 0;
    }

private:
    IBattleLeaderboardGemPlayer *Player() const {
        return EventModel() ? EventModel()->GetComponent<IBattleLeaderboardGemPlayer>() : nullptr;
    }
    // Notices are limited to these two states. In any other, IsSliderPlayable says no and
    // PlaySlideOut reports false.
    bool IsRunning() const { return State() == PlayerFacingStates::START || State() == PlayerFacingStates::PROGRESS; }

    // With isSetUpForAnimation the face may keep the previous rank for a notice that is still to
    // come. Without it the current rank is drawn at once.
    void UpdateProgressHelper(bool isSetUpForAnimation);
    void Redraw() { UpdateProgressHelper(false); }
    // Only adapts Redraw to the signal's signature. The ranks are read from the player again, so
    // the arguments aren't needed.
    void RedrawAfterRankChange(int32_t, int32_t) { Redraw(); }
    void Follow();
    void Unfollow();
    void ShowRank(int32_t ordinal);
    void ShowBanner(std::string_view textKey, const Color &color);
    void ResetTriggers();
    void SlideOutText(std::string_view textKey, Material *material, std::string_view trigger);

    Ref<StandardBadgeView> view;
    Ref<SceneObject> lockObject;
    // On the notice.
    Ref<Label> rankChangeLabel;
    Ref<Material> startedTextMaterial, rankUpTextMaterial, rankDownTextMaterial;
    // Tints behind the bottom text. UpdateTimer chooses between the first two while time is left,
    // and the other two belong to the claim and end banners.
    Color progressBottomContainerColor, progressBottomContainerColorOnLowTime;
    Color claimBottomContainerColor, endBottomContainerColor;
    Ref<Tarrowby::StandardizedBadgeTweenController> standardizedBadgeTweenController;
    Ref<Animator> badgeAnimator;
    Ref<Sprite> progressSprite;
    Ref<Tarrowby::StandardizedMultiplierProgressionBarView> progressionBar;

    int32_t scoreDeltaToTween = 0;
    // Waits for the end of the notice that slides out. It is emptied before it is called, so each
    // callback is answered at most once.
    Delegate<void(bool isShown)> onSliderShowComplete;
    Action onSliderHideComplete;
};

// --- Life ---

void BattleLeaderboardGemBadge::OnEnabled() {
    StandardEventModelBadge::OnEnabled();
    // Brings the animator back to a known state, whatever it was showing when the badge was last
    // disabled. Advancing by 0 applies that state now rather than with the next frame.
    badgeAnimator->Rebind();
    badgeAnimator->Play(DEFAULT_IDLE_ANINIMATION_STATE);
    badgeAnimator->Advance(0);
    progressionBar->Cleanup();
}

void BattleLeaderboardGemBadge::Deactivate() {
    StandardEventModelBadge::Deactivate();
    // No clip will report back after this, so whoever waits for a notice is answered here: a
    // notice still sliding out counts as not shown, and a waiting hide callback is called.
    OnSlideInComplete();
    RemoveUpdateHandlers();
    RemoveUpdateQuestBadgeTimer();
    RemoveStandardizedEventLayerOnStateChanged();
    RemoveStandardizedEventLayerOnTerminated();
    Unfollow();
}

void BattleLeaderboardGemBadge::Show() {
    // PlaySlideIn overwrites onSliderHideComplete with its argument, so the waiting callback is
    // passed back in to survive.
    PlaySlideIn(onSliderHideComplete);
    StandardEventModelBadge::Show();
}

// Needs a model. Every redraw comes through here, so the old handlers are removed first; otherwise
// they would pile up and one change would redraw the badge several times.
void BattleLeaderboardGemBadge::Follow() {
    Unfollow();
    if (auto *orchestrator = EventModel()->GetComponent<IBattleLeaderboardGemOrchestrator>())
        orchestrator->RefreshTimerUpdated.Add(Delegate(this, &BattleLeaderboardGemBadge::Redraw));
    if (auto *player = Player())
        player->OnRankChanged.Add(Delegate(this, &BattleLeaderboardGemBadge::RedrawAfterRankChange));
}

void BattleLeaderboardGemBadge::Unfollow() {
    // Deactivate can get here without a model, and then there is no component to remove the
    // handlers from.
    if (!EventModel())
        return;
    if (auto *orchestrator = EventModel()->GetComponent<IBattleLeaderboardGemOrchestrator>())
        orchestrator->RefreshTimerUpdated.Remove(Delegate(this, &BattleLeaderboardGemBadge::Redraw));
    if (auto *player = Player())
        player->OnRankChanged.Remove(Delegate(this, &BattleLeaderboardGemBadge::RedrawAfterRankChange));
}

// --- Its face ---

void BattleLeaderboardGemBadge::UpdateProgress() {
    StandardEventModelBadge::UpdateProgress();
    // A regular update prepares for a notice, while the handlers added in Follow use Redraw and
    // show the current rank.
    UpdateProgressHelper(true);
}

void BattleLeaderboardGemBadge::UpdateProgressHelper(bool isSetUpForAnimation) {
    const BattleLeaderboardGemModel *model = EventModel();
    if (!model)
        return;
    // Starts from a blank face. The states without a branch below, such as LOCKED and START,
    // therefore show no rank, and nothing is left over from the state before.
    standardizedBadgeTweenController->ResetTween();
    view->ToggleMainIconTextBacking(false);
    view->SetMainIconTextText("");
    const PlayerFacingStates state = State();
    const bool isClaimable = state == PlayerFacingStates::CLAIM;
    lockObject->SetActive(state == PlayerFacingStates::LOCKED);
    view->SetLayout({.HasRewardPip = isClaimable});

    const IBattleLeaderboardGemPlayer *player = Player();
    const int32_t rank = player ? player->CurrentRankOrdinal() : 0;
    if (state == PlayerFacingStates::PROGRESS) {
        // The notice of the change brings the new one.
        const bool isChanging = isSetUpForAnimation && model->SeenMapBadgeStartedAnim() &&
                                (IsSliderPlayable(RANK_UP_SLIDER) || IsSliderPlayable(RANK_DOWN_SLIDER));
        // The player can't be null if isChanging is true, because IsSliderPlayable says no without
        // one. After a climb from 8 to 5 the badge still shows 8 here, and UpdateBadgeRankText
        // later puts in the 5.
        ShowRank(isChanging ? player->PreviousRankOrdinal() : rank);
        badgeAnimator->SetTrigger(CLAIM_IDLE_COMPLETE_TRIGGER);
    } else if (isClaimable) {
        ShowRank(rank);
        ShowBanner(CLAIM_KEY, claimBottomContainerColor);
        view->SetRewardPipCount(1);
        badgeAnimator->SetTrigger(CLAIM_IDLE_TRIGGER);
    } else if (state == PlayerFacingStates::END) {
        ShowRank(rank);
        ShowBanner(END_KEY, endBottomContainerColor);
        badgeAnimator->SetTrigger(CLAIM_IDLE_COMPLETE_TRIGGER);
    }
    Follow();
    // Comes last because it writes the bottom text and its tint again. Its own checks have the
    // final say, even over the banners shown above.
    UpdateTimer(GetEventTimeLeftToBeDisplayed());
}

void BattleLeaderboardGemBadge::ShowRank(int32_t ordinal) {
    view->ToggleMainIconTextBacking(true);
    view->SetMainIconTextText(ToText(ordinal));
}

// Lets a clip swap the previous rank for the current one at the right moment of the animation. It
// changes just the text, as ShowRank has already switched on the backing.
void BattleLeaderboardGemBadge::UpdateBadgeRankText() {
    if (const auto *player = Player())
        view->SetMainIconTextText(ToText(player->CurrentRankOrdinal()));
}

void BattleLeaderboardGemBadge::ShowBanner(std::string_view textKey, const Color &color) {
    view->SetBottomContainerText(Services::Translation()->Translate(textKey));
    view->SetBottomContainerImageTint(color);
}

// The order of the checks is the order of importance: rewards to claim, then a result not yet
// acknowledged, and only then the time.
void BattleLeaderboardGemBadge::UpdateTimer(int64_t timeLeft) {
    const BattleLeaderboardGemModel *model = EventModel();
    if (!model)
        return;
    if (model->HasUnclaimedRewardsNow())
        return ShowBanner(CLAIM_KEY, claimBottomContainerColor);
    // The result of a step waits to be shown.
    if (!model->SurvivalAcknowledged() || !model->EliminatedAcknowledged())
        return ShowBanner(END_KEY, endBottomContainerColor);
    // The current step's time means nothing to a player who is out or not yet admitted, so the
    // time of the whole leaderboard is shown instead.
    if (model->Eliminated() || State() == PlayerFacingStates::LOCKED)
        timeLeft = model->LeaderboardEventTimeLeft();
    view->SetBottomContainerText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft));
    // Time that has run out goes before low time: at 0 the end tint is used even if IsOnLowTime is
    // true.
    view->SetBottomContainerImageTint(timeLeft <= 0          ? endBottomContainerColor
                                      : model->IsOnLowTime() ? progressBottomContainerColorOnLowTime
                                                             : progressBottomContainerColor);
}

void BattleLeaderboardGemBadge::PlayMapAnimations() {
    IBattleLeaderboardGemPlayer *player = Player();
    if (!player || !player->ShouldAnimateScoreChange())
        return;
    // Taken before the score is marked as presented, so it doesn't depend on what marking does to
    // the previous score. Going from 120 to 150 gives 30.
    scoreDeltaToTween = int32_t(player->CurrentScore() - player->PreviousScore());
    badgeAnimator->SetTrigger(GAIN_STARS_TRIGGER);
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
    // A smaller ordinal is a better place: from 5 to 8 is a fall, from 8 to 5 a climb, and an
    // equal rank is neither. A previous rank of 0 is kept out of the falls, as otherwise going
    // from 0 to 7 would count as one.
    const int32_t before = player->PreviousRankOrdinal(), now = player->CurrentRankOrdinal();
    if (sliderId == RANK_DOWN_SLIDER)
        return player->ShouldAnimateRankChange() && before != 0 && now > before;
    if (sliderId == RANK_UP_SLIDER)
        return player->ShouldAnimateRankChange() && now < before;
    const auto *streak = model->Coordinator();
    // Due only if the next win would reach a higher key than the last one animated: with 2
    // animated, 3 plays the notice and 2 doesn't. An unknown id ends here too, and gives false.
    return sliderId == MULTIPLIER_SLIDER && streak &&
           streak->GetNextWinStreakKeyOnLevelWin() > streak->LastBadgeWinStreakKeyIntAnimated();
}

void BattleLeaderboardGemBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    BattleLeaderboardGemModel *model = EventModel();
    if (!model)
        Services::GetLogger<BattleLeaderboardGemBadge>().Warn(
            "BattleLeaderboardGemBadge PlaySlideOut TryGetEventModel failed");
    // The caller gets its answer at once if nothing can be played. Otherwise the callback is kept
    // until a clip or the streak's bar reports the end.
    if (!model || !IsRunning()) {
        onComplete(false);
        return;
    }
    onSliderShowComplete = std::move(onComplete);
    // A trigger left from an earlier redraw or notice could otherwise fire first and lead the
    // animator elsewhere. This must stay ahead of the new trigger.
    ResetTriggers();
    if (sliderId == STARTED_SLIDER) {
        // Marked when the notice starts, not when it ends, so one that is cut short isn't offered
        // again. From now on UpdateProgressHelper may also hold back the rank for a rank notice.
        model->SetSeenMapBadgeStartedAnim(true);
        SlideOutText(STARTED_KEY, startedTextMaterial.Get(), STARTED_TRIGGER);
    } else if (sliderId == RANK_DOWN_SLIDER) {
        SlideOutText(RANK_DOWN_KEY, rankDownTextMaterial.Get(), RANK_DOWN_TRIGGER);
        Player()->MarkRankPresented();
    } else if (sliderId == RANK_UP_SLIDER) {
        SlideOutText(RANK_UP_KEY, rankUpTextMaterial.Get(), RANK_UP_TRIGGER);
        Player()->MarkRankPresented();
    } else if (auto *streak = model->Coordinator(); streak && sliderId == MULTIPLIER_SLIDER) {
        badgeAnimator->SetTrigger(PROGRESSION_BAR_FLY_OUT);
        // Stores the same key that IsSliderPlayable compares with, so the notice isn't due again
        // until a win would lead to a higher one.
        streak->SetLastBadgeWinStreakKeyIntAnimated(streak->GetNextWinStreakKeyOnLevelWin());
    }
}

// The label is shared, so its text and material are replaced before the trigger makes it visible.
void BattleLeaderboardGemBadge::SlideOutText(std::string_view textKey, Material *material, std::string_view trigger) {
    rankChangeLabel->SetText(Services::Translation()->Translate(textKey));
    rankChangeLabel->SetSharedMaterial(material);
    badgeAnimator->SetTrigger(trigger);
}

// Only starts the slide. The callback is called from OnSlideInComplete, when the clip has ended or
// the badge is deactivated.
void BattleLeaderboardGemBadge::PlaySlideIn(Action onComplete) {
    ResetTriggers();
    onSliderHideComplete = std::move(onComplete);
    badgeAnimator->SetTrigger(HIDE_SLIDER_TRIGGER);
}

void BattleLeaderboardGemBadge::ResetTriggers() {
    // An animator's trigger stays set until a transition uses it, so each one the badge can set is
    // cleared here.
    for (const std::string_view trigger :
         {CLAIM_IDLE_TRIGGER, CLAIM_IDLE_COMPLETE_TRIGGER, STARTED_TRIGGER, GAIN_STARS_TRIGGER, RANK_UP_TRIGGER,
          RANK_DOWN_TRIGGER, HIDE_SLIDER_TRIGGER, PROGRESSION_BAR_FLY_OUT})
        badgeAnimator->ResetTrigger(trigger);
}

void BattleLeaderboardGemBadge::OnSlideOutComplete() {
    // The field is emptied before the call, so the callback may start the next notice without its
    // new callback being lost. If a clip reports twice, the second report does nothing.
    if (const auto onComplete = std::exchange(onSliderShowComplete, {}))
        onComplete(true);
}

void BattleLeaderboardGemBadge::OnSlideInComplete() {
    // If the show callback still waits now, the notice went away before it was fully out, hence
    // false. It is answered before the hide callback, so the caller hears of the two in their
    // natural order.
    if (const auto onShown = std::exchange(onSliderShowComplete, {}))
        onShown(false);
    if (const Action onHidden = std::exchange(onSliderHideComplete, {}))
        onHidden();
}

void BattleLeaderboardGemBadge::Describe(TypeDescription<BattleLeaderboardGemBadge> type) {
    using Self = BattleLeaderboardGemBadge;
    // The three methods are registered under fixed names for the animator's clips, so a renamed
    // function should keep its string.
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::view, &Self::lockObject, &Self::rankChangeLabel, &Self::startedTextMaterial,
                &Self::rankUpTextMaterial, &Self::rankDownTextMaterial, &Self::progressBottomContainerColor,
                &Self::progressBottomContainerColorOnLowTime, &Self::claimBottomContainerColor,
                &Self::endBottomContainerColor, &Self::standardizedBadgeTweenController, &Self::badgeAnimator,
                &Self::progressSprite, &Self::progressionBar>()
        .Method<&Self::OnSlideOutComplete>("OnSlideOutComplete")
        .Method<&Self::OnSlideInComplete>("OnSlideInComplete")
        .Method<&Self::UpdateBadgeRankText>("UpdateBadgeRankText");
}
DESCRIBED_TYPE(BattleLeaderboardGemBadge, "Tarrowby.BattleLeaderboardGemBadge")

}
