/*
 * Derives an exchange rate and a country from the store's own price for a reference product, and
 * formats dollar amounts with them. The formatter reads only the override values, which equal the
 * store's until a developer changes them.
 */
#include "Game/Store/CurrencyLocalizationService.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/IStoreService.h"
#include "Foundation/Culture.h"
#include "Foundation/Describe.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

CurrencyLocalizationService::CurrencyLocalizationService() {
    Services::Event()->AddEventHandler<StoreConfigInitializedFromStore>(this,
                                                                        &CurrencyLocalizationService::OnStorePrices);
}

void CurrencyLocalizationService::OnStorePrices() {
    const auto reference = ServiceRef<IStoreItemProvider>()->TryGetGenericHardPurchasableItemForPrice(0.99f);
    const ServiceRef<IStoreService> store;
    // Zero stands for a missing product or store as well; the earlier rate and country then stay.
    const double price = reference && store ? store->GetProductStorePrice(reference->storekitSku) : 0;
    if (price <= 0)
        return;
    // Rounded to two decimals: a price of 109 for 0.99 dollars gives 110.10101, stored as 110.1.
    debugExchangeRate = std::round(price / reference->Price() * 100) / 100;
    debugCountry = store->GetProductCountry(reference->storekitSku);
    // New store prices also discard overrides that were set before.
    ResetCurrencyValues();
}

void CurrencyLocalizationService::ResetCurrencyValues() {
    overrideExchangeRate = debugExchangeRate;
    overrideCountry = debugCountry;
}

std::string CurrencyLocalizationService::LocaleCurrencyFormatter(double usdAmount) const {
    return CurrencyText(usdAmount * overrideExchangeRate,
                        CultureOfRegion(overrideCountry).value_or(std::string(cultureName)));
}

void CurrencyLocalizationService::Describe(TypeDescription<CurrencyLocalizationService> type) { type.Constructor<>(); }
DESCRIBED_TYPE(CurrencyLocalizationService, "Tarrowby.CurrencyLocalizationService")

}
