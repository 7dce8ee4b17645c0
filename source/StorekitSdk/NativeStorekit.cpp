/*
 * Translates between the store kit and the native plugin. Outgoing calls go through
 * AndroidNativeStorekit, which finds the plugin by its class name, opens it once and then forwards
 * ids, tokens and flags. Incoming data becomes a NativeMessage, whose receipts still hold raw JSON
 * until CastReceiptData has parsed them for the store in use.
 */
#include "StorekitSdk/NativeStorekit.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Kelvane::StorekitSdk {

// --- Messages from the native side ---

void NativeMessage::Describe(TypeDescription<NativeMessage> type) {
    // These names are the keys in the native side's JSON and must match what it sends.
    type.Field<&NativeMessage::StorekitProduct>("StorekitProduct")
        .Field<&NativeMessage::StorekitProducts>("StorekitProducts")
        .Field<&NativeMessage::FailureReason>("FailureReason")
        .Field<&NativeMessage::SubscriptionActive>("SubscriptionActive");
}

void NativeMessage::CastReceiptData(StorekitStore store) const {
    if (StorekitProduct)
        FillProduct(*StorekitProduct, store);
    // The single product may be missing, but a null entry in the list is an error and throws.
    for (const StorekitProductPtr &product : StorekitProducts)
        FillProduct(Require(product, "StorekitProducts"), store);
}

void NativeMessage::FillProduct(const Kelvane::StorekitSdk::StorekitProduct &product, StorekitStore store) {
    if (!product.hasReceipt())
        return;
    using enum StorekitStore;
    StorekitReceipt &receipt = *product.Receipt;
    // The choice of id doesn't follow the receipt format below: Amazon shares the Android format
    // with Google and Flexion, but uses orderId here. The receipt is shared, so whoever holds the
    // product sees the values written to it.
    receipt.AnalyticsTransactionId = store == Google || store == Flexion ? receipt.receipt : receipt.orderId;
    const std::string &object = receipt.receiptObjectJson;
    if (store == Google || store == Amazon || store == Flexion)
        receipt.ReceiptObject =
            std::make_shared<AndroidStorekitReceipt>(CommonSdk::FromJson<AndroidStorekitReceipt>(object));
    else if (store == iOS)
        receipt.ReceiptObject =
            std::make_shared<AppleStorekitReceipt>(CommonSdk::FromJson<AppleStorekitReceipt>(object));
}

// --- Calls to the native side ---

AndroidNativeStorekit::AndroidNativeStorekit(const PluginCore::PluginContext *context, StorekitStore store,
                                             const std::string &storePublicKey, const std::string &googleMerchantId)
    : storekit(Require(Type::Find(IStorekitPlugin::ClassName), IStorekitPlugin::ClassName).Create<IStorekitPlugin>()) {
    // Opening belongs to the construction, so no other call can reach the plugin before it. If
    // this throws, no binding exists.
    storekit->open(context ? context->Context() : nullptr, NameOf(store), storePublicKey, googleMerchantId);
}

void AndroidNativeStorekit::Initialize(const StorekitProductList &products) {
    std::vector<std::string> entries;
    // The type goes out as its number, not its name. The map sorts the entries by SKU, whatever
    // order the game added them in.
    for (const auto &[sku, type] : products)
        entries.push_back(Format("{0}:{1}", sku, int32_t(type)));
    storekit->initialize(Join(",", entries));
}

// Judges by the local receipt alone. IsSubscriptionReallyActive asks the store instead, and its
// answer comes as an OnSubscriptionChecked event.
bool AndroidNativeStorekit::IsSubscriptionActive(const StorekitProduct &product) const {
    return product.Type == StorekitProductType::Subscription && product.hasReceipt();
}

void AndroidNativeStorekit::IsSubscriptionReallyActive(const StorekitProduct &product) {
    storekit->isSubscriptionActive(product.ProductId);
}

void AndroidNativeStorekit::ConsumeProduct(const std::string &productId, const std::string &consumeToken) {
    storekit->consume(productId, consumeToken);
}

void AndroidNativeStorekit::PurchaseProduct(const std::string &productId) { storekit->purchase(productId); }

void AndroidNativeStorekit::RefreshPurchases() { storekit->refreshPurchases(); }

void AndroidNativeStorekit::SetReceiptValidation(bool flag) { storekit->setReceiptValidation(flag); }

}
