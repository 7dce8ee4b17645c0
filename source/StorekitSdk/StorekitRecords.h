#pragma once

#include "Foundation/Time.h"
#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <memory>
#include <string>
#include <vector>

// What the store kit passes between the device's store, itself and the game: products with their receipts, failures,
// and what a purchase grants. Products and receipts are also the JSON of the native store's events, under the names of
// their members. An empty text is none.
namespace Kelvane::StorekitSdk {

enum class StorekitPurchaseStatus : int32_t { UnspecifiedState, Purchased, Pending };
enum class StorekitProductType : int32_t { Consumable, NonConsumable, Subscription, Unknown };

enum class StorekitFailureReason : int32_t {
    Unknown,
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    NetworkError,
    LoginError,
    AlreadyAcknowledged,
    PaymentPending,
    NotInitialized,
};

struct StorekitFailure {
    std::string Message;
    StorekitFailureReason Reason = StorekitFailureReason::Unknown;
};

// --- Receipts: what each store says of a purchase ---

struct StorekitReceiptObject {
    virtual ~StorekitReceiptObject() = default;
    static void Describe(TypeDescription<StorekitReceiptObject> type);

    StorekitPurchaseStatus purchaseState{};
};

// Also of the Amazon and Flexion stores. Times are Unix seconds.
struct AndroidStorekitReceipt final : StorekitReceiptObject {
    static void Describe(TypeDescription<AndroidStorekitReceipt> type);

    std::string signature;
    std::string packageName;
    int64_t purchaseTime = 0;
    std::string purchaseToken;
    bool autoRenewing = false;
    bool acknowledged = false;
    int64_t subscriptionExpirationDate = 0;
    int64_t subscriptionFreeTrialExpirationDate = 0;
};

struct AppleStorekitReceipt final : StorekitReceiptObject {
    static void Describe(TypeDescription<AppleStorekitReceipt> type);

    std::string originalTransactionIdentifier;
    int64_t purchaseDate = 0;
    int64_t originalPurchaseDate = 0;
    int64_t subscriptionExpirationDate = 0;
    int64_t cancellationDate = 0;
};

struct FacebookStorekitReceipt final : StorekitReceiptObject {
    static void Describe(TypeDescription<FacebookStorekitReceipt> type);

    std::string signedRequest;
};

struct StorekitReceipt {
    StorekitReceipt() = default;
    explicit StorekitReceipt(std::string analyticsTransactionId)
        : AnalyticsTransactionId(std::move(analyticsTransactionId)) {}

    StorekitPurchaseStatus PurchaseStatus() const {
        return ReceiptObject ? ReceiptObject->purchaseState : StorekitPurchaseStatus::UnspecifiedState;
    }
    // Only the Android stores say.
    bool WasAcknowledged() const;

    static void Describe(TypeDescription<StorekitReceipt> type);

    std::string productId;
    std::string orderId;
    std::string consumeToken;
    int32_t quantity = 1;
    // The store's own. Without it nothing has been bought.
    std::string receipt;
    std::string AnalyticsTransactionId;
    bool shouldTrack = false;
    // Of the object below.
    std::string receiptObjectJson;
    // May be none.
    std::shared_ptr<StorekitReceiptObject> ReceiptObject;
};

// --- Products ---

struct StorekitProduct {
    // Any run of characters that belongs to no number.
    static constexpr const char *PRICE_REGEX = "[^0-9,.]+";

    StorekitProduct() = default;
    explicit StorekitProduct(std::string productId) : ProductId(std::move(productId)) {}
    StorekitProduct(std::string productId, std::shared_ptr<StorekitReceipt> receipt, StorekitProductType type)
        : ProductId(std::move(productId)), Receipt(std::move(receipt)), Type(type) {}
    StorekitProduct(std::string productId, std::string transactionId)
        : ProductId(std::move(productId)), Receipt(std::make_shared<StorekitReceipt>(std::move(transactionId))) {}
    // One that is made on the device: what the price text holds is taken from it.
    StorekitProduct(std::string title, std::string description, std::string currency, std::string price,
                    std::string productId, std::shared_ptr<StorekitReceipt> receipt, StorekitProductType type);

    // Whether it has been bought.
    bool hasReceipt() const { return Receipt && !Receipt->receipt.empty(); }
    StorekitPurchaseStatus PurchaseStatus() const {
        return hasReceipt() ? Receipt->PurchaseStatus() : StorekitPurchaseStatus::UnspecifiedState;
    }
    void SetReceipt(std::shared_ptr<StorekitReceipt> receipt) { Receipt = std::move(receipt); }

    // A comma separates thousands, a point decimals. 0 for what is no number.
    static double ParsePriceDouble(std::string_view text);
    static std::string ParseCurrencySymbol(std::string_view price);

    static void Describe(TypeDescription<StorekitProduct> type);

    std::string Title;
    std::string Description;
    // Three letters.
    std::string Currency;
    std::string CurrencySymbol;
    std::string Country;
    // As the player reads it, and its digits, commas and points.
    std::string Price;
    std::string PriceValue;
    double PriceDouble = 0;
    std::string ProductId;
    std::string IntroductoryPrice;
    std::string IntroductoryPriceValue;
    double IntroductoryPriceDouble = 0;
    int64_t IntroductoryPricePeriod = 0;
    int32_t IntroductoryPriceCycles = 0;
    // At the Amazon store.
    std::string UserId;
    bool IsFreeTrial = false;
    // May be none.
    std::shared_ptr<StorekitReceipt> Receipt;
    StorekitProductType Type = StorekitProductType::Consumable;
};

struct PriceUtils {
    // What the player really pays now, for analytics.
    static std::string GetFinalPrice(const StorekitProduct &product);
    static double GetFinalDoublePrice(const StorekitProduct &product);
};

// --- What a purchase grants ---

class StorekitGrantedItems {
public:
    struct GrantedItem {
        // {"item_id", "item_qty", "data"}
        Dictionary GetDictionary() const;
        static void Describe(TypeDescription<GrantedItem> type);

        std::string ItemId;
        double ItemQty = 0;
        // May be none.
        Dictionary ItemData = nullptr;
    };

    void AddItem(std::string itemId, double itemQty, Dictionary itemData = nullptr) {
        grantedItems.push_back({std::move(itemId), itemQty, std::move(itemData)});
    }
    // As dictionaries.
    List Items() const;
    const std::vector<GrantedItem> &GameItems() const { return grantedItems; }

    static void Describe(TypeDescription<StorekitGrantedItems> type);

private:
    std::vector<GrantedItem> grantedItems;
};

// --- What the game tells analytics of a product ---

struct StorekitItemDetails {
    Dictionary GetParams() const { return {{"type", Type}, {"quantity", Quantity}}; }

    std::string Type;
    std::string Quantity;
};

struct StorekitProductDetails {
    // "level_cd", "room_id", "round_id" and "items".
    Dictionary GetParams() const;

    std::string LevelCode;
    std::string RoomId;
    std::string RoundId;
    std::vector<StorekitItemDetails> itemDetails;
};

// --- Stores and time ---

enum class StorekitStore : int32_t {
    Google = 0,
    Amazon = 1,
    iOS = 2,
    FacebookCloud = 3, // No longer supported.
    Flexion = 4,
    FacebookInstant = 5,
    Fake = 100
};

struct StorekitStoreUtils {
    static constexpr std::string_view GOOGLE_MARKET_ID = "GO";
    static constexpr std::string_view AMAZON_MARKET_ID = "AM";
    static constexpr std::string_view APPLE_MARKET_ID = "IT";
    static constexpr std::string_view FACEBOOK_MARKET_ID = "FB";
    static constexpr std::string_view FLEXION_MARKET_ID = "FL";
    static constexpr std::string_view FAKE_MARKET_ID = "F";

    // The code of its market. A store without one is an OutOfRangeError.
    static std::string_view ToString(StorekitStore store);
    static StorekitStore GetCurrentPlatformStore();
    static StorekitStore GetAndroidStore() { return StorekitStore::Google; }
    static std::string GetFlexionSubmarket() { return {}; }
};

struct DateTimeHelper {
    static TimeSpan GetUnixTimeSpan();
    static int64_t GetUnixTime();
    // Whole seconds, whatever the time's zone.
    static int64_t GetUnixTimeOf(const DateTime &time);
};

}
