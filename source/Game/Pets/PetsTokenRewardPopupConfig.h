#pragma once

#include "Game/LiveEvents/EventPopupConfig.h"

namespace Tarrowby {

using PetsTokenRewardPopupConfig = PlainEventPopupConfig<CanvasViewType::PET_TOKEN_REWARD_POPUP>;
using ScriptablePetsTokenRewardPopupConfig = ScriptableEventPopupConfig<PetsTokenRewardPopupConfig>;

}
