#pragma once

#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

using FomoBoxMainPopupConfig = PlainPopupConfig<CanvasViewType::FOMO_BOX_MAIN_POPUP>;

}
