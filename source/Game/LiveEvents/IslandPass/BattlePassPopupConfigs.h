#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using BattlePassPopupConfig = UnderAgeSafePopupConfig<CanvasViewType::BATTLE_PASS>;
using BattlePassEndPopupConfig = PlainEventPopupConfig<CanvasViewType::BATTLE_PASS_END>;
using BattlePassPremiumPurchasePopupConfig = PlainEventPopupConfig<CanvasViewType::BATTLE_PASS_PREMIUM_PURCHASE>;

}
