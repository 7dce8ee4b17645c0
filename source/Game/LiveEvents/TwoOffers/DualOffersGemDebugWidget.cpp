/*
 * Lets testers pick one of the installed theme keys; an open popup keeps its look, since it reads
 * the theme in Setup.
 */
#include "Game/LiveEvents/TwoOffers/DualOffersGemModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Shows the two offers in another theme.
MENU_TOOL(DualOffersGemDebugWidget, "DualOffers") {
    using Sale = DualOffersGemModel;
    page.First<Sale>("Failed to load DualOffersGemModel")
        .Choice("Current Theme", &Sale::GetAvailableThemeKeys, &Sale::CurrentThemeKey, &Sale::SetCurrentThemeKey);
}

}
