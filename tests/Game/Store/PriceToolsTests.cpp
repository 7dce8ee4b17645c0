/*
 * Types an exchange rate into the debug page and checks that an item taken from the store
 * beforehand has its price text rewritten in place, but not before the overrides are applied.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/GameFixture.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/CurrencyLocalizationService.h"
#include "Game/Store/IPurchaseService.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using PriceToolsTest = GameTest;

TEST_F(PriceToolsTest, PricesCanBeReadInAnotherCountry) {
    std::shared_ptr<HardStoreItem> item =
        ServiceRef<IStoreItemProvider>()->TryGetGenericHardPurchasableItemForPrice(4.99f);
    const ServiceRef<CurrencyLocalizationService> currency;
    currency->SetOverrideCountry("DE");
    const DebugPage page("CurrencyLocalizationWidget");
    page.Type("Override USD Exchange Rate: ", "2");
    EXPECT_NE(item->StorekitPrice, "9,98\u00A0€") << "before they are applied";
    page.Click("Apply Overrides");
    // 4.99 at a rate of 2 makes 9.98.
    EXPECT_EQ(item->StorekitPrice, "9,98\u00A0€");
    // Resetting also takes back the country, so the price is in dollars again.
    page.Click("Reset Overrides");
    EXPECT_EQ(item->StorekitPrice, "$4.99");
    EXPECT_EQ(page.ValueOf("Override USD Exchange Rate: "), "1");
}

}
}
