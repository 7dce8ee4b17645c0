/*
 * Ties each popup of the event to its canvas view type, so that each popup class has a config type
 * of its own as template argument.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using ColorScrambleMainPopupConfig = PlainEventPopupConfig<CanvasViewType::COLOR_SCRAMBLE_MAIN_POPUP>;
using ColorScrambleStartPopupConfig = PlainEventPopupConfig<CanvasViewType::COLOR_SCRAMBLE_START_POPUP>;
using ColorScrambleInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::COLOR_SCRAMBLE_INFO_POPUP>;
using ColorScrambleBonusPopupConfig = PlainEventPopupConfig<CanvasViewType::COLOR_SCRAMBLE_BONUS_POPUP>;

struct ColorScrambleLastChanceTokenPopupConfig
    : PlainEventPopupConfig<CanvasViewType::COLOR_SCRAMBLE_LAST_CHANCE_TOKEN_POPUP> {
    static void Describe(TypeDescription<ColorScrambleLastChanceTokenPopupConfig> type);

    // The offer: this many tokens for this many coins, or for an advert.
    int32_t TokenReward = 0;
    // Below 1 the coin button does nothing.
    int32_t CoinCost = 0;
    // Not enough alone: the advert button also needs an advert service and an eligible user.
    bool AdEnabled = false;
};

}
