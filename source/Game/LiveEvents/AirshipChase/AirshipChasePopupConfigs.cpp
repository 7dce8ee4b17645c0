/*
 * Describes both progress popup configs as a PVPPopupConfig without fields of their own, and
 * registers them together with the start and info configs, which are PlainEventPopupConfig aliases
 * and get no Describe here.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChasePopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AirshipChaseProgressPopupConfig::Describe(TypeDescription<AirshipChaseProgressPopupConfig> type) {
    type.Base<PVPPopupConfig>();
}
void AirshipChaseGemPvpProgressPopupConfig::Describe(TypeDescription<AirshipChaseGemPvpProgressPopupConfig> type) {
    type.Base<PVPPopupConfig>();
}
DESCRIBED_EVENT_POPUP(AirshipChaseProgressPopupConfig)
DESCRIBED_EVENT_POPUP(AirshipChaseGemPvpProgressPopupConfig)
DESCRIBED_EVENT_POPUP(AirshipChaseGemPvpStartPopupConfig)
DESCRIBED_EVENT_POPUP(AirshipChaseGemPvpInfoPopupConfig)

}
