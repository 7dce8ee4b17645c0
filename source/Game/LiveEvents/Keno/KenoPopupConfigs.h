#pragma once

#include "Game/LiveEvents/EventPopupConfig.h"

namespace Tarrowby {

using KenoDrawingPopupConfig = PlainEventPopupConfig<CanvasViewType::KENO_DRAWING_POPUP>;
using KenoEventResultsPopupConfig = PlainEventPopupConfig<CanvasViewType::KENO_EVENT_RESULTS_POPUP>;
using ScriptableKenoEventResultsPopupConfig = ScriptableEventPopupConfig<KenoEventResultsPopupConfig>;

}
