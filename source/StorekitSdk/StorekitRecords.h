#pragma once

#include "Foundation/Time.h"
#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <memory>
#include <string>
#include <vector>

// What the store kit passes between the device's store, itself and the game: products with their receipts, failures,
// and what a purchase grants. The native store's events contain products and receipts as JSON, with the members' names
// as keys. Missing texts are empty.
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

// For the Google, Amazon and Flexion stores. Times are Unix seconds.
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
    // Always false for stores other than Android's.
    bool WasAcknowledged() const;

    static void Describe(TypeDescription<StorekitReceipt> type);

    std::string productId;
    std::string orderId;
    std::string consumeToken;
    int32_t quantity = 1;
    // The receipt as the store has sent it; empty if nothing has been bought.
    std::string receipt;
    std::string AnalyticsTransactionId;
    bool shouldTrack = false;
    // What the phone's plug-in has sent; ReceiptObject is read from it.
    std::string receiptObjectJson;
    // May be null.
    std::shared_ptr<StorekitReceiptObject> ReceiptObject;
};

// --- Products ---

struct StorekitProduct {
    // Any run of characters that don't belong to a number.
    static constexpr const char *PRICE_REGEX = "[^0-9,.]+";

    StorekitProduct() = default;
    explicit StorekitProduct(std::string productId) : ProductId(std::move(productId)) {}
    StorekitProduct(std::string productId, std::shared_ptr<StorekitReceipt> receipt, StorekitProductType type)
        : ProductId(std::move(productId)), Receipt(std::move(receipt)), Type(type) {}
    StorekitProduct(std::string productId, std::string transactionId)
        : ProductId(std::move(productId)), Receipt(std::make_shared<StorekitReceipt>(std::move(transactionId))) {}
    // For products that are made on the device. The currency symbol and the number come from the price's text.
    StorekitProduct(std::string title, std::string description, std::string currency, std::string price,
                    std::string productId, std::shared_ptr<StorekitReceipt> receipt, StorekitProductType type);

    // Whether the product has been bought.
    bool hasReceipt() const { return Receipt && !Receipt->receipt.empty(); }
    StorekitPurchaseStatus PurchaseStatus() const {
        return hasReceipt() ? Receipt->PurchaseStatus() : StorekitPurchaseStatus::UnspecifiedState;
    }
    void SetReceipt(std::shared_ptr<StorekitReceipt> receipt) { Receipt = std::move(receipt); }

    // A comma separates thousands, a point decimals. Returns 0 if the text is no number.
    static double ParsePriceDouble(std::string_view text);
    static std::string ParseCurrencySymbol(std::string_view price);

    static void Describe(TypeDescription<StorekitProduct> type);

    std::string Title;
    std::string Description;
    // The currency's code, in three letters.
    std::string Currency;
    std::string CurrencySymbol;
    std::string Country;
    // The price as the player reads it. PriceValue keeps only its digits, commas and points.
    std::string Price;
    std::string PriceValue;
    double PriceDouble = 0;
    std::string ProductId;
    std::string IntroductoryPrice;
    std::string IntroductoryPriceValue;
    double IntroductoryPriceDouble = 0;
    int64_t IntroductoryPricePeriod = 0;
    int32_t IntroductoryPriceCycles = 0;
    // The player's id at the Amazon store.
    std::string UserId;
    bool IsFreeTrial = false;
    // May be null.
    std::shared_ptr<StorekitReceipt> Receipt;
    StorekitProductType Type = StorekitProductType::Consumable;
};

struct PriceUtils {
    // The price that the player pays now: it may be an introductory one, or 0 for a free trial.
    static std::string GetFinalPrice(const StorekitProduct &product);
    static double GetFinalDoublePrice(const StorekitProduct &product);
};

// --- What a purchase grants ---

class StorekitGrantedItems {
public:
    struct GrantedItem {
        // Returns a dictionary with the keys "item_id", "item_qty" and "data".
        Dictionary GetDictionary() const;
        static void Describe(TypeDescription<GrantedItem> type);

        std::string ItemId;
        double ItemQty = 0;
        // May be null.
        Dictionary ItemData = nullptr;
    };

    void AddItem(std::string itemId, double itemQty, Dictionary itemData = nullptr) {
        grantedItems.push_back({std::move(itemId), itemQty, std::move(itemData)});
    }
    // Returns the items as dictionaries.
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
    // Returns a dictionary with the keys "level_cd", "room_id", "round_id" and "items".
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

    // Returns the store's market id, such as "GO". Throws an OutOfRangeError for a store without one.
    static std::string_view ToString(StorekitStore store);
    static StorekitStore GetCurrentPlatformStore();
    static StorekitStore GetAndroidStore() { return StorekitStore::Google; }
    static std::string GetFlexionSubmarket() { return {}; }
};

struct DateTimeHelper {
    static TimeSpan GetUnixTimeSpan();
    static int64_t GetUnixTime();
    // In whole seconds. The time's zone is ignored.
    static int64_t GetUnixTimeOf(const DateTime &time);
};

}
