#pragma once

#include "Hostside/Animation/ClipPlayer.h"

namespace Norvex {

// Plays clips, which are added to the player if it doesn't have them yet. The functions return the duration in seconds.
class AnimationExtensions {
public:
    static float Play(ClipPlayer &animation, AnimationClip &clip);
    static float Blend(ClipPlayer &animation, AnimationClip &clip, ClipWrap wrapMode, float speed, float targetWeight,
                       float fadeLength);
    static float GetDuration(const ClipPlayer &animation, const AnimationClip &clip);
    static Routine PlayAndWait(ClipPlayer &animation, Ref<AnimationClip> clip);
};

}
