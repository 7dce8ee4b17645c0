/*
 * Describes the event's popup configs to the type system; the last chance config lists fields of
 * its own, the others share one macro.
 */
#include "Game/LiveEvents/Cupcakes/ColorScramblePopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ColorScrambleLastChanceTokenPopupConfig::Describe(TypeDescription<ColorScrambleLastChanceTokenPopupConfig> type) {
    using Self = ColorScrambleLastChanceTokenPopupConfig;
    // Names EventPopupConfig as the base and so skips the PlainEventPopupConfig template in
    // between.
    type.Base<EventPopupConfig>().Fields<&Self::TokenReward, &Self::CoinCost, &Self::AdEnabled>();
}
DESCRIBED_TYPE(ColorScrambleLastChanceTokenPopupConfig, "Tarrowby.ColorScrambleLastChanceTokenPopupConfig")

DESCRIBED_EVENT_POPUP(ColorScrambleBonusPopupConfig)
DESCRIBED_EVENT_POPUP(ColorScrambleInfoPopupConfig)
DESCRIBED_EVENT_POPUP(ColorScrambleMainPopupConfig)
DESCRIBED_EVENT_POPUP(ColorScrambleStartPopupConfig)

}
