#pragma once

#include "Engine/UI/Screens/Popup.h"
#include "Game/Events/FlowEvent.h"

// What the store's popups tell about themselves.
namespace Tarrowby {

struct StorePopupClose : FlowEvent<StorePopupClose, Norvex::BasePopupEvent> {};
struct StorePurchaseBooster : FlowEvent<StorePurchaseBooster, Norvex::BasePopupEvent> {};
// The clip that follows a purchase in Rira's Lemonade has ended, or there is none.
struct RiraAnimationCompleteEvent : FlowEvent<RiraAnimationCompleteEvent, Norvex::BasePopupEvent> {};

}
