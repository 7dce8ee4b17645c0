#pragma once

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// The clips of a card that comes, shows something and goes.
struct CardClips {
    // Shows the first pose of the clip without playing it.
    static void ShowStart(ClipPlayer &player, AnimationClip *clip);
    // Plays the clip, and waits until it has ended or was stopped. Returns at once if the clip is null.
    static Routine PlayToEnd(Ref<ClipPlayer> player, Ref<AnimationClip> clip);
    // Plays the clip that the ClipPlayer has already.
    static Routine PlayToEnd(Ref<ClipPlayer> player);
};

}
