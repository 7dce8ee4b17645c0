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

// Opens a purchase.
struct PurchaseData {
    PurchaseData() = default;
    // The coins among its items have their bonus already.
    explicit PurchaseData(const IPurchaseContextWithItem &context);
    static std::vector<PurchaseItem> GenerateListOfRewards(const IPurchaseContextWithItem &context);
    static std::string ResolveDisplayName(const IPurchaseContextWithItem &context,
                                          const std::vector<PurchaseItem> &rewards);
    static void Describe(TypeDescription<PurchaseData> type);

    std::string sku;
    std::string name;
    std::string displayName;
    // In hundredths.
    int32_t purchaseAmount = 0;
    std::string purchaseCurrency;
    std::string imageUrl;
    std::string description;
    std::vector<PurchaseItem> items;
    // What it was for: see PurchaseNote.
    Dictionary note = nullptr;
};

// The backend's record of it. Times are milliseconds since 1970.
struct PurchaseResponseData : PurchaseData {
    // What was shown, with the bonus. The record knows only amounts: which costume or airship it is stands in the
    // item's own rewards.
    Norvex::RewardModels Rewards(Norvex::RewardModels ofItem) const;
    static void Describe(TypeDescription<PurchaseResponseData> type);

    std::string id;
    // Paid, and handed over.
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
    // A link that has nothing to do with payments is unknown.
    static PurchaseLink ParseStatusFromDeepLink(const std::string &deepLinkUrl);
    // Ids become parts of addresses.
    static bool IsPurchaseId(std::string_view id);
};

struct PaymentLinkRewardImageUrls {
    // Empty for a reward without a picture there.
    static std::string Get(std::string_view rewardKey);
};

}
