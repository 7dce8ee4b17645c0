/*
 * Runs a visit to the store popup and reports its contents for analytics. Setup registers the
 * event handlers and fills the view controller, Close starts the hiding, and EndVisit undoes the
 * setup. Purchases and closing share one input blockade type, so the popup can't close while a row
 * is buying, and rows take no taps while it closes. Events during the visit may set
 * closesAfterRewards, which takes effect when a reward popup has closed.
 */
#include "Game/Store/Screen/StorePopup.h"

#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Events/StorePopupEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateWatchers.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Store/Screen/StoreViewController.h"

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Opening ---

bool StorePopup::Setup() {
    Config().useOverlay = Config().useSnapshotBackground = true;
    // The popup can be reused from the pool, so the wish of an earlier visit must not carry over.
    closesAfterRewards = false;
    handlers.Add<TargetRewardBoughtEvent>(this, &StorePopup::OnTargetRewardBoughtEvent);
    handlers.Add<SoftPurchaseSuccess>(this, &StorePopup::OnSoftPurchaseSuccess);
    handlers.Add<StoreVideoAdWatched>(this, &StorePopup::OnVideoAdWatched);
    // Activates a popup from the pool first, since the list of an inactive one can't scroll.
    Host()->SetActive(true);
    storeViewController->Initialize(Config().StoreContext());
    return true;
}

void StorePopup::Display() {
    BasePopup::Display();
    storeViewController->RefreshPaymentLinkToggle();
}

void StorePopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    storeViewController->RefreshPaymentLinkVisuals();
    Services::GetLogger<StorePopup>().Debug("[StorePopupInputDebug] Accepting Input! ShowComplete");
    // Close adds this token. Removing it here frees the input if the popup was opened again before
    // the last visit had ended.
    Services::Blockade()->Remove(inputBlockade);
}

// --- Closing ---

void StorePopup::Close() {
    // The blockade is checked before the popup adds its own token below. The other order would
    // make the popup refuse its own closing. A second call during the hiding stops here as well.
    if (!IsOpen() || Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput)))
        return;
    Services::GetLogger<StorePopup>().Debug("[StorePopupInputDebug] Blocking Input! close");
    Services::Blockade()->Add(inputBlockade);
    // A video that ends while the popup is hiding should not ask it to close again. The other
    // handlers stay until EndVisit.
    Services::Event()->RemoveEventHandler<StoreVideoAdWatched>(this, &StorePopup::OnVideoAdWatched);
    BasePopup::Close();
    Services::Event()->Dispatch(StorePopupClose());
}

void StorePopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    Services::GetLogger<StorePopup>().Debug("[StorePopupInputDebug] Accepting Input! HideComplete");
    EndVisit();
}

// Both OnHideComplete and OnPopupClosedEvent lead here, possibly in the same visit, so anything
// added must bear running twice.
void StorePopup::EndVisit() {
    handlers.Remove();
    closesAfterRewards = false;
    storeViewController->Cleanup();
    Services::Blockade()->Remove(inputBlockade);
}

void StorePopup::OnPopupClosedEvent(PopupClosedEvent &event) {
    BasePopup::OnPopupClosedEvent(event);
    if (event.Popup == this) {
        // The popup may have been opened again by now.
        if (!IsOpen())
            EndVisit();
    } else if (closesAfterRewards && dynamic_cast<UnifiedRewardPopupConfig *>(event.PopupConfig.get())) {
        // Cleared first, so another reward popup that closes later doesn't trigger this a second
        // time.
        closesAfterRewards = false;
        Affirmative();
    }
}

void StorePopup::OnTargetRewardBoughtEvent(TargetRewardBoughtEvent &event) {
    // Once set, the flag stays set: an event with true followed by one with false still closes the
    // store.
    closesAfterRewards = closesAfterRewards || event.TargetRewardBought;
}

// Lets the store close if the player came for lack of hearts, and has some now.
void StorePopup::OnSoftPurchaseSuccess() {
    const ServiceRef<GameControllerStateWatcher> flow;
    const Inventory &inventory = *ServiceRef<User>()->GetComponent<Inventory>();
    // The watcher may be null, and then the flag keeps its value. Hearts count only in the
    // SHOW_STORE_STATE_OOH state, so buying them during any other visit leaves the store open.
    closesAfterRewards =
        closesAfterRewards || (flow && flow->CurrentStateName() == GameControllerState::SHOW_STORE_STATE_OOH &&
                               inventory.GetCurrency(Store::Currencies::HEARTS)->Quantity() > 0);
}

// --- For analytics ---

std::string StorePopup::GetStoreType() const {
    // The base class's config is tested first, because analytics may ask while the popup has none.
    // The store type is then empty, as it is without a context.
    const auto context = AbstractPopup::Config() ? Config().StoreContext() : nullptr;
    return context ? context->Store() : "";
}

std::string StorePopup::GetPopupCdDisplayed(std::string_view key) const {
    // A key of "shop" and a store type of "main" give "shop_main". Without a context the result is
    // "shop_", with the underscore kept.
    return std::string(key) + "_" + GetStoreType();
}

Value StorePopup::GetStoreItems() const {
    const List items;
    for (const ListItem &item : storeViewController->ScrollObjectDataList()) {
        // Rows without a product layout to report, those with another kind of data, are left out.
        if (const auto *row = dynamic_cast<const StoreScrollObjectData *>(item.get()))
            items.Add(Dictionary{{"sku", row->StoreProductLayout->storeProductId},
                                 {"uiElement", row->StoreProductLayout->productType}});
    }
    return items;
}

Value StorePopup::GetNotEnoughCoinsPurchaseTargets() const {
    const auto context = AbstractPopup::Config() ? Config().StoreContext() : nullptr;
    const IStoreContext::Reward target = context ? context->TargetReward() : nullptr;
    // Without a context or a target reward the result is an empty Value, not a dictionary with
    // empty entries.
    return target ? Value(Dictionary{{"amount", ToText(target->Quantity)}, {"id", target->Key}}) : Value();
}

void StorePopupConfig::Describe(TypeDescription<StorePopupConfig> type) { type.Base<PopupConfig>(); }
void StorePopup::Describe(TypeDescription<StorePopup> type) {
    type.Base<BasePopup>().Fields<&StorePopup::storeViewController>();
}
DESCRIBED_TYPE(StorePopupConfig, "Tarrowby.StorePopupConfig")
DESCRIBED_TYPE(StorePopup, "Tarrowby.StorePopup")

}
