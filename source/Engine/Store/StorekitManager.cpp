/*
 * Sells items for money through the device's store, and turns paid purchases into rewards. A
 * failed initialisation is retried at growing intervals, and purchases requested during an attempt
 * wait for it. A purchase is saved as pending before the store is asked; the store's callbacks
 * lead to FulfillPurchase, where the rewards are granted, the player's state is written, and the
 * store is then asked to consume the purchase. inFlightPurchases holds requests by SKU,
 * purchaseTokenGuard tracks reported receipts by token, and unansweredConsumptions holds the
 * consumptions still open. The installer binds the services involved.
 */
#include "Engine/Store/StorekitManager.h"
#include "Engine/Rewards/PaidOnce.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Store/CatalogueWait.h"
#include "Engine/Store/PendingPurchases.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Store/StorekitFactory.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"

#include <cmath>

namespace Norvex {

using Kelvane::StorekitSdk::StorekitFailureReason;
using Kelvane::StorekitSdk::StorekitProduct;
using Kelvane::StorekitSdk::StorekitPurchaseStatus;
using Kelvane::StorekitSdk::StorekitReceipt;

// --- Initialisation ---

void StoreInitializationStrategy::Describe(TypeDescription<StoreInitializationStrategy> type) {
    type.Base<DataAsset>();
}
DESCRIBED_TYPE(StoreInitializationStrategy, "Norvex.StoreInitializationStrategy")

void DefaultStoreServiceInitializationStrategy::Initialize() {
    const ServiceRef<IStoreService> store;
    // Initialize clears the products and the initialized flag, so a store that is ready or on its
    // way is left alone.
    if (!store->Initialized() && !store->Initializing())
        store->Initialize();
}

void DefaultStoreServiceInitializationStrategy::Describe(
    TypeDescription<DefaultStoreServiceInitializationStrategy> type) {
    type.Base<StoreInitializationStrategy>();
}
DESCRIBED_TYPE(DefaultStoreServiceInitializationStrategy, "Norvex.DefaultStoreServiceInitializationStrategy")

StorekitManager::StorekitManager(TypedLogger &typedLogger, IStoreItemProvider &storeItemProvider,
                                 EventService &eventService, StoreInitializationStrategy &initializationStrategy,
                                 BlockadeService &blockadeService, IPurchaseFulfiller &purchaseFulfiller,
                                 IPendingPurchases &pendingPurchases, IGrantedPurchases &grantedPurchases,
                                 gs::Client &backend, const Config &config)
    : typedLogger(typedLogger), storeItemProvider(storeItemProvider), eventService(eventService),
      purchaseFulfiller(purchaseFulfiller), pendingPurchases(pendingPurchases), grantedPurchases(grantedPurchases),
      backend(backend), licenseKey(config.licenseKey), useFakeStorekit(config.useFakeStorekit),
      allowFakePurchases(config.allowFakePurchases) {
    eventService.AddEventHandler<ApplicationPauseEvent>(this, &StorekitManager::OnPause);
    // The store is started once nothing blocks AppInitialized any more, and then at the end of
    // that frame. The strategy is captured as a pointer and isn't kept by the manager, so it has
    // to live until then.
    blockadeService.WhenNotBlocked(BlockadeType::AppInitialized,
                                   {this, [this, strategy = &initializationStrategy] {
                                        Services::Async()->AtEndOfFrame({this, [strategy] { strategy->Initialize(); }});
                                    }});
}

StorekitManager::~StorekitManager() {
    EndLife();
    // The manager registered itself as the store's listener when the store was created. The store
    // must not call it after its destruction.
    if (store)
        store->RemoveListener(this);
}

// Returns whether an attempt was started, not whether it succeeded; that is told by
// OnInitializeSuccess or OnInitializeFail. Since a failure leaves `initializing` set, further
// calls return false while retries are going on.
bool StorekitManager::Initialize() {
    if (initializing)
        return false;
    CreateStorekitIfNecessary();
    initialized = false;
    if (!store)
        return false;
    initializing = true;
    products.clear();
    TryInitialize();
    return true;
}

void StorekitManager::CreateStorekitIfNecessary() {
    // An existing store is reused, also when the manager is reinitialised. Without a bound factory
    // the store stays null, and Initialize returns false.
    if (IStorekitFactory *factory = store ? nullptr : Services::Container().ResolveOpt<IStorekitFactory>())
        store = factory->Create(*this, licenseKey, useFakeStorekit);
}

bool StorekitManager::FakesPurchases() const { return CAN_FAKE_PURCHASES && allowFakePurchases; }

void StorekitManager::TryInitialize() {
    // Stops OnUpdate during the attempt, so that no second attempt begins before this one is
    // answered. OnInitializeFail adds the receiver again.
    Services::Async()->RemoveUpdateReceiver(static_cast<IUpdateReceiver &>(*this));
    ++attempts;
    const Kelvane::StorekitSdk::StorekitProductList productList = storeItemProvider.GetProducts();
    if (productList.empty())
        return LogError("Cannot initialize StoreKit with zero products.");
    // Set before the call: if the store answered from within Initialize, setting it afterwards
    // would overwrite the callback's false, and purchases would be queued for an attempt that has
    // ended.
    isSettingUp = true;
    store->Initialize(productList);
}

void StorekitManager::OnInitializeSuccess() {
    LogInfo("OnStorekitInitialized Called.");
    Services::Async()->RemoveUpdateReceiver(static_cast<IUpdateReceiver &>(*this));
    products = store->GetAllProducts();
    // All flags are set before the events below are sent, so that a handler that buys at once
    // finds the store initialised. Resetting `attempts` makes the waiting times start from the
    // shortest again.
    isSettingUp = false;
    attempts = 0;
    initialized = true;
    initializing = false;
    UpdateSubscriptionStatus();
    eventService.Dispatch<StoreInitializedEvent>();
    // The first product that has a currency stands for the player's currency. It is sent in lower
    // case, so "EUR" becomes "eur".
    const auto priced = std::ranges::find_if(products, [](const auto &product) { return !product->Currency.empty(); });
    if (priced != products.end())
        backend.SetIdentifier("userCurrency", ToLower((*priced)->Currency));
}

void StorekitManager::OnInitializeFail(const StorekitFailure &failure) {
    isSettingUp = false;
    timeSinceLastInitializationAttempt = 0;
    // The first failure has attempts = 1, so the exponent is 0 and the wait is
    // RETRY_INTERVAL_SECONDS. The third has the exponent 2, which multiplies that by
    // INTERVAL_MULTIPLIER squared, up to MAX_INTERVAL_SECONDS. The inner max keeps the exponent
    // from being negative if no attempt was counted.
    retryInterval = std::min(RETRY_INTERVAL_SECONDS * std::pow(INTERVAL_MULTIPLIER, float(std::max(attempts - 1, 0))),
                             MAX_INTERVAL_SECONDS);
    // From here on OnUpdate measures the wait and starts the next attempt.
    Services::Async()->AddUpdateReceiver(static_cast<IUpdateReceiver &>(*this));

    const std::string message = Format("OnInitializeFailed: Reason '{0}'", NameOf(failure.Reason));
    if (failure.Reason == StorekitFailureReason::NetworkError || failure.Reason == StorekitFailureReason::LoginError)
        LogWarning(message);
    else
        LogError(message);
    // An unknown reason is also announced as missing billing, but the retries go on as for the
    // other reasons.
    if (failure.Reason == StorekitFailureReason::Unknown)
        eventService.Dispatch<StorekitAndroidBillingUnavailable>();
    LogInfo(Format("OnInitializeFailed: Retrying in {0} seconds...", retryInterval));
}

void StorekitManager::OnUpdate() {
    // The time since the last failure is summed up frame by frame, and the next attempt starts in
    // the first frame in which it exceeds the interval.
    timeSinceLastInitializationAttempt += FrameTime::Delta();
    if (initialized)
        Services::Async()->RemoveUpdateReceiver(static_cast<IUpdateReceiver &>(*this));
    else if (timeSinceLastInitializationAttempt > retryInterval)
        TryInitialize();
}

void StorekitManager::OnPause(ApplicationPauseEvent &event) {
    // Goes on only when the app returns to the foreground with a working store. Purchases may have
    // been paid, or subscriptions changed, while it was away.
    if (event.paused || !initialized)
        return;
    UpdateSubscriptionStatus();
    LogInfo("RefreshExternalPurchases Called.");
    try {
        store->RefreshPurchases();
    } catch (const Error &) {
        // The error is ignored, since the next refresh may succeed.
    }
    // Gives the store the full PATIENCE_SECONDS again, counted from the return to the app. For a
    // flight that is no longer in the state Asked, the timer has no effect.
    for (auto &[sku, flight] : inFlightPurchases)
        AwaitAnswer(sku, flight);
}

// --- Prices ---

double StorekitManager::GetProductStorePrice(const std::string &sku) const {
    // Without a store, or for a product that the store doesn't know, a warning is logged and the
    // price is 0.
    if (const StorekitProductPtr product = store ? store->GetStorekitProduct(sku) : nullptr)
        return product->PriceDouble;
    LogWarning("StorekitManager GetProductStorePrice product is null. sku: " + sku);
    return 0;
}

std::string StorekitManager::GetProductCountry(const std::string &sku) const {
    if (const StorekitProductPtr product = store ? store->GetStorekitProduct(sku) : nullptr)
        return product->Country;
    LogError("StorekitManager GetProductCountry product is null. sku: " + sku);
    return {};
}

std::string StorekitManager::GetLocalizedPriceStringForSKU(const std::string &sku) const {
    if (const StorekitProductPtr product = store ? store->GetStorekitProduct(sku) : nullptr)
        return product->Price;
    LogWarning("StorekitManager GetLocalizedPriceStringForSKU product is null. sku: " + sku +
               ", falling back to storeItemProvider");
    // Unlike the price and the country, this text has a substitute in the catalogue, so a price
    // can be shown before the store knows the product.
    return storeItemProvider.GetLocalizedPriceStringForSKU(sku);
}

bool StorekitManager::IsValid(const std::string &sku) const {
    std::shared_ptr<StoreItem> item;
    // A SKU is valid if the catalogue has an item for it. Whether the device's store knows the
    // product isn't checked.
    return storeItemProvider.TryGetItem(sku, item);
}

// --- Buying ---

void StorekitManager::BuySKU(const std::string &sku) {
    PurchaseInitiatedEvent event;
    event.sku = sku;
    // Sent before the look-up, so that the event also precedes the failure of an unknown SKU.
    eventService.Dispatch(event);
    std::shared_ptr<StoreItem> item;
    if (storeItemProvider.TryGetItem(sku, item))
        BuyStoreItem(item);
    else
        FailLater("BuySKU: No StoreItem found for SKU '" + sku + "'", sku);
}

void StorekitManager::BuySKU(const std::shared_ptr<StoreItem> &item) {
    PurchaseInitiatedEvent event;
    event.sku = item->Sku;
    eventService.Dispatch(event);
    // The given item is used as it is, without a look-up by SKU, so the player gets the contents
    // that the caller has shown him.
    BuyStoreItem(item);
}

void StorekitManager::BuyStoreItem(const std::shared_ptr<StoreItem> &item) {
    const std::string &sku = item->Sku;
    // While an attempt is running, the item is queued instead of refused. The first queued item
    // starts the routine, and that one serves all items that join the queue later.
    if (!initialized && isSettingUp) {
        waitingForStore.push_back(item);
        if (waitingForStore.size() == 1)
            Services::Async()->StartRoutine(BuyOnceSetUp());
        return;
    }
    // No attempt is running, for instance during the pause before a retry, so the purchase is
    // refused at once instead of waiting for an unknown time.
    if (!initialized)
        return RefuseWithoutStore();
    if (sku.empty())
        return FailLater("BuyStoreItem: Attempting to purchase null or empty sku", sku);
    // Ignores a second tap while the store is still being asked.
    if (const auto flight = inFlightPurchases.find(sku);
        flight != inFlightPurchases.end() && flight->second.state == Flight::Asked)
        return;
    // The previous purchase of this product is still being consumed. The new one waits until that
    // is answered or has taken too long. The exchange returns true from the second tap on, so only
    // one routine waits for a given consumption.
    if (Consumption *const last = OpenConsumption(sku)) {
        if (!std::exchange(last->isAwaited, true))
            Services::Async()->StartRoutine(BuyOnceClosed(item));
        return;
    }
    // The number tells this request from earlier ones of the same product, whose timers may still
    // fire.
    Flight flight{.number = ++askedPurchases};
    // The record is on the disk before any money can be spent. If the app ends before the store
    // answers, the item is still known when the payment is reported after the next start.
    if (!RecordPurchase(item, flight))
        return FailLater("BuyStoreItem: The purchase cannot be recorded, so the store is not asked. SKU: " + sku, sku);

    inFlightPurchases[sku] = std::move(flight);
    // Needed by OnPurchaseFail, since the store may report a failure without naming the product.
    lastAskedSku = sku;
    // A faked purchase gets no timer and never reaches the store.
    if (FakesPurchases())
        return SimulatePurchase(sku);
    LogInfo("RealBuy: Purchasing product asynchronously: " + sku);
    // The timer is set before the store is asked. If the store answered from within
    // PurchaseProduct and the flight were removed, the subscript would afterwards create a new,
    // empty entry.
    AwaitAnswer(sku, inFlightPurchases[sku]);
    store->PurchaseProduct(sku);
}

void StorekitManager::RefuseWithoutStore() {
    LogWarning("BuyStoreItem: Attempting to buy when IAP is not initialized.");
    eventService.Dispatch<UninitializedStorePurchaseEvent>();
}

Routine StorekitManager::BuyOnceSetUp() {
    const Patience patience(PATIENCE_SECONDS);
    co_await WaitWhile([&] { return isSettingUp && !patience.IsOver(); });
    // The queue is emptied before the items are bought. BuyStoreItem may queue an item again if
    // another attempt has begun, and that would change the list during the loop; with an empty
    // list, it also starts a new routine.
    const std::vector<std::shared_ptr<StoreItem>> items = std::exchange(waitingForStore, {});
    // The attempt has failed or taken too long. One refusal is sent for all the waiting items
    // together.
    if (!initialized)
        co_return RefuseWithoutStore();
    for (const std::shared_ptr<StoreItem> &item : items)
        BuyStoreItem(item);
}

StorekitManager::Consumption *StorekitManager::OpenConsumption(const std::string &sku) {
    for (auto &[token, asked] : unansweredConsumptions) {
        // A consumption whose patience is over no longer counts as open, so a silent store can't
        // block further purchases of the product. Its entry may remain until an answer or
        // BeginToken removes it.
        if (asked.sku == sku && !asked.patience.IsOver())
            return &asked;
    }
    return nullptr;
}

// The item is taken by value, because the routine goes on after its caller has returned.
// BuyStoreItem then repeats all checks, since the store's state may have changed during the wait.
Routine StorekitManager::BuyOnceClosed(std::shared_ptr<StoreItem> item) {
    co_await WaitWhile([&] { return OpenConsumption(item->Sku) != nullptr; });
    BuyStoreItem(item);
}

// Saves the purchase as pending, in place of an older record of the product. If the store has a receipt for the
// product, the older purchase was paid, and its record stays instead.
bool StorekitManager::RecordPurchase(const std::shared_ptr<StoreItem> &item, Flight &flight) {
    const StorekitProductPtr product = store ? store->GetStorekitProduct(item->Sku) : nullptr;
    if (product && product->hasReceipt() && pendingPurchases.Get(item->Sku))
        return true;
    if (pendingPurchases.Contains(item->Sku)) {
        // Kept in the flight, so that ForgetRecord can put the older record back if this purchase
        // fails.
        flight.olderRecord = pendingPurchases.Get(item->Sku);
        pendingPurchases.Remove(item->Sku);
    }
    pendingPurchases.Add(item->Sku, item);
    if (pendingPurchases.Write())
        return true;
    // The change exists in memory although it couldn't be written, so it is undone before the
    // failure is returned.
    ForgetRecord(item->Sku, flight);
    return false;
}

// Removes the product's record. If that had replaced an older record, restores the older one, since the store may still
// report that the older purchase was paid.
void StorekitManager::ForgetRecord(const std::string &sku, const Flight &flight) {
    if (pendingPurchases.Contains(sku))
        pendingPurchases.Remove(sku);
    if (!flight.olderRecord || !flight.olderRecord->StoreItem)
        return;
    pendingPurchases.Add(sku, flight.olderRecord->StoreItem);
    // Add is given the item alone, so the receipt's id is handed back separately. Without it, the
    // restored record would look like one that was never consumed.
    if (flight.olderRecord->MobileReceiptID)
        pendingPurchases.Consume(sku, *flight.olderRecord->MobileReceiptID);
}

void StorekitManager::AwaitAnswer(const std::string &sku, Flight &flight) {
    flight.patience.Stop();
    // The timer captures the SKU and the number instead of the flight, which may have been erased
    // or replaced when it fires.
    flight.patience = Patience::CallAfter(PATIENCE_SECONDS,
                                          {this, [this, sku, number = flight.number] { StopWaiting(sku, number); }});
}

// Lets the player go on without the store's answer. The pending record stays, since the purchase may have been paid.
void StorekitManager::StopWaiting(const std::string &sku, int32_t flightNumber) {
    const auto flight = inFlightPurchases.find(sku);
    // Nothing is done if the flight has been answered, has been replaced by a newer one, or is no
    // longer Asked. For example, if flight 1 fails and the player starts flight 2 for the same
    // SKU, a late timer of flight 1 finds the number 2 and returns.
    if (flight == inFlightPurchases.end() || flight->second.number != flightNumber ||
        flight->second.state != Flight::Asked)
        return;
    // In this state BuyStoreItem accepts a new request for the product, and OnPurchaseFail doesn't
    // report a second failure. A late success is still granted.
    flight->second.state = Flight::Unanswered;
    LogWarning("The store has not answered to the purchase of " + sku);
    RaiseFailure(nullptr, {"The store does not answer", StorekitFailureReason::NetworkError}, sku);
}

void StorekitManager::FailLater(const std::string &message, const std::string &sku) {
    LogError(message);
    // The event is sent in the next frame, so that the code that asked for the purchase has
    // returned before it hears of the failure. The texts are copied into the callback for the same
    // reason.
    Services::Async()->OnNextFrame({this, [this, message, sku] { RaiseFailure(nullptr, {message}, sku); }});
}

void StorekitManager::RaiseFailure(const StorekitProductPtr &product, const StorekitFailure &failure,
                                   const std::string &sku) {
    PurchaseFailureEvent event;
    event.failure = failure;
    event.product = product;
    event.productSku = sku;
    eventService.Dispatch(event);
}

void StorekitManager::SimulatePurchase(const std::string &sku) {
    // Takes the path of a real purchase from FulfillPurchase on, but with `false`, so that nothing
    // is consumed at the store.
    const Action succeed(this, [this, sku] { FulfillPurchase(SimulatedProduct(sku), false); });
    if (fakePurchaseDelay)
        Services::Async()->AfterDelay(15, succeed);
    else
        Services::Async()->OnNextFrame(succeed);
}

StorekitProductPtr StorekitManager::SimulatedProduct(const std::string &sku) const {
    const auto product = std::make_shared<StorekitProduct>(sku, std::string());
    product->Price = GetLocalizedPriceStringForSKU(sku);
    return product;
}

// --- Granting ---

struct StorekitManager::Fulfillment {
    // The state of one FulfillPurchase call. Fulfill, Grant and SaveAndConsume fill it in, so that
    // after an exception the caller still knows how far they got.
    StorekitProductPtr product;
    // False for simulated purchases, which are neither looked up among the granted ones nor
    // consumed at the store.
    bool isReal;
    std::string sku;
    std::string transactionId;
    std::string token;
    // Whether the purchase was requested in this run of the app, and whether the caller still waits for its end.
    bool wasInFlight = false;
    bool isAwaited = false;
    std::shared_ptr<StoreItem> item;
    // Whether the token guard holds the token in flight because of this call.
    bool isBegun = false;
    // Once this is set, the token is no longer released by FulfillPurchase, but by the answer to
    // the consumption or by BeginToken after a timeout.
    bool isConsumeRequested = false;
};

// Hides secret texts in logs and analytics, except for their last characters.
static std::string MaskedStoreText(const std::string &text) {
    // A text of 12 characters such as "ABCDEFGH1234" becomes "...1234". One of 8 or fewer is
    // replaced by as many asterisks, since its last four characters would reveal too much of it.
    return text.size() > 8 ? "..." + text.substr(text.size() - 4) : std::string(text.size(), '*');
}

static Value MaskedProduct(const StorekitProduct &product) {
    StorekitProduct masked = product;
    if (product.Receipt) {
        // The copied product still points to the original receipt, so a new one is made instead of
        // changing that. Receipt fields that aren't set here are left out of the report.
        masked.Receipt = std::make_shared<StorekitReceipt>(MaskedStoreText(product.Receipt->AnalyticsTransactionId));
        masked.Receipt->productId = product.Receipt->productId;
        masked.Receipt->quantity = product.Receipt->quantity;
        masked.Receipt->orderId = MaskedStoreText(product.Receipt->orderId);
    }
    return Json::Parse(Kelvane::CommonSdk::ToJson(masked));
}

void StorekitManager::FulfillPurchase(const StorekitProductPtr &product, bool isRealPurchase) {
    Fulfillment fulfillment{product, isRealPurchase, product->ProductId,
                            product->Receipt ? product->Receipt->AnalyticsTransactionId : "",
                            PurchaseTokenGuard::GetToken(product.get())};
    LogInfo("FulfillPurchase: Product: " + fulfillment.sku);
    // From here the token counts as in flight, and a second report of the same purchase is skipped
    // until it is released.
    const PurchaseTokenAction action = BeginToken(fulfillment.token);
    if (action == PurchaseTokenAction::Skip) {
        // inFlightPurchases isn't changed: an entry there belongs to another purchase of the same product.
        LogInfo(Format("FulfillPurchase: Skipping duplicate callback. SKU '{0}', token '{1}'", fulfillment.sku,
                       MaskedStoreText(fulfillment.token)));
        // The purchase is finished, but the store still reports its receipt, so that is taken off
        // the product.
        if (purchaseTokenGuard.IsConsumed(fulfillment.token))
            DropStaleReceipt(fulfillment.sku, fulfillment.token);
        return;
    }
    // The guard doesn't remember empty tokens, so there is nothing to release for them.
    fulfillment.isBegun = !fulfillment.token.empty();
    if (const auto flight = inFlightPurchases.find(fulfillment.sku); flight != inFlightPurchases.end()) {
        // A flight that is Unanswered or Deferred was requested in this run, but its caller has
        // already been told something. Such a flight sets wasInFlight but not isAwaited.
        fulfillment.wasInFlight = true;
        fulfillment.isAwaited = flight->second.state == Flight::Asked;
        // Removed before the rewards are granted, so that a handler of the events below can buy
        // the same product again.
        inFlightPurchases.erase(flight);
    }
    if (const std::optional<PendingStoreItem> pending = pendingPurchases.Get(fulfillment.sku))
        fulfillment.item = pending->StoreItem;
    try {
        Fulfill(fulfillment, action);
    } catch (...) {
        ReportException(fulfillment, std::current_exception());
    }
    // No consumption was requested, so no answer will release the token. It is released here, and
    // the next report is handled again. If the rewards were granted but couldn't be saved, Begin
    // then returns ConsumeOnly, and they aren't granted twice.
    if (fulfillment.isBegun && !fulfillment.isConsumeRequested)
        purchaseTokenGuard.Abort(fulfillment.token);
}

PurchaseTokenAction StorekitManager::BeginToken(const std::string &token) {
    const auto asked = unansweredConsumptions.find(token);
    // A consumption that was never answered is treated as failed. Otherwise its token would stay
    // in flight, and all later reports of the purchase would be skipped.
    if (asked != unansweredConsumptions.end() && asked->second.patience.IsOver()) {
        unansweredConsumptions.erase(asked);
        purchaseTokenGuard.MarkConsumeFailed(token);
    }
    return purchaseTokenGuard.Begin(token);
}

void StorekitManager::Fulfill(Fulfillment &fulfillment, PurchaseTokenAction action) {
    const std::string &sku = fulfillment.sku;
    if (CAN_FAKE_PURCHASES && fakeFulfillmentException)
        throw SimulatedFulfillmentException("Simulated FulfillPurchase Exception");

    // The guard knows the grants of this run, and IsGranted those saved in earlier ones. Marking
    // the token carries the saved knowledge over into the guard.
    if (action == PurchaseTokenAction::ConsumeOnly || IsGranted(fulfillment)) {
        purchaseTokenGuard.MarkAwarded(fulfillment.token);
        PurchaseSettledEvent event;
        event.sku = sku;
        if (fulfillment.item)
            event.campaignPurchase = fulfillment.item->CampaignPurchase();
        eventService.Dispatch(event);
        // The rewards aren't granted again, but the purchase still has to be closed, or the store
        // would go on reporting it.
        if (fulfillment.isReal)
            SaveAndConsume(fulfillment, nullptr);
        // Thrown although the purchase has been dealt with: ReportException recognises this type,
        // sends no fulfilment failure, and tells a waiting caller that an existing purchase was
        // pending.
        throw ItemAlreadyGrantedException(Format("Items already granted but unconsumed: SKU '{0}', transactionID '{1}'",
                                                 sku, MaskedStoreText(fulfillment.transactionId)));
    }
    // A record that is marked as consumed belongs to an earlier purchase of the product, so it is
    // replaced like a missing one. The item then comes from the catalogue, and may differ from
    // what the player was shown.
    if (!fulfillment.item || pendingPurchases.HasConsumed(sku)) {
        LogError("AwardPurchase: No pending purchase data found for " + sku +
                 ". Falling back to the StoreItemProvider...");
        storeItemProvider.TryGetItem(sku, fulfillment.item);
        pendingPurchases.Add(sku, fulfillment.item);
    }
    if (!fulfillment.item)
        throw Error("There is no store item for " + sku);
    if (fulfillment.product->Type == StorekitProductType::Subscription && fulfillment.product->Receipt &&
        fulfillment.product->Receipt->WasAcknowledged())
        throw Error("Subscription already acknowledged and awarded: " + MaskedStoreText(fulfillment.transactionId));
    if (fulfillment.item->Rewards.empty()) {
        // A record without rewards would fail at every report. Once it is removed, the next report
        // finds no record and uses the catalogue.
        pendingPurchases.Remove(sku);
        throw Error("Saved StoreItem is missing rewards: " + sku);
    }
    Grant(fulfillment);
}

// Whether the purchase was granted before. Older versions have no list of granted purchases, and set the receipt's id
// in the pending record instead. This id must be that of the transaction, since the record may be left over from
// another one.
bool StorekitManager::IsGranted(const Fulfillment &fulfillment) const {
    if (!fulfillment.isReal)
        return false;
    if (!fulfillment.token.empty() && grantedPurchases.Contains(fulfillment.token))
        return true;
    const std::optional<PendingStoreItem> pending = pendingPurchases.Get(fulfillment.sku);
    // A record without a receipt id never matches. With the id "A", a report of transaction "A"
    // counts as granted, while one of transaction "B" is a new purchase.
    return pending && !fulfillment.transactionId.empty() && pending->MobileReceiptID == fulfillment.transactionId;
}

void StorekitManager::Grant(Fulfillment &fulfillment) {
    std::shared_ptr<StorekitGrantedItems> granted;
    PaidOnce::Pay(PaidOnce::PURCHASE, fulfillment.token,
                  [&] { granted = purchaseFulfiller.FulfillPurchase(fulfillment.item); });
    // The record stays null if the fulfiller returns null or isn't called at all. The exception
    // leaves before the token is marked, so the purchase isn't taken for a granted one.
    if (!granted)
        throw Error("No items were granted");
    purchaseTokenGuard.MarkAwarded(fulfillment.token);
    // Changes the player's state in memory only. SaveAndConsume writes it together with the
    // rewards.
    if (!fulfillment.token.empty())
        grantedPurchases.Add(fulfillment.token);

    // Sent before the state is written, so that changes by its handlers are saved, too.
    PurchaseSuccessEvent event;
    event.storeItem = fulfillment.item;
    event.transactionID = fulfillment.transactionId;
    event.displayedPrice = storeItemProvider.GetLocalizedPriceStringForSKU(fulfillment.item->Sku);
    event.currency = fulfillment.product->Currency;
    event.price = fulfillment.product->PriceDouble;
    // Without a flight, the purchase was made outside the app or before this start.
    event.wasExternalPurchase = !fulfillment.wasInFlight;
    eventService.Dispatch(event);

    if (fulfillment.isReal)
        return SaveAndConsume(fulfillment, granted.get());
    // No store will answer for a simulated purchase, so the steps of OnConsumeSuccess are done
    // here at once.
    fulfillment.isConsumeRequested = true;
    pendingPurchases.Remove(fulfillment.sku);
    purchaseTokenGuard.MarkConsumeSucceeded(fulfillment.token);
}

void StorekitManager::SaveAndConsume(Fulfillment &fulfillment, const StorekitGrantedItems *items) {
    // The rewards must be on the disk before the store consumes the purchase, because afterwards
    // it would no longer report it, and a crash would lose them. If writing fails,
    // isConsumeRequested stays false, and FulfillPurchase releases the token for another try.
    if (!grantedPurchases.Write())
        return LogError("The purchase of " + fulfillment.sku +
                        " cannot be saved. It is consumed when that has been possible.");
    // Notes the transaction in the pending record, by which OnConsumeSuccess tells it from the
    // record of a newer purchase.
    pendingPurchases.Consume(fulfillment.sku, fulfillment.transactionId);
    fulfillment.isConsumeRequested = true;
    // Entered before the store is asked, so that an answer from within ConsumeProduct finds the
    // entry and removes it. While it is open, BuyStoreItem holds back new purchases of this
    // product.
    unansweredConsumptions[fulfillment.token] = {fulfillment.sku};
    store->ConsumeProduct(fulfillment.product, items);
}

void StorekitManager::ReportException(const Fulfillment &fulfillment, const std::exception_ptr &exception) {
    typedLogger.Error(exception, "Exception in IPurchaseFulfiller");
    std::string text = "unknown";
    bool isGranted = false, isSimulated = false;
    try {
        // Rethrown to find out its type, which decides below what is announced.
        std::rethrow_exception(exception);
    } catch (const std::exception &error) {
        text = error.what();
        isGranted = dynamic_cast<const ItemAlreadyGrantedException *>(&error) != nullptr;
        isSimulated = dynamic_cast<const SimulatedFulfillmentException *>(&error) != nullptr;
    } catch (...) {
        // Any other exception has no message, so the text stays "unknown".
    }
    try {
        // Tracking must not stop the report: an error here is logged, and the events below are
        // still sent.
        backend.Analytics().TrackEvent("STOREKIT_FULFILL_EXCEPTION",
                                       {{"StorekitProduct", MaskedProduct(*fulfillment.product)}, {"exception", text}},
                                       true);
    } catch (const Error &) {
        CaughtExceptionLogger::Error<StorekitManager>();
    }
    // A purchase that was granted before has lost nothing, so no fulfilment failure is announced
    // for it.
    if (!isGranted) {
        PurchaseFulfillmentExceptionEvent event;
        event.storeItem = fulfillment.item;
        event.simulated = isSimulated;
        eventService.Dispatch(event);
    }
    // Tells the waiting caller of the failure. The product is passed as null: otherwise a campaign that sells it would
    // cancel the purchase, although it has been paid.
    if (fulfillment.isAwaited)
        RaiseFailure(
            nullptr,
            {text, isGranted ? StorekitFailureReason::ExistingPurchasePending : StorekitFailureReason::Unknown},
            fulfillment.sku);
}

void StorekitManager::DropStaleReceipt(const std::string &sku, const std::string &token) {
    const StorekitProductPtr known = store ? store->GetStorekitProduct(sku) : nullptr;
    // The receipt is removed only if it still carries the consumed token; one of a newer purchase
    // stays. A stale receipt would make RecordPurchase believe that an older purchase is paid, and
    // keep its old record.
    if (known && known->Type == StorekitProductType::Consumable && PurchaseTokenGuard::GetToken(known.get()) == token)
        known->SetReceipt(nullptr);
}

// --- Answers of the store to a purchase ---

void StorekitManager::OnPurchaseSuccess(const StorekitProductPtr &product) {
    LogInfo("OnPurchaseSuccess: PASS. Product: " + product->ProductId);
    if (product->Type != StorekitProductType::Consumable)
        UpdateSubscriptionStatus();
    FulfillOnceKnown(product);
}

void StorekitManager::OnPendingPurchase(const StorekitProductPtr &product) {
    LogInfo("OnPendingPurchase: " + product->ProductId);
    FulfillOnceKnown(product);
}

void StorekitManager::FulfillOnceKnown(const StorekitProductPtr &product) {
    const Action fulfill(this, [this, product] { FulfillPurchase(product, true); });
    // FulfillPurchase reads the pending record and may fall back to the catalogue, so it waits for
    // both, first the catalogue and then the records. The callbacks share ownership of the product
    // until then.
    WhenCatalogueIsLoaded(
        {this, [this, product, fulfill] { pendingPurchases.WhenKnown(product->ProductId, fulfill); }});
}

void StorekitManager::OnPurchaseDeferred(const StorekitProductPtr &product) {
    LogInfo("OnPurchaseDeferred: " + product->ProductId);
    // The timer no longer reports a failure for a deferred flight, and a new tap isn't ignored.
    // The flight itself stays, so that a later payment is recognised as requested in the app.
    if (const auto flight = inFlightPurchases.find(product->ProductId); flight != inFlightPurchases.end())
        flight->second.state = Flight::Deferred;
    PurchasePendingEvent event;
    event.productSku = product->ProductId;
    eventService.Dispatch(event);
}

void StorekitManager::OnPurchaseInitiatedFromStore(const StorekitProductPtr &product) {
    LogInfo("OnPurchaseInitiatedFromStore: Product: " + product->ProductId);
}

void StorekitManager::OnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) {
    const std::string id = product ? product->ProductId : "null";
    // Without a product, the failure is attributed to the purchase that was asked for last.
    const std::string sku = product ? product->ProductId : lastAskedSku;
    const bool isExisting = failure.Reason == StorekitFailureReason::ExistingPurchasePending;
    const std::string details =
        Format("Product: '{0}', PurchaseFailureReason: {1} - {2}", id, NameOf(failure.Reason), failure.Message);
    // Takes the flight out of the map but keeps its data for the steps below. The result is empty
    // if the purchase wasn't requested in this run.
    if (const auto flight = inFlightPurchases.extract(sku)) {
        const std::string message = "OnPurchaseFail: " + details;
        // Neither is an error: the player has cancelled, or the product was requested before and is still to be paid.
        if (failure.Reason == StorekitFailureReason::UserCancelled || isExisting)
            LogInfo(message);
        else
            LogError(message);
        // If the store says that a purchase is already pending, the record is needed to grant it
        // and stays. The exception is a record that had replaced an older one: the pending
        // purchase may be the older one, so that is restored.
        if (!isExisting || flight.mapped().olderRecord)
            ForgetRecord(sku, flight.mapped());
        // For an unanswered flight, StopWaiting has already reported the failure.
        if (flight.mapped().state != Flight::Unanswered)
            RaiseFailure(isExisting ? nullptr : product, failure, sku);
    } else if (!isExisting) {
        LogInfo("OnPurchaseFail: Ignoring failure for a purchase not started in game. " + details);
    }
    if (isExisting)
        TryRecoverExistingPurchasePending(product);
}

void StorekitManager::TryRecoverExistingPurchasePending(const StorekitProductPtr &product) {
    if (!store)
        return;
    ++existingPurchasePendingCount;
    const StorekitProductPtr known = product ? store->GetStorekitProduct(product->ProductId) : nullptr;
    const bool isPurchased = known && known->PurchaseStatus() == StorekitPurchaseStatus::Purchased;
    LogWarning(Format("OnPurchaseFail: ExistingPurchasePending (occurrence #{0}) for '{1}'. Purchased: {2}",
                      existingPurchasePendingCount, product ? product->ProductId : "null", isPurchased));
    // If the store's own product shows that it was paid, it is granted directly. Otherwise the
    // store is asked to report its open purchases again.
    if (isPurchased)
        FulfillPurchase(known, true);
    else
        store->RefreshPurchases();
    // The occurrences are counted over all products. Below the limit the recovery above is enough;
    // at the limit the store is set up anew.
    if (existingPurchasePendingCount < MAX_EXISTING_PURCHASE_PENDING_BEFORE_REINIT)
        return;
    LogWarning("OnPurchaseFail: The limit of a session is reached. Reinitializing storekit to clear its state.");
    ReinitializeStore();
}

void StorekitManager::ReinitializeStore() {
    // Reset first, so that after a failed attempt the full number of occurrences is needed before
    // the next one.
    existingPurchasePendingCount = 0;
    try {
        Initialize();
    } catch (...) {
        typedLogger.Error(std::current_exception(), "ReinitializeStore: Failed to reinitialize storekit");
    }
}

void StorekitManager::OnConsumeSuccess(const StorekitProductPtr &product) {
    LogInfo("OnConsumeSuccess: " + product->ProductId);
    // Ends the wait in BuyOnceClosed, so that a purchase held back for this product can go on.
    unansweredConsumptions.erase(PurchaseTokenGuard::GetToken(product.get()));
    purchaseTokenGuard.MarkConsumeSucceeded(PurchaseTokenGuard::GetToken(product.get()));
    // The product may have been bought again by now, and the new record must stay.
    const std::string transactionId = product->Receipt ? product->Receipt->AnalyticsTransactionId : "";
    const std::optional<PendingStoreItem> pending = pendingPurchases.Get(product->ProductId);
    // A record made by a new purchase has no receipt id yet, so it stays. One with the id "A" is
    // removed when transaction "A" is consumed, or when the answer names no transaction.
    if (pending && pending->MobileReceiptID && (transactionId.empty() || *pending->MobileReceiptID == transactionId))
        pendingPurchases.Remove(product->ProductId);
}

void StorekitManager::OnConsumeFail(const StorekitProductPtr &product, const StorekitFailure &failure) {
    LogError(Format("OnConsumeFail: Failed to consume {0}. Error: {1}", product ? product->ProductId : "null",
                    failure.Message));
    unansweredConsumptions.erase(PurchaseTokenGuard::GetToken(product.get()));
    // The token leaves the tokens in flight but stays among the awarded ones, so the next report
    // only consumes the purchase again. GetToken also accepts a null product, and gives an empty
    // token for it.
    purchaseTokenGuard.MarkConsumeFailed(PurchaseTokenGuard::GetToken(product.get()));
}

// --- Subscriptions, restoring and refreshing ---

void StorekitManager::UpdateSubscriptionStatus() {
    // Needs a store. It ends at the first active subscription, so one check sends at most one
    // event.
    for (const StorekitProductPtr &product : store->GetProcessedProducts()) {
        if (product->Type != StorekitProductType::Subscription || !store->IsSubscriptionActive(product))
            continue;
        store->IsSubscriptionReallyActive(product);
        return OnSubscriptionChecked(product, true);
    }
}

void StorekitManager::OnSubscriptionChecked(const StorekitProductPtr &product, bool active) {
    subscriptionSKU = active ? product->ProductId : "";
    SubscriptionUpdatedEvent event;
    event.subscriptionSKU = subscriptionSKU;
    eventService.Dispatch(event);
}

void StorekitManager::RestorePurchases() {
    LogInfo("RestorePurchases Called.");
    try {
        if (initialized)
            store->RestorePurchases();
    } catch (const Error &) {
        // The error is ignored, since the player can try again.
    }
}

void StorekitManager::OnPurchasesRestoreSuccess() { LogInfo("OnPurchasesRestoreSuccess: Called."); }
void StorekitManager::OnPurchasesRestoreFail(const StorekitFailure &failure) {
    LogError("OnPurchasesRestoreFail: " + failure.Message);
}

void StorekitManager::RefreshPurchases() {
    LogInfo("RefreshPurchases Called.");
    if (!initialized) {
        LogWarning("RefreshPurchases: Attempting to refresh when IAP is not initialized.");
        return eventService.Dispatch<UninitializedStoreEvent>();
    }
    try {
        // With faked purchases there is no store to ask, so the pending records that have an item
        // are granted as if they had just been paid.
        if (!FakesPurchases())
            return store->RefreshPurchases();
        for (const PendingStoreItem &pending : pendingPurchases.Items()) {
            if (pending.StoreItem)
                FulfillPurchase(SimulatedProduct(pending.StoreItem->Sku), false);
        }
    } catch (const Error &) {
        // The error is ignored, since the next refresh may succeed.
    }
}

// --- Log ---

void StorekitManager::LogInfo(std::string_view message) const { typedLogger.Info(message); }
void StorekitManager::LogWarning(std::string_view message) const { typedLogger.Warn(message); }
void StorekitManager::LogError(std::string_view message) const { typedLogger.Error(message); }

void StorekitManager::Describe(TypeDescription<StorekitManager> type) {
    type.Interface<IStoreService>()
        .Constructor<TypedLogger &, IStoreItemProvider &, EventService &, StoreInitializationStrategy &,
                     BlockadeService &, IPurchaseFulfiller &, IPendingPurchases &, IGrantedPurchases &, gs::Client &,
                     const Config &>()
        .Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(StorekitManager, "Norvex.StorekitManager")

// --- Installer ---

void StorekitManagerInstaller::InstallBindings() {
    // The provider's type is captured by value, since the function runs when the provider is
    // requested, not during the installation.
    Services().BindFromMethod<Kelvane::StorekitSdk::IAnalyticsProvider>(
        [type = storekitAnalyticsProviderImplementationType](const Type &) -> ServiceObject {
            return StorekitFactory::CreateAnalyticsProvider(type);
        });
    Services().Bind<IStorekitFactory, StorekitFactory>();
    // Missing settings are logged, and the installation goes on with the other bindings.
    if (!mobileStoreInitializationStrategyType)
        Console::Error("StoreManagerInstaller has a null initialization strategy!");
    else
        Services().BindInstance<StoreInitializationStrategy>(mobileStoreInitializationStrategyType.Get());
    if (!purchaseFullfillerImplementationType)
        Console::Error("StoreManagerInstaller has a null purchase fulfiller!");
    BindPendingPurchases();

    // A type that isn't set is left unbound instead of being passed on as null.
    const auto bind = [](const Type &service, const Type *implementation) {
        if (implementation)
            Services().Bind(service, *implementation);
    };
    bind(Type::Of<IPurchaseFulfiller>(), purchaseFullfillerImplementationType);
    bind(Type::Of<IGrantedPurchases>(), grantedPurchasesImplementationType);
    if (itemProviderImplementationType)
        BindAllInterfaces(*itemProviderImplementationType, false);
    // `true` creates the service at the start, since it listens for events.
    if (mobileServiceImplementationType)
        BindAllInterfaces(*mobileServiceImplementationType, true);
    // Hands the asset's settings to the manager, whose constructor takes the configuration. The
    // values must be in the order of Config's fields.
    if (auto *config = Services().GetServiceConfigurationObject<IStoreService, StorekitManager::Config>())
        *config = {androidLicenseKey, useFakeStorekit, allowFakePurchasesOnDebugBuilds};
}

void StorekitManagerInstaller::BindPendingPurchases() {
    // The factory is resolved inside the function, so it needn't be bound yet when this installer
    // runs.
    Services().BindFromMethod<IPendingPurchases>(
        [](const Type &) { return ServiceRef<IStateHandlerFactory>()->Create<PendingPurchases>(); });
}

void StorekitManagerInstaller::Describe(TypeDescription<StorekitManagerInstaller> type) {
    using Self = StorekitManagerInstaller;
    type.Base<AssetInstaller>()
        .Fields<&Self::androidLicenseKey, &Self::useFakeStorekit, &Self::allowFakePurchasesOnDebugBuilds,
                &Self::itemProviderImplementationType, &Self::purchaseFullfillerImplementationType,
                &Self::grantedPurchasesImplementationType, &Self::mobileServiceImplementationType,
                &Self::mobileStoreInitializationStrategyType, &Self::storekitAnalyticsProviderImplementationType>();
}
DESCRIBED_TYPE(StorekitManagerInstaller, "Norvex.StorekitManagerInstaller")

}
