#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Norvex {
class VibrationDefinition;
}

namespace Tarrowby {

// One of the hearts of a stamp card. The names of its clips are in StampCardEventGemConstants.
class StampCardEventLife final : public Component {
public:
    void Display(bool broken) { PlayIdleAnimation(broken); }
    void PlayIdleAnimation(bool broken) const;
    // Calls back as soon as the heart has broken, with false for isTimeUp.
    void PlayBreakingAnimation(Delegate<void(bool isTimeUp)> callback);

    // Called by clips.
    void OnAnimationDone() const;
    void PlayNopeVibration() const;

    static void Describe(TypeDescription<StampCardEventLife> type);

private:
    Ref<ClipPlayer> breakingAnimation;
    Ref<Norvex::VibrationDefinition> nopeVibrationDefinition;

    Delegate<void(bool isTimeUp)> animationDone;
};

}
