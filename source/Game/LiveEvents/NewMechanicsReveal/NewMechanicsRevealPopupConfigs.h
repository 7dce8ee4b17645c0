#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

struct NewMechanicsRevealInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_INFO_POPUP> {
    static void Describe(TypeDescription<NewMechanicsRevealInfoPopupConfig> type);

    bool ShouldTriggerEventScreenOnClose = false;
};

}
