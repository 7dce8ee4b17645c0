/*
 * Adds a switch to the debug menu that reads and writes a static flag of OfferPurchases directly.
 */
#include "Game/Store/Offers/OfferPurchases.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

CANVAS_TOOL(TeamsOfferDebugWidget) {
    page.Switch(
        "Send team gifts to me too", [] { return OfferPurchases::DebugSendTeamGiftToSelf; },
        [](bool isOn) { OfferPurchases::DebugSendTeamGiftToSelf = isOn; }, {.name = "sendTeamGiftToSelfToggle"});
}

}
