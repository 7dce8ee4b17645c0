#pragma once

#include "Foundation/Types.h"
#include "Game/Store/IPurchaseContext.h"

#include <string>
#include <vector>

// What the game and its payment backend tell each other of purchases on the web.
namespace Tarrowby {

// One reward, as the checkout shows it.
struct PurchaseItem {
    static void Describe(TypeDescription<PurchaseItem> type);

    // The reward's key.
    std::string name;
    std::string assetUrl;
    std::string sku;
    int32_t quantity = 0;
    std::string quantityDisplay;
    std::string displayName;
};

// The request that opens a purchase.
struct PurchaseData {
    PurchaseData() = default;
    // The coins among the items include the bonus for paying on the web.
    explicit PurchaseData(const IPurchaseContextWithItem &context);
    static std::vector<PurchaseItem> GenerateListOfRewards(const IPurchaseContextWithItem &context);
    static std::string ResolveDisplayName(const IPurchaseContextWithItem &context,
                                          const std::vector<PurchaseItem> &rewards);
    static void Describe(TypeDescription<PurchaseData> type);

    std::string sku;
    std::string name;
    std::string displayName;
    // In hundredths of the currency.
    int32_t purchaseAmount = 0;
    std::string purchaseCurrency;
    std::string imageUrl;
    std::string description;
    std::vector<PurchaseItem> items;
    // The purchase's PurchaseNote, which the backend returns with its record.
    Dictionary note = nullptr;
};

// The backend's record of a purchase. Times are milliseconds since 1970.
struct PurchaseResponseData : PurchaseData {
    // Returns the rewards with the amounts that were shown, including the bonus. Details that the record lacks, such as
    // which costume it is, come from the item's own rewards.
    Norvex::RewardModels Rewards(Norvex::RewardModels ofItem) const;
    static void Describe(TypeDescription<PurchaseResponseData> type);

    std::string id;
    // Whether the purchase is paid, and whether the game has also granted it.
    bool completed = false;
    bool consumed = false;
    // The provider's own ids.
    std::string appChargePurchaseId;
    std::string appChargeOrderId;
    int64_t createdAt = 0;
    int64_t updatedAt = 0;
    int64_t completedAt = 0;
};

struct CreateSessionResponse {
    static void Describe(TypeDescription<CreateSessionResponse> type);

    PurchaseResponseData data;
    std::string checkoutSessionToken;
    // The address of the checkout.
    std::string parsedUrl;
};
struct PurchaseResponse {
    static void Describe(TypeDescription<PurchaseResponse> type);

    PurchaseResponseData data;
};
struct MultiplePurchaseResponses {
    static void Describe(TypeDescription<MultiplePurchaseResponses> type);

    std::vector<PurchaseResponseData> data;
};

enum class PurchaseStatus : int32_t { Success, Fail, Cancel, Close, Unknown };

// How the player came back from the checkout: scheme://host/path/{purchaseId}?status=...&orderId=...
struct PurchaseLink {
    PurchaseStatus status = PurchaseStatus::Unknown;
    std::string purchaseId;
    std::string appChargeOrderId;
};

struct PurchaseStatusUtils {
    // The status is Unknown for a link that has nothing to do with payments.
    static PurchaseLink ParseStatusFromDeepLink(const std::string &deepLinkUrl);
    // Whether the text has only letters, digits, "-" and "_". Ids become parts of addresses.
    static bool IsPurchaseId(std::string_view id);
};

struct PaymentLinkRewardImageUrls {
    // Empty if the provider has no picture of the reward.
    static std::string Get(std::string_view rewardKey);
};

}
