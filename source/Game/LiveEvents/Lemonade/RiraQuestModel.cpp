/*
 * Runs a sale of drinks whose offers come from the quest's configuration. The TryGet methods read
 * and check that configuration anew at each call, so a broken entry comes back as nullopt and not
 * as a half-filled offer. The two TrySet methods turn an offer into a purchase context by looking
 * up its SKU among the store items. After a purchase CompleteQuest ends the sale, and an item that
 * is granted late reaches the same method through OnUnawaitedItemGranted. The price methods share
 * BuyAllPrice, the fallback for a store that gives no prices.
 */
#include "Game/LiveEvents/Lemonade/RiraQuestModel.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/LiveEvents/Lemonade/RiraPurchaseContext.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/Store/StoreItem.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

static void ReportError(std::string_view text) { Services::GetLogger<RiraQuestModel>().Error(text); }

// --- Offers ---

void RiraConfigBuyOneOffer::FromObject(const Value &value) {
    ConfigReader(value).Read("rewards", rewards).Read("sku", sku, As::ConvertedText);
}
void RiraConfigBuyAllOffer::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("enabled", enabled)
        .Read("sku", sku, As::ConvertedText)
        .Read("showPercentageOffBadge", showPercentageOffBadge)
        .Read("showValueMultiplierBadge", showValueMultiplierBadge)
        .Read("showDiscountPrice", showDiscountPrice)
        .Read("showSlash", showSlash)
        .Read("valueMultiplierBadgeValue", valueMultiplierBadgeValue)
        .Read("percentageOffBadgeValue", percentageOffBadgeValue)
        .Read("originalDisplayPriceValue", originalDisplayPriceValue);
}

// Only a player who is known to be under age can fail this test, and only while the configuration
// doesn't set underAgeSafe. IsActive depends on the result, so the whole sale is off for such a
// player.
bool RiraQuestModel::IsUnderAgeSafe() const {
    return ConfigData<bool>("underAgeSafe", false) || !IAgeGateService::IsKnownToBeUnderAge();
}

std::optional<RiraConfigBuyAllOffer> RiraQuestModel::TryGetBuyAllOffer() const {
    const Dictionary definition = TryGetRawDataConfigObj("buyAllOffer");
    // A missing entry ends here without a report. The error below is for an entry that is present
    // but has no SKU.
    if (!definition)
        return std::nullopt;
    RiraConfigBuyAllOffer offer;
    offer.FromObject(definition);
    // IsValid looks at the SKU alone, so an offer whose enabled flag is false is returned too.
    // Reading the flag is left to the caller.
    if (offer.IsValid())
        return offer;
    ReportError("RIRA Buy all offer config is not valid; check to ensure SKU property set correctly");
    return std::nullopt;
}

std::optional<RiraConfigBuyOneOffer> RiraQuestModel::TryGetBuyOneOffer(int32_t index) const {
    // The null default keeps a missing list apart from an empty one. With an empty list even index
    // 0 fails the range check, as 0 >= 0, and is reported as an invalid index.
    const List offers = ConfigData<List>("buyOneOffers", List(nullptr));
    RiraConfigBuyOneOffer offer;
    if (!offers) {
        ReportError("Failed to retrieve list of RIRA buy-one offers from config");
    } else if (index < 0 || index >= int32_t(offers.Count())) {
        ReportError(Format("Attempting to retrieve RIRA buy-one offer with invalid index {0}, out of {1} total offers",
                           index, int32_t(offers.Count())));
    } else {
        offer.FromObject(offers[size_t(index)]);
        if (offer.IsValid())
            return offer;
        ReportError(Format("RIRA Buy one offer config at index {0} is not valid; check to ensure SKU and rewards "
                           "properties all set correctly",
                           index));
    }
    return std::nullopt;
}

std::optional<std::vector<RiraConfigBuyOneOffer>> RiraQuestModel::TryGetAllBuyOneOffers() const {
    const List definitions = ConfigData<List>("buyOneOffers", List(nullptr));
    if (!definitions)
        return std::nullopt;
    std::vector<RiraConfigBuyOneOffer> offers;
    for (int32_t index = 0; index < int32_t(definitions.Count()); ++index) {
        const std::optional<RiraConfigBuyOneOffer> offer = TryGetBuyOneOffer(index);
        // One unreadable offer discards the whole list, because a partial one would give a sum and
        // a bundle that lack a drink. An empty list is no failure and gives an empty vector.
        if (!offer)
            return std::nullopt;
        offers.push_back(*offer);
    }
    return offers;
}

// Prices of 1, 2 and 3 give 6. If the offers can't be read, value_or supplies an empty list, the
// sum stays 0 and the method takes the same fallback as for unknown prices.
double RiraQuestModel::GetSumBuyOneOffers() const {
    const ServiceRef<IStoreService> store;
    double sum = 0;
    for (const RiraConfigBuyOneOffer &offer : TryGetAllBuyOneOffers().value_or(std::vector<RiraConfigBuyOneOffer>()))
        sum += store->GetProductStorePrice(offer.sku);
    if (sum != 0)
        return sum;
    ReportError(Format("StoreService.GetProductStorePrice(offer.sku) returns 0 in GetSumBuyOneOffers(), Storekit "
                       "initialized: {0}, initializing: {1}",
                       store->Initialized(), store->Initializing()));
    // Holds what was added through AddToBuyAllSum since the last reset, so it must be filled
    // beforehand, or the result is 0 here as well.
    return BuyAllPrice;
}

// --- Purchases ---

static bool Fill(RiraPurchaseContext *context, const std::string &sku, RewardModels rewards, std::string_view kind) {
    if (!context)
        return false;
    std::shared_ptr<HardStoreItem> item;
    // The lookup comes before the first write, so a failed call leaves the context as it was.
    if (!ServiceRef<IStoreItemProvider>()->TryGetItem(sku, item)) {
        ReportError(Format("No store item found for {0} to use for Rira Sale {1} offer", sku, kind));
        return false;
    }
    context->Rewards = std::move(rewards);
    context->SetItem(item);
    // The configured SKU only serves to find the item. The product that is bought is named by the
    // item's own StorekitSku.
    context->productId = item->StorekitSku();
    return true;
}
bool RiraQuestModel::TrySetBuyOnePurchaseContext(int32_t index, RiraPurchaseContext *context) const {
    const std::optional<RiraConfigBuyOneOffer> offer = TryGetBuyOneOffer(index);
    // The && keeps Fill from touching an offer that isn't there.
    return offer && Fill(context, offer->sku, RewardModels(offer->rewards.begin(), offer->rewards.end()), "buy-one");
}
bool RiraQuestModel::TrySetBuyAllPurchaseContext(RiraPurchaseContext *context) const {
    const std::optional<RiraConfigBuyAllOffer> all = TryGetBuyAllOffer();
    const auto offers = TryGetAllBuyOneOffers();
    if (!all || !offers)
        return false;
    // The bundle has no rewards of its own in the configuration. It gets those of the single
    // drinks in list order, so drinks with 1, 2 and 1 rewards make a bundle of 4.
    RewardModels rewards;
    for (const RiraConfigBuyOneOffer &offer : *offers)
        rewards.insert(rewards.end(), offer.rewards.begin(), offer.rewards.end());
    return Fill(context, all->sku, std::move(rewards), "buy-all");
}

void RiraQuestModel::AddEventListeners() {
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<UnawaitedItemGranted>(this, &RiraQuestModel::OnUnawaitedItemGranted);
}
// Ends the sale if the item that was granted late is one of its drinks or the bundle of all drinks.
void RiraQuestModel::OnUnawaitedItemGranted(UnawaitedItemGranted &event) {
    if (!event.Item || State() != QuestModelState::InProgress)
        return;
    const std::optional<RiraConfigBuyAllOffer> all = TryGetBuyAllOffer();
    const auto drinks = TryGetAllBuyOneOffers().value_or(std::vector<RiraConfigBuyOneOffer>());
    // Generic, because the bundle and the single drinks are different types that share only the
    // member sku used here.
    const auto isIt = [&](const auto &offer) { return offer.sku == event.Item->ProductId; };
    if ((all && isIt(*all)) || std::ranges::any_of(drinks, isIt))
        CompleteQuest();
}

void RiraQuestModel::CompleteQuest() {
    // Relies on the order of the states: anything past AbleToComplete is already finished, so a
    // second call does nothing. If ForceComplete refuses, nobody is notified.
    if (State() > QuestModelState::AbleToComplete || !questManager().ForceComplete(Id()))
        return;
    // The quest states are checked before the badges are told to update, so that the badges don't
    // work from the state before the purchase.
    ServiceRef<QuestStateController>()->Check();
    Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
}
void RiraQuestModel::ResetQuest() { questManager().ResetQuest(Id()); }

void RiraQuestModel::Describe(TypeDescription<RiraQuestModel> type) {
    // Names the keys that the FromObject methods and the ConfigData calls read, with their types.
    // Keep both sides in step when a key is added or renamed.
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings()
            .Has<bool>("underAgeSafe", "showAreYouSure")
            .Has<List>("buyOneOffers", EventSettings().Has<std::string>("sku").Has<List>("rewards"))
            .Has<Dictionary>("buyAllOffer", EventSettings()
                                                .Has<std::string>("sku")
                                                .Has<bool>("enabled", "showPercentageOffBadge",
                                                           "showValueMultiplierBadge", "showDiscountPrice", "showSlash")
                                                .Has<int32_t>("valueMultiplierBadgeValue", "percentageOffBadgeValue")
                                                .Has<float>("originalDisplayPriceValue")));
}
DESCRIBED_TYPE(RiraQuestModel, "Tarrowby.RiraQuestModel")

}
