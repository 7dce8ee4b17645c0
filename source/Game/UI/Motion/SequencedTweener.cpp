/*
 * Plays a list of movements one after another on the same object. Each step is activated with a
 * callback that plays its end sound, runs its own callback, advances tweenIndex and starts the
 * next step, so the chain drives itself until the list ends or a step has no tween. Play and
 * JumpToTween kill the running movement before they set tweenIndex, which all of them share.
 * Animation clips reach the tweeners through a second component that looks them up by number.
 */
#include "Game/UI/Motion/SequencedTweener.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

static void PlayStepSound(const Ref<Norvex::SoundDefinition> &sound) {
    if (sound)
        Norvex::Services::Sound()->PlaySound(sound.Get());
}

void SequencedTweener::Play() {
    // Stops a run that is still under way, or both runs would advance tweenIndex.
    KillAll();
    tweenIndex = 0;
    PlayCurrentTween();
}

void SequencedTweener::JumpToTween(int32_t jumpToIndex) {
    // The index of the current step is allowed and starts that step again. Negative indices fail
    // the first test, as tweenIndex is never below 0.
    if (jumpToIndex < tweenIndex || jumpToIndex >= std::ssize(tweens))
        return;
    KillAll();
    tweenIndex = jumpToIndex;
    PlayCurrentTween();
}

void SequencedTweener::PlayCurrentTween() {
    // This also ends the chain after the last step, when tweenIndex equals the number of steps.
    if (tweenIndex >= std::ssize(tweens) || !tweens[size_t(tweenIndex)].tween)
        return;
    const PlaneTweenData step = tweens[size_t(tweenIndex)];
    // The points are in world space, so a tween that works in local space needs them converted
    // into the parent's space. Without a parent, they are used unchanged.
    const Transform *space = step.tween->localSpace ? GetTransform()->Parent() : nullptr;
    const auto placed = [space](const Vector3 &point) { return space ? space->InverseTransformPoint(point) : point; };
    if (tweenIndex == std::ssize(tweens) - 1)
        tweensComplete.Set(onComplete);
    // The end callback keeps its own copy of the step, so it doesn't depend on the list staying
    // unchanged during the movement.
    Activate(*step.tween, *this, placed(step.TrueStartPoint()), placed(step.TrueEndPoint()),
             {.onStart = [sound = step.startSoundDefinition] { PlayStepSound(sound); },
              .onComplete = {this, [this, step] { OnStepComplete(step); }}});
}

void SequencedTweener::OnStepComplete(const PlaneTweenData &step) {
    PlayStepSound(step.endSoundDefinition);
    // Runs before tweenIndex advances, so the callback still finds the index of the step that has
    // just ended.
    step.onComplete();
    ++tweenIndex;
    PlayCurrentTween();
}

void PlaneTweenData::Describe(TypeDescription<PlaneTweenData> type) {
    type.Fields<&PlaneTweenData::startTransform, &PlaneTweenData::endTransform, &PlaneTweenData::startPoint,
                &PlaneTweenData::endPoint, &PlaneTweenData::startSoundDefinition, &PlaneTweenData::endSoundDefinition,
                &PlaneTweenData::tween>();
}
// onComplete isn't among the fields; SequencedTweenerBinder, for one, sets it in code before it
// calls Play.
void SequencedTweener::Describe(TypeDescription<SequencedTweener> type) {
    type.Base<Norvex::Tweener>()
        .Fields<&SequencedTweener::tweens>()
        .Methods<&SequencedTweener::Play, &SequencedTweener::JumpToTween>();
}

DESCRIBED_TYPE(SequencedTweener, "Tarrowby.SequencedTweener")

void SequencedTweenerAnimationEventSystem::SequencedTweenerPlay(const ClipCall &call) {
    if (SequencedTweener *tweener = GetTarget(call.number))
        tweener->Play();
}

void SequencedTweenerAnimationEventSystem::SequencedTweenerKillAll(const ClipCall &call) {
    if (SequencedTweener *tweener = GetTarget(call.number))
        tweener->KillAll();
}

void SequencedTweenerAnimationEventSystem::Describe(TypeDescription<SequencedTweenerAnimationEventSystem> type) {
    using Self = SequencedTweenerAnimationEventSystem;
    type.Base<Component>()
        .Fields<&Self::targets>()
        .Methods<&Self::SequencedTweenerPlay, &Self::SequencedTweenerKillAll>();
}
DESCRIBED_TYPE(SequencedTweenerAnimationEventSystem, "Tarrowby.SequencedTweenerAnimationEventSystem")

}
