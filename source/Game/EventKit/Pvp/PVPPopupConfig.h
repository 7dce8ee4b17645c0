#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// For the popups of competitions; whoever makes one sets its type.
struct PVPPopupConfig : EventPopupConfig {
    static void Describe(TypeDescription<PVPPopupConfig> type) { type.Base<EventPopupConfig>(); }
};

}
