#pragma once

#include "Engine/UI/Screens/Popup.h"
#include "Game/Events/FlowEvent.h"

// What the store's popups tell about themselves.
namespace Tarrowby {

struct StorePopupClose : FlowEvent<StorePopupClose, Norvex::BasePopupEvent> {};
struct StorePurchaseBooster : FlowEvent<StorePurchaseBooster, Norvex::BasePopupEvent> {};
// A sale in steps has shown a purchase.
struct RiraAnimationCompleteEvent : FlowEvent<RiraAnimationCompleteEvent, Norvex::BasePopupEvent> {};

}
