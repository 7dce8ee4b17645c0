/*
 * Checks how SaleLayoutPurchaseHelperComponent matches store events to the purchase it has
 * started. The test clicks the button, dispatches events for its own and for another product, and
 * compares the collected outcomes. An outcome needs an open purchase and news that concerns it.
 */
#include "Game/Store/SaleLayoutPurchaseHelperComponent.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Store/FakeTill.h"

#include "Engine/Store/StoreFrontEvents.h"

namespace Tarrowby {

namespace {

using SaleLayoutPurchaseHelperTest = OffersTest;

TEST_F(SaleLayoutPurchaseHelperTest, EachPurchaseEndsOnceAndOnlyByNewsOfItsOwnProduct) {
    Provide<IPurchaseService, FakeTill>();
    const auto context = std::make_shared<PurchaseContextWithItemAndOverriddenReward>();
    context->productId = "sale";
    const auto sold = std::make_shared<HardStoreItem>();
    sold->ProductId = "sale";
    // Differs from the product id on purpose: success is matched by ProductId, a pending purchase
    // by this SKU.
    sold->storekitSku = "price.4_99";
    context->SetItem(sold);
    std::vector<bool> outcomes;
    auto &helper = *SceneObject::New("Sale")->AddComponent<SaleLayoutPurchaseHelperComponent>();
    helper.Setup(context, {}, [&](bool success) { outcomes.push_back(success); }, {});
    const auto events = Norvex::Services::Event();
    const auto succeed = [&](const char *productId) {
        const auto item = std::make_shared<Norvex::StoreItem>();
        item->ProductId = productId;
        Norvex::PurchaseSuccessEvent event;
        event.storeItem = item;
        events->Dispatch(event);
    };
    const auto defer = [&](const char *sku) {
        Norvex::PurchasePendingEvent event;
        event.productSku = sku;
        events->Dispatch(event);
    };

    helper.OnPurchaseButtonClicked();
    succeed("another");
    defer("another");
    succeed("sale");
    // The success before has already ended the first purchase, so this adds nothing. After the
    // next click the same event ends the second purchase with false.
    defer("price.4_99");
    helper.OnPurchaseButtonClicked();
    defer("price.4_99");
    helper.OnPurchaseButtonClicked();
    // Names no product, yet it ends the open purchase with false.
    events->Dispatch<Norvex::UninitializedStoreEvent>();
    EXPECT_THAT(outcomes, testing::ElementsAre(true, false, false));
}

}

}
