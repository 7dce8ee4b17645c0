/*
 * Describes the store kit's records by field name, and works out the values that are derived from
 * them. The constructor of StorekitProduct takes the price text and the currency apart once;
 * PriceUtils later chooses between the normal, the introductory and the free price. Granted items
 * and product details turn themselves into dictionaries for analytics. The store codes and Unix
 * times at the end depend on no record.
 */
#include "StorekitSdk/StorekitRecords.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Device/Platform.h"

#include <regex>

namespace Kelvane::StorekitSdk {

// Names and values are paired by hand here, so a value that is added to one of these enums needs
// its own entry.
DESCRIBED_ENUM(StorekitPurchaseStatus, "Kelvane.StorekitSdk.StorekitPurchaseStatus",
               {"UnspecifiedState", StorekitPurchaseStatus::UnspecifiedState},
               {"Purchased", StorekitPurchaseStatus::Purchased}, {"Pending", StorekitPurchaseStatus::Pending})
DESCRIBED_ENUM(StorekitProductType, "Kelvane.StorekitSdk.StorekitProductType",
               {"Consumable", StorekitProductType::Consumable}, {"NonConsumable", StorekitProductType::NonConsumable},
               {"Subscription", StorekitProductType::Subscription}, {"Unknown", StorekitProductType::Unknown})
DESCRIBED_ENUM(StorekitFailureReason, "Kelvane.StorekitSdk.StorekitFailureReason",
               {"Unknown", StorekitFailureReason::Unknown},
               {"PurchasingUnavailable", StorekitFailureReason::PurchasingUnavailable},
               {"ExistingPurchasePending", StorekitFailureReason::ExistingPurchasePending},
               {"ProductUnavailable", StorekitFailureReason::ProductUnavailable},
               {"SignatureInvalid", StorekitFailureReason::SignatureInvalid},
               {"UserCancelled", StorekitFailureReason::UserCancelled},
               {"PaymentDeclined", StorekitFailureReason::PaymentDeclined},
               {"NetworkError", StorekitFailureReason::NetworkError}, {"LoginError", StorekitFailureReason::LoginError},
               {"AlreadyAcknowledged", StorekitFailureReason::AlreadyAcknowledged},
               {"PaymentPending", StorekitFailureReason::PaymentPending},
               {"NotInitialized", StorekitFailureReason::NotInitialized})
DESCRIBED_ENUM(StorekitStore, "Kelvane.StorekitSdk.StorekitStore", {"Google", StorekitStore::Google},
               {"Amazon", StorekitStore::Amazon}, {"iOS", StorekitStore::iOS},
               {"FacebookCloud", StorekitStore::FacebookCloud}, {"Flexion", StorekitStore::Flexion},
               {"FacebookInstant", StorekitStore::FacebookInstant}, {"Fake", StorekitStore::Fake})

// --- Receipts ---

void StorekitReceiptObject::Describe(TypeDescription<StorekitReceiptObject> type) {
    type.Field<&StorekitReceiptObject::purchaseState>("purchaseState");
}

void AndroidStorekitReceipt::Describe(TypeDescription<AndroidStorekitReceipt> type) {
    // Naming the base brings in purchaseState, which is therefore not listed again. The receipts
    // of Apple and Facebook do the same.
    type.Base<StorekitReceiptObject>()
        .Field<&AndroidStorekitReceipt::signature>("signature")
        .Field<&AndroidStorekitReceipt::packageName>("packageName")
        .Field<&AndroidStorekitReceipt::purchaseTime>("purchaseTime")
        .Field<&AndroidStorekitReceipt::purchaseToken>("purchaseToken")
        .Field<&AndroidStorekitReceipt::autoRenewing>("autoRenewing")
        .Field<&AndroidStorekitReceipt::acknowledged>("acknowledged")
        .Field<&AndroidStorekitReceipt::subscriptionExpirationDate>("subscriptionExpirationDate")
        .Field<&AndroidStorekitReceipt::subscriptionFreeTrialExpirationDate>("subscriptionFreeTrialExpirationDate");
}

void AppleStorekitReceipt::Describe(TypeDescription<AppleStorekitReceipt> type) {
    type.Base<StorekitReceiptObject>()
        .Field<&AppleStorekitReceipt::originalTransactionIdentifier>("originalTransactionIdentifier")
        .Field<&AppleStorekitReceipt::purchaseDate>("purchaseDate")
        .Field<&AppleStorekitReceipt::originalPurchaseDate>("originalPurchaseDate")
        .Field<&AppleStorekitReceipt::subscriptionExpirationDate>("subscriptionExpirationDate")
        .Field<&AppleStorekitReceipt::cancellationDate>("cancellationDate");
}

void FacebookStorekitReceipt::Describe(TypeDescription<FacebookStorekitReceipt> type) {
    type.Base<StorekitReceiptObject>().Field<&FacebookStorekitReceipt::signedRequest>("signedRequest");
}

// Only Android receipts have this flag. For another kind of receipt, or none at all, the cast
// gives null and the answer is false.
bool StorekitReceipt::WasAcknowledged() const {
    const auto *android = dynamic_cast<const AndroidStorekitReceipt *>(ReceiptObject.get());
    return android && android->acknowledged;
}

void StorekitReceipt::Describe(TypeDescription<StorekitReceipt> type) {
    type.Field<&StorekitReceipt::productId>("productId")
        .Field<&StorekitReceipt::orderId>("orderId")
        .Field<&StorekitReceipt::consumeToken>("consumeToken")
        .Field<&StorekitReceipt::quantity>("quantity")
        .Field<&StorekitReceipt::receipt>("receipt")
        .Field<&StorekitReceipt::AnalyticsTransactionId>("AnalyticsTransactionId")
        .Field<&StorekitReceipt::shouldTrack>("shouldTrack")
        .Field<&StorekitReceipt::receiptObjectJson>("receiptObjectJson")
        .Field<&StorekitReceipt::ReceiptObject>("ReceiptObject");
}

// --- Products ---

static const std::regex &PriceRegex() {
    // Compiled at the first call and then shared by all products, because building a std::regex is
    // costly.
    static const std::regex regex(StorekitProduct::PRICE_REGEX);
    return regex;
}

// The initialisers rely on the members being declared in this order: CurrencySymbol reads the
// parameter price before Price moves it away, Country reads the finished Currency, PriceValue
// reads Price, and PriceDouble reads PriceValue. Country is the first two letters of a
// three-letter currency, so "CAD" gives "CA"; a currency of another length gives "US".
StorekitProduct::StorekitProduct(std::string title, std::string description, std::string currency, std::string price,
                                 std::string productId, std::shared_ptr<StorekitReceipt> receipt,
                                 StorekitProductType type)
    : Title(std::move(title)), Description(std::move(description)), Currency(std::move(currency)),
      CurrencySymbol(ParseCurrencySymbol(price)), Country(Currency.size() == 3 ? Currency.substr(0, 2) : "US"),
      Price(std::move(price)), PriceValue(std::regex_replace(Price, PriceRegex(), "")),
      PriceDouble(ParsePriceDouble(PriceValue)), ProductId(std::move(productId)), Receipt(std::move(receipt)),
      Type(type) {}

// Drops the commas before the first point and keeps the rest as it is: "1,234.50" is split into
// "1,234" and ".50", and gives 1234.5. Text without a point counts as a whole number part, since
// min turns npos into the length. Text that can't be read, such as an empty one, gives 0.
double StorekitProduct::ParsePriceDouble(std::string_view text) {
    const size_t point = std::min(text.find('.'), text.size());
    std::string number(text.substr(0, point));
    std::erase(number, ',');
    return TryParse<double>(number.append(text.substr(point))).value_or(0);
}

// Returns the first part of the price that the regex matches, or an empty string if there is none.
// The constructor removes all matches of the same regex to get PriceValue, so symbol and value
// have to be thought of together when the regex changes. The search takes pointers because
// std::regex_search has no overload for a string_view.
std::string StorekitProduct::ParseCurrencySymbol(std::string_view price) {
    std::cmatch symbol;
    return std::regex_search(price.data(), price.data() + price.size(), symbol, PriceRegex()) ? symbol.str() : "";
}

void StorekitProduct::Describe(TypeDescription<StorekitProduct> type) {
    // The constructor does not set the introductory fields, UserId and IsFreeTrial. They keep
    // their defaults unless they are filled in afterwards.
    type.Field<&StorekitProduct::Title>("Title")
        .Field<&StorekitProduct::Description>("Description")
        .Field<&StorekitProduct::Currency>("Currency")
        .Field<&StorekitProduct::CurrencySymbol>("CurrencySymbol")
        .Field<&StorekitProduct::Country>("Country")
        .Field<&StorekitProduct::Price>("Price")
        .Field<&StorekitProduct::PriceValue>("PriceValue")
        .Field<&StorekitProduct::PriceDouble>("PriceDouble")
        .Field<&StorekitProduct::ProductId>("ProductId")
        .Field<&StorekitProduct::IntroductoryPrice>("IntroductoryPrice")
        .Field<&StorekitProduct::IntroductoryPriceValue>("IntroductoryPriceValue")
        .Field<&StorekitProduct::IntroductoryPriceDouble>("IntroductoryPriceDouble")
        .Field<&StorekitProduct::IntroductoryPricePeriod>("IntroductoryPricePeriod")
        .Field<&StorekitProduct::IntroductoryPriceCycles>("IntroductoryPriceCycles")
        .Field<&StorekitProduct::UserId>("UserId")
        .Field<&StorekitProduct::IsFreeTrial>("IsFreeTrial")
        .Field<&StorekitProduct::Receipt>("Receipt")
        .Field<&StorekitProduct::Type>("Type");
}

// A free trial comes before an introductory price, and that before the normal one. With a price of
// 9.99 and an introductory price of 4.99 the result is "4.99", or "0.00" if the product is a free
// trial.
std::string PriceUtils::GetFinalPrice(const StorekitProduct &product) {
    if (product.IsFreeTrial)
        return "0.00";
    return product.IntroductoryPriceValue.empty() ? product.PriceValue : product.IntroductoryPriceValue;
}

// Tests the introductory price's text and not its number, as GetFinalPrice does, so that both
// choose the same price. An introductory price of 0 therefore counts too, as long as its text is
// not empty.
double PriceUtils::GetFinalDoublePrice(const StorekitProduct &product) {
    if (product.IsFreeTrial)
        return 0;
    return product.IntroductoryPriceValue.empty() ? product.PriceDouble : product.IntroductoryPriceDouble;
}

// --- Granted items, and details for analytics ---

Dictionary StorekitGrantedItems::GrantedItem::GetDictionary() const {
    // Uses the same three keys as Describe below. The two lists are kept in step by hand.
    return {{"item_id", ItemId}, {"item_qty", ItemQty}, {"data", ItemData}};
}

void StorekitGrantedItems::GrantedItem::Describe(TypeDescription<GrantedItem> type) {
    // These keys are also found in the purchases that are kept until they are consumed. If one
    // were renamed, purchases stored earlier would no longer match it.
    type.Field<&GrantedItem::ItemId>("item_id")
        .Field<&GrantedItem::ItemQty>("item_qty")
        .Field<&GrantedItem::ItemData>("data");
}

// Makes a new list at each call. Without granted items it is empty, not null.
List StorekitGrantedItems::Items() const {
    List items;
    for (const GrantedItem &item : grantedItems)
        items.Add(item.GetDictionary());
    return items;
}

void StorekitGrantedItems::Describe(TypeDescription<StorekitGrantedItems> type) {
    type.Field<&StorekitGrantedItems::grantedItems>("grantedItems");
}

// The "items" key is present even if there are no item details; its list is then empty.
Dictionary StorekitProductDetails::GetParams() const {
    List items;
    for (const StorekitItemDetails &item : itemDetails)
        items.Add(item.GetParams());
    return {{"level_cd", LevelCode}, {"room_id", RoomId}, {"round_id", RoundId}, {"items", items}};
}

// --- Stores and time ---

std::string_view StorekitStoreUtils::ToString(StorekitStore store) {
    // FacebookCloud has no code, and so ends in the default like a value outside the enum. The
    // exception also leaves the constructor of GSAnalyticsProvider, which asks for the code of its
    // store.
    switch (store) {
    case StorekitStore::Google:
        return GOOGLE_MARKET_ID;
    case StorekitStore::Amazon:
        return AMAZON_MARKET_ID;
    case StorekitStore::iOS:
        return APPLE_MARKET_ID;
    case StorekitStore::Flexion:
        return FLEXION_MARKET_ID;
    case StorekitStore::FacebookInstant:
        return FACEBOOK_MARKET_ID;
    case StorekitStore::Fake:
        return FAKE_MARKET_ID;
    default:
        throw OutOfRangeError("store");
    }
}

StorekitStore StorekitStoreUtils::GetCurrentPlatformStore() {
    // Android stands for Google here, so this function never returns Amazon or Flexion. On the web
    // it is FacebookInstant, and on other platforms Fake, which makes the injector choose the fake
    // store kit.
    if constexpr (Platform::IsIOS)
        return StorekitStore::iOS;
    else if constexpr (Platform::IsAndroid)
        return StorekitStore::Google;
    else
        return Platform::IsWeb ? StorekitStore::FacebookInstant : StorekitStore::Fake;
}

// Keeps the fractions of a second, which GetUnixTime cuts off.
TimeSpan DateTimeHelper::GetUnixTimeSpan() { return DateTime::UtcNow() - DateTime(DateTime::UnixEpochTicks); }
int64_t DateTimeHelper::GetUnixTime() { return GetUnixTimeOf(DateTime::UtcNow()); }
int64_t DateTimeHelper::GetUnixTimeOf(const DateTime &time) {
    // The division drops the fraction towards zero: 1.9 seconds after the epoch give 1, and 1.9
    // seconds before it give -1.
    return (time.Ticks() - DateTime::UnixEpochTicks) / TimeSpan::TicksPerSecond;
}

}
