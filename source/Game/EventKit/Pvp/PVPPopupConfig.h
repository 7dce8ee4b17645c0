#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The configuration of competition popups. Code that creates one has to set the popup's type.
struct PVPPopupConfig : EventPopupConfig {
    static void Describe(TypeDescription<PVPPopupConfig> type) { type.Base<EventPopupConfig>(); }
};

}
