/*
 * Draws one chest of the hunt's row and animates its changes. Refresh sets the resting look from
 * the model by comparing the chest's task index with the current one, and ShowCurrent adds the
 * details of the current chest. PlayChestTransition then plays the clips that lead from one look
 * to another, while FillTrail moves the progress trail beside them. Init must set the index before
 * Refresh, since the look, the rewards and the click signal depend on it.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2ScrollerChest.h"

#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2GemModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Motion/ClipControls.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;

// --- State ---

void TreasureHuntV2ScrollerChest::Refresh(const TreasureHuntV2GemModel &model,
                                          const TreasureHuntV2SharedAssets &sharedAssets) {
    // Clears what an earlier Refresh or transition may have left. The code below turns on again
    // what the present state needs.
    countObject->SetActive(false);
    claimSparklePfx->Stop();
    trail.Kill();
    progressFill->SetFillAmount(0);
    const int32_t chest = model.ChestIndexFromTaskIndex(index);
    chestImage->SetSprite(sharedAssets.ChestSprite(chest, false));
    chestImageOpen->SetSprite(sharedAssets.ChestSprite(chest, true));
    // Kept as the starting point for IncrementCount, which has no model to ask.
    completedCount = model.FinalTaskCompletedCount();
    rewardToolTip->UpdateViewData(model.RewardsFromTaskIndex(index), chestRectTrans.Get(),
                                  RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable, -1);
    shipObject->SetActive(index == 0);

    // With a current task of 2, chests 0 and 1 are claimed and have a full trail, chest 2 is drawn
    // by ShowCurrent, and chest 3 is inactive with an empty trail.
    if (index == model.TaskIndex())
        return ShowCurrent(model);
    const bool isClaimed = index < model.TaskIndex();
    Play(isClaimed ? claimedIdleClip : inActiveIdleClip);
    if (isClaimed)
        progressFill->SetFillAmount(1);
    DeactivateChestVfx();
}

void TreasureHuntV2ScrollerChest::ShowCurrent(const TreasureHuntV2GemModel &model) {
    const PlayerFacingStates state = model.CurrentState();
    // Before the start there is no progress, so the trail stays empty as Refresh left it.
    if (state == START)
        return Play(notStartedIdleClip);
    chestShine->SetEnabled(!model.EventComplete());
    // The count appears just on the last chest, if it can repeat and was won at least once.
    if (index == model.NumTasks() - 1 && model.FinalTaskRepeat() && completedCount > 0) {
        countObject->SetActive(true);
        countText->SetText(ToText(completedCount));
    }
    if (state == CLAIM) {
        claimSparklePfx->Play();
        FadeImage(*radialBurst, true, 0.5f);
    }
    Play(state == CLAIM ? readyToClaimIdleClip : startedIdleClip);

    // At least 1, so that a goal of zero can't cause a division by zero.
    const float goal = float(std::max(1, model.Goal()));
    // The trail starts one level short, so that the latest win is seen to fill it. A score of 3
    // with a goal of 5 starts at 0.4 and grows to 0.6. A score of 0 gives 0 for both, and nothing
    // moves.
    const float from = float(std::max(model.Score() - 1, 0)) / goal, to = float(model.Score()) / goal;
    progressFill->SetFillAmount(from);
    if (to > from)
        FillTrail(to, 1, 1, progressFillSFX);
}

void TreasureHuntV2ScrollerChest::OnSecond(const TreasureHuntV2GemModel &model) const {
    const PlayerFacingStates state = model.CurrentState();
    // In the other states the timer keeps its last text and color.
    if (state != END && state != PROGRESS)
        return;
    timerBacking->SetColor(model.TaskTimerColor());
    timerText->SetText(state == END ? ToUpper(Services::Translation()->Translate("Badge_end")) : model.TaskTimerText());
}

void TreasureHuntV2ScrollerChest::IncrementCount() { countText->SetText(ToText(++completedCount)); }

// --- Animations ---

void TreasureHuntV2ScrollerChest::Play(const Ref<AnimationClip> &clip) const {
    if (!clip)
        return;
    // Clips are played by name, so the player must have the clip before Play can find it. It is
    // added on first use.
    if (!animationComponent->GetClip(clip->Name()))
        animationComponent->AddClip(clip.Get());
    animationComponent->Play(clip->Name());
}

// Takes the clip by value, so that the routine keeps its own reference while it is suspended.
// Without a clip it ends at once, and the transition goes on to its next step.
Routine TreasureHuntV2ScrollerChest::PlayToEnd(Ref<AnimationClip> clip) const {
    if (!clip)
        co_return;
    Play(clip);
    WaitForAnimationToFinish end(*animationComponent, *clip);
    co_await end;
}

void TreasureHuntV2ScrollerChest::FillTrail(float amount, float duration, float delay,
                                            const Ref<SoundDefinition> &sound) {
    // Two sequences must not write the fill amount at the same time, so the earlier one is stopped
    // first.
    trail.Kill();
    trail = TweenSequence();
    // The sound waits for the delay too, and so begins together with the movement.
    trail.AppendInterval(delay)
        .AppendCallback({this,
                         [sound] {
                             if (sound)
                                 Services::Sound()->PlaySound(sound.Get(), 0.5f);
                         }})
        .Append(TweenStep::Change(progressFill.Get(), "fillAmount", amount, duration))
        .LinkTo(Host());
}

// Cases that end in a resting look start its idle clip last, after the one-time clips. The count
// matters just for ClaimInfinite.
Routine TreasureHuntV2ScrollerChest::PlayChestTransition(ChestTransitionClip transition,
                                                         int32_t finalTaskCompletedCount) {
    using enum ChestTransitionClip;
    switch (transition) {
    case Activate:
        co_await PlayToEnd(activateClip);
        Play(notStartedIdleClip);
        break;
    case Deactivate:
        // FillTrail doesn't wait, so the trail empties while the clip plays.
        FillTrail(0, 0.5f, 0, progressEraseShortSFX);
        co_await PlayToEnd(deactivateClip);
        DeactivateChestVfx();
        break;
    case Open:
        co_await PlayToEnd(openClip);
        break;
    case Claim:
        co_await PlayToEnd(claimClip);
        Play(claimedIdleClip);
        DeactivateChestVfx();
        break;
    case ClaimInfinite:
        // A count above 1 means that the number is already on view. Otherwise it first appears as
        // 0, and IncrementCount raises it during the clips.
        if (finalTaskCompletedCount > 1) {
            co_await PlayToEnd(openClip);
        } else {
            countText->SetText("0");
            countObject->SetActive(true);
            co_await PlayToEnd(openFirstInfiniteClip);
        }
        co_await PlayToEnd(claimInfiniteClip);
        FillTrail(0, 1.5f, 0, progressEraseLongSFX);
        co_await PlayToEnd(closeClip);
        // The chest will be played for again, so it ends as not started instead of claimed.
        Play(notStartedIdleClip);
        // Fades the burst alone. DeactivateChestVfx would also turn off the shine, which this
        // chest keeps because it stays the current one.
        FadeImage(*radialBurst, false, 0.5f);
        break;
    case Unclaim:
        FillTrail(0, 0.5f, 0, progressEraseShortSFX);
        co_await PlayToEnd(unclaimClip);
        break;
    case DeactivateClaimed:
        FillTrail(0, 0.5f, 0, progressEraseShortSFX);
        co_await PlayToEnd(deactivateClaimedClip);
        break;
    case Restart:
        FillTrail(0, 0.5f);
        co_await PlayToEnd(restartClip);
        DeactivateChestVfx();
        break;
    }
    // Makes the routine wait for a frame even if its clips are not set.
    co_await NextFrame();
}

void TreasureHuntV2ScrollerChest::DeactivateChestVfx() const {
    FadeImage(*radialBurst, false, 0.5f);
    chestShine->SetEnabled(false);
}

void TreasureHuntV2ScrollerChest::FadeImage(Image &image, bool fadeIn, float duration) {
    SceneObject &object = *image.Host();
    // Stops an earlier fade of this image. Its end could otherwise hide an image that is now to be
    // seen.
    KillTweens(&image);
    // Both colors keep the image's red, green and blue, and differ in alpha alone.
    Color seen = image.Color(), unseen = seen;
    seen.a = 1;
    unseen.a = 0;
    if (duration <= 0) {
        image.SetColor(fadeIn ? seen : unseen);
        return object.SetActive(fadeIn);
    }
    // A hidden image needs no fade. Going on would activate it below and show it for the length of
    // the fade.
    if (!fadeIn && !object.IsActiveSelf())
        return;
    // A fade in starts from full transparency. A fade out starts from the present alpha, so it can
    // take over from a fade in that is half done.
    if (fadeIn)
        image.SetColor(unseen);
    object.SetActive(true);
    TweenSequence fade;
    fade.Append(TweenStep::Change(&image, "color", fadeIn ? seen : unseen, duration));
    if (!fadeIn)
        fade.OnComplete({&image, [&object] { object.SetActive(false); }});
}

// --- The chest's contents ---

void TreasureHuntV2ScrollerChest::SetBlocked(bool is) const {
    // The overlay is optional, and without it input is not blocked.
    if (overlayCanvas)
        overlayCanvas->SetBlocksRaycasts(is);
}

void TreasureHuntV2ScrollerChest::ShowTooltip() {
    BlockInput();
    // Added before the tooltip is shown, so that its hiding can't be missed. The handler runs
    // once, so repeated taps don't pile up handlers.
    AddOnce(rewardToolTip->HideTweenComplete, {this, &TreasureHuntV2ScrollerChest::UnBlockInput});
    rewardToolTip->Show(true);
}

void TreasureHuntV2StageIsland::Describe(TypeDescription<TreasureHuntV2StageIsland> type) {
    type.Base<Component>()
        .Fields<&TreasureHuntV2StageIsland::animationComponent, &TreasureHuntV2StageIsland::islandIndex>();
}
void TreasureHuntV2ScrollerChest::Describe(TypeDescription<TreasureHuntV2ScrollerChest> type) {
    using Self = TreasureHuntV2ScrollerChest;
    type.Base<Component>()
        .Fields<&Self::rectTrans, &Self::chestRectTrans, &Self::chestImage, &Self::chestImageOpen, &Self::timerText,
                &Self::timerBacking, &Self::countObject, &Self::countText, &Self::progressFill, &Self::shipObject,
                &Self::animationComponent, &Self::notStartedIdleClip, &Self::startedIdleClip,
                &Self::readyToClaimIdleClip, &Self::claimedIdleClip, &Self::inActiveIdleClip, &Self::activateClip,
                &Self::deactivateClip, &Self::openClip, &Self::claimClip, &Self::openFirstInfiniteClip,
                &Self::claimInfiniteClip, &Self::closeClip, &Self::unclaimClip, &Self::deactivateClaimedClip,
                &Self::restartClip, &Self::radialBurst, &Self::claimSparklePfx, &Self::chestShine, &Self::rewardToolTip,
                &Self::overlayCanvas, &Self::progressFillSFX, &Self::progressEraseLongSFX,
                &Self::progressEraseShortSFX>()
        .Methods<&Self::IncrementCount, &Self::ShowTooltip, &Self::OnChestClicked>();
}
DESCRIBED_TYPE(TreasureHuntV2StageIsland, "Tarrowby.TreasureHuntV2StageIsland")
DESCRIBED_TYPE(TreasureHuntV2ScrollerChest, "Tarrowby.TreasureHuntV2ScrollerChest")

}
