/*
 * Grants a campaign's items, either as a gift or through a store purchase. Setup first decides
 * whether the action can be offered: the items must exist and be accepted by the bundle handler, a
 * gift must not have been given already, and a sale also needs a ready store and a valid product.
 * Later requests reach HandleAction as strings, and those a class doesn't know go on to its base
 * class. Setup and the later grant or purchase use the same cached items.
 */
#include "GameServices/crm/v3/actions/BundleActions.h"

#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/crm/v3/CustomerRelationshipManagerV3.h"
#include "GameServices/crm/v3/PersistablePendingPurchase.h"
#include "GameServices/mtx/BundleHandler.h"
#include "GameServices/mtx/StorekitHandler.h"
#include "GameServices/system/SystemServices.h"

namespace gs::crm::v3::actions {

const Dictionary &BaseBundleAction::loadBundleItems() const {
    // Null means "not computed yet". An empty result is not null, so it is cached too.
    if (!bundleItems)
        bundleItems = ComputeBundleItems();
    return bundleItems;
}

Dictionary BaseBundleAction::ComputeBundleItems() const {
    // The full form wins if the data has both.
    if (const auto items = data::Data::Opt<Dictionary>(Data(), "bundleData", nullptr))
        return items;
    const Dictionary items;
    // Brings the short form into the shape of the full one: {"Coins": 50} becomes {"Coins":
    // {"amount": 50}}.
    for (const auto &[key, amount] : data::Data::Get<Dictionary>(Data(), "bundle"))
        items.Set(key, Dictionary{{"amount", amount}});
    return items;
}

void BaseBundleAction::Setup() {
    const Dictionary &items = loadBundleItems();
    if (!items.IsEmpty() && Meta().bundleHandler->IsValid(items))
        BaseAction::Setup();
    else
        SetNotValid();
}

// If the gift was already given, only reports it again: the game ended before the report was saved.
void GiftAction::Setup() {
    if (!Meta().bundleHandler->HasGivenGift(ActionId()))
        return BaseBundleAction::Setup();
    Meta().eventTracker->TrackCompleteEvent(EventId(), GenerateEventReportData(), {});
    Meta().bundleHandler->ForgetGift(ActionId());
    // Not valid, so that the same gift can't be offered and given a second time.
    SetNotValid();
}

void GiftAction::HandleAction(const std::string &action, const OptionalText &target) {
    if (action == "gift") {
        // The flag is set before anything is given, so a second "gift" request does nothing, even
        // if it arrives while the first is still being handled.
        if (std::exchange(hasGiven, true))
            return;
        // The order matters: the handler's record of the gift must last until Complete has
        // returned. If the game ends in between, the next Setup finds the record and reports
        // instead of giving again.
        Meta().bundleHandler->GiveGift(ActionId(), loadBundleItems());
        Complete();
        Meta().bundleHandler->ForgetGift(ActionId());
    } else if (action == "close") {
        CloseDisplay();
        SetCancelled();
    } else {
        BaseBundleAction::HandleAction(action, target);
    }
}

void SaleAction::Setup() {
    if (Meta().storekitHandler->IsReady())
        return FinalizeSetup();
    if (!Meta().storekitHandler->IsWorthWaitingFor())
        return SetNotValid();
    // From here the action stays in Initializing until either the store's signal or the timer
    // below settles it.
    Meta().storekitHandler->OnInitialized.Add({this, &SaleAction::OnStoreKitReady});
    Patience::CallAfter(mtx::StorekitHandler::LongestStart,
                        {this, [this] {
                             // Remove tells whether the handler was still subscribed. If the store
                             // was ready in time, OnStoreKitReady has already unsubscribed, and
                             // the timer changes nothing.
                             if (Meta().storekitHandler->OnInitialized.Remove({this, &SaleAction::OnStoreKitReady}))
                                 SetNotValid();
                         }});
}

void SaleAction::OnStoreKitReady() {
    Meta().storekitHandler->OnInitialized.Remove({this, &SaleAction::OnStoreKitReady});
    FinalizeSetup();
}

void SaleAction::FinalizeSetup() {
    Helper = std::make_shared<SaleActionHelper>(*Meta().assetManager, *Meta().storekitHandler);
    // A missing "sku" and one that the store handler rejects end the same way. The items are only
    // checked after the product.
    const auto sku = data::Data::Opt<OptionalText>(Data(), "sku", {});
    if (sku && Meta().storekitHandler->IsValid(*sku))
        BaseBundleAction::Setup();
    else
        SetNotValid();
}

void SaleAction::Display() {
    // A sale without an end time gets no timer and stays open until a button or the store ends it.
    BaseBundleAction::Display();
    if (EndTs())
        FollowTime();
}

void SaleAction::CloseDisplay() {
    // Stops the pending check, so that CloseAtEnd doesn't run for a display that is already
    // closed.
    stopFollowing();
    BaseBundleAction::CloseDisplay();
}

void SaleAction::FollowTime() {
    // Plans a single check; CloseAtEnd plans the next one. The stop function is replaced each
    // time, so it belongs to the latest check.
    stopFollowing = Meta().system->DelayedExecution(1000, {this, &SaleAction::CloseAtEnd});
}

// Closes the sale once its time is over. A purchase in progress still grants its items.
void SaleAction::CloseAtEnd() {
    // EndTs has a value here, since Display starts the checks only in that case. With 2500 ms left
    // another check is planned; with 0 or less the sale closes.
    if (MillisecondsLeft(*EndTs()) > 0)
        return FollowTime();
    CloseDisplay();
    SetCancelled();
}

void SaleAction::HandleAction(const std::string &action, const OptionalText &target) {
    if (action == "purchase") {
        // Only starts the order. The action isn't completed here, because the store's answer is
        // still to come.
        StartPurchase();
    } else if (action == "close") {
        CloseDisplay();
        SetCancelled();
    } else {
        BaseBundleAction::HandleAction(action, target);
    }
}

void SaleAction::StartPurchase() {
    // Event "e7" and action "a3" give "e7_a3", so repeated attempts at the same sale share one id.
    const std::string purchaseId = EventId() + "_" + ActionId();
    const auto sku = data::Data::Get<std::string>(Data(), "sku");
    Record("purchaseStarted", {{"purchaseId", purchaseId}, {"sku", sku}});
    const auto purchase = std::make_shared<PersistablePendingPurchase>(
        purchaseId, sku, loadBundleItems(), Now(),
        std::static_pointer_cast<InternalCustomerRelationshipAction>(shared_from_this()), *Meta().manager,
        *Meta().system);
    // The manager must know the purchase before the store is asked, so that it is already
    // registered whenever the answer comes.
    Meta().manager->addPendingPurchase(purchase);
    Meta().storekitHandler->StartPurchase(purchase);
}

void CustomAction::Describe(TypeDescription<CustomAction> type) { type.Base<BaseAction>(); }
DESCRIBED_TYPE(CustomAction, "gs.crm.v3.actions.CustomAction")
void MissingAction::Describe(TypeDescription<MissingAction> type) { type.Base<BaseCustomerRelationshipAction>(); }
DESCRIBED_TYPE(MissingAction, "gs.crm.v3.actions.MissingAction")
void BaseBundleAction::Describe(TypeDescription<BaseBundleAction> type) { type.Base<BaseAction>(); }
DESCRIBED_TYPE(BaseBundleAction, "gs.crm.v3.actions.BaseBundleAction")
void GiftAction::Describe(TypeDescription<GiftAction> type) { type.Base<BaseBundleAction>(); }
DESCRIBED_TYPE(GiftAction, "gs.crm.v3.actions.GiftAction")
void SaleAction::Describe(TypeDescription<SaleAction> type) { type.Base<BaseBundleAction>(); }
DESCRIBED_TYPE(SaleAction, "gs.crm.v3.actions.SaleAction")

}
