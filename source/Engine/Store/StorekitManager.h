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

// Makes the store kit over the device's store. Where none is bound, there is no store.
class IStorekitFactory {
public:
    virtual ~IStorekitFactory() = default;
    // The device's own must not try again by itself when its start fails. The key is the store's public one.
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

// The store front over the store kit. A paid purchase is granted once, whatever is killed, silent or repeated, since it
// takes these steps, each of which can be taken again:
//
// 1. What the player was shown is on the disk as a pending purchase before the store is asked.
// 2. The store charges. From here on it reports the purchase at each start and refresh, until it is consumed.
// 3. The rewards and the purchase's own mark enter the player's state together (see IGrantedPurchases).
// 4. That state is on the disk before anything is consumed.
// 5. The purchase is consumed, and then its pending record is removed.
class StorekitManager : public IStoreService, public IStorekitListener, public IUpdateReceiver, public Target {
public:
    struct Config {
        std::string licenseKey;
        bool useFakeStorekit = false;
        // In a development build.
        bool allowFakePurchases = true;
    };

    static constexpr float RETRY_INTERVAL_SECONDS = 1;
    static constexpr float INTERVAL_MULTIPLIER = 2;
    static constexpr float MAX_INTERVAL_SECONDS = 60;
    static constexpr int32_t MAX_EXISTING_PURCHASE_PENDING_BEFORE_REINIT = 2;
    // For how long the store may take to be set up, to open its sheet, and to answer once the player is back from
    // there. What it does not close within this time, it may be asked to close again.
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
    // Asks the device's store for its products again, also for testers. An error is only logged.
    virtual void ReinitializeStore();

protected:
    virtual void CreateStorekitIfNecessary();
    // Purchases succeed without the store being asked.
    virtual bool FakesPurchases() const;
    // For a purchase that the store has not closed. It is fulfilled now, if it has been paid.
    virtual void TryRecoverExistingPurchasePending(const StorekitProductPtr &product);

    std::shared_ptr<IStorekit> store;

private:
    // What has been asked of the store, and not been answered to the end.
    struct Flight {
        enum State { Asked, Deferred, Unanswered };

        State state = Asked;
        int32_t number = 0;
        Routine patience;
        // The record whose place that of this purchase has taken.
        std::optional<PendingStoreItem> olderRecord;
    };

    // --- What the store kit tells ---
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
    // The store is being set up, perhaps anew. All taps wait for its answer together.
    Routine BuyOnceSetUp();
    // Whether it is on the disk.
    bool RecordPurchase(const std::shared_ptr<StoreItem> &item, Flight &flight);
    // Nothing has been paid for it.
    void ForgetRecord(const std::string &sku, const Flight &flight);
    void AwaitAnswer(const std::string &sku, Flight &flight);
    void StopWaiting(const std::string &sku, int32_t flightNumber);
    // The store sells a product again only when it has closed the last purchase.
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
    // Throws what keeps it from being fulfilled.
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
    // It has been asked, and not answered.
    bool isSettingUp = false;
    std::vector<std::shared_ptr<StoreItem>> waitingForStore;
    int32_t attempts = 0;
    float retryInterval = 0;
    float timeSinceLastInitializationAttempt = 0;
    std::vector<StorekitProductPtr> products;
    std::string subscriptionSKU;

    std::map<std::string, Flight> inFlightPurchases;
    int32_t askedPurchases = 0;
    // The store may answer that it doesn't know what it was asked for, without saying what that was.
    std::string lastAskedSku;
    int32_t existingPurchasePendingCount = 0;
    PurchaseTokenGuard purchaseTokenGuard;
    struct Consumption {
        std::string sku;
        Patience patience{PATIENCE_SECONDS};
        // The product is to be bought again.
        bool isAwaited = false;
    };
    // What the store was asked to close, by the tokens.
    std::map<std::string, Consumption> unansweredConsumptions;
};

// Binds the store front and its companions, by the full names of their classes.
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
