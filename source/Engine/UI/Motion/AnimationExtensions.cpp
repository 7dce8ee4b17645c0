/*
 * Finds or adds a clip's state on a ClipPlayer by the clip's name, then plays it and reports how
 * long it takes.
 */
#include "Engine/UI/Motion/AnimationExtensions.h"

namespace Norvex {

// Clips are told apart by name alone, so a state that already has this name is used as it is.
static ClipState &StateOfClip(ClipPlayer &animation, AnimationClip &clip) {
    ClipState *state = animation.State(clip.Name());
    return state ? *state : *animation.AddClip(&clip);
}

float AnimationExtensions::Play(ClipPlayer &animation, AnimationClip &clip) {
    animation.Play(StateOfClip(animation, clip).Name());
    return GetDuration(animation, clip);
}

float AnimationExtensions::Blend(ClipPlayer &animation, AnimationClip &clip, ClipWrap wrapMode, float speed,
                                 float targetWeight, float fadeLength) {
    ClipState &state = StateOfClip(animation, clip);
    state.SetWrap(wrapMode);
    state.SetSpeed(speed);
    animation.Blend(state.Name(), targetWeight, fadeLength);
    // A clip of 3 seconds at speed 1.5 takes 2 seconds.
    return state.Length() / speed;
}

float AnimationExtensions::GetDuration(const ClipPlayer &animation, const AnimationClip &clip) {
    const ClipState *state = animation.State(clip.Name());
    // Does not add the clip; one that is missing counts as 0 seconds.
    return state ? state->Length() : 0;
}

Routine AnimationExtensions::PlayAndWait(ClipPlayer &animation, Ref<AnimationClip> clip) {
    co_await WaitForSeconds(Play(animation, *clip));
}

}
