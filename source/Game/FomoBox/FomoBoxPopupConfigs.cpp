/*
 * Describes the config of the odds popup by its base type alone, without listing Box as a field.
 */
#include "Game/FomoBox/FomoBoxPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void FomoBoxOddsDisclosurePopupConfig::Describe(TypeDescription<FomoBoxOddsDisclosurePopupConfig> type) {
    type.Base<PopupConfig>();
}
DESCRIBED_TYPE(FomoBoxOddsDisclosurePopupConfig, "Tarrowby.FomoBoxOddsDisclosurePopupConfig")

}
