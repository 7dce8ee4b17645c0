/*
 * Turns a wheel to a slot chosen beforehand and reports back when it rests there. Spin stores the
 * slot, reward and callback and starts the Turn routine, which moves the wheel along a curve,
 * calls SetStopped, waits, and ends in Complete. Skip and Cancel share EndNow, which puts the
 * wheel on its target at once; only Skip goes on to Complete. isSpinning covers the whole run, the
 * wait included, and refuses a second Spin. A separate component lists the same table's prizes
 * with their chances.
 */
#include "Game/DailySpinner/DailySpinnerV2SpinnerAnimator.h"

#include "Game/DailySpinner/DailySpinnerV2Manager.h"
#include "Game/DailySpinner/WheelAngle.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

void DailySpinnerV2SpinnerAnimator::OnCreated() { initialFlapperPosition = flapper->LocalPosition(); }

// Physics may only turn the wheel and the flapper, not move them.
void DailySpinnerV2SpinnerAnimator::OnLateUpdate() {
    spinnerParent->SetLocalPosition(Vector3::Zero);
    flapper->SetLocalPosition(initialFlapperPosition);
}

// Views beyond the number of prizes are dismissed, and so are all of them when nothing is cached.
// Cleanup disables the component, and this enables it again.
void DailySpinnerV2SpinnerAnimator::Setup(bool recachePayouts) {
    static const std::string context(FallbackRewardContexts::DAILY_SPINNER);
    SimpleWeightedPayoutTable &table = ServiceRef<DailySpinnerV2Manager>()->PayoutTable();
    if (recachePayouts)
        table.CachePayoutsWithPercentages(true, true, context);
    const auto &prizes = table.CachedPayouts();
    for (size_t i = 0; i < rewards.size(); ++i) {
        if (!prizes || i >= prizes->size()) {
            rewards[i]->Dismiss();
            continue;
        }
        const RewardModel &prize = (*prizes)[i];
        rewards[i]->Display();
        // The temporary pointer keeps the generated reward alive for the length of this call.
        rewards[i]->UpdateViewData(
            ServiceRef<IRewardService>()->Generate(prize.Key, prize.Quantity, false, context).get(), true);
    }
    SetEnabled(true);
}

// --- Turning ---

float DailySpinnerV2SpinnerAnimator::GetCurrentRotationAngle() const { return WheelAngleOf(*spinnerParent); }
// Slot 3, for example, rests at 135 degrees.
float DailySpinnerV2SpinnerAnimator::TargetAngle() const { return float(targetSlot) * degreesPerSlot; }

void DailySpinnerV2SpinnerAnimator::SetSimulated(bool simulated) {
    spinnerRigidbody->SetSimulated(simulated);
    flapperRigidbody->SetSimulated(simulated);
}

static void PlayAll(const std::vector<Ref<ParticleSystem>> &effects, bool plays) {
    for (const Ref<ParticleSystem> &effect : effects)
        plays ? effect->Play() : effect->Stop();
}

void DailySpinnerV2SpinnerAnimator::Spin(int32_t slotIndex, const Reward &reward, const SpinCallback &callback) {
    // Sets the flag and tests its old value in one step, so a refused call leaves the running
    // turn's slot, reward and callback untouched.
    if (std::exchange(isSpinning, true))
        return;
    targetSlot = slotIndex;
    targetReward = reward;
    onComplete = callback;
    PlayAll(spinParticleVFX, true);
    PlayAll(stoppedSpinningParticleVFX, false);
    if (animation && logoAnimation)
        animation->Play(logoAnimation->Name());
    SetSimulated(true);
    stopRoutine = StartRoutine(Turn());
}

Routine DailySpinnerV2SpinnerAnimator::Turn() {
    const float from = GetCurrentRotationAngle();
    // Measured once from where the wheel stands now; each frame then takes a share of this fixed
    // way, so rounding doesn't add up.
    const float way = WheelWay(from, TargetAngle(), stopRotationExtraRotations);
    const float curveTime = stopRotationCurve.EndTime();
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        // With timeToStop at 5, a frame of 0.05 seconds adds 0.01, which makes about a hundred
        // frames.
        part += FrameTime::Delta() / timeToStop;
        // The last frame uses exactly 1 instead of the curve, so the wheel ends on its target even
        // if the frame overshoots or the curve doesn't end at 1.
        TurnWheelTo(*spinnerParent, from + (part < 1 ? stopRotationCurve.Evaluate(part * curveTime) : 1) * way);
    }
    SetStopped();
    co_await WaitForSeconds(preRewardCooldownTime);
    // Cleared before the callback, which may call Spin again; clearing it afterwards would drop
    // the new turn's routine.
    stopRoutine = {};
    Complete();
}

void DailySpinnerV2SpinnerAnimator::SetStopped() {
    PlayAll(spinParticleVFX, false);
    PlayAll(stoppedSpinningParticleVFX, true);
    if (stoppedSound)
        Services::Sound()->PlaySound(stoppedSound.Get());
    centerHub->SetLocalScale(Vector3::One);
    SetSimulated(false);
    // Physics may have left the flapper tilted, so it is set upright once its body is no longer
    // simulated.
    flapper->SetLocalRotation(Quaternion::Identity);
    flapperRigidbody->GetTransform()->SetLocalRotation(Quaternion::Identity);
}

void DailySpinnerV2SpinnerAnimator::Complete() {
    // Reset before the callback, or a Spin made from inside it would be refused.
    isSpinning = false;
    const bool hasSlot = targetSlot >= 0 && size_t(targetSlot) < rewards.size();
    // The callback is taken out of the field before it runs, so it runs once per Spin and a new
    // Spin inside it can store its own. A slot such as -1 gives a null view.
    std::exchange(onComplete, {})(hasSlot ? rewards[size_t(targetSlot)].Get() : nullptr, targetReward);
}

bool DailySpinnerV2SpinnerAnimator::EndNow() {
    if (!isSpinning)
        return false;
    // The routine has to end first, or its next frame would turn the wheel away from the target
    // again.
    std::exchange(stopRoutine, {}).Stop();
    SetStopped();
    TurnWheelTo(*spinnerParent, TargetAngle());
    return true;
}

void DailySpinnerV2SpinnerAnimator::SkipSpinnerAnimation() {
    if (EndNow())
        Complete();
}

void DailySpinnerV2SpinnerAnimator::CancelSpinnerAnimation() {
    if (EndNow())
        isSpinning = false;
}

// Ends a turn from any state without calling back and without moving the wheel to its target.
void DailySpinnerV2SpinnerAnimator::Cleanup() {
    std::exchange(stopRoutine, {}).Stop();
    isSpinning = false;
    SetSimulated(false);
    PlayAll(spinParticleVFX, false);
    PlayAll(stoppedSpinningParticleVFX, false);
    centerHub->SetLocalScale(Vector3::One);
    SetEnabled(false);
}

// --- The odds ---

void DailySpinnerV2OddsDisclosure::Setup() {
    const auto &prizes = ServiceRef<DailySpinnerV2Manager>()->PayoutTable().PayoutsWithPercentages();
    for (size_t i = 0; i < rewardHolderViews.size(); ++i) {
        if (i >= prizes.size()) {
            rewardHolderViews[i]->Dismiss();
            continue;
        }
        rewardHolderViews[i]->Display();
        rewardHolderViews[i]->UpdateViewData(&prizes[i], true);
        // oddsTexts runs parallel to rewardHolderViews and needs an entry for every row shown.
        oddsTexts[i]->SetText(Format("{0:P2}", prizes[i].Chance));
    }
}

void DailySpinnerV2SpinnerAnimator::Describe(TypeDescription<DailySpinnerV2SpinnerAnimator> type) {
    using Self = DailySpinnerV2SpinnerAnimator;
    type.Base<Component>()
        .Fields<&Self::spinnerRigidbody, &Self::flapperRigidbody, &Self::flapper, &Self::spinnerParent,
                &Self::timeToStop, &Self::preRewardCooldownTime, &Self::stopRotationCurve,
                &Self::stopRotationExtraRotations, &Self::rewards, &Self::centerHub, &Self::animation,
                &Self::logoAnimation, &Self::spinParticleVFX, &Self::stoppedSpinningParticleVFX, &Self::stoppedSound>()
        .Methods<&Self::SkipSpinnerAnimation>();
}
void DailySpinnerV2OddsDisclosure::Describe(TypeDescription<DailySpinnerV2OddsDisclosure> type) {
    using Self = DailySpinnerV2OddsDisclosure;
    type.Base<Component>().Fields<&Self::rewardHolderViews, &Self::oddsTexts>().Methods<&Self::Setup>();
}
DESCRIBED_TYPE(DailySpinnerV2SpinnerAnimator, "Tarrowby.DailySpinnerV2SpinnerAnimator")
DESCRIBED_TYPE(DailySpinnerV2OddsDisclosure, "Tarrowby.DailySpinnerV2OddsDisclosure")

}
