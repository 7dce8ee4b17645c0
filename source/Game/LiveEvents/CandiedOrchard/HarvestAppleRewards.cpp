/*
 * Runs the reward animations as a chain of coroutines, in which each stage starts the next as its
 * last act. A task's reward flies in, is revealed and leaves, and then hands over to the gold
 * chain if treeIsGold is set; either way EndRewards closes the sequence. The reveals share
 * rewardSpawned, which lets each start its reward flow once. The gold stages rely on
 * goldAppleIndex, so populateApples must have chosen the golden slot before.
 */
#include "Game/LiveEvents/CandiedOrchard/HarvestApples.h"

#include "Game/LiveEvents/CandiedOrchard/HarvestFestivalUIController.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestTree.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Frames/FrameTime.h"

// The two animations after a harvest: first what a completed task has made, then the golden fruit. Each picture flies
// to the middle, glows while its rewards come out, and leaves.
namespace Tarrowby {

static const PropertyName goalColor = "_Color";
static constexpr Color dusk{0, 0, 0, 0.6f};
static constexpr Color noDusk{0, 0, 0, 0};
static constexpr Color unseen{1, 1, 1, 0};

void CTRL_HF_Apples::startReward(bool hasRewardStandard) {
    if (hasRewardStandard)
        StartRoutine(rewardStandardCO());
    else if (treeIsGold)
        StartRoutine(rewardGoldAppleCO());
}

// --- Animation of a task's reward ---

Routine CTRL_HF_Apples::rewardStandardCO() {
    RectTransform &goal = *rewardGoalImage;
    // The decoy's transform stays in place and supplies the start, rotation and scale of the
    // flight; only the other picture moves.
    const RectTransform &resting = *rewardGoalImage_Decoy;
    animEventsCtrl->harvestGoalImage_Decoy->SetEnabled(false);
    animEventsCtrl->harvestGoalImage->SetEnabled(true);
    goal.SetRotation(resting.Rotation());
    Trigger(REWARDTEXTON_ANIM_TRIGGER);
    const Vector3 scale = resting.LocalScale();
    const Color before = screenOverlayPanel_Standard->Color();
    const Arc arc{rewardXOffsetCurve, rewardYOffsetCurve};
    for (float time = 0; time < rewardTweenTime;) {
        const float eased = Eased(time / rewardTweenTime);
        // Both ends are worked out anew each frame, so the flight still meets them if the layout
        // shifts on the way.
        goal.SetLocalPosition(OnTheWay(PlaceOf(resting, goal), PlaceOf(*tweenTarget_Center, goal), eased, arc));
        goal.SetLocalScale(Math::Lerp(scale, scale * rewardTargetScale, eased));
        // The screen darkens at its own pace: with a flight of 1 s and a rewardFinalTweenTime of
        // 0.5 s, the overlay is done at half the flight.
        screenOverlayPanel_Standard->SetColor(Math::Lerp(before, dusk, Eased(time / rewardFinalTweenTime)));
        co_await NextFrame();
        time += FrameTime::Delta();
    }
    // The loop stops without drawing the moment at which its time is up, so the exact end values
    // are set here.
    goal.SetLocalScale(scale * rewardTargetScale);
    goal.SetLocalPosition(PlaceOf(*tweenTarget_Center, goal));
    StartRoutine(rewardRevealStandardCO());
}

Routine CTRL_HF_Apples::rewardRevealStandardCO() {
    RectTransform &goal = *rewardGoalImage;
    Spawn(particles_rewardStandardCharge, goal, particleInstanceLayer.Get(), true);
    Spawn(particles_rewardStandardBurst, goal, particleInstanceLayer.Get());
    particles_StandardAppleSpawned = Spawn(particles_StandardApple, goal, particleInstanceLayer.Get());
    Material &material = *animEventsCtrl->harvestGoalImage->Material();
    const float glow = material.GetFloat(rimGlowValProp);
    const Vector3 scale = goal.LocalScale();
    const float length = goldAppleAwardRevealTime;
    for (float time = FrameTime::Delta(); time < length; time += FrameTime::Delta()) {
        const float part = time / length;
        material.SetFloat(rimGlowValProp, Math::Lerp(glow, 0.75f, part));
        // The fade counts from the start of the reveal, not from rewardRevealDelay. With a reveal
        // of 2 s it reaches unseen at 1.3 s.
        if (time > rewardRevealDelay)
            material.SetColor(goalColor, Math::Lerp(Color::White, unseen, time / (length - 0.7f)));
        // The exchange is reached only after the delay and lets one frame through; later frames
        // find the flag set. rewardImageSpawnDelay must stay below goldAppleAwardRevealTime, or
        // the loop ends before the rewards come out.
        if (time > rewardImageSpawnDelay && !std::exchange(rewardSpawned, true)) {
            HF_UI_Ctrl->StartRewardFlow();
            TryDestroyRectTransformGO(particles_StandardAppleSpawned);
        }
        goal.SetLocalScale(scale * rewardScaleCurve.Evaluate(part));
        goal.SetLocalEulerAngles({0, 0, rewardRotationCurve.Evaluate(part)});
        co_await NextFrame();
    }
    co_await WaitForSeconds(rewardWaitTime);
    StartRoutine(tweenRewardOffStandardCO());
}

// Ends with the next task's picture beside the bar, unless this task was the last one.
Routine CTRL_HF_Apples::tweenRewardOffStandardCO() {
    static const Vector3 large{2, 2, 2};
    RectTransform &goal = *rewardGoalImage;
    const RectTransform &resting = *rewardGoalImage_Decoy;
    Material &material = *animEventsCtrl->harvestGoalImage->Material();
    const Color before = screenOverlayPanel_Standard->Color();
    const bool isFinal = animEventsCtrl->FinalReward;
    // Freed here because the golden fruit's reveal may follow directly and tests the same flag.
    rewardSpawned = false;
    Trigger(REWARDTEXTOFF_ANIM_TRIGGER);
    // The picture turns transparent before SetGoalImage runs, so that the fade below starts from
    // nothing.
    material.SetColor(goalColor, unseen);
    material.SetFloat(rimGlowValProp, 0);
    goal.SetLocalScale(large);
    goal.SetLocalPosition(PlaceOf(*tweenTarget_Center, goal));
    animEventsCtrl->SetGoalImage(false);
    for (float time = FrameTime::Delta(); !isFinal && time < rewardNewFadeInTime; time += FrameTime::Delta()) {
        material.SetColor(goalColor, Math::Lerp(unseen, Color::White, Eased(time / rewardNewFadeInTime)));
        co_await NextFrame();
    }
    // The negative height turns the vertical curve over and halves it: a curve value of 40 moves
    // the path by -20.
    const Arc arc{rewardFinalXOffsetCurve, rewardFinalYOffsetCurve, -0.5f};
    for (float time = FrameTime::Delta(); time < rewardFinalTweenTime; time += FrameTime::Delta()) {
        const float eased = Eased(time / rewardFinalTweenTime);
        // After the last task the picture stays put, but the loop still runs to brighten the
        // screen.
        if (!isFinal) {
            goal.SetLocalPosition(OnTheWay(PlaceOf(*tweenTarget_Center, goal), PlaceOf(resting, goal), eased, arc));
            goal.SetLocalScale(Math::Lerp(large, Vector3::One, eased));
        }
        screenOverlayPanel_Standard->SetColor(Math::Lerp(before, noDusk, eased));
        co_await NextFrame();
    }
    screenOverlayPanel_Standard->SetColor(noDusk);
    animEventsCtrl->harvestGoalImage_Decoy->SetEnabled(!isFinal);
    animEventsCtrl->harvestGoalImage->SetEnabled(false);
    // rewardStandardCO does not set the colour itself, so the hidden picture must be left opaque
    // for the next task.
    material.SetColor(goalColor, Color::White);
    if (treeIsGold)
        StartRoutine(rewardGoldAppleCO());
    else
        EndRewards();
}

// --- Animation of the golden fruit's reward ---

Routine CTRL_HF_Apples::rewardGoldAppleCO() {
    Apple &gold = apples.at(size_t(goldAppleIndex));
    RectTransform &rect = *gold.rectTransform;
    handleGoldRayParticles(goldAppleIndex);
    // The fruit grows through scaleOffset, since evaluateAppleSquash overwrites the transform's
    // scale at each update.
    const Vector3 scale = gold.scaleOffset;
    const Vector3 rayScale = particles_GoldAppleSpawned ? particles_GoldAppleSpawned->LocalScale() : Vector3::One;
    const Color before = screenOverlayPanel_Gold->Color();
    const Arc arc{rewardXOffsetCurve, rewardYOffsetCurve};
    Trigger(REWARDTEXTGOLDON_ANIM_TRIGGER);
    for (float time = 0; time < rewardTweenTime;) {
        const float eased = Eased(time / rewardTweenTime);
        rect.SetLocalPosition(OnTheWay(gold.originPosition, PlaceOf(*tweenTarget_Center, rect), eased, arc));
        gold.scaleOffset = Math::Lerp(scale, scale * rewardTargetScale, eased);
        // The rays are a sibling of the fruit, not its child, so place and growth are copied to
        // them. They are null when no effect is assigned.
        if (particles_GoldAppleSpawned) {
            particles_GoldAppleSpawned->SetPosition(rect.Position());
            particles_GoldAppleSpawned->SetLocalScale(Math::Lerp(rayScale, rayScale * rewardTargetScale, eased));
        }
        screenOverlayPanel_Gold->SetColor(Math::Lerp(before, dusk, Eased(time / rewardFinalTweenTime)));
        // Calms the swing: full at the start, half at the middle of the flight, close to none at
        // its end. The weight is shared, so the other fruit on the tree calm down too.
        appleRotationWeight = 1 - Math::Clamp01(time / rewardTweenTime);
        co_await NextFrame();
        time += FrameTime::Delta();
    }
    gold.scaleOffset = scale * rewardTargetScale;
    rect.SetLocalPosition(PlaceOf(*tweenTarget_Center, rect));
    if (particles_GoldAppleSpawned)
        particles_GoldAppleSpawned->SetPosition(rect.Position());
    StartRoutine(rewardRevealGoldCO());
}

Routine CTRL_HF_Apples::rewardRevealGoldCO() {
    Apple &gold = apples.at(size_t(goldAppleIndex));
    Transform *layer = gold.rectTransform->Parent();
    Spawn(particles_rewardGoldCharge, *gold.rectTransform, layer, true);
    Spawn(particles_rewardGoldBurst, *gold.rectTransform, layer);
    const float glow = gold.material->GetFloat(rimGlowValProp);
    const Vector3 scale = gold.scaleOffset;
    const float length = goldAppleAwardRevealTime;
    for (float time = FrameTime::Delta(); time < length; time += FrameTime::Delta()) {
        const float part = time / length;
        gold.material->SetFloat(rimGlowValProp, Math::Lerp(glow, 1.5f, part));
        // The final reveal is full 0.5 s before the end: with a length of 2 s, at 1.5 s.
        if (time > rewardRevealDelay)
            gold.material->SetFloat(appleRevealFinalProp, Math::Clamp01(time / (length - 0.5f)));
        if (time > rewardImageSpawnDelay && !std::exchange(rewardSpawned, true)) {
            HF_UI_Ctrl->StartBonusRewardFlow();
            TryDestroyRectTransformGO(particles_GoldAppleSpawned);
        }
        // With a curve value of 0.1, evaluateAppleSquash adds 0.1 + 0.1 to the width and 0.1 - 0.1
        // to the height, so the fruit gets wider by 0.2 and keeps its height.
        gold.squash = gold.scaleAdd.x = gold.scaleAdd.y = rewardSquashCurve.Evaluate(part);
        gold.scaleOffset = scale * rewardScaleCurve.Evaluate(part);
        gold.rotationAdd = rewardRotationCurve.Evaluate(part);
        co_await NextFrame();
    }
    co_await WaitForSeconds(rewardWaitTime);
    StartRoutine(tweenRewardOffGoldCO());
}

Routine CTRL_HF_Apples::tweenRewardOffGoldCO() {
    const Color before = screenOverlayPanel_Gold->Color();
    Trigger(REWARDTEXTGOLDOFF_ANIM_TRIGGER);
    for (float time = FrameTime::Delta(); time < rewardFinalTweenTime; time += FrameTime::Delta()) {
        screenOverlayPanel_Gold->SetColor(Math::Lerp(before, noDusk, Eased(time / rewardFinalTweenTime)));
        co_await NextFrame();
    }
    screenOverlayPanel_Gold->SetColor(noDusk);
    Apple &gold = apples.at(size_t(goldAppleIndex));
    // The fruit returns to its slot only after the overlay is clear. Zero growth leaves the slot
    // bare until the tree sprouts again.
    gold.rectTransform->SetLocalPosition(gold.originPosition);
    gold.material->SetFloat(appleRevealFinalProp, 0);
    SetGrowth(gold, 0, 0, 0, ripenColor_Gold);
    rewardSpawned = treeIsGold = false;
    appleRotationWeight = 1;
    treeAnimator->SetBool("useGoldApple", false);
    EndRewards();
}

void CTRL_HF_Apples::EndRewards() {
    // After the last task the watering can stays away, as nothing is left to water.
    if (!animEventsCtrl->FinalReward)
        Trigger(WATERCANAPPEAR_ANIM_TRIGGER);
    HF_UI_Ctrl->EnablePlay();
    animEventsCtrl->RewardFlowComplete();
}

}
