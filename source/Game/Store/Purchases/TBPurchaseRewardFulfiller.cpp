/*
 * Matches what the store delivers with the purchases that wait for it, and grants the rewards.
 * HardPurchaseStarted puts a context into pendingContexts, and the events for success, failure and
 * delay take it out again. FulfillPurchase looks there for a context that fits the paid item and
 * grants through it. If there is none, or it can't grant, the item's own rewards are granted and
 * the purchase goes into recordedPurchases. Popup and input events then try to show those recorded
 * purchases, one by one.
 */
#include "Game/Store/Purchases/TBPurchaseRewardFulfiller.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Purchases/PurchaseContexts.h"
#include "Game/Store/Purchases/PurchaseHandlers.h"
#include "Game/Store/Purchases/PurchaseStatistics.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/State/IUserStateService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

TBPurchaseRewardFulfiller::TBPurchaseRewardFulfiller(IUserStateService &user, IRewardService &rewardService)
    : PurchaseRewardFulfiller(user, rewardService) {
    using Self = TBPurchaseRewardFulfiller;
    const auto events = Services::Event();
    events->AddEventHandler<HardPurchaseStarted>(this, &Self::OnStarted);
    events->AddEventHandler<HardPurchaseFinished>(this, &Self::OnFinished);
    events->AddEventHandler<HardPurchaseFailure>(this, &Self::OnFailed);
    events->AddEventHandler<PurchaseFailureEvent>(this, &Self::OnStoreFailed);
    events->AddEventHandler<PurchasePendingEvent>(this, &Self::OnStoreWaits);
    events->AddEventHandler<UninitializedStorePurchaseEvent>(this, &Self::OnStoreMissing);
    // These three events only mark moments when the screen may have become free.
    // ShowRecordedRewards checks for itself whether it is, so calling it too often does no harm.
    events->AddEventHandler<PopupSequenceComplete>(this, &Self::ShowRecordedRewards);
    events->AddEventHandler<WaitForInput>(this, &Self::ShowRecordedRewards);
    events->AddEventHandler<PopupClosedEvent>(this, &Self::ShowRecordedRewardsSoon);
}

// --- Pending purchases ---

std::vector<TBPurchaseRewardFulfiller::PendingContext>::iterator
TBPurchaseRewardFulfiller::Find(const IPurchaseContextWithItem *context) {
    return std::ranges::find_if(pendingContexts, [&](const PendingContext &each) { return each.context == context; });
}

void TBPurchaseRewardFulfiller::OnStarted(HardPurchaseStarted &event) {
    // A Ref is null once its object has been destroyed. Such entries have nobody left to tell, so
    // they are dropped without OnComplete.
    std::erase_if(pendingContexts, [](const PendingContext &each) { return !each.context; });
    // Ignores an event without a context, and one that comes again at a second tap.
    if (!event.Context || Find(event.Context) != pendingContexts.end())
        return;
    // An item of another type gets an empty SKU, so a store event that names a SKU doesn't end its
    // purchase.
    const auto item = std::dynamic_pointer_cast<HardStoreItem>(event.Context->Item());
    pendingContexts.push_back(
        {KeptContext(event.Context), event.Context->ProductId(), item ? item->storekitSku : std::string()});
}

void TBPurchaseRewardFulfiller::OnFinished(HardPurchaseFinished &event) {
    const auto pending = event.Context ? Find(event.Context) : pendingContexts.end();
    if (pending == pendingContexts.end())
        return;
    // Copied first, since erase makes the iterator invalid. The entry goes before OnComplete is
    // called: the callback may start another purchase, which changes the vector, and a repeated
    // event then finds nothing to complete twice.
    const Ref<IPurchaseContextWithItem> context = pending->context;
    pendingContexts.erase(pending);
    context->OnComplete(true);
    // OnComplete may have destroyed the context, and further handlers still get the event: they see null then.
    event.Context = context.Get();
}

void TBPurchaseRewardFulfiller::OnFailed(HardPurchaseFailure &event) {
    // A context that isn't pending has already ended or was never started here, so its failure is
    // ignored.
    if (const auto pending = event.Context ? Find(event.Context) : pendingContexts.end();
        pending != pendingContexts.end())
        End(pending);
}

void TBPurchaseRewardFulfiller::OnStoreFailed(PurchaseFailureEvent &event) { EndBySku(event.productSku); }
void TBPurchaseRewardFulfiller::OnStoreWaits(PurchasePendingEvent &event) { EndBySku(event.productSku); }

void TBPurchaseRewardFulfiller::EndBySku(const std::string &sku) {
    // OnStarted appends, so the last entry is the latest purchase. If nothing is pending, the call
    // below finds nothing to end either.
    if (sku.empty() && !pendingContexts.empty())
        return End(std::prev(pendingContexts.end()));
    EndOthers(sku, nullptr);
}

// Ends the other contexts that wait for this product. The store sells only one of it at a time, so their purchases
// would never arrive.
void TBPurchaseRewardFulfiller::EndOthers(const std::string &sku, const IPurchaseContextWithItem *context) {
    // Runs backwards because End erases the entry: only entries that were already checked move.
    // With matches at 0 and 2 of three entries, 2 goes first and 0 is still in its place.
    // OnComplete can't disturb the loop, as End puts it off to the end of the frame.
    for (size_t index = pendingContexts.size(); index-- > 0;) {
        if (pendingContexts[index].sku == sku && pendingContexts[index].context != context)
            End(pendingContexts.begin() + ptrdiff_t(index));
    }
}

// Removes the context, and tells it of the failure once the player has read the message about it.
void TBPurchaseRewardFulfiller::End(std::vector<PendingContext>::iterator pending) {
    const Ref<IPurchaseContextWithItem> context = pending->context;
    pendingContexts.erase(pending);
    // Runs later, perhaps many frames later, so it checks that the context still exists.
    const auto tell = [context] {
        if (context)
            context->OnComplete(false);
    };
    // Other handlers of the same event may open the message about the failure after this one has
    // run. At the end of the frame that popup is current and can be recognised by its type; with
    // any other popup, or none, the context is told at once.
    Services::Async()->AtEndOfFrame([tell] {
        const std::shared_ptr<PopupConfig> popup = Services::Popup()->CurrentPopupConfig();
        if (popup && popup->type == CanvasViewType::BASIC_MESSAGE)
            Services::Event()->OnNextDispatch<PopupClosedEvent>(tell);
        else
            tell();
    });
}

// --- Granting ---

// Compares rewards, since all offers of the same price may share one product of the store.
static bool HasRewards(const IPurchasableItem *item, const RewardModels &rewards) {
    // Order and length count too: two equal rewards in a different order don't match. A missing
    // item is treated as one without rewards, so it fits only an empty list.
    return std::ranges::equal(item ? item->Rewards : RewardModels(), rewards,
                              [](const RewardModel &own, const RewardModel &other) {
                                  return own.Key == other.Key && own.Quantity == other.Quantity;
                              });
}

std::shared_ptr<StorekitGrantedItems>
TBPurchaseRewardFulfiller::FulfillPurchase(const std::shared_ptr<StoreItem> &item) {
    // SKU, product and rewards must all agree, as the SKU alone may stand for several offers. The
    // context found stays pending here; OnFinished removes it and completes it.
    const auto pending = std::ranges::find_if(pendingContexts, [&](const PendingContext &each) {
        return each.context && each.sku == item->Sku && each.productId == item->ProductId &&
               HasRewards(each.context->Item().get(), item->Rewards);
    });
    // Held as a Ref, not as the iterator, because EndOthers may erase entries and so invalidate
    // iterators into the vector.
    const Ref<IPurchaseContextWithItem> kept = pending != pendingContexts.end() ? pending->context : nullptr;
    EndOthers(item->Sku, kept.Get());
    if (kept) {
        IPurchaseContextWithItem &context = *kept;
        // Copied before granting, since GrantRewards gets the context by mutable reference and may
        // change what it holds.
        const RewardModels rewards = context.Item() ? context.Item()->Rewards : RewardModels();
        if (ServiceRef<IPurchaseService>()->GrantRewards(context))
            return RecordOf(rewards);
    }
    return GrantRecorded(item);
}

std::shared_ptr<StorekitGrantedItems> TBPurchaseRewardFulfiller::GrantRecorded(const std::shared_ptr<StoreItem> &item) {
    // Collect marks the player as a payer too, but it runs only if the catalogue lists the
    // product. Setting it here covers items that are no longer sold.
    user.SetHasPaid(DateTimeUtil::GetUnixTime());
    const auto context = std::make_shared<LatePurchaseContext>(item, PurchaseNote::Of(item.get()));
    recordedPurchases.push_back(context);
    PurchaseDisplay::Grant(item->Rewards, *context);
    // Tells open screens that a purchase was paid which no context was waiting for, such as a sale
    // whose purchase had been pending.
    UnawaitedItemGranted event;
    event.Item = item;
    event.Source = context.get();
    Services::Event()->Dispatch(event);
    const ServiceRef<IStoreItemProvider> catalogue;
    std::shared_ptr<HardStoreItem> listed;
    // Statistics need the price, which comes from the catalogue's item. The rewards counted are
    // those that were really granted, not the ones listed there now.
    if (catalogue->TryGetItem(item->ProductId, listed))
        PurchaseStatistics::Collect(*listed, item->Rewards, nullptr);
    ShowRecordedRewardsSoon();
    return RecordOf(item->Rewards);
}

void TBPurchaseRewardFulfiller::ShowRecordedRewardsSoon() {
    Services::Async()->OnNextFrame(Delegate(this, &TBPurchaseRewardFulfiller::ShowRecordedRewards));
}

// Whether rewards may be shown now: they interrupt neither a level nor a sequence of popups.
static bool MayShowPurchases() {
    // The open store is the one popup over which rewards may appear, and not while it is hiding.
    if (const AbstractPopup *popup = Services::Popup()->CurrentPopup())
        return popup->Config()->type == CanvasViewType::STORE && !popup->Hiding();
    // With no current popup, the game must be waiting for input, and the popup service must not be
    // showing anything.
    const ServiceRef<IGameController> game;
    return game && !Services::Popup()->Showing() && game->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE);
}

// Shows one purchase at a time: each popup that closes calls this again.
void TBPurchaseRewardFulfiller::ShowRecordedRewards() {
    const ServiceRef<IRewardFlowManager> flow;
    if (recordedPurchases.empty() || !flow || !MayShowPurchases())
        return;
    // The purchase shown stays in the list, and is passed over once the flow has no rewards left
    // for it. With two purchases, the first calls show one each; when neither has rewards left,
    // the next call shows the last one again and empties the list.
    const auto next =
        std::ranges::find_if(recordedPurchases, [&](const auto &each) { return flow->HasRewards({each.get()}); });
    // If no purchase has rewards left, the last one is shown all the same: ShowRewards also shows the clothes that were
    // bought for pets.
    const std::shared_ptr<LatePurchaseContext> shown =
        next == recordedPurchases.end() ? recordedPurchases.back() : *next;
    if (next == recordedPurchases.end())
        recordedPurchases.clear();
    PurchaseDisplay::ShowRewards(*shown, {});
}

// Makes this class the IPurchaseFulfiller, built from the two services that its constructor takes.
void TBPurchaseRewardFulfiller::Describe(TypeDescription<TBPurchaseRewardFulfiller> type) {
    type.Interface<IPurchaseFulfiller>().Constructor<IUserStateService &, IRewardService &>();
}
DESCRIBED_TYPE(TBPurchaseRewardFulfiller, "Tarrowby.TBPurchaseRewardFulfiller")

}
