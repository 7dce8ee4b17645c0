/*
 * Defines one config type per super rainbow popup, each bound to its own canvas view.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using SuperRainbowCakeInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::SUPER_RAINBOW_CAKE_INFO_POPUP>;
using SuperRainbowCakeUnlockPopupConfig = PlainEventPopupConfig<CanvasViewType::SUPER_RAINBOW_CAKE_UNLOCK_POPUP>;

struct SuperRainbowCakePortalPopupConfig : PlainEventPopupConfig<CanvasViewType::SUPER_RAINBOW_CAKE_PORTAL_POPUP> {
    enum class PortalType : int32_t { Open, Close };

    PortalType PortalMotion() const { return portalType; }
    static void Describe(TypeDescription<SuperRainbowCakePortalPopupConfig> type);

private:
    /* Has no setter, so a config that is created in code keeps Open unless its description fills
       in the field. */
    PortalType portalType = PortalType::Open;
};

}
