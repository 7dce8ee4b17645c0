/*
 * Steps a progress bar through a list of tiers in a routine that turns elapsed time into scores
 * and raises them as signals; nothing is drawn here. The tier data and the tier infos are two
 * lists read by the same index, so both have to be set before tweenFillBar starts the run.
 * Listeners steer the run through the pause flag, which holds back the next tier. The remaining
 * methods are mostly hooks for clips, which spawn particles, set triggers and aim a motion group
 * at the airship.
 */
#include "Game/LiveEvents/Collection/CollectionV2ProgressBarFillAnimation.h"

#include "Game/Airships/IAirshipService.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Map/Objects/IslandAirship.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraReach.h"
#include "Engine/UI/Motion/MotionController.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Services;

void CollectionV2ProgressBarFillAnimation::OnStart() {
    animator = GetComponent<Hostside::Animator>();
    Services::Event()->AddEventHandler<PlayLevel>(this, &CollectionV2ProgressBarFillAnimation::OnPlayLevel);
}

void CollectionV2ProgressBarFillAnimation::OnPlayLevel() {
    if (rewardSpawnParent)
        for (int i = rewardSpawnParent->ChildCount() - 1; i >= 0; --i)
            Destroy(rewardSpawnParent->Child(i)->Host());
}

// --- Filling ---

void CollectionV2ProgressBarFillAnimation::CancelTweenAndUnpause() {
    collectAnimationDataList.clear();
    tweenFillBarRoutineHandle.Stop();
    isProgressBarFillPaused = false;
}

// Replaces whatever list was set, and ends with its own signal in place of
// ProgressBarAnimationOver. If the tier fills, OnProgressBarFull still carries the first entry of
// CollectedStuffTierInfos.
void CollectionV2ProgressBarFillAnimation::PlayOnlyBarProgressOnce(const CollectAnimationData &collectAnimationData) {
    collectAnimationDataList = {collectAnimationData};
    InternalTweenFillBar({this, [this] { PlayOnlyBarProgressOnceOver.Raise(); }});
}

void CollectionV2ProgressBarFillAnimation::tweenFillBar() {
    InternalTweenFillBar({this, [this] { ProgressBarAnimationOver.Raise(); }});
}

void CollectionV2ProgressBarFillAnimation::InternalTweenFillBar(Action doneCallback) {
    // A second run beside the first would raise mixed values for one bar. The stopped run never
    // reaches its callback.
    tweenFillBarRoutineHandle.Stop();
    tweenFillBarRoutineHandle = tweenFillBarRoutine(std::move(doneCallback));
    StartRoutine(tweenFillBarRoutineHandle);
}

Routine CollectionV2ProgressBarFillAnimation::tweenFillBarRoutine(Action doneCallback) {
    for (size_t i = 0; i < collectAnimationDataList.size(); ++i) {
        // If the only tier stays unfinished, there is no info for it, so an empty one is used.
        const CollectionV2CollectedStuffTierInfo tier =
            i < CollectedStuffTierInfos.size() ? CollectedStuffTierInfos[i] : CollectionV2CollectedStuffTierInfo();
        // Both arguments are copied into the routine, so replacing or clearing the lists while it
        // waits can't pull them away.
        co_await tweenFillBarOnce(collectAnimationDataList[i], tier);
    }
    doneCallback();
}

Routine CollectionV2ProgressBarFillAnimation::tweenFillBarOnce(CollectAnimationData data,
                                                               CollectionV2CollectedStuffTierInfo tierInfo) {
    // The flag is read only here and at the check for a full tier, so pausing midway lets this
    // tier run to its end.
    while (isProgressBarFillPaused)
        co_await NextFrame();
    const auto start = float(data.FillInitialVal);
    const auto way = float(data.FillTargetVal) - start;
    // Keeps the division below defined when FillMaxVal is 0.
    const auto max = float(std::max(1, data.FillMaxVal));
    UpdateProgressBarSprite.Raise(data.CollectedSprite.Get(), data.RewardData);
    UpdateProgressBarValues.Raise(data.FillInitialVal, data.FillMaxVal);
    // With fillBarTime at 0 or less the loop is skipped: there is no division by it, and neither
    // the progress nor OnProgressBarFull is raised, only the closing values.
    for (float time = 0; time < fillBarTime;) {
        time += FrameTime::Delta();
        // The clamp keeps a curve that overshoots within the tier. From 3 to 8 of 10 with the
        // curve at 0.5, the score is 5.5, shown as 6, with the progress at 0.55.
        const float score = start + way * Math::Clamp01(fillTweenCurve.Evaluate(time / fillBarTime));
        UpdateProgressBarValues.Raise(int32_t(std::ceil(score)), data.FillMaxVal);
        UpdateProgressBarProgress.Raise(score / max);
        if (score >= max && !isProgressBarFillPaused)
            OnProgressBarFull.Raise(tierInfo);
        co_await NextFrame();
    }
    // Shows the exact target even where the curve doesn't end at 1, and the extra frame comes
    // before the next tier's values replace it.
    UpdateProgressBarValues.Raise(data.FillTargetVal, data.FillMaxVal);
    co_await NextFrame();
}

// --- Other calls by clips ---

Transform *CollectionV2ProgressBarFillAnimation::GetAirshipTransform() {
    const Norvex::ServiceRef<IAirshipService> airships;
    const IslandAirship *airship = airships ? airships->IslandAirship() : nullptr;
    debugAirshipTransform = airship ? airship->GetTransform() : fallbackAirshipTransform.Get();
    return debugAirshipTransform.Get();
}

void CollectionV2ProgressBarFillAnimation::applyTweenDestinations(int32_t index) {
    Norvex::MotionGroup &group = motionController->motionGroups.at(size_t(index));
    Transform *const airship = GetAirshipTransform();
    if (airship != fallbackAirshipTransform.Get() && fallbackAirshipTransform) {
        // The map has a camera of its own: the flight ends where that camera shows the airship.
        fallbackAirshipTransform->SetPosition(Norvex::PlaceOnCanvasOf(*this, airship->Position()));
        // The fallback itself has been moved, so a later call that finds no airship aims at this
        // place until something moves it again.
        group.groupDestination = fallbackAirshipTransform;
    } else {
        group.groupDestination = airship;
    }
    Norvex::MotionController::UpdateDestination(group);
}

void CollectionV2ProgressBarFillAnimation::spawnChargeParticles() {
    Instantiate(chargeParticles, centerTweenLocation.Get());
}
void CollectionV2ProgressBarFillAnimation::spawnBurstParticles() {
    Instantiate(burstParticles, centerTweenLocation.Get());
}
void CollectionV2ProgressBarFillAnimation::setAnimationTrigger(const std::string &parameter) {
    if (animator)
        animator->SetTrigger(parameter);
}

void CollectionV2ProgressBarFillAnimation::Describe(TypeDescription<CollectionV2ProgressBarFillAnimation> type) {
    type.Base<Component>()
        .Fields<&Self::chargeParticles, &Self::burstParticles, &Self::fillBarTime, &Self::fillTweenCurve,
                &Self::centerTweenLocation, &Self::motionController, &Self::rewardSpawnParent,
                &Self::fallbackAirshipTransform>()
        .Methods<&Self::tweenFillBar, &Self::TriggerRewardAnimationOver, &Self::applyTweenDestinations,
                 &Self::spawnChargeParticles, &Self::spawnBurstParticles, &Self::setAnimationTrigger>();
}
DESCRIBED_TYPE(CollectionV2ProgressBarFillAnimation, "Tarrowby.CollectionV2ProgressBarFillAnimation")

}
