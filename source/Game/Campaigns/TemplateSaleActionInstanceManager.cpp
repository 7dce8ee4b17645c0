/*
 * Four events drive the state here: a received sale, a completed one, a paid purchase and a change
 * of player. A received sale is checked for its end, then against a timebox that remembers whether
 * its popup was shown. Changes of currentAction go through SetCurrent, which keeps the store
 * items, the tick and the listeners in step with it. The game waits for the callback that comes
 * with a sale, so each path in OnReceived calls it or hands it on.
 */
#include "Game/Campaigns/TemplateSaleActionInstanceManager.h"

#include "Game/Campaigns/TemplateSaleAction.h"
#include "Game/Campaigns/UnaskedOffers.h"
#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/CampaignEvents.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Store/CampaignPurchaseEvents.h"
#include "Engine/Utilities/TimeFormat.h"
#include "GameServices/crm/v3/PersistablePendingPurchase.h"

namespace Tarrowby {

using namespace Norvex;

TemplateSaleActionInstanceManager::TemplateSaleActionInstanceManager() {
    const auto events = Services::Event();
    events->AddEventHandler<TemplateSaleActionReceivedEvent>(this, &TemplateSaleActionInstanceManager::OnReceived);
    events->AddEventHandler<TemplateSaleActionCompleteEvent>(this, &TemplateSaleActionInstanceManager::OnComplete);
    events->AddEventHandler<CampaignPurchaseCompletedEvent>(this, &TemplateSaleActionInstanceManager::OnPurchase);
    events->AddEventHandler<PlayerIdChanged>(this, &TemplateSaleActionInstanceManager::OnPlayerIdChanged);
}

void TemplateSaleActionInstanceManager::OnPurchase(CampaignPurchaseCompletedEvent &event) {
    const auto *purchase = dynamic_cast<const gs::crm::v3::PersistablePendingPurchase *>(event.purchase.get());
    // Counts by the id kept in the purchase, not by currentAction, which may be gone when a
    // payment completes.
    if (purchase && purchase->ActionType() == gs::crm::v3::actions::ActionType::TemplateSale)
        TemplateSaleAction::CountPurchase(purchase->ActionId());
}

bool TemplateSaleActionInstanceManager::TryGetCurrentTemplateSaleAction(
    std::shared_ptr<TemplateSaleAction> &action) const {
    action = currentAction && !currentAction->HasEnded() ? currentAction : nullptr;
    return action != nullptr;
}

// Whether the sale's popup is to be shown: once for each sale, also over restarts, but every day for a sale without an
// end.
static bool IsNews(const TemplateSaleAction &sale) {
    const ServiceRef<ITimeboxService> timeboxes;
    const std::string id = TemplateSaleAction::ProductIdOf(sale.ActionId());
    if (timeboxes->GetEvent(id)->IsActive())
        return false;
    // The timebox outlasts the sale: 90,500 ms left give 90 + 1 = 91 s. Since it is added here, a
    // second call for the same sale returns false.
    timeboxes->AddEvent({id, sale.EndTs() ? sale.GetTimeRemaining() / 1000 + 1 : TimeFormat::DayInSeconds});
    return true;
}

void TemplateSaleActionInstanceManager::OnReceived(TemplateSaleActionReceivedEvent &event) {
    const std::shared_ptr<TemplateSaleAction> sale = event.TemplateSaleAction;
    const Action whenComplete = event.TriggerFlowComplete;
    if (sale->HasEnded())
        return whenComplete();
    const bool isNews = IsNews(*sale);
    // A sale that is no news is taken only if none is current, as after a restart: the badge
    // returns without the popup.
    if (std::shared_ptr<TemplateSaleAction> current; isNews || !TryGetCurrentTemplateSaleAction(current))
        SetCurrent(sale);
    if (!isNews)
        return whenComplete();
    sale->SetTriggerFlowComplete(whenComplete);
    // The result is ignored: the popup opens anyway, and the call only uses up the turn for other
    // offers.
    if (const ServiceRef<UnaskedOffers> offers; offers)
        offers->TakeTurn();
    sale->Show();
}

void TemplateSaleActionInstanceManager::OnComplete(TemplateSaleActionCompleteEvent &event) {
    if (event.TemplateSaleAction == currentAction)
        SetCurrent(nullptr);
}

void TemplateSaleActionInstanceManager::SetCurrent(std::shared_ptr<TemplateSaleAction> action) {
    currentAction = std::move(action);
    // The item is in the store's configuration before the event goes out, so listeners can find it
    // there.
    if (std::shared_ptr<HardStoreItem> item; currentAction && currentAction->TryGetTemplateSaleHardStoreItem(item))
        Services::Config()->Get<StoreConfig>()->AddNewHardStoreItems({*item});
    SecondTicker::Follow({this, &TemplateSaleActionInstanceManager::OnSecond}, currentAction != nullptr);
    TemplateSaleActionRefreshedEvent event;
    event.TemplateSaleAction = currentAction;
    Services::Event()->Dispatch(event);
}

// Drops the sale at its end, and with it the badge and the row in the store.
void TemplateSaleActionInstanceManager::OnSecond() {
    // Not null here, since the tick is followed only while there is a sale.
    if (currentAction->HasEnded())
        SetCurrent(nullptr);
}

}
