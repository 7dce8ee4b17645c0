/*
 * Passes the game's requests to a native binding and turns the events that come back into calls to
 * the listeners. Requests go through CallNative, which turns an exception into a text for the
 * listeners or the log. Answers enter at OnEventReceived, which decodes them, and
 * OnMessageReceived picks the handler by the event's name. The objects in `products` stay the same
 * between initializations: OverrideProductReceipt updates their receipts before listeners hear of
 * a purchase, but after they hear of a consumption. Refreshing, restoring and asking the store
 * about a subscription do nothing until OnProductsReceived has set `initialized`.
 */
#include "StorekitSdk/KvStorekit.h"

namespace Kelvane::StorekitSdk {

KvStorekit::KvStorekit(IStorekitListener *listener, const std::shared_ptr<IAnalyticsProvider> &analyticsProvider,
                       Options options)
    : BaseStorekit(analyticsProvider, options.gsProvider, options.disableRetryInit), store(analytics.Store) {
    AddListener(listener);
    // The context must exist before GetNativeBinding runs, because that hands it to the native
    // side. With disableContext, the native side gets null instead.
    if (!options.disableContext)
        pluginContext = std::make_unique<PluginCore::PluginContext>(this, std::string(GAME_OBJECT_NAME));
    nativeBinding = options.nativeStorekit ? options.nativeStorekit : GetNativeBinding(options);
}

// A failure here doesn't stop the construction. The binding stays null, so each later CallNative
// returns an error text, and the game learns of it through OnInitializeFail when it initializes.
std::shared_ptr<INativeStorekit> KvStorekit::GetNativeBinding(const Options &options) const {
    try {
        return std::make_shared<AndroidNativeStorekit>(pluginContext.get(), store, options.storePublicKey,
                                                       options.googleMerchantId);
    } catch (const std::exception &error) {
        LogError(std::string("GetNativeBinding. Something went wrong during native binding creation. Error: ") +
                 error.what());
        return nullptr;
    }
}

// The pair of object and method must be the same as the one that OnProductsReceived adds, or the
// handler would not be found. It holds a plain `this`, so it must not outlive the store kit.
void KvStorekit::Dispose() { gsProvider->RemoveConfigListener({this, &KvStorekit::OnGSConfigChange}); }

// --- Calls from the game ---

template <typename F>
std::optional<std::string> KvStorekit::CallNative(std::string_view operation, F call) const {
    // A null binding takes the same path as a failing call, since Require throws inside the try. A
    // failed purchase gives "Something went wrong during native call. PurchaseProduct. Error:
    // ...". Only a std::exception is caught; anything else reaches the caller.
    try {
        call(Require(nativeBinding, "native binding"));
        return std::nullopt;
    } catch (const std::exception &error) {
        return "Something went wrong during native call. " + std::string(operation) + ". Error: " + error.what();
    }
}

void KvStorekit::DoInitialize(const StorekitProductList &productList) {
    const auto problem = CallNative("DoInitialize", [&](INativeStorekit &native) { native.Initialize(productList); });
    // No error means only that the request was handed over. The outcome comes later as an event,
    // so the flags are left alone here.
    if (!problem)
        return;
    initialized = initializing = false;
    DispatchOnInitializeFail({*problem});
}

void KvStorekit::PurchaseProduct(const std::string &productId) {
    // The product is null for an unknown id. CanPurchaseProduct gets it even so, because it is the
    // one that tells the listeners why nothing is bought.
    const StorekitProductPtr product = GetStorekitProduct(productId);
    if (!CanPurchaseProduct(product))
        return;
    if (const auto problem =
            CallNative("PurchaseProduct", [&](INativeStorekit &native) { native.PurchaseProduct(productId); }))
        DispatchOnPurchaseFail(product, {*problem});
}

void KvStorekit::ConsumeProduct(const StorekitProductPtr &product, const StorekitGrantedItems *grantedItems) {
    // The caller may hold an object from an earlier event, whose receipt is out of date. The store
    // kit's own object has the current receipt, and so the right consumeToken.
    const StorekitProductPtr known = product ? GetStorekitProduct(product->ProductId) : nullptr;
    if (!CanConsumeProduct(known))
        return;
    // This has to come before the native call: if the store answers during that call, OnConsumed
    // takes the receipt of a consumable away from `known`.
    analytics.TrackRewards(*known, grantedItems);
    if (const auto problem = CallNative("ConsumeProduct", [&](INativeStorekit &native) {
            native.ConsumeProduct(known->ProductId, known->Receipt->consumeToken);
        }))
        DispatchOnConsumeFail(known, {*problem});
}

// Answers at once from what is known locally, without an event. A null product or a missing
// binding counts as not active.
bool KvStorekit::IsSubscriptionActive(const StorekitProductPtr &product) const {
    return product && nativeBinding && nativeBinding->IsSubscriptionActive(*product);
}

void KvStorekit::IsSubscriptionReallyActive(const StorekitProductPtr &product) {
    if (!initialized)
        return;
    // Require runs inside the call, so a null product is logged like a native error and doesn't
    // throw at the caller.
    if (const auto problem = CallNative("IsSubscriptionReallyActive", [&](INativeStorekit &native) {
            native.IsSubscriptionReallyActive(Require(product, "product"));
        }))
        LogError(*problem);
}

void KvStorekit::RefreshPurchases() {
    if (!initialized)
        return;
    if (const auto problem = CallNative("RefreshPurchases", [](INativeStorekit &native) { native.RefreshPurchases(); }))
        LogError(*problem);
}

void KvStorekit::RestorePurchases() {
    if (!initialized)
        return;
    if (const auto problem = CallNative("RestorePurchases", [](INativeStorekit &native) { native.RestorePurchases(); }))
        LogError(*problem);
}

// The argument is ignored and the flag is read afresh, which lets OnProductsReceived call this
// with null. Reading the flag inside the call means that an error from the provider is logged as
// well.
void KvStorekit::OnGSConfigChange(const ConfigChangedArgs &) {
    if (const auto problem = CallNative("SetReceiptValidation", [this](INativeStorekit &native) {
            native.SetReceiptValidation(gsProvider->GetReceiptValidationFlag());
        }))
        LogError(*problem);
}

// --- Answers from the native side ---

void KvStorekit::OnEventReceived(const PluginCore::PluginEvent &event) {
    analytics.SendAnalyticsTrace(event);
    // Some events have no data. They are read as an empty object, which leaves the product null,
    // the failure reason 0 and SubscriptionActive false.
    const auto message = CommonSdk::FromJson<NativeMessage>(event.Data.empty() ? "{}" : event.Data);
    // Must come before the dispatch, so that listeners and analytics get receipts with their
    // ReceiptObject and AnalyticsTransactionId filled in.
    message.CastReceiptData(store);
    OnMessageReceived(event.Event, message, {event.Message, StorekitFailureReason(message.FailureReason)});
}

void KvStorekit::OnMessageReceived(const std::string &eventType, const NativeMessage &message,
                                   const StorekitFailure &failure) {
    using Events = StorekitConstants;
    const StorekitProductPtr &product = message.StorekitProduct;
    // For events that can't be without a product: returns it, or throws if there is none.
    const auto named = [&]() -> const StorekitProductPtr & {
        Require(product, "StorekitProduct");
        return product;
    };
    // An event with an unknown name matches no branch and is ignored. The failures of a purchase
    // or a consumption may lack a product, so they pass it on unchecked.
    if (eventType == Events::OnInitializeSuccess) {
        OnProductsReceived(message);
    } else if (eventType == Events::OnInitializeFail) {
        initialized = initializing = false;
        DispatchOnInitializeFail(failure);
    } else if (eventType == Events::OnPurchaseSuccess) {
        OnPurchased(named());
    } else if (eventType == Events::OnPurchaseFail) {
        DispatchOnPurchaseFail(product, failure);
    } else if (eventType == Events::OnConsumeSuccess) {
        OnConsumed(named());
    } else if (eventType == Events::OnConsumeFail) {
        DispatchOnConsumeFail(product, failure);
    } else if (eventType == Events::OnPurchasesRestoreSuccess) {
        DispatchOnPurchasesRestoreSuccess();
    } else if (eventType == Events::OnPurchasesRestoreFail) {
        DispatchOnPurchasesRestoreFail(failure);
    } else if (eventType == Events::OnPurchaseInitiatedFromStore) {
        DispatchOnPurchaseInitiatedFromStore(named());
    } else if (eventType == Events::OnSubscriptionChecked) {
        OverrideProductReceipt(named()->ProductId, product->Receipt);
        DispatchOnSubscriptionChecked(product, message.SubscriptionActive);
    } else if (eventType == Events::OnPendingPurchase) {
        ProcessPendingPurchase(named());
    }
}

void KvStorekit::OnProductsReceived(const NativeMessage &message) {
    // Each successful initialization comes through here, so this relies on the provider to ignore
    // a handler that it already has. The call below sends the current flag at once, without
    // waiting for a change.
    gsProvider->AddConfigListener({this, &KvStorekit::OnGSConfigChange});
    OnGSConfigChange(nullptr);
    products.clear();
    for (const StorekitProductPtr &each : message.StorekitProducts)
        products[each->ProductId] = each;
    // Set before the listeners are told, so that they can call RefreshPurchases or
    // RestorePurchases from OnInitializeSuccess. Pending purchases follow after that, when the
    // listeners know that the store is ready.
    initialized = true;
    initializing = false;
    DispatchOnInitializeSuccess();
    CheckAndroidPendingPurchases();
}

void KvStorekit::CheckAndroidPendingPurchases() {
    for (const StorekitProductPtr &product : GetProcessedProducts())
        ProcessPendingPurchase(product);
}

void KvStorekit::OnPurchased(const StorekitProductPtr &product) {
    // Comes before the dispatch, so that a listener can consume the product at once:
    // ConsumeProduct takes the receipt from the stored object, not from this one.
    OverrideProductReceipt(product->ProductId, product->Receipt);
    if (product->PurchaseStatus() == StorekitPurchaseStatus::Purchased) {
        analytics.TrackPurchase(*product);
        DispatchOnPurchaseSuccess(product);
    } else {
        analytics.TrackDeferred(product.get());
        DispatchOnPurchaseDeferred(product);
    }
}

// The stored receipt changes only after the dispatch, so listeners can still look it up during the
// call. A consumable then loses its receipt and no longer counts as pending; other types keep the
// one from the message. The receipt is updated even if a listener throws, and the exception then
// goes on.
void KvStorekit::OnConsumed(const StorekitProductPtr &product) const {
    const auto overrideReceipt = [&] {
        const bool isGone = product->Type == StorekitProductType::Consumable;
        OverrideProductReceipt(product->ProductId, isGone ? nullptr : product->Receipt);
    };
    try {
        DispatchOnConsumeSuccess(product);
    } catch (...) {
        overrideReceipt();
        throw;
    }
    overrideReceipt();
}

void KvStorekit::ProcessPendingPurchase(const StorekitProductPtr &product) {
    // The receipt is tested first because the next conditions read it. A paid consumable is open
    // as long as it has a receipt, even an acknowledged one, since consuming it removes the
    // receipt. A paid subscription with an acknowledged receipt is not open.
    const bool isOpen = product->hasReceipt() &&
                        (product->Type == StorekitProductType::Consumable || !product->Receipt->WasAcknowledged()) &&
                        product->PurchaseStatus() == StorekitPurchaseStatus::Purchased;
    if (!isOpen)
        return;
    analytics.TrackPurchase(*product);
    // In an OnPendingPurchase event the product is a new object, so the stored one needs its
    // receipt before a listener tries to consume it.
    OverrideProductReceipt(product->ProductId, product->Receipt);
    DispatchOnPendingPurchase(product);
}

void KvStorekit::OnLogReceived(const PluginCore::PluginLog &log) {
    std::string text = log.Message;
    if (!log.Exception.empty())
        text = "NativeLog: " + log.Message + " - Exception: " + log.Exception + " - Trace: " + log.StackTrace;
    const Type &category = Type::Of<KvStorekit>();
    // The native side has more levels than the provider: VERBOSE joins DEBUG, and ASSERT joins
    // ERROR.
    switch (log.Severity) {
    case PluginCore::LogSeverity::VERBOSE:
    case PluginCore::LogSeverity::DEBUG:
        return gsProvider->LogDebug(text, category);
    case PluginCore::LogSeverity::INFO:
        return gsProvider->LogInfo(text, category);
    case PluginCore::LogSeverity::WARNING:
        return gsProvider->LogWarning(text, category);
    case PluginCore::LogSeverity::ERROR:
    case PluginCore::LogSeverity::ASSERT:
        return gsProvider->LogError(text, category);
    }
}

}
