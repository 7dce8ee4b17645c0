/*
 * Debug page that shows whether the prize shop is active, with a missing shop read as inactive,
 * and activates it on demand.
 */
#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

CANVAS_TOOL(PrizeShopDebugWidget) {
    using Shop = PrizeShopQuestModel;
    page.Text([] {
        const Shop *const shop = FindFeature<Shop>();
        return shop && shop->IsActive() ? "Quest Active" : "Quest Inactive";
    });
    page.First<Shop>().Button("Activate", [](Shop &shop) {
        shop.QAActivate();
        FindFeature<User>()->ApplyChanges();
    });
}

}
