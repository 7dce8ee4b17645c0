/*
 * Runs campaigns in two places, one for a popup in the middle of the screen and one for a badge on
 * the map, with at most one campaign in each. CheckTrigger asks for a campaign, and ShowNext goes
 * through its popups until one can be shown. End takes that popup away and calls ShowNext again,
 * until none is left. The owning pointer moves between these functions and the places. Badges also
 * follow the state of the map, and a ticker handles expiry and changes of the screen's size.
 */
#include "Game/Campaigns/CRMManager.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Campaigns/CRMConfig.h"
#include "Game/Campaigns/CRMv3Manager.h"
#include "Game/Events/CampaignEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Flow/Greeting.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/dlc/DLC.h"
#include "GameServices/popup/DLCPopupFactory.h"
#include "GameServices/popup/Popup.h"
#include "GameServices/popup/PopupCanvas.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

using namespace Norvex;

// The largest part of the screen that a popup may fill.
static constexpr double usableShare = 0.95;
static constexpr Color backdropColor{0.12f, 0.06f, 0.055f, 0.4f};

// One running campaign. Its address stays the same while its owning pointer moves, and the popup's
// handlers rely on that.
struct CRMManager::Campaign {
    bool IsBadge() const { return event->type() == MAP_BADGE; }
    // Whether the campaign itself or one of its buttons sells something.
    bool SellsSomething() const {
        const Dictionary data = event->data();
        bool sells = event->type() == "sale" || data.Has("sku");
        // Looks one level down as well: data like {"buy": {"sku": "x"}} sells something although
        // the campaign has no "sku" of its own.
        for (const auto &[button, offer] : data)
            sells |= offer.IsDictionary() && offer.AsDictionary().Has("sku");
        return sells;
    }

    std::shared_ptr<gs::crm::CustomerRelationshipEvent> event;
    Action onComplete;
    // The popup whose turn it is: a campaign can have several, one after the other.
    Ref<gs::popup::Popup> popup;
    // Kept so that Remove can take these two handlers off the popup again.
    Connection clicks;
    Connection failures;
    // Dims the game behind the popup, and keeps taps from it.
    Ref<SceneObject> backdrop;
    // The screen size at the last placing, which FollowScreen compares with the current one.
    Vector2Int placedFor;
    bool isShown = false;
    // What the player wants to buy.
    std::string sku;
};

CRMManager::CRMManager(gs::Client &client) : client(client) {
    const auto events = Services::Event();
    events->AddEventHandler<WaitForInput>(this, &CRMManager::OnWaitForInput);
    events->AddEventHandler<WorldTypeChanged>(this, &CRMManager::OnWorldTypeChanged);
    events->AddEventHandler<PurchaseSuccessEvent>(this, &CRMManager::OnPurchaseSuccess);
    events->AddEventHandler<ScreenOrientationChangeEvent>(this, &CRMManager::FollowScreen);
    client.DLC().DLCFinished.Add(Delegate(this, &CRMManager::OnPicturesFetched));
}

CRMManager::~CRMManager() {
    EndLife();
    // Uses Remove and not End, so no campaign counts as completed, no further popup comes up and
    // no waiting caller is called.
    for (const CampaignPtr *place : {&popup, &badge}) {
        if (*place)
            Remove(**place);
    }
}

// Returns false only if the check itself fails, and then the callback is dropped without a call.
// If there is simply no campaign, the callback runs at once and the result is true.
bool CRMManager::CheckTrigger(const std::string &trigger, Action onCheckComplete) {
    auto campaign = std::make_unique<Campaign>();
    try {
        campaign->event = client.CRM().checkForEvent(trigger);
    } catch (const Error &) {
        return false;
    }
    campaign->onComplete = std::move(onCheckComplete);
    if (campaign->event)
        ShowNext(std::move(campaign));
    else
        campaign->onComplete();
    return true;
}

// Looks for a badge again, since the player may have arrived at the map before the pictures came.
void CRMManager::OnPicturesFetched(const gs::dlc::DLCEventArgs &package) {
    // Another package returns before the exchange and leaves the flag alone. Only the first
    // package with the popups' id gets past this.
    if (package.dlcId != gs::popup::DLCPopupFactory::DLC_ID || std::exchange(areFetched, true))
        return;
    LookForBadge();
    Greeting::GoOnWithCampaigns();
}

void CRMManager::ShowNext(CampaignPtr campaign) {
    while (campaign->event->hasNext()) {
        gs::popup::Popup *next = campaign->event->popup();
        if (!next)
            continue;
        CampaignPtr &place = campaign->IsBadge() ? badge : popup;
        // A popup that finds its place taken is discarded, not queued. So is one without anything
        // to display, or one of a selling campaign if the player is known to be under age.
        if (place || !next->hasDisplayObject() ||
            (campaign->SellsSomething() && IAgeGateService::IsKnownToBeUnderAge())) {
            next->Dispose();
            continue;
        }
        campaign->popup = next;
        // Both handlers refer to the campaign itself. That holds because Remove disconnects them
        // before the campaign goes on to its next popup or is destroyed.
        campaign->clicks = next->onButtonClick.Add(
            {this, [this, &clicked = *campaign](const auto &args) { OnButtonClick(clicked, args.id); }});
        campaign->failures = next->PopupLoadFailed.Add(
            {this, [this, &failed = *campaign](const auto &) { End(&failed == badge.get() ? badge : popup, false); }});
        // From here on `campaign` is empty, and the code must use `place`.
        place = std::move(campaign);
        SecondTicker::Follow({this, &CRMManager::OnSecond});
        if (!place->IsBadge()) {
            Services::Event()->Dispatch<CRMPopUpOpenedEvent>();
            return Show(*place);
        }
        ShowOrHideBadge();
        // Calls back at once: only a popup keeps the caller waiting until it is closed.
        return std::exchange(place->onComplete, {})();
    }
    // Reached when no popup is left or none could be shown. A badge that was placed has given its
    // callback away above, so its caller isn't called a second time.
    campaign->onComplete();
}

// Buys the item or opens the link that the campaign's data names for this button. Without an entry for the button, the
// item or link of the whole campaign is used.
void CRMManager::OnButtonClick(Campaign &campaign, const std::string &buttonId) {
    CampaignPtr &place = &campaign == badge.get() ? badge : popup;
    if (buttonId == "cancel" || buttonId == "close")
        return End(place, false);
    // With {"link": "a", "buy": {"sku": "b"}}, the button "buy" buys b, and other buttons open a.
    const Dictionary own = campaign.event->data(), ofButton = DictionaryAt(own, buttonId);
    const Dictionary data = ofButton ? ofButton : own;
    if (const auto sku = Lenient<std::string>(data, "sku")) {
        // Noted before the purchase starts, because OnPurchaseSuccess finds the campaign by it.
        // The popup stays open until then.
        campaign.sku = *sku;
        return ServiceRef<IStoreService>()->BuySKU(*sku);
    }
    // Read before End, which may destroy the campaign that `campaign` refers to.
    const auto link = Lenient<std::string>(data, "link");
    End(place, true);
    if (link)
        Device::OpenAddress(*link);
}

void CRMManager::OnPurchaseSuccess(PurchaseSuccessEvent &purchase) {
    for (CampaignPtr *place : {&popup, &badge}) {
        // Stops at the first match, so one purchase ends one campaign, and the popup comes before
        // the badge.
        if (*place && purchase.storeItem && !(*place)->sku.empty() && (*place)->sku == purchase.storeItem->Sku)
            return End(*place, true);
    }
}

void CRMManager::End(CampaignPtr &place, bool isCompleted) {
    // The place must be empty before ShowNext runs, or the campaign's next popup would find it
    // taken and be discarded.
    CampaignPtr campaign = std::move(place);
    Remove(*campaign);
    if (!campaign->IsBadge())
        Services::Event()->Dispatch<CRMPopUpClosedEvent>();
    if (isCompleted)
        campaign->event->complete();
    ShowNext(std::move(campaign));
}

// --- Showing campaigns ---

void CRMManager::Show(Campaign &campaign) {
    // Does nothing for a campaign that is already shown, so callers needn't check.
    if (!campaign.popup || std::exchange(campaign.isShown, true))
        return;
    // A badge gets no backdrop, which leaves the map around it open to taps.
    if (!campaign.IsBadge()) {
        campaign.backdrop = SceneObject::New<RectTransform>("Campaign backdrop");
        campaign.backdrop->AddComponent<gs::popup::PopupCanvas>();
        campaign.backdrop->GetComponent<Canvas>()->SetSortingOrder(-1);
        campaign.backdrop->AddComponent<Image>()->SetColor(backdropColor);
    }
    Place(campaign);
    campaign.popup->show();
}

// Keeps the popup, so that Show can bring it back. The backdrop is destroyed and made anew each
// time.
void CRMManager::Hide(Campaign &campaign) {
    if (!std::exchange(campaign.isShown, false))
        return;
    if (campaign.popup)
        campaign.popup->hide();
    if (campaign.backdrop)
        Destroy(campaign.backdrop.Get());
}

void CRMManager::Remove(Campaign &campaign) {
    Hide(campaign);
    // Forgets the item, so that a late purchase doesn't end the popup that follows in the same
    // campaign.
    campaign.sku.clear();
    if (!campaign.popup)
        return;
    campaign.popup->onButtonClick.Remove(campaign.clicks);
    campaign.popup->PopupLoadFailed.Remove(campaign.failures);
    campaign.popup->Dispose();
}

void CRMManager::Place(Campaign &campaign) const {
    const Vector2Int screen = campaign.placedFor = Screen::Size();
    const CRMConfig *config = FindConfig<CRMConfig>();
    gs::popup::Popup &placed = *campaign.popup;
    // Set before measuring, since the popup's size depends on its scale.
    placed.SetScale(config && config->scale > 0 ? config->scale : 1);
    // On a screen of 1000 x 800, a popup of 1250 x 800 has a fit of 0.8. Its scale is multiplied
    // by 0.8 * 0.95 = 0.76, which makes it 950 wide. A popup that fits already is left as it is.
    const double fit = std::min(double(screen.x) / placed.width(), double(screen.y) / placed.height());
    if (fit < 1)
        placed.SetScale(placed.scale() * fit * usableShare);
    if (!campaign.IsBadge()) {
        placed.SetX((screen.x - placed.width()) / 2);
        placed.SetY((screen.y - placed.height()) / 2);
        return;
    }
    const CRMConfig::CRMBadgeLayout layouts = config ? config->mapScreen : CRMConfig::CRMBadgeLayout();
    const CRMConfig::LayoutData &layout = screen.x < screen.y ? layouts.portrait : layouts.landscape;
    // The right edge wins over the left, and below the bottom over the top. On a width of 1000, a
    // badge 200 wide with right = 30 stands at 770. If neither side is set, the position is 0.
    placed.SetX(layout.right >= 0 ? screen.x - layout.right - placed.width() : std::max(0, layout.left));
    placed.SetY(layout.bottom >= 0 ? screen.y - layout.bottom - placed.height() : std::max(0, layout.top));
}

// Places the popup and the badge again if the screen has turned, or its window has another size.
void CRMManager::FollowScreen() {
    for (const CampaignPtr *place : {&popup, &badge}) {
        if (*place && (*place)->isShown && (*place)->placedFor != Screen::Size()) {
            // Show ignores a campaign that is already shown, so it has to be hidden first to be
            // placed again.
            Hide(**place);
            Show(**place);
        }
    }
}

void CRMManager::OnSecond() {
    FollowScreen();
    // A negative time means that the badge doesn't expire. Hidden badges expire too, but popups
    // stay until they are closed. The servers' time is used, so the clock of the device doesn't
    // matter.
    const int64_t end = badge ? badge->event->expireAt() : -1;
    if (end >= 0 && end < ServersTime::Now().UnixMilliseconds())
        End(badge, false);
}

// --- Badge on the map ---

void CRMManager::OnWaitForInput(WaitForInput &input) {
    isMapWaiting = input.EnterState;
    LookForBadge();
}

void CRMManager::LookForBadge() {
    // Asks for a campaign only if there is no badge yet and one could be seen now. Otherwise it
    // just brings the badge in line with the map, which also hides it when the player leaves.
    if (badge || !isMapWaiting || !isOnMainline || !CRMv3Manager::IsEnabled())
        ShowOrHideBadge();
    else
        CheckTrigger(std::string(MAP_READY), {});
}

void CRMManager::OnWorldTypeChanged(WorldTypeChanged &world) {
    isOnMainline = world.Type == 0;
    ShowOrHideBadge();
}

// A hidden badge keeps its campaign and its place, and comes back when the player returns to the
// map.
void CRMManager::ShowOrHideBadge() {
    if (badge && isMapWaiting && isOnMainline)
        Show(*badge);
    else if (badge)
        Hide(*badge);
}

}
