/*
 * Holds what an opener hands to the bank's main and info popups, each configuration tied to its
 * own canvas type.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

struct PiggyBankPopupConfig : PlainEventPopupConfig<CanvasViewType::PIGGY_BANK> {
    static void Describe(TypeDescription<PiggyBankPopupConfig> type);

    /* Set to true by the map badge before it displays the popup. */
    bool OpenedFromBadge = false;
};

struct PiggyBankInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::PIGGY_BANK_INFO> {
    explicit PiggyBankInfoPopupConfig(int32_t coinsPerWinBase = 0, int32_t firstAttemptMultiplier = 0)
        : CoinsPerWinBase(coinsPerWinBase), FirstAttemptMultiplier(firstAttemptMultiplier) {}
    static void Describe(TypeDescription<PiggyBankInfoPopupConfig> type);

    int32_t CoinsPerWinBase;
    int32_t FirstAttemptMultiplier;
};

}
