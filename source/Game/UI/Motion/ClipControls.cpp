/*
 * Plays and samples animation clips, and tells waiting routines when an animation is over. The
 * relay, the player and the pose tester register their methods by name, so that events and clips
 * can call them. The two waitables are polled through IsOver and hold references to what they
 * watch, so that a wait ends if that object is gone.
 */
#include "Game/UI/Motion/ClipControls.h"

#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

void AnimEventRelay::RelayEvent(int32_t targetIdx) { Norvex::Extensions::TryGet(targets, targetIdx).Invoke(); }

void AnimPlayer::PlayAnimName(const std::string &name) {
    if (animationComponent && !name.empty())
        animationComponent->Play(name);
}

void AnimPlayer::PlayAnimClip(AnimationClip *clip) {
    if (clip)
        PlayAnimName(clip->Name());
}

void ABStateTester::SampleAtTime(int32_t time) {
    if (!stateClip)
        return;
    // Negative times count as 0, the start of the clip.
    rig.Begin();
    rig.Apply(*Host(), *stateClip, float(std::max(time, 0)));
}

WaitForAnimationToFinish::WaitForAnimationToFinish(ClipPlayer &animation, const AnimationClip &clip)
    : animation(&animation) {
    // A looping clip doesn't end by itself, so the wait would go on forever.
    if (!clip.IsLooping())
        return;
    animation.Stop();
    Console::Warning(Format("clip {0} is set to looping, stopping animation", clip.Name()));
}

// The hash is made from the layer's and the state's name, joined by a dot. It must be declared
// before stateExists, whose initializer uses it.
WaitForAnimatorToFinish::WaitForAnimatorToFinish(Animator &animator, const std::string &stateName, int layerIndex)
    : animator(&animator), layerIndex(layerIndex),
      stateNameHash(Format("{0}.{1}", animator.LayerName(layerIndex), stateName)),
      stateExists(animator.HasState(stateNameHash, layerIndex)) {}

bool WaitForAnimatorToFinish::IsOver() const {
    if (!stateExists || !animator)
        return true;
    const AnimatorStateInfo state = animator->CurrentState(layerIndex);
    // Remembers that the state was seen. Until then the animator may still be in an earlier state,
    // whose progress must not end the wait.
    stateStarted = stateStarted || state.Is(stateNameHash);
    return stateStarted && (!state.Is(stateNameHash) || state.normalizedTime >= 1);
}

void AnimEventRelay::Describe(TypeDescription<AnimEventRelay> type) {
    type.Base<Component>().Fields<&AnimEventRelay::targets>().Methods<&AnimEventRelay::RelayEvent>();
}
void AnimPlayer::Describe(TypeDescription<AnimPlayer> type) {
    type.Base<Component>()
        .Fields<&AnimPlayer::animationComponent>()
        .Methods<&AnimPlayer::PlayAnimName, &AnimPlayer::PlayAnimClip>();
}
void ABStateTester::Describe(TypeDescription<ABStateTester> type) {
    type.Base<Component>()
        .Fields<&ABStateTester::stateClip>()
        .Methods<&ABStateTester::TestStateA, &ABStateTester::TestStateB, &ABStateTester::SampleAtTime>();
}

DESCRIBED_TYPE(AnimEventRelay, "Tarrowby.AnimEventRelay")
DESCRIBED_TYPE(AnimPlayer, "Tarrowby.AnimPlayer")
DESCRIBED_TYPE(ABStateTester, "Tarrowby.ABStateTester")

}
