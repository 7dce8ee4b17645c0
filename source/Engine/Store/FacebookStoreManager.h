/*
 * Declares the store of the web build and the dialog interface it pays through. Buying starts at
 * either BuySKU(), and a Purchase then carries the receipt identifier, the item and the payment's
 * values together into the handlers for the dialog's result, a status answer or a failure. Pending
 * purchases and the granting of rewards are left to the services passed to the constructor. The
 * store reports itself as initialised from the start, so callers that check this first can go
 * ahead at once.
 */
#pragma once

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Social/FacebookSdk.h"
#include "Engine/Store/IPendingPurchases.h"
#include "Engine/Store/IStoreService.h"

namespace gs {
// Forward declarations are enough here, as these types are used only by reference. A source file
// that calls into them must include their full headers.
class Client;
struct GSServerEvent;
}

namespace Norvex {

class AsyncService;
class EnvironmentData;
class EventService;

using Kelvane::StorekitSdk::StorekitFailure;

// The payments of the social network, for the web build, which runs within the network's page. Created by FindPlugin.
class ICanvasPayments {
public:
    static constexpr std::string_view ClassName = "phone.SocialNetworkPayments";

    struct Payment {
        // The address of the product's page.
        std::string product;
        std::string action;
        // A payment that leaves this unset buys one unit.
        int32_t quantity = 1;
        std::string requestId;
    };
    struct PayResult : FacebookResult {
        // Stays 0 unless an implementation sets it, so 0 can't be told apart from a result without
        // a code.
        int64_t ErrorCode = 0;
    };

    virtual ~ICanvasPayments() = default;
    // Opens the payment dialog.
    virtual void Pay(const Payment &payment, Delegate<void(const PayResult &result)> callback) = 0;
};

// The store service of the web build. Each pending purchase has an identifier of its own. A purchase ends with the
// answer of the dialog, or when the backend reports that it was paid.
class FacebookStoreManager final : public IStoreService, public Target {
public:
    // Keys for the data of a payment.
    static constexpr const char *PRODUCT_ID = "productId";
    static constexpr const char *MARKET_ID = "market_id";
    static constexpr const char *RESPONSE_CODE = "response_code";
    static constexpr const char *STORE_TRANSACTION_ID = "store_transaction_id";
    static constexpr const char *QUANTITY = "quantity";
    static constexpr const char *PRODUCT_DETAILS = "product_details";
    static constexpr const char *LOCAL_CURRENCY = "loccurr_cd";
    static constexpr const char *LOCAL_VALUE = "loccurr_val";
    static constexpr const char *LOCAL_COUNTRY_CODE = "loccountry_cd";
    static constexpr const char *PAYMENT_STATUS = "payment_status";
    static constexpr const char *ERROR_TITLE = "error";
    static constexpr const char *ERROR_DESC = "error_desc";

    static constexpr const char *FB_SIGNED_REQUEST = "signed_request";
    static constexpr const char *FB_PAYMENT_ID = "payment_id";
    static constexpr const char *FB_STATUS = "status";
    static constexpr const char *FB_CURRENCY = "currency";
    static constexpr const char *FB_AMOUNT = "amount";
    // The statuses are string views, so == compares their characters. With const char * on both
    // sides it would compare addresses.
    static constexpr std::string_view FB_COMPLETED_STATUS = "completed";
    static constexpr std::string_view FB_INITIATED_STATUS = "initiated";
    static constexpr std::string_view FB_PENDING_STATUS = "pending";

    static constexpr const char *GS_REQUEST_ID = "requestId";
    static constexpr const char *GS_PAYMENT_ID_KEY = "id";
    // Has the same text as FB_AMOUNT but is a separate constant, so changing one leaves the code
    // that uses the other as it is.
    static constexpr const char *GS_PRICE_KEY = "amount";
    static constexpr const char *GS_ITEMS_KEY = "items";

    static constexpr const char *US_COUNTRY_CODE = "US";
    // For example, "Declined" and "No funds" give "Declined - No funds".
    static constexpr const char *ERROR_DESCRIPTION_TEMPLATE = "{0} - {1}";
    static constexpr const char *ERROR_LOG_TEMPLATE = "OnPurchaseFail: Product: '{0}', PurchaseFailureReason: {1}";
    // The reason is {2} here but {1} in ERROR_LOG_TEMPLATE, so the two argument lists can't be
    // exchanged: with only a product and a reason, this text would show the reason as the
    // transaction.
    static constexpr const char *ERROR_LOG_TEMPLATE_TRANSACTION_ID =
        "OnPurchaseFail: Product: '{0}', TransactionId: '{1}', PurchaseFailureReason: {2}";
    static constexpr char DOT = '.';

    // The services are kept as references and not owned, so they must outlive the store. The
    // environment is not kept: what is needed from it must be read during construction.
    FacebookStoreManager(gs::Client &backend, AsyncService &asyncService, IConnectionService &connectionService,
                         TypedLogger &logger, IStoreItemProvider &storeItemProvider, EventService &eventService,
                         const EnvironmentData &environment, IPurchaseFulfiller &purchaseFulfiller,
                         IPendingPurchases &pendingPurchases);
    static void Describe(TypeDescription<FacebookStoreManager> type);

    // Returns the bare switch, which is on by default. It doesn't take CAN_FAKE_PURCHASES into
    // account, which is false outside development builds.
    bool AllowFakePurchasesOnDebugBuilds() const override { return allowFakePurchases; }
    void SetAllowFakePurchasesOnDebugBuilds(bool value) override { allowFakePurchases = value; }
    // Has no effect here: a simulated purchase never waits.
    bool FakePurchaseDelay() const override { return fakePurchaseDelay; }
    // Still stored, so that reading the setting back returns what was set.
    void SetFakePurchaseDelay(bool value) override { fakePurchaseDelay = value; }
    bool FakePurchaseFulfillmentExceptionOnDebugBuilds() const override { return fakeFulfillmentException; }
    void SetFakePurchaseFulfillmentExceptionOnDebugBuilds(bool value) override { fakeFulfillmentException = value; }

    std::string SubscriptionSKU() const override { return {}; }
    // With this store, GSStorekitHandler::IsReady() depends only on that handler's own flag.
    bool Initialized() const override { return true; }
    bool Initializing() const override { return false; }
    // Does nothing, so it may be called repeatedly. By the contract of IStoreService, false would
    // mean that an initialisation is already running.
    bool Initialize() override { return true; }
    double GetProductStorePrice(const std::string &sku) const override;
    std::string GetProductCountry(const std::string &) const override { return US_COUNTRY_CODE; }
    void BuySKU(const std::string &sku) override;
    // GSStorekitHandler calls this overload with an item it has built itself, which carries the id
    // of a campaign purchase. Looking the item up again by its SKU would lose that id.
    void BuySKU(const std::shared_ptr<StoreItem> &item) override;
    void RestorePurchases() override;
    void RefreshPurchases() override;
    std::string GetLocalizedPriceStringForSKU(const std::string &sku) const override;

private:
    // The item is shared, so a copy of this struct keeps it alive while an answer is awaited, even
    // if the caller has let go of it.
    struct Purchase {
        std::string receiptId;
        std::shared_ptr<StoreItem> item;
        Dictionary values;
    };

    void RaiseInitiated(const std::string &sku);
    void Buy(const std::shared_ptr<StoreItem> &item);
    void FailLater(const std::string &message);
    void SimulateBuy(const std::shared_ptr<StoreItem> &item);
    void RealBuy(const std::shared_ptr<StoreItem> &item, bool isConnected);
    Dictionary PaymentValues(const StoreItem &item) const;

    void OnPaid(const Purchase &purchase, const ICanvasPayments::PayResult &result);
    void OnStatus(const Purchase &purchase, const Dictionary &answer);
    void OnServerEvent(const gs::GSServerEvent &event);
    void AddPending(const Purchase &purchase);
    void AwaitPayment(const Purchase &purchase, const std::string &message);
    void Fail(const Purchase &purchase, const StorekitFailure &failure);

    // Takes the receipt identifier and not a SKU, since a SKU names a product and not one
    // particular purchase of it.
    void Complete(const std::string &receiptId, bool isReal);
    // Returns whether the purchase's rewards were granted.
    bool AwardPurchase(const PendingStoreItem &pending, bool isReal);
    void TrackMTX(const Dictionary &values);
    void SendProbe(std::string_view status, const Dictionary &values);

    void LogInfo(std::string_view message) const;
    void LogWarning(std::string_view message) const;
    void LogError(std::string_view message) const;

    gs::Client &backend;
    AsyncService &asyncService;
    IConnectionService &connectionService;
    TypedLogger &logger;
    IStoreItemProvider &storeItemProvider;
    EventService &eventService;
    // A const value of its own, unlike the references around it, so it stays the same for the life
    // of the store.
    const std::string openGraphURLFormat;
    IPurchaseFulfiller &purchaseFulfiller;
    IPendingPurchases &pendingPurchases;
    // Held with shared ownership, so the plugin lives at least as long as this pointer does. It is
    // null until set, and must be checked before Pay() is called through it.
    std::shared_ptr<ICanvasPayments> payments;

    bool allowFakePurchases = true;
    bool fakePurchaseDelay = false;
    bool fakeFulfillmentException = false;
};

}
