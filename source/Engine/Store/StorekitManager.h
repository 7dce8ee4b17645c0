#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/IPendingPurchases.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/Store/PurchaseRewardFulfiller.h"
#include "Engine/Store/PurchaseTokenGuard.h"
#include "Hostside/Scene/Patience.h"

#include <map>

namespace gs {
class Client;
}

namespace Norvex {

class BlockadeService;
class EventService;
struct ApplicationPauseEvent;

using Kelvane::StorekitSdk::IStorekit;
using Kelvane::StorekitSdk::IStorekitListener;
using Kelvane::StorekitSdk::StorekitFailure;
using Kelvane::StorekitSdk::StorekitProductPtr;

class ItemAlreadyGrantedException : public Error {
    using Error::Error;
};
class SimulatedFulfillmentException : public Error {
    using Error::Error;
};

// Creates the store kit, which accesses the device's store. If no factory is bound, there is no store.
class IStorekitFactory {
public:
    virtual ~IStorekitFactory() = default;
    // Returns the device's own store kit, or a simulated one. The device's own kit must not retry a failed start by
    // itself. `licenseKey` is the store's public key.
    virtual std::shared_ptr<IStorekit> Create(IStorekitListener &listener, const std::string &licenseKey,
                                              bool isFake) = 0;
};

// Decides when the store starts.
class StoreInitializationStrategy : public DataAsset {
public:
    virtual void Initialize() = 0;
    static void Describe(TypeDescription<StoreInitializationStrategy> type);
};

class DefaultStoreServiceInitializationStrategy final : public StoreInitializationStrategy {
public:
    void Initialize() override;
    static void Describe(TypeDescription<DefaultStoreServiceInitializationStrategy> type);
};

// The store service, based on the store kit. A paid purchase is granted exactly once, even if the game is killed, or
// the store doesn't answer or repeats itself. For this it takes these steps, each of which can be repeated:
//
// 1. The item as the player saw it is saved on the disk as a pending purchase, before the store is asked.
// 2. The store takes the money. From here on it reports the purchase at each start and refresh, until it is consumed.
// 3. The rewards and the mark of the purchase are added to the player's state together (see IGrantedPurchases).
// 4. This state is saved on the disk before the purchase is consumed.
// 5. The purchase is consumed, and then its pending record is removed.
class StorekitManager : public IStoreService, public IStorekitListener, public IUpdateReceiver, public Target {
public:
    struct Config {
        std::string licenseKey;
        bool useFakeStorekit = false;
        // Only used in development builds.
        bool allowFakePurchases = true;
    };

    static constexpr float RETRY_INTERVAL_SECONDS = 1;
    static constexpr float INTERVAL_MULTIPLIER = 2;
    static constexpr float MAX_INTERVAL_SECONDS = 60;
    static constexpr int32_t MAX_EXISTING_PURCHASE_PENDING_BEFORE_REINIT = 2;
    // The longest wait for each answer of the store: that it is ready, that its dialog has opened, what the player has
    // answered there, and that a purchase is closed. Afterwards, the purchase can be requested again.
    static constexpr float PATIENCE_SECONDS = 10;

    StorekitManager(TypedLogger &typedLogger, IStoreItemProvider &storeItemProvider, EventService &eventService,
                    StoreInitializationStrategy &initializationStrategy, BlockadeService &blockadeService,
                    IPurchaseFulfiller &purchaseFulfiller, IPendingPurchases &pendingPurchases,
                    IGrantedPurchases &grantedPurchases, gs::Client &backend, const Config &config);
    ~StorekitManager() override;
    static void Describe(TypeDescription<StorekitManager> type);

    bool AllowFakePurchasesOnDebugBuilds() const override { return allowFakePurchases; }
    void SetAllowFakePurchasesOnDebugBuilds(bool value) override { allowFakePurchases = value; }
    bool FakePurchaseDelay() const override { return fakePurchaseDelay; }
    void SetFakePurchaseDelay(bool value) override { fakePurchaseDelay = value; }
    bool FakePurchaseFulfillmentExceptionOnDebugBuilds() const override { return fakeFulfillmentException; }
    void SetFakePurchaseFulfillmentExceptionOnDebugBuilds(bool value) override { fakeFulfillmentException = value; }

    std::string SubscriptionSKU() const override { return subscriptionSKU; }
    bool Initialized() const override { return initialized; }
    bool Initializing() const override { return initializing; }
    bool Initialize() override;
    double GetProductStorePrice(const std::string &sku) const override;
    std::string GetProductCountry(const std::string &sku) const override;
    void BuySKU(const std::string &sku) override;
    void BuySKU(const std::shared_ptr<StoreItem> &item) override;
    void RestorePurchases() override;
    void RefreshPurchases() override;
    std::string GetLocalizedPriceStringForSKU(const std::string &sku) const override;
    bool IsValid(const std::string &sku) const;
    // Asks the device's store for its products again; also used by testers. An error is only logged.
    virtual void ReinitializeStore();

protected:
    virtual void CreateStorekitIfNecessary();
    // Whether purchases succeed without asking the store.
    virtual bool FakesPurchases() const;
    // Called for a purchase that the store has not closed. If it was paid, it is granted now.
    virtual void TryRecoverExistingPurchasePending(const StorekitProductPtr &product);

    std::shared_ptr<IStorekit> store;

private:
    // A purchase that was requested from the store, and has not ended yet.
    struct Flight {
        enum State { Asked, Deferred, Unanswered };

        State state = Asked;
        int32_t number = 0;
        Routine patience;
        // The pending record that this purchase's record has replaced.
        std::optional<PendingStoreItem> olderRecord;
    };

    // --- Callbacks of the store kit ---
    void OnInitializeSuccess() override;
    void OnInitializeFail(const StorekitFailure &failure) override;
    void OnPurchaseInitiatedFromStore(const StorekitProductPtr &product) override;
    void OnPurchaseSuccess(const StorekitProductPtr &product) override;
    void OnPurchaseDeferred(const StorekitProductPtr &product) override;
    void OnPendingPurchase(const StorekitProductPtr &product) override;
    void OnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) override;
    void OnConsumeSuccess(const StorekitProductPtr &product) override;
    void OnConsumeFail(const StorekitProductPtr &product, const StorekitFailure &failure) override;
    void OnPurchasesRestoreSuccess() override;
    void OnPurchasesRestoreFail(const StorekitFailure &failure) override;
    void OnSubscriptionChecked(const StorekitProductPtr &product, bool active) override;

    void OnUpdate() override;
    void OnPause(ApplicationPauseEvent &event);
    void TryInitialize();
    void UpdateSubscriptionStatus();

    void BuyStoreItem(const std::shared_ptr<StoreItem> &item);
    void RefuseWithoutStore();
    // Waits while the store is getting ready, and then buys all items that were requested until then.
    Routine BuyOnceSetUp();
    // Records the item as a pending purchase. Returns whether the record is saved on the disk.
    bool RecordPurchase(const std::shared_ptr<StoreItem> &item, Flight &flight);
    // Removes the record of a purchase that was not paid, and restores the pending record that it had replaced.
    void ForgetRecord(const std::string &sku, const Flight &flight);
    void AwaitAnswer(const std::string &sku, Flight &flight);
    void StopWaiting(const std::string &sku, int32_t flightNumber);
    // Buys the item once the store has closed the last purchase of this product, since it doesn't sell the product
    // before.
    Routine BuyOnceClosed(std::shared_ptr<StoreItem> item);
    struct Consumption;
    Consumption *OpenConsumption(const std::string &sku);
    void FailLater(const std::string &message, const std::string &sku);
    void RaiseFailure(const StorekitProductPtr &product, const StorekitFailure &failure, const std::string &sku);
    void SimulatePurchase(const std::string &sku);
    StorekitProductPtr SimulatedProduct(const std::string &sku) const;

    struct Fulfillment;
    void FulfillOnceKnown(const StorekitProductPtr &product);
    void FulfillPurchase(const StorekitProductPtr &product, bool isRealPurchase);
    // Grants the purchase. Throws an exception if it can't be granted, or was before.
    void Fulfill(Fulfillment &fulfillment, PurchaseTokenAction action);
    PurchaseTokenAction BeginToken(const std::string &token);
    void Grant(Fulfillment &fulfillment);
    bool IsGranted(const Fulfillment &fulfillment) const;
    void SaveAndConsume(Fulfillment &fulfillment, const StorekitGrantedItems *items);
    void ReportException(const Fulfillment &fulfillment, const std::exception_ptr &exception);
    void DropStaleReceipt(const std::string &sku, const std::string &token);

    void LogInfo(std::string_view message) const;
    void LogWarning(std::string_view message) const;
    void LogError(std::string_view message) const;

    TypedLogger &typedLogger;
    IStoreItemProvider &storeItemProvider;
    EventService &eventService;
    IPurchaseFulfiller &purchaseFulfiller;
    IPendingPurchases &pendingPurchases;
    IGrantedPurchases &grantedPurchases;
    gs::Client &backend;
    const std::string licenseKey;
    const bool useFakeStorekit;

    bool allowFakePurchases;
    bool fakePurchaseDelay = false;
    bool fakeFulfillmentException = false;

    bool initialized = false;
    bool initializing = false;
    // Whether the store has been asked to get ready, and hasn't answered yet.
    bool isSettingUp = false;
    std::vector<std::shared_ptr<StoreItem>> waitingForStore;
    int32_t attempts = 0;
    float retryInterval = 0;
    float timeSinceLastInitializationAttempt = 0;
    std::vector<StorekitProductPtr> products;
    std::string subscriptionSKU;

    std::map<std::string, Flight> inFlightPurchases;
    int32_t askedPurchases = 0;
    // The SKU of the last request. The store may answer that it doesn't know a product, without naming it.
    std::string lastAskedSku;
    int32_t existingPurchasePendingCount = 0;
    PurchaseTokenGuard purchaseTokenGuard;
    struct Consumption {
        std::string sku;
        Patience patience{PATIENCE_SECONDS};
        // Whether a new purchase of the product waits until this one is closed.
        bool isAwaited = false;
    };
    // Purchases that the store was asked to close, and hasn't answered for, by token.
    std::map<std::string, Consumption> unansweredConsumptions;
};

// Binds the store service and the services it needs, by the full names of their classes.
class StorekitManagerInstaller : public AssetInstaller {
public:
    void InstallBindings() override;
    static void Describe(TypeDescription<StorekitManagerInstaller> type);

protected:
    virtual void BindPendingPurchases();

private:
    std::string androidLicenseKey;
    bool useFakeStorekit = false;
    bool allowFakePurchasesOnDebugBuilds = true;
    const Type *itemProviderImplementationType = nullptr;
    const Type *purchaseFullfillerImplementationType = nullptr;
    const Type *grantedPurchasesImplementationType = nullptr;
    const Type *mobileServiceImplementationType = nullptr;
    Ref<StoreInitializationStrategy> mobileStoreInitializationStrategyType;
    const Type *storekitAnalyticsProviderImplementationType = nullptr;
};

}
