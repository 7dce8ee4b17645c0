/*
 * Registers the popup configs and the portal's direction with the type description system. The
 * portal config alone adds a field to its base.
 */
#include "Game/LiveEvents/SuperRainbow/SuperRainbowCakePopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void SuperRainbowCakePortalPopupConfig::Describe(TypeDescription<SuperRainbowCakePortalPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&SuperRainbowCakePortalPopupConfig::portalType>();
}
// The enum's names below are paired with its values by hand, so a new direction needs an entry
// there too.
DESCRIBED_EVENT_POPUP(SuperRainbowCakePortalPopupConfig)
DESCRIBED_ENUM(SuperRainbowCakePortalPopupConfig::PortalType, "Tarrowby.SuperRainbowCakePortalPopupConfig.PortalType",
               {"Open", SuperRainbowCakePortalPopupConfig::PortalType::Open},
               {"Close", SuperRainbowCakePortalPopupConfig::PortalType::Close})

DESCRIBED_EVENT_POPUP(SuperRainbowCakeInfoPopupConfig)
DESCRIBED_EVENT_POPUP(SuperRainbowCakeUnlockPopupConfig)

}
