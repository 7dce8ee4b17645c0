/*
 * Sells goods for real money through the device's store or for a currency of the game, then grants
 * and shows what was bought. A money purchase has two halves: Purchase hands the item to the store
 * a frame later, and GrantRewards applies the rewards, counts the sale and leads through
 * ProcessDisplay to the finishing event. A purchase for game currency does all its work in one
 * call. Steps that need the context later hold it through KeptContext and check it first, as it
 * may have gone by then.
 */
#include "Game/Store/Purchases/PurchaseHandlers.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Pets/Costumes/IPetShop.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardSets.h"
#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/Store/Purchases/PurchaseStatistics.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/State/ClientStore.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/Client.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

template <typename Event>
static void TellOfPurchase(IPurchaseContextWithItem &context) {
    Event event;
    event.Context = &context;
    Services::Event()->Dispatch(event);
}

void PurchaseDisplay::Grant(const RewardModels &rewards, IPurchaseContextWithItem &context) {
    if (const ServiceRef<IPetShop> pets; pets)
        pets->GrantPurchase(rewards, context);
    else
        ServiceRef<IRewardService>()->ApplyAll(rewards, &context);
}

// onShown is reached in three ways: at once, after the clothes, if the flow holds no rewards for
// the context; in the next frame if the context hides the flow; or when the popup completes. The
// hidden way doesn't ask the pet shop to show clothes.
void PurchaseDisplay::ShowRewards(IPurchaseContextWithItem &context, const Action &onShown) {
    const ServiceRef<IRewardFlowManager> flow;
    const auto showClothes = [onShown] {
        if (const ServiceRef<IPetShop> pets; pets)
            pets->ShowPurchasedWearables();
        onShown();
    };
    if (!flow->HasRewards({&context}))
        return showClothes();
    if (context.HideRewardFlow) {
        // A context that implements IShowsItsRewards keeps its rewards in the flow; those of other
        // contexts would be left over there, so they are removed.
        if (!dynamic_cast<const IShowsItsRewards *>(&context))
            ForgetOnceSaved(context);
        Services::Async()->OnNextFrame(onShown);
    } else {
        flow->ShowPopup({&context}, {.rewardSetData = RewardSetDataUtils::DefaultPurchaseRewardSetData(),
                                     .onComplete = showClothes,
                                     .title = TitleFor(context)});
    }
}

std::string PurchaseDisplay::TitleFor(const IPurchaseContextWithItem &context) {
    const std::string name = context.DisplayName().value_or("");
    return name.empty() ? "sc_Thanks" : name;
}

void PurchaseDisplay::ForgetOnceSaved(IPurchaseContextWithItem &context) {
    Services::Async()->OnNextFrame([kept = KeptContext(&context)] {
        if (kept)
            ServiceRef<IRewardFlowManager>()->RemoveRewards(*kept);
    });
}

void PurchaseDisplay::AfterMessages(IPurchaseContextWithItem &context,
                                    Delegate<void(IPurchaseContextWithItem &)> show) {
    AbstractPopup *popup = Services::Popup()->CurrentPopup();
    const int32_t type = popup && popup->Config() ? popup->Config()->type : 0;
    if (type != CanvasViewType::BASIC_MESSAGE)
        return show(context);
    // Registers before Close, so that the event is caught even if Close raises it at once.
    Services::Event()->OnNextDispatch<PopupClosedEvent>([show, kept = KeptContext(&context)] {
        if (kept)
            show(*kept);
    });
    popup->Close();
}

// --- For money ---

bool StorePurchaseHandler::CanProvide(const RewardModel &reward) { return reward.Key == Store::Currencies::COINS; }

bool StorePurchaseHandler::IsAvailable(IPurchaseContextWithItem &context, bool setItem) {
    // With setItem false this only asks whether the item exists, and the context keeps the one it
    // has.
    const std::shared_ptr<HardStoreItem> item = FindItem<HardStoreItem>(context);
    if (item && setItem)
        context.SetItem(item);
    return item != nullptr;
}

bool StorePurchaseHandler::CanAfford(IPurchaseContextWithItem &, RewardModels &deficit) {
    deficit.clear();
    return true;
}

void StorePurchaseHandler::AnnounceStart(IPurchaseContextWithItem &context) {
    TellOfPurchase<HardPurchaseStarted>(context);
}

void StorePurchaseHandler::AnnounceEnd(IPurchaseContextWithItem &context) {
    TellOfPurchase<HardPurchaseFinished>(context);
}

// Unlike Purchase, starts the payment within this call. An item of another type counts as missing
// and ends in HardPurchaseFailure.
void StorePurchaseHandler::BuyInStore(IPurchaseContextWithItem &context) {
    if (const auto item = ItemOf<HardStoreItem>(context))
        ServiceRef<IStoreService>()->BuySKU(context.Note().AddTo(*item));
    else
        TellOfPurchase<HardPurchaseFailure>(context);
}

void StorePurchaseHandler::Purchase(IPurchaseContextWithItem &context) {
    AnnounceStart(context);
    // Takes the item now: it is bought even if the row that sells it has gone in the next frame.
    const auto item = ItemOf<HardStoreItem>(context);
    // The note is read now as well, so a payment with an item no longer needs the context; kept
    // serves only the failure event.
    Services::Async()->OnNextFrame([item, note = context.Note(), kept = KeptContext(&context)] {
        if (item)
            ServiceRef<IStoreService>()->BuySKU(note.AddTo(*item));
        else if (kept)
            TellOfPurchase<HardPurchaseFailure>(*kept);
    });
}

void StorePurchaseHandler::GrantRewards(IPurchaseContextWithItem &context) {
    // Without an item there is nothing to apply, but the display still runs, as it leads to
    // HardPurchaseFinished.
    if (context.Item())
        ServiceRef<IRewardService>()->ApplyAll(context.Item()->Rewards, &context);
    CollectPurchaseStats(context);
    PurchaseDisplay::AfterMessages(context, Delegate(this, &StorePurchaseHandler::ProcessDisplay));
    if (const ServiceRef<VibrationService> vibration; vibration)
        vibration->VibratePop();
}

void StorePurchaseHandler::ProcessDisplay(IPurchaseContextWithItem &context) {
    PurchaseDisplay::ShowRewards(context, [kept = KeptContext(&context)] {
        if (kept)
            AnnounceEnd(*kept);
    });
}

void StorePurchaseHandler::CollectPurchaseStats(IPurchaseContextWithItem &context) {
    if (const auto item = ItemOf<HardStoreItem>(context))
        PurchaseStatistics::Collect(*item, item->Rewards, &context);
}

void StorePurchaseHandler::Describe(TypeDescription<StorePurchaseHandler> type) {
    type.Base<ScriptablePurchaseHandler>();
}
DESCRIBED_TYPE(StorePurchaseHandler, "Tarrowby.StorePurchaseHandler")

// --- For coins and the like ---

bool InAppPurchaseHandler::IsAvailable(IPurchaseContextWithItem &context, bool) {
    // Even a mere query puts a fresh copy of the item into the context, since setItem is ignored
    // here.
    const std::shared_ptr<SoftStoreItem> item = FindItem<SoftStoreItem>(context);
    if (item)
        context.SetItem(item);
    return item != nullptr;
}

static ICurrency *FindPlayersCurrency(const SoftStoreItem &item) {
    return ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(item.Currency);
}

bool InAppPurchaseHandler::CanAfford(IPurchaseContextWithItem &context, RewardModels &deficit) {
    deficit.clear();
    const auto item = ItemOf<SoftStoreItem>(context);
    const ICurrency *currency = item ? FindPlayersCurrency(*item) : nullptr;
    // A missing item or an unknown currency gives false with an empty deficit, which
    // DefaultFallbackStrategy tells apart from a real shortage.
    if (!currency)
        return false;
    // With a cost of 900 and 650 in hand, missing is 250: the deficit gets one entry of 250 and
    // the answer is false. With 900 in hand it is 0, the deficit stays empty and the purchase may
    // go on.
    const int32_t missing = item->Cost - currency->Quantity();
    if (missing > 0)
        deficit.emplace_back(item->Currency, missing);
    return missing <= 0;
}

// The name of a reward that a player needs only once, such as clothes or an airship, or only once a day. Empty if there
// is none.
static std::string SingleAmong(const RewardModels &rewards) {
    // The first match wins, so the order of the rewards decides which name is used if several
    // would qualify.
    for (const RewardModel &reward : rewards) {
        const bool isOwnedOnce = reward.Key.starts_with("AvatarWearable") || reward.Key == "AirshipChallenge";
        if (const Value *id = reward.FindData("id"); id && isOwnedOnce)
            return Format("{0}/{1}", reward.Key, Convert<std::string>(*id));
        // The division gives the number of the day. At time 1000000 it is 11, so the name is
        // DailyRewardKeepStreak/11 and stays the same until 1036800, when day 12 begins.
        if (reward.Key == "DailyRewardKeepStreak")
            return Format("{0}/{1}", reward.Key, DateTimeUtil::GetUnixTime() / 86400);
    }
    return "";
}

void InAppPurchaseHandler::Purchase(IPurchaseContextWithItem &context) {
    RewardModels deficit;
    // Checks again, because PurchaseManager can also come here through its fallback with the
    // balance still too low. Once this has passed, the item and the currency are known to exist,
    // which trade relies on.
    if (!CanAfford(context, deficit))
        return context.OnComplete(false);
    const auto item = ItemOf<SoftStoreItem>(context);
    const auto trade = [&] {
        FindPlayersCurrency(*item)->Consume(item->Cost);
        PurchaseStatistics::CountCoinsInLevel(item->Currency == Store::Currencies::COINS ? item->Cost : 0);
        ServiceRef<IRewardService>()->ApplyAll(item->Rewards, &context);
    };
    // The context's ID doubles as a quest ID: if a quest state exists under it, the trade goes
    // through PaidOnce::Trade. A one-time reward takes precedence over that.
    const std::string single = SingleAmong(item->Rewards), seller = context.Id().value_or("");
    // With PaidOnce, one price is refunded if two devices buy the same one-time reward before they synchronise.
    if (!single.empty())
        PaidOnce::Pay(PaidOnce::PRIZE, single, trade);
    else if (Services::Client()->QuestManager().GetQuestState(seller))
        PaidOnce::Trade(seller, trade);
    else
        trade();
    // Saves the payment and the goods together, before live events record the sale. So the player doesn't lose the
    // goods if the app is killed right afterwards.
    ServiceRef<User>()->ApplyChanges();
    WritePlayerState();

    // Taken before the event, as a listener may let the context go. Showing the rewards may do so
    // too, hence the second check. ShowRewards gets an empty callback, so OnComplete(true) isn't
    // tied to the player having seen the rewards.
    const Ref<IPurchaseContextWithItem> kept = KeptContext(&context);
    TellOfPurchase<SoftPurchaseSuccess>(context);
    if (kept)
        PurchaseDisplay::ShowRewards(context, {});
    if (kept)
        context.OnComplete(true);
}

void InAppPurchaseHandler::Describe(TypeDescription<InAppPurchaseHandler> type) {
    type.Base<ScriptablePurchaseHandler>();
}
DESCRIBED_TYPE(InAppPurchaseHandler, "Tarrowby.InAppPurchaseHandler")

}
