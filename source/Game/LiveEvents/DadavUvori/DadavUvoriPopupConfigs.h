#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using DadavUvoriPopupConfig = PlainEventPopupConfig<CanvasViewType::DONUT_BREAK_PROGRESS_POPUP>;
using DadavUvoriEndPopupConfig = PlainEventPopupConfig<CanvasViewType::DONUT_BREAK_END_POPUP>;
using DadavUvoriInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::DONUT_BREAK_INFO_POPUP>;
using DadavUvoriOptInPopupConfig = PlainEventPopupConfig<CanvasViewType::DONUT_BREAK_OPT_IN_POPUP>;

}
