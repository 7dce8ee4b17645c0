/*
 * Builds the record that describes a purchase to the backend, and turns the backend's answer and
 * the checkout's return link back into game data. The PurchaseData constructor gathers rewards,
 * title, amount and currency from a purchase context. PurchaseResponseData::Rewards() later
 * rebuilds the rewards from the recorded items, so that the quantities fixed at the start are the
 * ones that count. ParseStatusFromDeepLink() reads the outcome and the purchase's id from a link,
 * and the Describe methods set the names of the fields.
 */
#include "Game/Store/WebPayments/WebPurchaseRecords.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Player/PurchaseMathUtil.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Store/WebPayments/PaymentLinkExtraCoins.h"

#include "Engine/Links/DeepLinkService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Culture.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Foundation/Uri.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

using namespace Norvex;

PurchaseData::PurchaseData(const IPurchaseContextWithItem &context) {
    // Null if the context has no item or one of another type. The amount is then 0.
    const auto *item = dynamic_cast<const HardStoreItem *>(context.Item().get());
    // Must be filled before the display name, which can fall back on the first of these items.
    items = GenerateListOfRewards(context);
    sku = context.Item() ? context.Item()->ProductId : "";
    name = context.Id().value_or("");
    displayName = ResolveDisplayName(context, items);
    purchaseAmount = item ? MathUtility::FloatToIntNoDecimal(item->Price()) : 0;
    note = context.Note().ToObject();
    // The currency follows the region of the device. If no culture is known for that region, the
    // game's current culture decides.
    purchaseCurrency = CurrencyCode(CultureOfRegion(Device::Region()).value_or(std::string(cultureName)));
}

// The quantities already include the bonus for paying on the web: 1000 coins at 20 percent are
// recorded as 1200. Rewards() takes them over as they are, so the bonus must not be added again
// there. Coins are moved only if they come last: A, B, C, coins becomes A, coins, B, C, and the
// others keep their order. Without an item the list is empty.
std::vector<PurchaseItem> PurchaseData::GenerateListOfRewards(const IPurchaseContextWithItem &context) {
    std::vector<PurchaseItem> items;
    const RewardModels own = context.Item() ? context.Item()->Rewards : RewardModels();
    for (const RewardModel &reward : PaymentLinkExtraCoins::WithExtraCoins(own, PaymentLinkExtraCoins::Percentage()))
        items.push_back({.name = reward.Key,
                         .assetUrl = PaymentLinkRewardImageUrls::Get(reward.Key),
                         .sku = reward.Key,
                         .quantity = reward.Quantity,
                         .quantityDisplay = RewardFormatter::GetRewardAmount(reward, true, false)});
    // Moves the coins to the second place.
    if (items.size() > 1 && items.back().sku == Store::Currencies::COINS)
        std::rotate(items.begin() + 1, items.end() - 1, items.end());
    return items;
}

std::string PurchaseData::ResolveDisplayName(const IPurchaseContextWithItem &context,
                                             const std::vector<PurchaseItem> &rewards) {
    // For a context with a store title, only that title is asked for. If it is empty,
    // DisplayName() isn't tried, and the first reward is next.
    const auto *titled = dynamic_cast<const IStoreTitledPurchaseContext *>(&context);
    const std::string title = titled ? titled->StoreTitleKey() : context.DisplayName().value_or("");
    if (!title.empty())
        return Services::Translation()->Translate(title);
    // Gives a text such as "5 SpoonBooster". Trim removes the space that is left over if one of
    // the two parts is empty.
    if (!rewards.empty())
        return std::string(Trim(rewards.front().quantityDisplay + " " + rewards.front().name));
    return context.Item() ? context.Item()->ProductId : "";
}

// Key and quantity come from the record, and only Data comes from the item in the catalogue. A
// recorded reward that the item no longer has is still returned, without that data; one that only
// the item has is left out. `ofItem` is a copy because the matches are removed from it.
RewardModels PurchaseResponseData::Rewards(RewardModels ofItem) const {
    RewardModels rewards;
    for (const PurchaseItem &item : items) {
        RewardModel &reward = rewards.emplace_back(item.sku, item.quantity);
        // Searches from the start each time, so rewards with the same key are matched in order:
        // the second UnlimitedLives in the record gets the data of the second one in `ofItem`.
        const auto own = std::ranges::find(ofItem, item.sku, &RewardModel::Key);
        if (own == ofItem.end())
            continue;
        reward.Data = own->Data;
        // Each reward in `ofItem` gives its data only once, since several can have the same key.
        ofItem.erase(own);
    }
    return rewards;
}

// These strings are the names of the fields in the data shared with the backend. A member can be
// renamed freely, but its string can't change on this side alone.
void PurchaseItem::Describe(TypeDescription<PurchaseItem> type) {
    type.Field<&PurchaseItem::name>("name")
        .Field<&PurchaseItem::assetUrl>("assetUrl")
        .Field<&PurchaseItem::sku>("sku")
        .Field<&PurchaseItem::quantity>("quantity")
        .Field<&PurchaseItem::quantityDisplay>("quantityDisplay")
        .Field<&PurchaseItem::displayName>("displayName");
}
void PurchaseData::Describe(TypeDescription<PurchaseData> type) {
    type.Field<&PurchaseData::sku>("sku")
        .Field<&PurchaseData::name>("name")
        .Field<&PurchaseData::displayName>("displayName")
        .Field<&PurchaseData::purchaseAmount>("purchaseAmount")
        .Field<&PurchaseData::purchaseCurrency>("purchaseCurrency")
        .Field<&PurchaseData::imageUrl>("imageUrl")
        .Field<&PurchaseData::description>("description")
        .Field<&PurchaseData::items>("items")
        .Field<&PurchaseData::note>("note");
}
void PurchaseResponseData::Describe(TypeDescription<PurchaseResponseData> type) {
    // The answer repeats the fields of the request and adds the ids, the state and the times.
    type.Base<PurchaseData>()
        .Field<&PurchaseResponseData::id>("id")
        .Field<&PurchaseResponseData::completed>("completed")
        .Field<&PurchaseResponseData::consumed>("consumed")
        .Field<&PurchaseResponseData::appChargePurchaseId>("appChargePurchaseId")
        .Field<&PurchaseResponseData::appChargeOrderId>("appChargeOrderId")
        .Field<&PurchaseResponseData::createdAt>("createdAt")
        .Field<&PurchaseResponseData::updatedAt>("updatedAt")
        .Field<&PurchaseResponseData::completedAt>("completedAt");
}
void CreateSessionResponse::Describe(TypeDescription<CreateSessionResponse> type) {
    type.Field<&CreateSessionResponse::data>("data")
        .Field<&CreateSessionResponse::checkoutSessionToken>("checkoutSessionToken")
        .Field<&CreateSessionResponse::parsedUrl>("parsedUrl");
}
void PurchaseResponse::Describe(TypeDescription<PurchaseResponse> type) { type.Field<&PurchaseResponse::data>("data"); }
void MultiplePurchaseResponses::Describe(TypeDescription<MultiplePurchaseResponses> type) {
    type.Field<&MultiplePurchaseResponses::data>("data");
}

// --- The return from the checkout ---

DESCRIBED_ENUM(PurchaseStatus, "Tarrowby.PurchaseStatus", {"Success", PurchaseStatus::Success},
               {"Fail", PurchaseStatus::Fail}, {"Cancel", PurchaseStatus::Cancel}, {"Close", PurchaseStatus::Close},
               {"Unknown", PurchaseStatus::Unknown})

bool PurchaseStatusUtils::IsPurchaseId(std::string_view id) {
    // The test for an empty id is needed, since all_of is true for an empty range. The ranges are
    // spelled out so that the result doesn't depend on a locale: "abc-1" passes, "abc 1" doesn't.
    return !id.empty() && std::ranges::all_of(id, [](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
               (letter >= 'A' && letter <= 'Z') || letter == '-' || letter == '_';
    });
}

// Gives a default PurchaseLink unless the link has both a known status and a valid id. From
// "pay/abc-1?status=success&orderId=7" come Success, the id "abc-1" and the order "7".
PurchaseLink PurchaseStatusUtils::ParseStatusFromDeepLink(const std::string &deepLinkUrl) {
    // Without a question mark there are no parameters, so the parser gets an empty text instead of
    // the bare path.
    const auto query = DeepLinkService::ParseQueryString(
        deepLinkUrl.find('?') == std::string::npos ? "" : std::string_view(deepLinkUrl));
    const auto status = query.find("status"), order = query.find("orderId");
    if (status == query.end())
        return {};
    // Unknown is left out on purpose, so a link that names it is treated like one with a made-up
    // status.
    static constexpr PurchaseStatus known[] = {PurchaseStatus::Success, PurchaseStatus::Fail, PurchaseStatus::Cancel,
                                               PurchaseStatus::Close};
    // Ignores case, so "success" and "SUCCESS" both match.
    const auto named = std::ranges::find_if(
        known, [&](PurchaseStatus each) { return ToLower(NameOf(each)) == ToLower(status->second); });
    // The query is cut off first, because a slash inside it would otherwise be taken for the last
    // one of the path.
    const std::string path = deepLinkUrl.substr(0, deepLinkUrl.find('?'));
    // If the path has no slash, npos + 1 wraps to 0 and the whole path is the id. A slash at the
    // end leaves an empty id, which is refused below.
    const std::string id = path.substr(path.rfind('/') + 1);
    if (named == std::end(known) || !IsPurchaseId(id))
        return {};
    // The order's id is optional and stays empty if the link has none.
    return {*named, id, order == query.end() ? "" : order->second};
}

// --- The pictures, as the provider of the checkout has stored them ---

static constexpr std::pair<std::string_view, std::string_view> rewardImages[] = {
    {"Coins", "1767225600000__e539a78b-c8ef-4346-8b12-ae6ead581e57"},
    {"UnlimitedLives", "1767225601000__331241a9-82f1-4ec0-9ee5-7012853d452f"},
    {"PastryBagBooster", "1767225602000__877994af-ff2f-4504-98e0-0e8c64beb012"},
    {"RollingPinBooster", "1767225603000__9851e4d5-25f4-4a82-95af-4c654a13d22e"},
    {"SpoonBooster", "1767225604000__69701591-42ac-430c-9b90-1e7842d60baa"},
    {"OvenMittBooster", "1767225605000__d5a262c8-4495-4e11-b7cf-5a6c53ce530e"},
    {"BombBreakerBooster", "1767225606000__e5aefe75-5353-4361-85f6-ffa81b8e8d8d"},
    {"RainbowCakeBooster", "1767225607000__9e1b43fd-91b9-46a2-85da-31934fa1f5f5"},
    {"PlusFiveMovesBooster", "1767225608000__eb9f5bf1-121f-44de-a10f-adcb339e15b1"},
    {"UnlimitedBomb", "1767225609000__74a2a8ab-8add-449b-9d27-ffa333da7327"},
    {"UnlimitedColumn", "1767225610000__12de1bfb-bbc4-4a50-9db8-60ca6378c977"},
    {"UnlimitedRow", "1767225611000__044d2cc9-6a18-4505-9936-bcaecd954f46"},
    {"UnlimitedCross", "1767225612000__6c558429-ba5d-4f63-943f-b835196f8d86"},
    {"UnlimitedRainbow", "1767225612000__6c558429-ba5d-4f63-943f-b835196f8d86"},
};

// The key must match exactly, including case. A reward without a picture gives an empty string,
// and its item is still sold, with an empty assetUrl.
std::string PaymentLinkRewardImageUrls::Get(std::string_view rewardKey) {
    const auto image = std::ranges::find(rewardImages, rewardKey, [](const auto &each) { return each.first; });
    if (image == std::end(rewardImages))
        return {};
    return ServerRoot::Fill("{server}/checkout-media/tarrowby/") + std::string(image->second);
}

}
