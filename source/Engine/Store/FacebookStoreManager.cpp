/*
 * Sells store items through a canvas payment dialog and grants what was paid. A purchase goes from
 * BuySKU over a connection check to the dialog, whose answer completes it, leaves it pending or
 * fails it. A pending one is completed later by a backend event that carries the same receipt id.
 * The dialog, the backend event and the simulated purchase all end in Complete, which reads the
 * purchase from the pending store by its receipt id, so AddPending has to come first. Callers
 * learn the outcome from dispatched events, not from return values.
 */
#include "Engine/Store/FacebookStoreManager.h"

#include "Engine/Native/FindPlugin.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "Engine/Services/EventService.h"
#include "Engine/Store/CatalogueWait.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Store/StorekitManager.h"
#include "Foundation/Bytes.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/analytics/MTXTrackingData.h"
#include "GameServices/events/ServerEvents.h"
#include "Hostside/Device/AppIdentifier.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Web/ServerRoot.h"

namespace Norvex {

using Kelvane::StorekitSdk::StorekitFailureReason;

// Gives an empty text for a null tree, a missing key and a null value alike, so callers test for a
// missing field with empty().
static std::string TextUnder(const Dictionary &tree, std::string_view key) {
    const Value *value = tree ? tree.Find(key) : nullptr;
    return value && !value->IsNull() ? Convert<std::string>(*value) : "";
}

FacebookStoreManager::FacebookStoreManager(gs::Client &backend, AsyncService &asyncService,
                                           IConnectionService &connectionService, TypedLogger &logger,
                                           IStoreItemProvider &storeItemProvider, EventService &eventService,
                                           const EnvironmentData &environment, IPurchaseFulfiller &purchaseFulfiller,
                                           IPendingPurchases &pendingPurchases)
    : backend(backend), asyncService(asyncService), connectionService(connectionService), logger(logger),
      storeItemProvider(storeItemProvider), eventService(eventService),
      openGraphURLFormat(ServerRoot::Fill(environment.openGraph.url)), purchaseFulfiller(purchaseFulfiller),
      pendingPurchases(pendingPurchases) {
    // The handler finds its purchase by receipt id alone, so it needs no dialog to be open and no
    // purchase object in memory.
    backend.ServerEvents().OnEvent.Add(Delegate(this, &FacebookStoreManager::OnServerEvent));
    backend.SetIdentifier("userCurrency", "usd");
}

void FacebookStoreManager::Describe(TypeDescription<FacebookStoreManager> type) {
    type.Interface<IStoreService>()
        .Constructor<gs::Client &, AsyncService &, IConnectionService &, TypedLogger &, IStoreItemProvider &,
                     EventService &, const EnvironmentData &, IPurchaseFulfiller &, IPendingPurchases &>();
}
DESCRIBED_TYPE(FacebookStoreManager, "Norvex.FacebookStoreManager")

std::string FacebookStoreManager::GetLocalizedPriceStringForSKU(const std::string &sku) const {
    return storeItemProvider.GetLocalizedPriceStringForSKU(sku);
}

double FacebookStoreManager::GetProductStorePrice(const std::string &sku) const {
    return storeItemProvider.GetUSDPriceForSKU(sku);
}

// Neither of these two calls does more than log, and no event follows them.
void FacebookStoreManager::RestorePurchases() { LogWarning("RestorePurchases called on WebGL platform."); }
void FacebookStoreManager::RefreshPurchases() { LogWarning("RefreshPurchases called on WebGL platform."); }

// --- Buying ---

void FacebookStoreManager::RaiseInitiated(const std::string &sku) {
    PurchaseInitiatedEvent event;
    event.sku = sku;
    eventService.Dispatch(event);
}

void FacebookStoreManager::BuySKU(const std::string &sku) {
    // Sent before the lookup, so that an unknown SKU too gives an initiated event followed by a
    // failure.
    RaiseInitiated(sku);
    std::shared_ptr<StoreItem> item;
    if (storeItemProvider.TryGetItem(sku, item))
        Buy(item);
    else
        FailLater("BuySKU: No StoreItem found for SKU '" + sku + "'");
}

void FacebookStoreManager::BuySKU(const std::shared_ptr<StoreItem> &item) {
    // The item must not be null, as its SKU is read at once. There is no lookup in this overload.
    RaiseInitiated(item->Sku);
    Buy(item);
}

void FacebookStoreManager::Buy(const std::shared_ptr<StoreItem> &item) {
    if (item->Sku.empty())
        return FailLater("BuySKU: Attempting to purchase null or empty sku");
    // Both flags are needed. The simulated way skips the connection check and the dialog.
    if (CAN_FAKE_PURCHASES && allowFakePurchases)
        return SimulateBuy(item);
    // The answer arrives in a callback, which holds its own reference to the item and so keeps it
    // alive until then.
    connectionService.Ping({this, [this, item](bool isConnected) { RealBuy(item, isConnected); }});
}

void FacebookStoreManager::FailLater(const std::string &message) {
    LogError(message);
    // Waits for the next frame, so that the failure doesn't reach listeners while the caller is
    // still inside BuySKU.
    asyncService.OnNextFrame({this, [this, message] {
                                  PurchaseFailureEvent event;
                                  event.failure = {message};
                                  eventService.Dispatch(event);
                              }});
}

// Builds the values that are stored with the purchase and reported to analytics. The empty ones
// are placeholders that OnPaid fills from the dialog's answer; in a simulated purchase they stay
// empty. Without a known region, US_COUNTRY_CODE is used.
Dictionary FacebookStoreManager::PaymentValues(const StoreItem &item) const {
    const auto details = storeItemProvider.GetProductDetails(item.Sku);
    const std::string region = Device::Region();
    return {{PRODUCT_ID, item.Sku},
            {MARKET_ID, "FB"},
            {RESPONSE_CODE, ""},
            {STORE_TRANSACTION_ID, ""},
            {QUANTITY, 1},
            {PRODUCT_DETAILS, details ? details->GetParams() : Dictionary(nullptr)},
            {LOCAL_CURRENCY, ""},
            {LOCAL_VALUE, ""},
            {LOCAL_COUNTRY_CODE, region.empty() ? US_COUNTRY_CODE : region},
            {PAYMENT_STATUS, ""}};
}

void FacebookStoreManager::SimulateBuy(const std::shared_ptr<StoreItem> &item) {
    const Purchase purchase{ToText(Uuid::Random()), item, PaymentValues(*item)};
    // Complete looks the purchase up by its receipt id, so it has to be stored before the next
    // frame. Passing false there leaves out the tracking and the probes, as no money was paid.
    AddPending(purchase);
    asyncService.OnNextFrame({this, [this, receiptId = purchase.receiptId] { Complete(receiptId, false); }});
}

void FacebookStoreManager::RealBuy(const std::shared_ptr<StoreItem> &item, bool isConnected) {
    const std::string &sku = item->Sku;
    // Made before the checks, because Fail needs the SKU and the values even if the dialog never
    // opens. The new receipt id also goes to the dialog as requestId, and OnServerEvent later
    // finds the purchase by it.
    const Purchase purchase{ToText(Uuid::Random()), item, PaymentValues(*item)};
    if (!isConnected)
        return Fail(purchase, {Format(ERROR_LOG_TEMPLATE, sku, "Network_Error - No Network Connection"),
                               StorekitFailureReason::NetworkError});
    // Looked up at the first purchase and then kept. If none was found, the next purchase tries
    // again.
    if (!payments)
        payments = FindPlugin<ICanvasPayments>();
    if (!payments)
        return Fail(purchase, {Format(ERROR_LOG_TEMPLATE, sku, "There is no payment dialog"),
                               StorekitFailureReason::PurchasingUnavailable});
    LogInfo("RealBuy: Purchasing product asynchronously: " + sku);
    // The product's address takes only the part of the SKU after its last DOT. Without a DOT,
    // rfind returns npos, and npos + 1 wraps around to 0, so the whole SKU is used.
    payments->Pay({.product = Format(openGraphURLFormat, sku.substr(sku.rfind(DOT) + 1)),
                   .action = "purchaseitem",
                   .quantity = 1,
                   .requestId = purchase.receiptId},
                  {this, [this, purchase](const ICanvasPayments::PayResult &result) { OnPaid(purchase, result); }});
}

// --- Answers of the dialog ---

void FacebookStoreManager::OnPaid(const Purchase &purchase, const ICanvasPayments::PayResult &result) {
    const Dictionary &answer = result.ResultDictionary;
    // Pairs of a key in the dialog's answer and the key in the purchase's values that receives it.
    // Fields that the answer lacks keep their placeholders. This comes before OnStatus, because
    // AddPending stores these values and Complete later reads the transaction id from them.
    static constexpr std::pair<const char *, const char *> copied[] = {{FB_SIGNED_REQUEST, RESPONSE_CODE},
                                                                       {FB_PAYMENT_ID, STORE_TRANSACTION_ID},
                                                                       {FB_STATUS, PAYMENT_STATUS},
                                                                       {FB_CURRENCY, LOCAL_CURRENCY},
                                                                       {FB_AMOUNT, LOCAL_VALUE}};
    for (const auto &[from, to] : copied)
        if (answer && answer.Has(from))
            purchase.values.Set(to, TextUnder(answer, from));

    const std::string &sku = purchase.item->Sku;
    const std::string error = Format(ERROR_DESCRIPTION_TEMPLATE, result.ErrorCode, result.Error);
    // Cancelling is tested first, so an answer that is both cancelled and has an error text counts
    // as the user's choice and not as an error. A missing answer is tested last, since the other
    // two cases may come without one.
    if (result.Cancelled)
        Fail(purchase, {Format(ERROR_LOG_TEMPLATE, sku, error), StorekitFailureReason::UserCancelled});
    else if (!result.Error.empty())
        Fail(purchase, {Format(ERROR_LOG_TEMPLATE, sku, error)});
    else if (!answer)
        Fail(purchase, {Format(ERROR_LOG_TEMPLATE, sku, "Missing payment response")});
    else
        OnStatus(purchase, answer);
}

void FacebookStoreManager::OnStatus(const Purchase &purchase, const Dictionary &answer) {
    const std::string &sku = purchase.item->Sku;
    const std::string id = TextUnder(answer, FB_PAYMENT_ID), status = TextUnder(answer, FB_STATUS);
    const auto tell = [&](const std::string &reason) {
        return Format(ERROR_LOG_TEMPLATE_TRANSACTION_ID, sku, id, "FacebookStoreManager PayResult status " + reason);
    };
    // Outside the editor, only a payment id together with the completed status leads to a grant.
    // In the editor, any answer that gets this far does.
    if (Platform::IsEditor || (!id.empty() && status == FB_COMPLETED_STATUS)) {
        AddPending(purchase);
        Complete(purchase.receiptId, true);
    } else if (id.empty()) {
        Fail(purchase, {Format(ERROR_LOG_TEMPLATE, sku, "Missing payment_id")});
    } else if (status.empty()) {
        Fail(purchase, {tell("missing"), StorekitFailureReason::SignatureInvalid});
    } else if (status == FB_INITIATED_STATUS || status == FB_PENDING_STATUS) {
        // The payment isn't settled yet. The purchase is stored under its receipt id, and nothing
        // is granted until OnServerEvent reports the completion.
        AddPending(purchase);
        AwaitPayment(purchase, tell(status));
    } else {
        // RESPONSE_CODE holds the signature: a secret, which isn't passed on.
        const Dictionary told = Value(purchase.values).Clone().AsDictionary();
        told.Remove(RESPONSE_CODE);
        Fail(purchase, {tell(Format("{0} for values {1}", status, Json::Stringify(told))),
                        StorekitFailureReason::SignatureInvalid});
    }
}

// The purchase is saved on the disk before anything is granted for it.
void FacebookStoreManager::AddPending(const Purchase &purchase) {
    pendingPurchases.Add(purchase.receiptId, purchase.item, purchase.values);
    pendingPurchases.Write();
}

void FacebookStoreManager::AwaitPayment(const Purchase &purchase, const std::string &message) {
    LogError(message);
    const std::string &sku = purchase.item->Sku;
    // Checks that the purchase was really stored. Without the entry, OnServerEvent would not find
    // the receipt id later, and the payment could not be granted.
    if (!pendingPurchases.Contains(purchase.receiptId))
        return Fail(purchase, {Format(ERROR_LOG_TEMPLATE, sku, "Failed to store pending payment")});
    SendProbe("pending", purchase.values);
    // Tells listeners that the purchase is neither done nor failed, so that they need not go on
    // waiting for one of the two.
    PurchasePendingEvent event;
    event.productSku = sku;
    eventService.Dispatch(event);
}

void FacebookStoreManager::Fail(const Purchase &purchase, const StorekitFailure &failure) {
    // A cancelled purchase is normal, so it is logged as information only.
    if (failure.Reason == StorekitFailureReason::UserCancelled)
        LogInfo(failure.Message);
    else
        LogError(failure.Message);
    // The reason is written into the values first, because the probe is built from them. Fail
    // leaves the pending store alone: an entry that is already there stays.
    purchase.values.Set(ERROR_TITLE, NameOf(failure.Reason));
    purchase.values.Set(ERROR_DESC, failure.Message);
    SendProbe("failed", purchase.values);
    PurchaseFailureEvent event;
    event.failure = failure;
    event.productSku = purchase.item->Sku;
    eventService.Dispatch(event);
}

// --- Events of the backend ---

void FacebookStoreManager::OnServerEvent(const gs::GSServerEvent &event) {
    if (event.Type != gs::GSServerEvent::FB_TRANS_COMPLETE || !event.Data)
        return;
    const std::string receiptId = TextUnder(event.Data, GS_REQUEST_ID);
    LogInfo("FacebookStoreManager OnServerEvent TransactionComplete called for ReceiptGUID: " + receiptId);
    // A granted purchase has been removed from the store, so a repeated event for it ends here and
    // grants nothing more.
    if (!pendingPurchases.Contains(receiptId))
        return LogError("FacebookStoreManager OnServerEvent TransactionComplete no pending purchase found for "
                        "ReceiptGUID: " +
                        receiptId);
    const auto hasText = [&](const char *key) {
        const Value *value = event.Data.Find(key);
        return value && value->IsText();
    };
    // Only a warning: the count has no influence on what is granted, and an event without the list
    // passes silently.
    if (const Value *items = event.Data.Find(GS_ITEMS_KEY); items && items->IsList() && items->AsList().Count() != 1)
        LogWarning(Format("Purchased quantity is not 1. Found: {0}", items->AsList().Count()));
    // The wait is needed because AwardPurchase asks the catalogue for the price. If the purchase
    // has been completed in the meantime, Complete finds no entry and only logs an error.
    if (hasText(GS_PAYMENT_ID_KEY) && hasText(GS_PRICE_KEY))
        WhenCatalogueIsLoaded({this, [this, receiptId] { Complete(receiptId, true); }});
    else
        LogError(hasText(GS_PAYMENT_ID_KEY) ? "Missing payment price" : "Missing paymentId");
}

// --- Granting ---

void FacebookStoreManager::Complete(const std::string &receiptId, bool isReal) {
    // Everything is read from the stored entry, so completing works the same right after the
    // dialog and long after it. An entry whose item can't be restored is left in the store.
    const std::optional<PendingStoreItem> pending = pendingPurchases.Get(receiptId);
    if (!pending || !pending->StoreItem)
        return LogError("The pending purchase " + receiptId + " cannot be read");
    if (isReal) {
        TrackMTX(pending->WebBlob);
        SendProbe("complete", pending->WebBlob);
    }
    LogInfo("OnPurchaseSuccess: PASS. Product: " + pending->StoreItem->Sku);
    if (AwardPurchase(*pending, isReal))
        pendingPurchases.Remove(receiptId);
}

bool FacebookStoreManager::AwardPurchase(const PendingStoreItem &pending, bool isReal) {
    const std::string &sku = pending.StoreItem->Sku;
    LogInfo("AwardPurchase: Product: " + sku);
    bool isGranted = false;
    try {
        if (CAN_FAKE_PURCHASES && fakeFulfillmentException)
            throw SimulatedFulfillmentException("Simulated FulfillPurchase Exception");
        // A refusal is turned into an exception, so that it takes the same way as an exception
        // from the fulfiller: it is logged, and then the failure event is sent.
        if (!purchaseFulfiller.FulfillPurchase(pending.StoreItem))
            throw Error("No items were granted");
        // Set directly after the grant and before the probe and the event. If one of those throws,
        // the error is logged, but the method still returns true and Complete removes the
        // purchase. Set any later, a granted purchase would stay pending and could be granted a
        // second time.
        isGranted = true;
        if (isReal)
            SendProbe("fulfilled", pending.WebBlob);
        PurchaseSuccessEvent event;
        event.storeItem = pending.StoreItem;
        event.transactionID = TextUnder(pending.WebBlob, STORE_TRANSACTION_ID);
        event.displayedPrice = storeItemProvider.GetLocalizedPriceStringForSKU(sku);
        // The event reports the catalogue's price in US dollars, whatever currency the player has
        // paid in; that one is kept under LOCAL_CURRENCY.
        event.currency = "USD";
        event.price = storeItemProvider.GetUSDPriceForSKU(sku);
        eventService.Dispatch(event);
    } catch (...) {
        logger.Error(std::current_exception(), "Exception in IPurchaseFulfiller");
    }
    // The purchase stays pending, but the caller who has requested it needs an answer.
    if (!isGranted) {
        PurchaseFailureEvent event;
        event.failure = {"The purchase could not be fulfilled"};
        event.productSku = sku;
        eventService.Dispatch(event);
    }
    return isGranted;
}

// --- Analytics ---

void FacebookStoreManager::TrackMTX(const Dictionary &values) {
    // Read outside the try block, because the handler names the SKU in its message.
    const std::string sku = TextUnder(values, PRODUCT_ID);
    // Complete calls this before it grants anything, so an exception from here would cost the
    // player the purchase. It is logged instead.
    try {
        gs::analytics::MTXTrackingData data(sku);
        data.AppId = AppIdentifier::Current;
        data.MarketId = TextUnder(values, MARKET_ID);
        data.ResponseCode = TextUnder(values, RESPONSE_CODE);
        data.StoreTransactionId = TextUnder(values, STORE_TRANSACTION_ID);
        // Unlike the texts, which may be missing, the quantity is converted directly.
        // PaymentValues sets it to 1 for each purchase.
        data.SetQuantity(Convert<int32_t>(values[QUANTITY]));
        if (const Value *details = values.Find(PRODUCT_DETAILS))
            data.ProductDetails = details->AsDictionary();
        data.LoccurrCd = TextUnder(values, LOCAL_CURRENCY);
        data.LoccurrVal = TextUnder(values, LOCAL_VALUE);
        data.LoccountryCd = TextUnder(values, LOCAL_COUNTRY_CODE);
        backend.Analytics().TrackMTX(data, {});
    } catch (...) {
        logger.Error(std::current_exception(), "MTX tracking threw exception on sku {0}.", sku);
    }
}

void FacebookStoreManager::SendProbe(std::string_view status, const Dictionary &values) {
    // A new dictionary, so that the two fields added below don't end up in the purchase's own
    // values, which may be stored and are used for later probes. Entries with an empty key are
    // left out.
    const Dictionary probe;
    for (const auto &[key, value] : values)
        if (!key.empty())
            probe.Set(key, value);
    probe.Set("event_unix_tm", DateTime::UtcNow().Ticks());
    probe.Set("purchase_status", status);
    backend.Analytics().TrackEvent("WEBSTORE_PROBE", probe, true);
    backend.Analytics().Flush();
}

// --- Log ---

void FacebookStoreManager::LogInfo(std::string_view message) const { logger.Info(message); }
void FacebookStoreManager::LogWarning(std::string_view message) const { logger.Warn(message); }
void FacebookStoreManager::LogError(std::string_view message) const { logger.Error(message); }

}
