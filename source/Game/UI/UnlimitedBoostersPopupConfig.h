#pragma once

#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

// For the list of the boosters that are free at the moment.
using UnlimitedBoostersPopupConfig = PlainPopupConfig<CanvasViewType::UNLIMITED_BOOSTERS>;

}
