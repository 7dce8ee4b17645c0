#pragma once

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// The clips of a card that comes, shows something and goes.
struct CardClips {
    // Takes the pose with which the clip begins, and plays nothing.
    static void ShowStart(ClipPlayer &player, AnimationClip *clip);
    // Plays the clip, and waits until it has ended or was stopped. Returns at once if the clip is null.
    static Routine PlayToEnd(Ref<ClipPlayer> player, Ref<AnimationClip> clip);
    // Plays the clip that the ClipPlayer has already.
    static Routine PlayToEnd(Ref<ClipPlayer> player);
};

}
