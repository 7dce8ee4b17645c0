#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using TreasureHuntV2MainPopupConfig = PlainEventPopupConfig<CanvasViewType::TREASURE_HUNT_V2_MAIN_POPUP>;
using TreasureHuntV2StartEventPopupConfig = PlainEventPopupConfig<CanvasViewType::TREASURE_HUNT_V2_START_EVENT_POPUP>;
using TreasureHuntV2CongratsPopupConfig = PlainEventPopupConfig<CanvasViewType::TREASURE_HUNT_V2_CONGRATS_POPUP>;

}
