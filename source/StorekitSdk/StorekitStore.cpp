/*
 * Takes a purchase from the game's request to the granted items. BuySKU saves a record of the
 * items and then asks the store kit, which answers through the listener events. A success and a
 * pending purchase both start FulfillPurchase, which has the game's listeners grant the record's
 * items, marks the record and asks for consumption; OnConsumeSuccess then completes the record.
 * The product's id is the key that joins these steps, so a null product or an empty id is turned
 * away before any record is touched. Failures of a purchase reach the game through OnPurchaseFail.
 */
#include "StorekitSdk/StorekitStore.h"

#include "Foundation/Format.h"
#include "StorekitSdk/RoutineUtils.h"

namespace Kelvane::StorekitSdk {

// Gives a null product and a product without an id the same result, so callers need only one test
// for both.
static std::string IdOf(const StorekitProductPtr &product) { return product ? product->ProductId : ""; }

// --- The game's listeners ---

void StorekitClientNotifier::AddListener(IStorekitClientListener *listener) {
    // A listener that was in the list twice would be asked to grant the same items twice.
    if (listener && std::ranges::count(listeners, listener) == 0)
        listeners.push_back(listener);
}

void StorekitClientNotifier::DispatchOnInitializeSuccess() const {
    for (IStorekitClientListener *listener : listeners)
        listener->OnInitializeSuccess();
}

void StorekitClientNotifier::DispatchOnInitializeFail(const StorekitFailure &failure) const {
    for (IStorekitClientListener *listener : listeners)
        listener->OnInitializeFail(failure);
}

void StorekitClientNotifier::DispatchOnPurchaseDeferred(const StorekitProductPtr &product) const {
    for (IStorekitClientListener *listener : listeners)
        listener->OnPurchaseDeferred(product);
}

void StorekitClientNotifier::NotifyOnPurchaseFail(const StorekitProductPtr &product,
                                                  const StorekitFailure &failure) const {
    for (IStorekitClientListener *listener : listeners)
        listener->OnPurchaseFail(product, failure);
}

Routine StorekitClientNotifier::DispatchOnFulfillPurchase(StorekitProductPtr product,
                                                          GrantedItemsPtr grantedItems) const {
    // The loop stays suspended while a listener's routine runs, so the list must not change until
    // the last routine has ended, which may be long after the call. The parameters are taken by
    // value because the listeners get references to them during that time.
    for (IStorekitClientListener *listener : listeners)
        co_await listener->OnFulfillPurchase(product, grantedItems);
}

// --- Calls from the game ---

DefaultStorekitStore::DefaultStorekitStore(std::shared_ptr<IStorekit> storekit, IStorekitClientListener *clientListener,
                                           std::shared_ptr<IGSProvider> gsProvider,
                                           std::shared_ptr<IPersistablePurchaseHandler> persistablePurchaseHandler)
    : storekit(std::move(storekit)), gsProvider(std::move(gsProvider)),
      persistablePurchaseHandler(std::move(persistablePurchaseHandler)) {
    notifier.AddListener(clientListener);
    // The constructor's parameter has the same name and has already been moved from, so only the
    // member tells whether there is a store kit.
    if (this->storekit)
        this->storekit->AddListener(this);
}

DefaultStorekitStore::~DefaultStorekitStore() {
    EndLife();
    // The store kit is shared and may outlive this object, whose plain pointer it was given in the
    // constructor.
    if (storekit)
        storekit->RemoveListener(this);
}

std::vector<StorekitProductPtr> DefaultStorekitStore::Products() const {
    return storekit ? storekit->GetAllProducts() : std::vector<StorekitProductPtr>();
}

void DefaultStorekitStore::Initialize(const StorekitProductList &productList) {
    LogDebug("Initialize. Called.");
    if (storekit)
        storekit->Initialize(productList);
}

void DefaultStorekitStore::BuySKU(const std::string &sku, const GrantedItemsPtr &grantedItems) {
    // Must come first: the calls on storekit further down rely on it being non-null. The product
    // made here only carries the id, so that listeners can tell which purchase failed.
    if (!Initialized())
        return OnPurchaseFail(
            std::make_shared<StorekitProduct>(sku),
            {"BuySKU. Tried to purchase without initializing storekit", StorekitFailureReason::NotInitialized});
    if (sku.empty())
        return OnPurchaseFail(nullptr, {"BuySKU. Sku it's empty.", StorekitFailureReason::ProductUnavailable});
    if (!storekit->CanPurchaseProduct(storekit->GetStorekitProduct(sku)))
        return;
    LogDebug("BuySKU. Product: " + sku + ".");
    // The record has to exist before the store is asked. Otherwise a success could arrive with no
    // saved items, and FulfillPurchase would make a record without any. If saving fails, the store
    // is not asked, so the player isn't charged for items that nobody remembers.
    if (persistablePurchaseHandler->PersistPurchase(sku, grantedItems))
        storekit->PurchaseProduct(sku);
    else
        OnPurchaseFail(storekit->GetStorekitProduct(sku), {"Failed to persist purchase."});
}

void DefaultStorekitStore::RestorePurchases() {
    LogDebug("RestorePurchases. Called.");
    if (storekit)
        storekit->RestorePurchases();
}

void DefaultStorekitStore::RefreshPurchases() {
    LogDebug("RefreshPurchases. Called.");
    if (storekit)
        storekit->RefreshPurchases();
}

bool DefaultStorekitStore::IsValid(const std::string &sku) const {
    return Initialized() && storekit->GetStorekitProduct(sku);
}

std::string DefaultStorekitStore::GetLocalizedPriceStringForSKU(const std::string &sku) const {
    if (IsValid(sku))
        return storekit->GetStorekitProduct(sku)->Price;
    // The message tells the two causes apart: the store kit isn't initialized, or it doesn't know
    // the SKU. The caller gets an empty text for both.
    gsProvider->LogInfo(
        Initialized() ? "GetLocalizedPriceStringForSKU. Product for localizing sku " + sku + " is null"
                      : std::string("GetLocalizedPriceStringForSKU. Products collection for localization is null"),
        Type::Of<DefaultStorekitStore>());
    return {};
}

GrantedItemsPtr DefaultStorekitStore::GetSavedItemsForPurchase(const std::string &sku) const {
    // Null can mean that the store kit isn't initialized, that there is no record, or that the
    // record was saved without items.
    const std::optional<PersistablePurchase> record =
        Initialized() ? persistablePurchaseHandler->GetPersistablePurchase(sku) : std::nullopt;
    return record ? record->Items : nullptr;
}

// --- Fulfilling purchases ---

Routine DefaultStorekitStore::FulfillPurchase(StorekitProductPtr product, bool fromPendingPurchase) {
    const std::string id = IdOf(product);
    if (id.empty()) {
        // With a pending purchase, the problem is only logged; with a new one, the listeners are
        // told too.
        if (fromPendingPurchase)
            LogError("FulfillPurchase. Tried to fulfill an invalid product. Product: " + id + ".");
        else
            OnPurchaseFail(product, {"Tried to fulfill an invalid product", StorekitFailureReason::ProductUnavailable});
        co_return;
    }
    // If the store reports "gems" again while the first routine still waits for a listener, insert
    // finds the id and the second routine ends without granting or consuming. The guard below
    // holds a null pointer, but a shared_ptr made with a deleter runs it even then, on every way
    // out of the routine.
    if (!inFulfillment.insert(id).second)
        co_return;
    // Removes the id from `inFulfillment` however this routine ends, unless the store has been deleted before.
    const std::shared_ptr<void> ending(
        nullptr, [release = Action(this, [this, id] { inFulfillment.erase(id); })](void *) { release(); });

    std::optional<PersistablePurchase> record;
    // Without a record, nothing is granted or consumed, so the purchase stays open at the store
    // and can be reported again.
    if (!ObtainRecord(product, fromPendingPurchase, record))
        co_return;
    // A record that is already marked belongs to a purchase whose items were granted but whose
    // consumption wasn't completed. It skips the grant and goes straight to ConsumeProduct, as
    // does a purchase whose record couldn't be read because of an exception.
    if (record && !record->WasFulfilled) {
        co_await notifier.DispatchOnFulfillPurchase(product, record->Items);
        // Marked only after every listener's routine has ended. If the mark came first and the app
        // closed during the grant, the next report would skip the items and the player would lose
        // them.
        persistablePurchaseHandler->MarkPurchaseFulfilled(id);
        // An empty text means that the record has no items object, while "0" means an empty list.
        const std::string count = record->Items ? ToText(record->Items->GameItems().size()) : "";
        LogDebug(Format("FulfillPurchase. Fulfill success!. Product: {0}. Items: {1}", id, count));
    }
    // The pointer is null without a record or without items. Otherwise it is owned by the local
    // record, which lives until this routine ends.
    storekit->ConsumeProduct(product, record ? record->Items.get() : nullptr);
}

bool DefaultStorekitStore::ObtainRecord(const StorekitProductPtr &product, bool fromPendingPurchase,
                                        std::optional<PersistablePurchase> &record) {
    // The product must not be null; FulfillPurchase has checked its id before.
    const std::string &id = product->ProductId;
    try {
        record = persistablePurchaseHandler->GetPersistablePurchase(id);
        if (!record) {
            LogWarning("FulfillPurchase. No purchase saved for product: " + id + ".");
            // A record without items still lets the purchase be marked and consumed. The listeners
            // then receive null items and must cope with that.
            record = persistablePurchaseHandler->PersistPurchase(id, nullptr);
        }
        // The order matters: the last branch reads the record, so both cases without one must be
        // dealt with before it. Missing items only cause a warning, and the result is still true.
        if (!record && fromPendingPurchase)
            LogError("FulfillPurchase. Failed to persist purchase. Product: " + id + ".");
        else if (!record)
            OnPurchaseFail(product, {"Failed to persist purchase."});
        else if (!record->Items)
            LogWarning("FulfillPurchase. No grantedItems found for product: " + id + ".");
        return record.has_value();
    } catch (const std::exception &error) {
        // Only the program's own Error carries a stack; for other exceptions that part of the
        // message is empty.
        const auto *own = dynamic_cast<const Error *>(&error);
        LogError(Format("FulfillPurchase. Exception while fulfilling purchase. Product: {0}. Error: {1}. Stack: {2}",
                        id, error.what(), own ? own->StackText() : ""));
        if (!fromPendingPurchase)
            OnPurchaseFail(product, {"An error occurred during fulfill process."});
        return true;
    }
}

// --- Events of the store kit ---

void DefaultStorekitStore::OnPurchaseSuccess(const StorekitProductPtr &product) {
    if (!product)
        return OnPurchaseFail(nullptr, {"Product was null after purchase success."});
    LogDebug("OnPurchaseSuccess. Product: " + product->ProductId + ".");
    // Done before fulfilment starts, so that a listener that asks for SubscriptionSKU while
    // granting gets the result of this check.
    if (product->Type == StorekitProductType::Subscription)
        UpdateSubscriptionStatus();
    RoutineUtils::Run(FulfillPurchase(product, false));
}

void DefaultStorekitStore::OnPendingPurchase(const StorekitProductPtr &product) {
    LogDebug("OnPendingPurchase. Product: " + IdOf(product) + ".");
    // A null product may be passed on, since FulfillPurchase turns it away by its empty id.
    RoutineUtils::Run(FulfillPurchase(product, true));
}

void DefaultStorekitStore::OnPurchaseDeferred(const StorekitProductPtr &product) {
    LogDebug(Format("OnPurchaseDeferred. Product: {0}. Payment State: {1}", IdOf(product),
                    product ? NameOf(product->PurchaseStatus()) : ""));
    // The saved record is left as it is, so a later success still finds the items.
    notifier.DispatchOnPurchaseDeferred(product);
}

void DefaultStorekitStore::OnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) {
    const std::string message = Format("OnPurchaseFail. Product: {0}. Reason: {1}. Message: {2}.", IdOf(product),
                                       NameOf(failure.Reason), failure.Message);
    // Serves both the store kit's event and the failures found in this class. A player's own
    // cancelling is no error and is logged as information, but the listeners are told of it all
    // the same.
    if (failure.Reason == StorekitFailureReason::UserCancelled)
        gsProvider->LogInfo(message, Type::Of<DefaultStorekitStore>());
    else
        LogError(message);
    notifier.NotifyOnPurchaseFail(product, failure);
}

void DefaultStorekitStore::OnConsumeSuccess(const StorekitProductPtr &product) {
    const std::string id = IdOf(product);
    if (id.empty())
        return LogWarning("OnConsumeSuccess. Tried to consume a null or invalid product! Product: " + id);
    LogDebug("OnConsumeSuccess. Product: " + id + ".");
    // The last step of a purchase. Until here the record must be kept, because its mark is what
    // prevents a second grant.
    persistablePurchaseHandler->CompletePurchase(id);
}

void DefaultStorekitStore::OnConsumeFail(const StorekitProductPtr &product, const StorekitFailure &failure) {
    // The record stays and keeps its mark, so when the store reports the purchase again,
    // FulfillPurchase only repeats the consumption.
    LogError(Format("OnConsumeFail. Product: {0}. Reason: {1}. Message: {2}.", IdOf(product), NameOf(failure.Reason),
                    failure.Message));
}

void DefaultStorekitStore::OnInitializeSuccess() {
    LogDebug(Format("OnInitializeSuccess. Loaded products {0}.", Products().size()));
    // Comes before the listeners are told, so that they can already ask for SubscriptionSKU.
    UpdateSubscriptionStatus();
    notifier.DispatchOnInitializeSuccess();
}

void DefaultStorekitStore::OnInitializeFail(const StorekitFailure &failure) {
    LogError(Format("OnInitializeFail. Reason: {0}. Message: {1}.", NameOf(failure.Reason), failure.Message));
    notifier.DispatchOnInitializeFail(failure);
}

void DefaultStorekitStore::OnPurchasesRestoreSuccess() { LogDebug("OnPurchasesRestoreSuccess. Called."); }

void DefaultStorekitStore::OnPurchasesRestoreFail(const StorekitFailure &failure) {
    LogDebug(Format("OnPurchasesRestoreFail. Reason: {0}. Message: {1}.", NameOf(failure.Reason), failure.Message));
}

void DefaultStorekitStore::OnPurchaseInitiatedFromStore(const StorekitProductPtr &product) {
    LogDebug("OnPurchaseInitiatedFromStore. Product: " + IdOf(product) + ".");
}

// --- Subscriptions ---

void DefaultStorekitStore::UpdateSubscriptionStatus() {
    // The first active subscription wins: with a consumable, an expired subscription A and the
    // active ones B and C, in that order, B is saved and C isn't looked at. If none is active, the
    // saved id stays unchanged. The store kit must not be null here; the callers are its own
    // events.
    for (const StorekitProductPtr &product : storekit->GetProcessedProducts()) {
        if (product->Type != StorekitProductType::Subscription || !storekit->IsSubscriptionActive(product))
            continue;
        storekit->IsSubscriptionReallyActive(product);
        return OnSubscriptionChecked(product, true);
    }
}

void DefaultStorekitStore::OnSubscriptionChecked(const StorekitProductPtr &product, bool active) {
    // An inactive result clears the saved id, whichever product it concerns.
    subscriptionSKU = active ? IdOf(product) : "";
    LogDebug(Format("OnSubscriptionChecked. Product: {0}. IsActive: {1}.", IdOf(product), active));
}

// --- The log ---

void DefaultStorekitStore::LogDebug(std::string_view message) const {
    // Unlike the store kit, the provider is used without a check, so the constructor must be given
    // one.
    gsProvider->LogDebug(message, Type::Of<DefaultStorekitStore>());
}
void DefaultStorekitStore::LogWarning(std::string_view message) const {
    gsProvider->LogWarning(message, Type::Of<DefaultStorekitStore>());
}
void DefaultStorekitStore::LogError(std::string_view message) const {
    gsProvider->LogError(message, Type::Of<DefaultStorekitStore>());
}

}
