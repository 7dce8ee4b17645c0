/*
 * Describes the store popups' events, which build on Norvex::BasePopupEvent, under their text
 * names.
 */
#include "Game/Events/StorePopupEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(StorePopupClose, "Tarrowby.StorePopupClose")
DESCRIBED_TYPE(StorePurchaseBooster, "Tarrowby.StorePurchaseBooster")
DESCRIBED_TYPE(RiraAnimationCompleteEvent, "Tarrowby.RiraAnimationCompleteEvent")

}
