#pragma once

#include "Engine/UI/Screens/Popup.h"
#include "Game/Events/FlowEvent.h"

// What the store's popups tell about themselves.
namespace Tarrowby {

struct StorePopupClose : FlowEvent<StorePopupClose, Norvex::BasePopupEvent> {};
struct StorePurchaseBooster : FlowEvent<StorePurchaseBooster, Norvex::BasePopupEvent> {};
// The clip of a purchase from a sale in steps has ended.
struct RiraAnimationCompleteEvent : FlowEvent<RiraAnimationCompleteEvent, Norvex::BasePopupEvent> {};

}
