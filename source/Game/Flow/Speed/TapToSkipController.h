#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Answers a tap during the show after a win: as configured, the show ends at once, or runs fast until its end.
class TapToSkipController final : public Target {
public:
    static constexpr float ActiveSpeed = 5;
    // Whether the end of a level resets the time scale.
    static bool &EnableResetSpeed();

    TapToSkipController();
    static void Describe(TypeDescription<TapToSkipController> type);

    // Whether a tap skips the rest of the show instead of speeding it up. Always false in a tier challenge.
    static bool ShouldSkipFlow();
    static void SkipWinLevelFlow();
    static void FastForwardWinLevelFlow();

private:
    void OnTapToSkip();
    void ResetAnimationSpeed();
};

}
