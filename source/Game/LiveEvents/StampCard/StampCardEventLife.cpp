/*
 * Plays the clips of one heart. The owner asks for an idle clip, whole or broken, or starts the
 * breaking clip and hands over a callback, which is kept until the clip calls OnAnimationDone. The
 * callback then gets false for isTimeUp, because a lost heart and not the clock is the cause.
 */
#include "Game/LiveEvents/StampCard/StampCardEventLife.h"

#include "Game/LiveEvents/StampCard/StampCardEventGemConstants.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Names = StampCardEventGemConstants;

void StampCardEventLife::PlayIdleAnimation(bool broken) const {
    breakingAnimation->Play(broken ? Names::LIFE_IDLE_BROKEN : Names::LIFE_IDLE);
}

void StampCardEventLife::PlayBreakingAnimation(Delegate<void(bool isTimeUp)> callback) {
    // Stored before the clip starts, and replaces the callback of any earlier break.
    animationDone = std::move(callback);
    breakingAnimation->Play(Names::LIFE_LOST);
}

void StampCardEventLife::OnAnimationDone() const {
    // Copied, since the callback may start another animation.
    const auto callback = animationDone;
    callback(false);
}

void StampCardEventLife::PlayNopeVibration() const {
    Norvex::ServiceRef<Norvex::VibrationService>()->Play(nopeVibrationDefinition.Get());
}

void StampCardEventLife::Describe(TypeDescription<StampCardEventLife> type) {
    type.Base<Component>()
        .Fields<&StampCardEventLife::breakingAnimation, &StampCardEventLife::nopeVibrationDefinition>()
        .Methods<&StampCardEventLife::OnAnimationDone, &StampCardEventLife::PlayNopeVibration>();
}
DESCRIBED_TYPE(StampCardEventLife, "Tarrowby.StampCardEventLife")

}
