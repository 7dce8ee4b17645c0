/*
 * Configures the popup of the prize shop, which uses the PRIZE_SHOP view and has
 * useSnapshotBackground turned on.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

struct PrizeShopPopupConfig : PlainEventPopupConfig<CanvasViewType::PRIZE_SHOP> {
    PrizeShopPopupConfig() { useSnapshotBackground = true; }
    static void Describe(TypeDescription<PrizeShopPopupConfig> type) { type.Base<EventPopupConfig>(); }
};

}
