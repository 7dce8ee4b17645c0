#pragma once

#include "Hostside/Animation/ClipPlayer.h"

namespace Norvex {

// Plays clips on a ClipPlayer, after adding them to it if they are missing. Returned durations are in seconds.
class AnimationExtensions {
public:
    static float Play(ClipPlayer &animation, AnimationClip &clip);
    static float Blend(ClipPlayer &animation, AnimationClip &clip, ClipWrap wrapMode, float speed, float targetWeight,
                       float fadeLength);
    static float GetDuration(const ClipPlayer &animation, const AnimationClip &clip);
    static Routine PlayAndWait(ClipPlayer &animation, Ref<AnimationClip> clip);
};

}
