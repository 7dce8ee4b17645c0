/*
 * Describes the two popup configurations to the type system: the main popup's flag goes in as
 * named state, the info popup's two numbers as fields, both on top of what EventPopupConfig
 * describes.
 */
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void PiggyBankPopupConfig::Describe(TypeDescription<PiggyBankPopupConfig> type) {
    type.Base<EventPopupConfig>().State<&PiggyBankPopupConfig::OpenedFromBadge>("OpenedFromBadge");
}
DESCRIBED_EVENT_POPUP(PiggyBankPopupConfig)

void PiggyBankInfoPopupConfig::Describe(TypeDescription<PiggyBankInfoPopupConfig> type) {
    type.Base<EventPopupConfig>()
        .Fields<&PiggyBankInfoPopupConfig::CoinsPerWinBase, &PiggyBankInfoPopupConfig::FirstAttemptMultiplier>();
}
DESCRIBED_TYPE(PiggyBankInfoPopupConfig, "Tarrowby.PiggyBankInfoPopupConfig")

}
