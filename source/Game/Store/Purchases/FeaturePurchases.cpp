/*
 * Fits items to the feature that sells them, and does what follows once an offer is granted. The
 * contexts overwrite price or rewards when their item is set, so the values that they put in must
 * be filled in before SetItem. OnGranted counts the offer and, for a team offer, goes through
 * GiveToTeam, which waits for the club user, to SendTeamGift, which writes to the inboxes.
 */
#include "Game/Store/Purchases/FeaturePurchases.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/Store/IStoreFeatures.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// --- The contexts ---

void AirshipVaultPurchaseContext::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    // The base class sets the member item, on which the rest works. newItem has been moved from
    // and must not be used below.
    StoredPurchaseContext::SetItem(std::move(newItem));
    if (!item)
        return;
    if (auto *soft = dynamic_cast<SoftStoreItem *>(item.get()))
        soft->Cost = CostInCoins;
    // Data is replaced as a whole, so the airship reward keeps no other entry than the id. Rewards
    // with other keys stay as they are.
    for (RewardModel &reward : item->Rewards) {
        if (reward.Key == "AirshipChallenge")
            reward.Data = Dictionary{{"id", AirshipKey}};
    }
}

void PrizeShopPurchaseContext::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    StoredPurchaseContext::SetItem(std::move(newItem));
    // Null both when there is no item and when it isn't a SoftStoreItem; then neither price nor
    // rewards change.
    auto *soft = dynamic_cast<SoftStoreItem *>(item.get());
    if (!soft)
        return;
    soft->Cost = Cost;
    if (!Rewards.empty())
        soft->Rewards = Rewards;
}

// Works on a clone, so the rewards of hardItem itself stay. With coins at 2500 the clone holds the
// single reward Coins 2500. Without hardItem the context has no item. newRewardSetData must not be
// null, as OverrideRewardSetData dereferences it.
PiggyBankPurchaseContext::PiggyBankPurchaseContext(std::string newModelId, const HardStoreItem *hardItem,
                                                   std::string newSku, int32_t coins,
                                                   std::shared_ptr<const RewardSetData> newRewardSetData)
    : modelId(std::move(newModelId)), sku(std::move(newSku)), rewardSetData(std::move(newRewardSetData)) {
    if (!hardItem)
        return;
    const std::shared_ptr<HardStoreItem> own = hardItem->Clone();
    own->Rewards = {{"Coins", coins}};
    item = own;
}

// --- Gifts for teammates ---

bool FeaturePurchases::DebugSendTeamGiftToSelf = false;

static void ReportTeamGift(std::string_view message) {
    // The logger may be null, and then the message is dropped.
    if (ILogProvider *log = Services::GetLogger<FeaturePurchases>().Error())
        log->Log(message);
}

static void SendTeamGift(const ClubUserWrapper &user, const TeamsOfferMessageContent &gift) {
    std::vector<std::string> members;
    if (user.CurrentClub) {
        for (const auto &[id, member] : user.CurrentClub->Users)
            members.push_back(id);
    }
    const bool toSelf = FeaturePurchases::DebugSendTeamGiftToSelf;
    // The count still includes the buyer, so one member means that there is no teammate. This must
    // come before the buyer is erased.
    if (members.empty() || (members.size() == 1 && !toSelf))
        return ReportTeamGift("Attempting to send team gift with no teammates");
    // In a club of A, B and C where A buys, B and C remain; with the switch for testers all three
    // do.
    if (!toSelf)
        std::erase(members, user.UserId);
    if (const ServiceRef<InboxV3Manager> inbox; inbox)
        inbox->SendMessages(gift, members);
}

static void GiveToTeam(const TeamOfferPurchaseContext &context) {
    if (!context.TeamReward)
        return ReportTeamGift(Format("Attempting to send team gift, but missing team offer missing reward data "
                                     "(product layout ID {0})",
                                     context.ProductId()));
    ClubsServiceWrapper *clubs = Services::Container().ResolveOpt<ClubsServiceWrapper>();
    const auto user = clubs ? clubs->CurrentClubUser() : nullptr;
    if (!user)
        return ReportTeamGift("Failed to retrieve current club user while attempting to send team reward");
    // The user may become known only later, so the gift is built now and captured by value instead
    // of the context.
    user->Then([gift = TeamsOfferMessageContent(context.TeamReward->Key, context.TeamReward->Quantity)](
                   const ClubUserWrapper &known) { SendTeamGift(known, gift); });
}

// Ignores contexts that aren't offers. A team offer is counted like any other, and its gift
// doesn't depend on there being an offers manager.
void FeaturePurchases::OnGranted(IPurchaseContextWithItem &context) {
    const auto *offer = dynamic_cast<const OfferPurchaseContext *>(&context);
    if (!offer)
        return;
    if (IOffersManager *offers = Services::Container().ResolveOpt<IOffersManager>())
        offers->TrackOfferPurchaseStats(offer->OfferId);
    if (const auto *team = dynamic_cast<const TeamOfferPurchaseContext *>(offer))
        GiveToTeam(*team);
}

}
