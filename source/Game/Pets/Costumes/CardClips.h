#pragma once

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// The clips of a card that comes, shows something and goes.
struct CardClips {
    // Takes the pose with which the clip begins, and plays nothing.
    static void ShowStart(ClipPlayer &player, AnimationClip *clip);
    // Until it has ended or was stopped. None costs no time.
    static Routine PlayToEnd(Ref<ClipPlayer> player, Ref<AnimationClip> clip);
    // The player's own clip.
    static Routine PlayToEnd(Ref<ClipPlayer> player);
};

}
