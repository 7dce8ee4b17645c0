/*
 * Changes nothing about the base overlay but the duration of its fades.
 */
#pragma once

#include "Engine/UI/Screens/CanvasOverlay.h"

namespace Tarrowby {

// An overlay whose fades take no time.
class BgOverlay final : public Norvex::CanvasOverlay {
public:
    static void Describe(TypeDescription<BgOverlay> type);

protected:
    // Drops the requested duration; onFadeComplete still goes to the base routine.
    Routine FadeOverlayOverTime(float, Action onFadeComplete) override {
        return CanvasOverlay::FadeOverlayOverTime(0, std::move(onFadeComplete));
    }
};

}
