/*
 * Registers the popup settings of the event by name: the last chance popup has three fields of its
 * own on top of those of its base type, while the four others need no more than a type and a popup
 * identifier.
 */
#include "Game/LiveEvents/ColorScramble/ColorScramblePopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ColorScrambleLastChanceTokenPopupConfig::Describe(TypeDescription<ColorScrambleLastChanceTokenPopupConfig> type) {
    using Self = ColorScrambleLastChanceTokenPopupConfig;
    type.Base<EventPopupConfig>().Fields<&Self::TokenReward, &Self::CoinCost, &Self::AdEnabled>();
}
DESCRIBED_TYPE(ColorScrambleLastChanceTokenPopupConfig, "Tarrowby.ColorScrambleLastChanceTokenPopupConfig")

PLAIN_EVENT_POPUP(ColorScrambleBonusPopupConfig, COLOR_SCRAMBLE_BONUS_POPUP)
PLAIN_EVENT_POPUP(ColorScrambleInfoPopupConfig, COLOR_SCRAMBLE_INFO_POPUP)
PLAIN_EVENT_POPUP(ColorScrambleMainPopupConfig, COLOR_SCRAMBLE_MAIN_POPUP)
PLAIN_EVENT_POPUP(ColorScrambleStartPopupConfig, COLOR_SCRAMBLE_START_POPUP)

}
