/*
 * Turns what happens in the store kit into analytics events, and keeps errors in doing so away
 * from the purchase itself. StorekitAnalytics runs each call to its provider inside Track, which
 * logs whatever is thrown. GSAnalyticsProvider builds the events for the game-services client:
 * purchases go through the client's own TrackMTX, the other reports through SendStorekitEvent. The
 * only state that changes between reports is the list of order ids in StorekitAnalytics, which
 * TrackPurchase checks and extends.
 */
#include "StorekitSdk/StorekitAnalytics.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "GameServices/APIError.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/analytics/MTXTrackingData.h"
#include "Hostside/Device/AppIdentifier.h"

namespace Kelvane::StorekitSdk {

void NullAnalyticsProvider::Describe(TypeDescription<NullAnalyticsProvider> type) {
    type.Interface<IAnalyticsProvider>();
}
DESCRIBED_TYPE(NullAnalyticsProvider, "Kelvane.StorekitSdk.NullAnalyticsProvider")

// --- Reports to the game-services client ---

GSAnalyticsProvider::GSAnalyticsProvider(const IProductDetailsProvider *productDetailsProvider, StorekitStore store)
    : productDetailsProvider(productDetailsProvider), store(store), marketId(StorekitStoreUtils::ToString(store)) {
    // The market code is looked up in the initialiser list, so a store without one throws before
    // this check is reached.
    if (!gs::GS::GetAPI())
        throw gs::APIError("Storekit analytics failed to start. GS is not initialized.");
}

void GSAnalyticsProvider::Describe(TypeDescription<GSAnalyticsProvider> type) { type.Interface<IAnalyticsProvider>(); }
DESCRIBED_TYPE(GSAnalyticsProvider, "Kelvane.StorekitSdk.GSAnalyticsProvider")

static void SendStorekitEvent(std::string_view name, const Dictionary &values, bool flushes) {
    gs::analytics::Analytics &analytics = gs::GS::Api().Analytics();
    analytics.TrackEvent(name, values, true);
    if (flushes)
        analytics.Flush();
}

// TrackMTX, TrackEvent and TrackRewards need a receipt and fetch it here. TrackDeferred can do
// without one, and tests for it itself.
static const StorekitReceipt &ReceiptOf(const StorekitProduct &product) { return Require(product.Receipt, "Receipt"); }

void GSAnalyticsProvider::TrackMTX(const StorekitProduct &product) {
    const StorekitReceipt &receipt = ReceiptOf(product);
    gs::analytics::MTXTrackingData data(product.ProductId);
    data.AppId = AppIdentifier::Current;
    data.MarketId = marketId;
    // ResponseCode has two meanings: the buyer's id for Amazon, and the receipt's signature for
    // Android receipts. The cast also gives null if there is no receipt object, so that case ends
    // in the CastError too.
    if (store == StorekitStore::Amazon)
        data.ResponseCode = product.UserId;
    else if (const auto *android = dynamic_cast<const AndroidStorekitReceipt *>(receipt.ReceiptObject.get()))
        data.ResponseCode = android->signature;
    else
        throw CastError("The receipt of " + product.ProductId + " is of another store");
    data.StoreTransactionId = receipt.AnalyticsTransactionId;
    data.LoccountryCd = product.Country;
    data.LoccurrCd = product.Currency;
    data.LoccurrVal = PriceUtils::GetFinalPrice(product);
    data.SetQuantity(receipt.quantity);
    if (productDetailsProvider) {
        if (const auto details = productDetailsProvider->GetProductDetails(product.ProductId))
            data.ProductDetails = details->GetParams();
        data.AddJsonVal("product_bundle_id", productDetailsProvider->GetProductBundleId(product.ProductId));
    }
    // The key is present in each Flexion report, with an empty Value if the submarket is not
    // known. Reports of other stores do not have it.
    if (store == StorekitStore::Flexion)
        data.AddJsonVal("subMarket", subMarket.empty() ? Value() : Value(subMarket));
    gs::GS::Api().Analytics().TrackMTX(data, {});
}

void GSAnalyticsProvider::TrackEvent(const StorekitProduct &product) {
    // The price is sent in thousandths of the currency unit, so 4.99 becomes about 4990, and a
    // free trial 0.
    SendStorekitEvent("SUBSCRIPTION_START",
                      {{"receiptData", ReceiptOf(product).receipt},
                       {"extendedPriceThousandths", PriceUtils::GetFinalDoublePrice(product) * 1000}},
                      false);
}

void GSAnalyticsProvider::TrackDeferred(const StorekitProduct *product) {
    const Dictionary values{{"error_desc", "PaymentPending"},
                            {"error_cd", "transaction_failure"},
                            {"external_error_cd", int32_t(StorekitFailureReason::PaymentPending)},
                            {"event_unix_tm", DateTime::UtcNow().Ticks()}};
    // An id that is not known is left out of the event, not sent as an empty string.
    if (product)
        values.Set("product_id", product->ProductId);
    if (product && product->Receipt)
        values.Set("store_transaction_id", product->Receipt->orderId);
    SendStorekitEvent("APP_ERROR", values, true);
}

void GSAnalyticsProvider::TrackRewards(const StorekitProduct &product, const StorekitGrantedItems *grantedItems) {
    const Dictionary values{{"ts", DateTime::UtcNow().Ticks()},
                            {"store_transaction_id", ReceiptOf(product).AnalyticsTransactionId}};
    // Without granted items the event still goes out, but has no "items" key.
    if (grantedItems)
        values.Set("items", grantedItems->Items());
    SendStorekitEvent("STOREKIT_REWARDS", values, true);
}

void GSAnalyticsProvider::SendAnalyticsTrace(const PluginCore::PluginEvent &event) {
    Dictionary values;
    try {
        // Data that can be parsed but is not an object, such as a list, also leaves the values
        // empty.
        if (const Value data = Json::Parse(event.Data); data.IsDictionary())
            values = data.AsDictionary();
    } catch (const JsonError &) {
        // Sends only the event's name if its data can't be read.
    }
    // Compares the name as it came, before ToUpper changes it. This event goes out as
    // STOREKIT_ONINITIALIZESUCCESS, without its list of products.
    if (event.Event == "OnInitializeSuccess")
        values.Remove("StorekitProducts");
    SendStorekitEvent("STOREKIT_" + ToUpper(event.Event), values, true);
}

// --- Reports from the store kits ---

template <typename F>
bool StorekitAnalytics::Track(F track) const {
    // Catches everything, so no exception of a provider reaches the store kit. The result lets
    // TrackPurchase tell a sent report from a failed one.
    try {
        track();
        return true;
    } catch (...) {
        gsProvider->LogError("Cannot be tracked: " + MessageOf(std::current_exception()),
                             Type::Of<StorekitAnalytics>());
        return false;
    }
}

void StorekitAnalytics::TrackPurchase(const StorekitProduct &product) {
    if (!product.hasReceipt() || std::ranges::count(trackedTransactions, product.Receipt->orderId) > 0)
        return;
    // The two reports are tried separately, so a subscription's start is reported even if TrackMTX
    // has thrown.
    const bool isTracked = Track([&] { analyticsProvider->TrackMTX(product); });
    if (product.Type == StorekitProductType::Subscription)
        Track([&] { analyticsProvider->TrackEvent(product); });
    // The order is remembered only after TrackMTX has succeeded, so a failed report is tried again
    // when the store delivers the order once more. The list is held in memory and starts empty
    // with each new object.
    if (isTracked)
        trackedTransactions.push_back(product.Receipt->orderId);
}

void StorekitAnalytics::TrackDeferred(const StorekitProduct *product) const {
    Track([&] { analyticsProvider->TrackDeferred(product); });
}

void StorekitAnalytics::TrackRewards(const StorekitProduct &product, const StorekitGrantedItems *grantedItems) const {
    Track([&] { analyticsProvider->TrackRewards(product, grantedItems); });
}

void StorekitAnalytics::SendAnalyticsTrace(const PluginCore::PluginEvent &event) const {
    Track([&] { analyticsProvider->SendAnalyticsTrace(event); });
}

}
