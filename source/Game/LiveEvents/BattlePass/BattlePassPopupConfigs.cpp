/*
 * Registers the pass's popup configs: the main one uses the under-age-safe template, the other two
 * are plain.
 */
#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using BattlePassPopupConfig = UnderAgeSafePopupConfig<CanvasViewType::BATTLE_PASS>;
DESCRIBED_EVENT_POPUP(BattlePassPopupConfig)
PLAIN_EVENT_POPUP(BattlePassEndPopupConfig, BATTLE_PASS_END)
PLAIN_EVENT_POPUP(BattlePassPremiumPurchasePopupConfig, BATTLE_PASS_PREMIUM_PURCHASE)

}
