/*
 * Plays the usual win effect after binding the icon below it to the event of the current side
 * content world.
 */
#include "Game/Hud/WinCelebrationEffects.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentThemeParts.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The usual celebration of a win, with the icon of the event whose stage was won.
class FlexibleSideContentWinCelebration final : public WinCelebrationEffect {
public:
    Routine Play(Action onEffectComplete, int32_t loopTimes) override {
        auto *icon = GetComponentInChildren<FlexibleSideContentMainIcon>(true);
        auto *model = FlexibleSideContentLevelProgression::CurrentGemModel();
        // Without an icon or a current event nothing is bound, and the celebration plays all the
        // same.
        if (icon && model)
            icon->BindModel(model);
        // The binding has to come before this wait, since the line ends only when the base effect
        // has finished.
        co_await WinCelebrationEffect::Play(onEffectComplete, loopTimes);
    }

    static void Describe(TypeDescription<FlexibleSideContentWinCelebration> type) { type.Base<WinCelebrationEffect>(); }
};
DESCRIBED_TYPE(FlexibleSideContentWinCelebration, "Tarrowby.FlexibleSideContentWinCelebration")

}
