/*
 * Carries a campaign's sale from its data to the store and the popup, and through to its end.
 * Texts, limits and layouts are read from the action's data on demand, while the number of
 * purchases is kept in the player's OfferData. Show starts the action or displays its popup, the
 * button handlers record the click and then buy or cancel, and Complete closes the popup and
 * releases whoever waits at the trigger. HasEnded decides whether the sale itself is over or can
 * be shown again.
 */
#include "Game/Campaigns/TemplateSaleAction.h"

#include "Game/Campaigns/TemplateSalePopup.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Configuration/Economy/StoreProductLayout.h"
#include "Game/Events/CampaignEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/crm/v3/tracking/TrackingEvent.h"
#include "GameServices/mtx/BundleHandler.h"

namespace Tarrowby {

using namespace Norvex;
using gs::crm::v3::actions::ActionLifecycleState;

std::string TemplateSaleAction::Text(std::string_view part, std::string_view key, std::string_view otherwise) const {
    return Lenient<std::string>(DictionaryAt(Data(), part), key).value_or(std::string(otherwise));
}

std::string TemplateSaleAction::StorekitSku() const { return Lenient<std::string>(Data(), "sku").value_or(""); }

// --- Remaining purchases and time ---

static OfferData::PurchaseStatsEntry PurchasesOf(const std::string &actionId) {
    // The entry is found by the product id derived from the action's id, so the count outlasts any
    // single action object.
    return ServiceRef<User>()->GetComponent<OfferData>()->GetPurchaseStatsEntry(
        TemplateSaleAction::ProductIdOf(actionId));
}

void TemplateSaleAction::CountPurchase(const std::string &actionId) {
    const OfferData::PurchaseStatsEntry purchases = PurchasesOf(actionId);
    purchases.SetPurchaseCount(purchases.PurchaseCount() + 1);
    ServiceRef<User>()->ApplyChanges();
}

int32_t TemplateSaleAction::GetPurchaseCountLimit() const {
    return Lenient<int32_t>(Data(), "purchaseLimit").value_or(0);
}

int32_t TemplateSaleAction::GetPurchaseCountRemaining() const {
    // Never negative: with a limit of 3, one purchase leaves 2, and four leave 0. Without a limit
    // it is 0 as well, so callers have to look at the limit first.
    return std::max(0, GetPurchaseCountLimit() - PurchasesOf(ActionId()).PurchaseCount());
}

// Zero stands both for a sale without an end and for one whose end has passed. HasEnded tells them
// apart by checking EndTs.
int64_t TemplateSaleAction::GetTimeRemaining() const { return EndTs() ? std::max<int64_t>(0, *EndTs() - Now()) : 0; }

bool TemplateSaleAction::HasEnded() const {
    return (EndTs() && GetTimeRemaining() == 0) || (GetPurchaseCountLimit() > 0 && GetPurchaseCountRemaining() == 0);
}

// --- The product ---

bool TemplateSaleAction::TryGetTemplateSaleHardStoreItem(std::shared_ptr<HardStoreItem> &item) const {
    // Takes two lookups: the SKU leads to the store item that is sold, and the product id of that
    // one to the listed item.
    const ServiceRef<IStoreItemProvider> catalogue;
    std::shared_ptr<StoreItem> sold;
    std::shared_ptr<HardStoreItem> listed;
    if (!catalogue || !catalogue->TryGetItem(StorekitSku(), sold) ||
        !catalogue->TryGetItem(sold->ProductId, listed, true))
        return false;
    // The listing then takes on the sale's own product id, and its rewards are replaced by those
    // of the campaign's bundle.
    listed->ProductId = ProductId();
    listed->Rewards.clear();
    for (const auto &[key, entry] : loadBundleItems())
        listed->Rewards.emplace_back(std::string(key), gs::data::Data::Get<int32_t>(entry, "amount"),
                                     DictionaryAt(entry.AsDictionary(), "data"));
    // Assigned only at the end, so the caller's item is unchanged when the result is false.
    item = listed;
    return true;
}

std::shared_ptr<const TemplateSaleStoreProductLayout> TemplateSaleAction::StoreProductLayout() const {
    const Dictionary store = DictionaryAt(Data(), "store");
    if (!store)
        return nullptr;
    const auto layout = std::make_shared<TemplateSaleStoreProductLayout>();
    layout->FromObject(store);
    layout->ActionId = ActionId();
    // Set after FromObject, so that these ids prevail over any in the campaign's data.
    layout->productLayoutId = layout->storeProductId = ProductId();
    return layout;
}

// --- The popup ---

void TemplateSaleAction::Show() {
    // An action that has left the Ready state isn't started a second time; its popup is displayed,
    // provided that no other is showing.
    if (State() == ActionLifecycleState::Ready)
        Start();
    else if (!Services::Popup()->Showing())
        Display();
}

void TemplateSaleAction::Display() {
    const std::shared_ptr<TemplateSalePopupConfig> config = PopupText("template") == "brokenGlass"
                                                                ? std::make_shared<BrokenGlassTemplateSalePopupConfig>()
                                                                : std::make_shared<TemplateSalePopupConfig>();
    // The popup's configuration shares ownership of the action, which thus lives at least as long
    // as the configuration.
    config->TemplateSaleAction = std::static_pointer_cast<TemplateSaleAction>(shared_from_this());
    // The watch begins before the popup is queued. If the popup never gets shown, nobody can close
    // it or buy, so the trigger flow is completed here to let the waiting caller go on.
    popupWatch.Begin(config, {this, [this](bool wasShown) {
                                  if (!wasShown)
                                      FireOnTriggerFlowComplete();
                              }});
    Services::Popup()->SetNextPopup(config);
    Services::Event()->Dispatch<PurchasableUiSeenEvent>();
}

void TemplateSaleAction::CloseDisplay() {
    auto *popup = dynamic_cast<TemplateSalePopup *>(Services::Popup()->CurrentPopup());
    // The current popup may belong to another sale, which has to stay open.
    if (popup && popup->Shows(*this))
        popup->Close();
}

void TemplateSaleAction::OnPurchaseButtonClicked(const std::string &buttonId) {
    Record("click", {{"buttonId", buttonId}});
    // Converts milliseconds to whole seconds: an end at 90500 is stored as 90. A sale without an
    // end stores 0.
    PurchasesOf(ActionId()).SetExpiration(EndTs().value_or(0) / 1000);
    HandleAction("purchase", {});
}

void TemplateSaleAction::OnCancelledButtonClicked(const std::string &buttonId) {
    Record("click", {{"buttonId", buttonId}});
    SetCancelled();
}

void TemplateSaleAction::SetTriggerFlowComplete(Action whenComplete) {
    // Fires before the assignment, which would otherwise discard the earlier callback while
    // somebody still waits for it.
    FireOnTriggerFlowComplete();
    triggerFlowComplete = std::move(whenComplete);
}

// --- Purchases ---

// Ends this showing of the sale. The sale itself goes on until its time is over or its purchase limit is reached, even
// after a cancelled purchase.
void TemplateSaleAction::Complete() {
    // Keeps the action alive to the end of the method, as the calls below may release its other
    // owners.
    const auto self = shared_from_this();
    CloseDisplay();
    FireOnTriggerFlowComplete();
    SetCompleted();
    // With a limit of 2 and time left, the event isn't sent while one purchase is counted, but is
    // sent once both are.
    if (!HasEnded())
        return;
    TemplateSaleActionCompleteEvent event;
    event.TemplateSaleAction = std::static_pointer_cast<TemplateSaleAction>(self);
    Services::Event()->Dispatch(event);
}

void TemplateSaleAction::CompleteAction(gs::crm::v3::tracking::TrackingEvent &trackingEvent) {
    // Only a sale that has ended goes through the base class's completion. Otherwise the response
    // handler is removed from the tracking event, and just the analytics record this showing as
    // completed.
    if (HasEnded())
        return SaleAction::CompleteAction(trackingEvent);
    trackingEvent.RemoveTrackingEventResponseHandler();
    TrackAnalyticsComplete(gs::crm::v3::actions::CompleteState::Completed);
}

void TemplateSaleAction::Describe(TypeDescription<TemplateSaleAction> type) { type.Base<SaleAction>(); }
DESCRIBED_TYPE(TemplateSaleAction, "Tarrowby.TemplateSaleAction")

}
