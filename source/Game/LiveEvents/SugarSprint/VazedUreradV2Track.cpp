/*
 * Puts the player's car and those of the bots on their lanes and moves them from the score last
 * seen to the current one. The manager's Setup hands each lane both scores; the lane places the
 * car, moves the tween's destination and raises flags. PlayProgressAnimations and
 * PlayEnterAnimations use up those flags later, so Setup has to come first. The manager keeps the
 * last scores by slot, the player's first, and drops them when the model's reset index changes.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradV2Track.h"

#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::MotionGroup;
using Norvex::MotionObject;
using Norvex::RewardModels;

// --- A rank ---

void VazedUreradV2RankPip::Show(bool hasRewards) const {
    Host()->SetActive(true);
    pipImage->SetSprite((hasRewards ? rewardsSprite : noRewardsSprite).Get());
    if (vfx)
        vfx->SetActive(hasRewards);
}

// --- A lane ---

void VazedUreradV2PlayerProgression::Setup(int32_t previousScore, int32_t score, int32_t maxScore, int32_t rank,
                                           const RewardModels &rewards, bool hidden, bool showEnterAnimation,
                                           bool canPlayWinTween) {
    SetupRank(rank, rewards, hidden);
    playEnterTween = showEnterAnimation;
    // An enter animation rules out the win tween, since the car then waits at enterTweenStart and
    // not on its lane.
    playWinTween = !showEnterAnimation && canPlayWinTween && score >= maxScore;
    ProgressTweenReady = false;
    if (showEnterAnimation) {
        scoreText->SetText(ToText(score));
        PutCarAt(*enterTweenStart);
    } else if (score < maxScore || canPlayWinTween) {
        // With previous score 3, score 5 and goal 10 the car starts at 0.3 of the lane and the
        // destination goes to 0.5. At 10 of 10 with canPlayWinTween the tween is ready even if the
        // score hasn't changed, because the car still has to drive past the line.
        SetScoreImmediate(previousScore, maxScore);
        ProgressTweenReady = previousScore != score || playWinTween;
        if (!ProgressTweenReady)
            return;
        // UpdateScoreText writes this value when a motion calls it. Until then the label keeps the
        // previous score.
        targetScore = score;
        PlaceOnLane(*tweenDestination, score, maxScore);
    } else {
        scoreText->SetText(ToText(score));
        PutCarAt(*winTweenDestination);
    }
}

void VazedUreradV2PlayerProgression::SetupRank(int32_t rank, const RewardModels &rewards, bool hidden) {
    hasRewards = !rewards.empty();
    rewardTooltip->Setup(rewards, RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable, -1);
    rewardTooltip->HideInstant();
    // Lifts the block that ShowRewards may have set for a tooltip that was still open.
    BlockInput(false);
    tooltipButton->SetInteractable(hasRewards);
    // Rank 1 becomes index 0. For a rank below 1 the finish line and the pips stay as they are.
    zeroIndexedRank = rank - 1;
    if (zeroIndexedRank < 0)
        return;
    if (!hidden)
        return ShowRank();
    finishLineImage->SetColor(sharedAssets->DefaultRankColor());
    HidePips();
}

// Works from the stored rank and hasRewards, so that the manager's Show can reveal a lane later
// that was set up as hidden.
void VazedUreradV2PlayerProgression::ShowRank() const {
    finishLineImage->SetColor(hasRewards ? sharedAssets->RankColor(zeroIndexedRank) : sharedAssets->DefaultRankColor());
    for (size_t place = 0; place < rankPips.size(); ++place) {
        if (int32_t(place) == zeroIndexedRank)
            rankPips[place]->Show(hasRewards);
        else
            rankPips[place]->Hide();
    }
}
void VazedUreradV2PlayerProgression::HidePips() const {
    for (const Ref<VazedUreradV2RankPip> &pip : rankPips)
        pip->Hide();
}

void VazedUreradV2PlayerProgression::SetScoreImmediate(int32_t score, int32_t maxScore) const {
    scoreText->SetText(ToText(score));
    PlaceOnLane(*playerCarTransform, score, maxScore);
}

void VazedUreradV2PlayerProgression::PlaceOnLane(Transform &target, int32_t score, int32_t maxScore) const {
    // A goal below 1 counts as no progress, which avoids a division by zero. The clamp keeps a car
    // with 12 of 10 at the finish.
    const float part = maxScore < 1 ? 0 : Math::Clamp01(float(score) / float(maxScore));
    Vector3 position = target.LocalPosition();
    // Changes x alone, so the target keeps its own height. The ends' local x becomes the target's
    // local x, so all of them need the same parent space to line up.
    position.x = Math::Lerp(minPosition->LocalPosition().x, maxPosition->LocalPosition().x, part);
    target.SetLocalPosition(position);
}

bool VazedUreradV2PlayerProgression::PlayProgressTween() {
    // Clears the flag while reading it, so a second call without a new Setup plays nothing and
    // returns false.
    if (!std::exchange(ProgressTweenReady, false))
        return false;
    tweener->TweenSingleMotionGroup(playWinTween ? Win : Progress);
    return playWinTween;
}

void VazedUreradV2PlayerProgression::PlayEnterTween() {
    if (std::exchange(playEnterTween, false))
        tweener->TweenSingleMotionGroup(Enter);
}
bool VazedUreradV2PlayerProgression::EnterTweenInProgress() const {
    return std::ranges::any_of(tweener->motionGroups.at(Enter).motionObjects,
                               [](const std::shared_ptr<MotionObject> &car) { return car->data.tweenInProgress; });
}

void VazedUreradV2PlayerProgression::ShowRewards(bool closesOnClick, bool blockInput) {
    if (!hasRewards)
        return;
    if (blockInput) {
        // The block is set before the tooltip appears and is lifted by its OnHide, so the overlay
        // takes the taps for as long as the tooltip is up.
        BlockInput(true);
        rewardTooltip->OnHide.Set({this, [this] { BlockInput(false); }});
    }
    rewardTooltip->Show(closesOnClick, true, GenericTooltip::standardAutoHideTime);
}
void VazedUreradV2PlayerProgression::BlockInput(bool does) const {
    if (overlayCanvas)
        overlayCanvas->SetBlocksRaycasts(does);
}

void VazedUreradV2PlayerProgression::SetIdlePfxEnabled(bool state) const {
    if (!idlePfx)
        return;
    if (state)
        idlePfx->Play();
    else
        idlePfx->Stop();
}
void VazedUreradV2PlayerProgression::SetProgressUIActive(bool active) const { progressUI->SetActive(active); }

// --- All lanes ---

std::vector<VazedUreradV2PlayerProgression *> VazedUreradV2PlayerManager::Lanes() const {
    // The same order as the slots of previousScores: the player first, then the bots.
    std::vector<VazedUreradV2PlayerProgression *> lanes{playerView.Get()};
    for (const Ref<VazedUreradV2PlayerProgression> &bot : botViews)
        lanes.push_back(bot.Get());
    return lanes;
}

// Returns the current score for a car that is shown for the first time, so that it doesn't move.
int32_t VazedUreradV2PlayerManager::GetPreviousScore(size_t slot, int32_t score) {
    // Hands out the old score and stores the new one in one step. If the slot holds 3 and the
    // score is 5, this returns 3; the next Setup with 5 gets 5, and the car stays. An unknown slot
    // is appended, so new slots have to come in ascending order, as they do in Setup.
    if (slot < previousScores.size())
        return std::exchange(previousScores[slot], score);
    previousScores.push_back(score);
    return score;
}

void VazedUreradV2PlayerManager::Setup(const VazedUreradV2QuestModel &model, bool hidden, bool showEnterAnimation) {
    // A new reset index means that the stored scores belong to a former race; cars must not drive
    // from there.
    if (std::exchange(resetIndex, model.ResetIndex()) != model.ResetIndex())
        previousScores.clear();
    const bool canPlayWinTween = model.ShowFullRaceEndAnimation();
    const auto setupLane = [&](VazedUreradV2PlayerProgression &lane, size_t slot, int32_t score, int32_t rank) {
        lane.Setup(GetPreviousScore(slot, score), score, model.Goal(), rank, model.RankRewards(rank, true), hidden,
                   showEnterAnimation, canPlayWinTween);
    };
    setupLane(*playerView, 0, model.Score(), model.GetPlayerLeaderboardRank(0));
    playerView->Icon().SetupWithLocalPlayer();

    const auto &bots = model.GetLeaderboardBots();
    const std::vector<int32_t> ranks = model.GetBotRanks();
    // Stops at the shortest of the three lists, so no index runs past its end. Slot 0 is the
    // player's, hence i + 1 for the bots.
    for (size_t i = 0; i < std::min({botViews.size(), bots.size(), ranks.size()}); ++i) {
        setupLane(*botViews[i], i + 1, bots[i]->ScoreRoundedDown(), ranks[i]);
        botViews[i]->Icon().SetupWithBotProfile(model.GetBotProfile(int32_t(i)));
    }
}

void VazedUreradV2PlayerManager::PlayProgressAnimations() {
    bool hasFinished = false;
    // The |= calls every lane even after one has reported a win; a short-circuiting || would leave
    // the later cars standing.
    for (VazedUreradV2PlayerProgression *lane : Lanes())
        hasFinished |= lane->PlayProgressTween();
    BlockInput(hasFinished);
}

void VazedUreradV2PlayerManager::PlayEnterAnimations(Action onComplete) {
    // Stops a run that is still under way, so that two don't send the cars in at once.
    entering.Stop();
    entering = StartRoutine(EnterCR(std::move(onComplete)));
}

// Starts the cars enterStaggerTime apart. With four bots the player starts at 0 s, the bots at
// about 0.1 to 0.4 s, and the wait for the last car begins at about 0.5 s.
Routine VazedUreradV2PlayerManager::EnterCR(Action onComplete) {
    playerView->PlayEnterTween();
    if (!botViews.empty())
        co_await WaitForSeconds(enterStaggerTime);
    for (size_t i = 0; i < botViews.size(); ++i) {
        botViews[i]->PlayEnterTween();
        co_await WaitForSeconds(enterStaggerTime);
    }
    const Ref<VazedUreradV2PlayerProgression> last = botViews.empty() ? playerView : botViews.back();
    // A lane that no longer exists counts as entered, so the wait can end and onComplete still
    // runs.
    const Delegate<bool()> hasEntered = [last] { return !last || !last->EnterTweenInProgress(); };
    co_await WaitForContent(hasEntered, "the last car's way to the start");
    onComplete();
}

void VazedUreradV2PlayerManager::AutoShowTooltips() const {
    // Has to come before the loop, in which each lane with rewards sets a block of its own.
    BlockInput(false);
    for (VazedUreradV2PlayerProgression *lane : Lanes())
        lane->AutoShowTooltip(true);
}

void VazedUreradV2PlayerManager::SetIdlePfxEnabled(bool state) const {
    for (const VazedUreradV2PlayerProgression *lane : Lanes())
        lane->SetIdlePfxEnabled(state);
}
void VazedUreradV2PlayerManager::Hide() const {
    for (const VazedUreradV2PlayerProgression *lane : Lanes())
        lane->SetProgressUIActive(false);
}
void VazedUreradV2PlayerManager::Show() const {
    for (const VazedUreradV2PlayerProgression *lane : Lanes()) {
        lane->SetProgressUIActive(true);
        lane->ShowRank();
    }
}

void VazedUreradV2RankPip::Describe(TypeDescription<VazedUreradV2RankPip> type) {
    using Self = VazedUreradV2RankPip;
    type.Base<Component>().Fields<&Self::rewardsSprite, &Self::noRewardsSprite, &Self::vfx, &Self::pipImage>();
}
void VazedUreradV2PlayerProgression::Describe(TypeDescription<VazedUreradV2PlayerProgression> type) {
    using Self = VazedUreradV2PlayerProgression;
    type.Base<Component>()
        .Fields<&Self::PlayerIcon, &Self::playerCarTransform, &Self::scoreText, &Self::minPosition, &Self::maxPosition,
                &Self::tweener, &Self::tweenDestination, &Self::winTweenDestination, &Self::enterTweenStart,
                &Self::finishLineImage, &Self::sharedAssets, &Self::rankPips, &Self::tooltipButton, &Self::carAnimator,
                &Self::progressUI, &Self::idlePfx, &Self::rewardTooltip, &Self::overlayCanvas>()
        .Methods<&Self::ShowTooltip>()
        .Method<&Self::PlayMoveAnimation>("PlayMoveAnimation")
        .Method<&Self::PlayUpdateScoreAnimation>("PlayUpdateScoreAnimation")
        .Method<&Self::UpdateScoreText>("UpdateScoreText");
}
void VazedUreradV2PlayerManager::Describe(TypeDescription<VazedUreradV2PlayerManager> type) {
    using Self = VazedUreradV2PlayerManager;
    type.Base<Component>()
        .Fields<&Self::playerView, &Self::botViews, &Self::defaultProfileSprite, &Self::overlayCanvas>();
}
DESCRIBED_TYPE(VazedUreradV2RankPip, "Tarrowby.VazedUreradV2RankPip")
DESCRIBED_TYPE(VazedUreradV2PlayerProgression, "Tarrowby.VazedUreradV2PlayerProgression")
DESCRIBED_TYPE(VazedUreradV2PlayerManager, "Tarrowby.VazedUreradV2PlayerManager")

}
