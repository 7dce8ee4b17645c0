#include "Game/Campaigns/CRMManager.h"

#include "Game/Campaigns/CRMConfig.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Player/LevelProgression.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "GameServices/Client.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/data/Lenient.h"
#include "GameServices/popup/Popup.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

using namespace Norvex;

CRMManager::CRMManager(gs::Client &client) : client(client) {
    const auto events = Services::Event();
    events->AddEventHandler<WaitForInput>(this, &CRMManager::OnWaitForInput);
    events->AddEventHandler<WorldTypeChanged>(this, &CRMManager::OnWorldTypeChanged);
    events->AddEventHandler<PurchaseSuccessEvent>(this, &CRMManager::OnPurchaseSuccess);
}

CRMManager::~CRMManager() { EndLife(); }

bool CRMManager::CheckTrigger(const std::string &trigger, Action onCheckComplete) {
    Event found;
    try {
        found = client.CRM().checkForEvent(trigger);
    } catch (const Error &) {
        return false;
    }
    if (!found || event) {
        onCheckComplete();
        return true;
    }
    event = found;
    onComplete = std::move(onCheckComplete);
    ShowNext();
    return true;
}

void CRMManager::ShowNext() {
    popup = nullptr;
    while (event && event->hasNext()) {
        popup = &*event->popup();
        if (popup && popup->hasDisplayObject())
            break;
        popup = nullptr;
    }
    if (!popup) {
        event = nullptr;
        return std::exchange(onComplete, {})();
    }
    popup->onButtonClick.Add({this, &CRMManager::OnButtonClick});
    ServiceRef<SecondTicker>()->OnSecond.Add(Delegate(this, &CRMManager::FollowScreen));
    if (!IsBadge())
        return ShowPopup();
    // Nobody waits for a badge.
    if (isMapWaiting && isOnMainline)
        ShowPopup();
    std::exchange(onComplete, {})();
}

bool CRMManager::IsBadge() const { return event && event->type() == MAP_BADGE; }

void CRMManager::OnButtonClick(const gs::popup::ButtonClickArgs &args) {
    if (args.id == "cancel" || args.id == "close")
        EndCurrent(false);
    else
        Follow(args.id);
}

// What the button leads to stands in the event's data, or in the entry of that data that is named like the button.
void CRMManager::Follow(const std::string &buttonId) {
    const Dictionary own = event->data(), ofButton = gs::data::DictionaryAt(own, buttonId);
    const Dictionary data = ofButton ? ofButton : own;
    if (const auto sku = gs::data::Lenient<std::string>(data, "sku"))
        return ServiceRef<IStoreService>()->BuySKU(*sku);
    const auto link = gs::data::Lenient<std::string>(data, "link");
    EndCurrent(true);
    if (link)
        Device::OpenAddress(*link);
}

void CRMManager::OnPurchaseSuccess(PurchaseSuccessEvent &purchase) {
    if (event && purchase.storeItem && gs::data::Lenient<std::string>(event->data(), "sku") == purchase.storeItem->Sku)
        EndCurrent(true);
}

void CRMManager::EndCurrent(bool isCompleted) {
    ServiceRef<SecondTicker>()->OnSecond.Remove(Delegate(this, &CRMManager::FollowScreen));
    HidePopup();
    popup->onButtonClick.Remove({this, &CRMManager::OnButtonClick});
    popup->Dispose();
    if (isCompleted)
        event->complete();
    ShowNext();
}

// --- Where it stands ---

void CRMManager::Place() {
    const Vector2Int screen = placedFor = Screen::Size();
    const CRMConfig *config = FindConfig<CRMConfig>();
    popup->SetScale(config && config->scale > 0 ? config->scale : 1);
    if (!IsBadge()) {
        popup->SetX((screen.x - popup->width()) / 2);
        popup->SetY((screen.y - popup->height()) / 2);
        return;
    }
    const CRMConfig::CRMBadgeLayout layouts = config ? config->mapScreen : CRMConfig::CRMBadgeLayout();
    const CRMConfig::LayoutData &layout = screen.x < screen.y ? layouts.portrait : layouts.landscape;
    popup->SetX(layout.right >= 0 ? screen.x - layout.right - popup->width() : std::max(0, layout.left));
    popup->SetY(layout.bottom >= 0 ? screen.y - layout.bottom - popup->height() : std::max(0, layout.top));
}

void CRMManager::ShowPopup() {
    isShown = true;
    Place();
    popup->show();
}

void CRMManager::HidePopup() {
    if (std::exchange(isShown, false))
        popup->hide();
}

// The screen may have turned.
void CRMManager::FollowScreen() {
    if (!isShown || placedFor == Screen::Size())
        return;
    HidePopup();
    ShowPopup();
}

void CRMManager::OnWaitForInput(WaitForInput &input) {
    isMapWaiting = input.EnterState;
    if (!event && isMapWaiting && isOnMainline)
        CheckTrigger(std::string(MAP_READY), {});
    else if (IsBadge() && isMapWaiting != isShown && isOnMainline)
        isMapWaiting ? ShowPopup() : HidePopup();
}

void CRMManager::OnWorldTypeChanged(WorldTypeChanged &world) {
    isOnMainline = world.Type == 0;
    if (IsBadge() && !isOnMainline)
        HidePopup();
}

}
