#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using VazedUreradV2MainPopupConfig = PlainEventPopupConfig<CanvasViewType::SUGAR_SPRINT_V2_MAIN_POPUP>;
using VazedUreradV2StartPopupConfig = PlainEventPopupConfig<CanvasViewType::SUGAR_SPRINT_V2_START_POPUP>;
using VazedUreradV2EndPopupConfig = PlainEventPopupConfig<CanvasViewType::SUGAR_SPRINT_V2_END_POPUP>;
using VazedUreradV2AllRacesCompletePopupConfig =
    PlainEventPopupConfig<CanvasViewType::SUGAR_SPRINT_V2_ALL_RACES_COMPLETE_POPUP>;

}
