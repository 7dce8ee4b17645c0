#include "Game/Accounts/IAgeGateService.h"
#include "Game/Campaigns/CRMv3ActionStrategy.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/Greeting.h"
#include "Game/Map/Badges/BindableMapBadge.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/CampaignPurchaseEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "GameServices/crm/v3/PendingPurchase.h"
#include "GameServices/crm/v3/actions/MapBadgeAction.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using gs::crm::v3::actions::MapBadgeAction;
using Norvex::Services;

// A place among the badges in which campaigns show one of their own, with the sale, gift or link behind it.
class CRMMapBadgeContainer final : public BindableMapBadge {
public:
    static constexpr std::string_view TRIGGER = "map_ready";

    void Bind() override;
    void Unbind() override {}
    void Activate() override {}
    void Deactivate() override {}

    static void Describe(TypeDescription<CRMMapBadgeContainer> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    using Actions = ICRMv3Manager::Actions;

    void OnMapAtRest();
    void OnSecond();
    void OnPlayerIdChanged();
    bool IsWaiting() const;
    bool HasEnded() const;
    void OnSuccess(const Actions &actions);
    void OnFailure(const gs::APIError &) { processing = false; }
    void ShowAction();
    void OnActionOver();
    void OnLinkedActionClosed(const gs::crm::v3::actions::OnClosedEventArgs &);
    void OnSold(Norvex::CampaignPurchaseCompletedEvent &event);

    Ref<LayoutElement> layoutElement;

    std::shared_ptr<MapBadgeAction> currentMapBadgeAction;
    bool processing = false;
    // Whether this component has seen the map ready for input.
    bool isInitialized = false;
};

void CRMMapBadgeContainer::OnCreated() {
    BindableMapBadge::OnCreated();
    layoutElement->SetIgnoresLayout(true);
    Services::Event()->OnNextDispatch<WaitForInput>(this, &CRMMapBadgeContainer::OnMapAtRest);
    Services::Event()->AddEventHandler<PlayerIdChanged>(this, &CRMMapBadgeContainer::OnPlayerIdChanged);
    Services::Event()->AddEventHandler<Norvex::CampaignPurchaseCompletedEvent>(this, &CRMMapBadgeContainer::OnSold);
    Norvex::SecondTicker::Follow({this, &CRMMapBadgeContainer::OnSecond});
}

void CRMMapBadgeContainer::OnDestroyed() {
    if (currentMapBadgeAction)
        currentMapBadgeAction->Dispose();
    BindableMapBadge::OnDestroyed();
}

void CRMMapBadgeContainer::OnMapAtRest() {
    isInitialized = true;
    Bind();
}

void CRMMapBadgeContainer::OnSecond() {
    if (HasEnded())
        Bind();
}

// Takes away the former player's badge, which makes room for one of the new player's.
void CRMMapBadgeContainer::OnPlayerIdChanged() {
    if (IsWaiting())
        std::shared_ptr(currentMapBadgeAction)->Cancel();
}

// Whether there is a badge that hasn't opened its sale, gift or link yet.
bool CRMMapBadgeContainer::IsWaiting() const {
    return currentMapBadgeAction &&
           currentMapBadgeAction->MapBadgeState() == MapBadgeAction::MapBadgeLifecycleState::MapBadgeDisplay;
}

bool CRMMapBadgeContainer::HasEnded() const {
    const auto shown = currentMapBadgeAction;
    return IsWaiting() && shown->EndTs() && *shown->EndTs() <= Norvex::DateTimeUtil::GetUnixTimeInMilliseconds();
}

void CRMMapBadgeContainer::Bind() {
    // Takes the badge away if its time is over, which makes room for another one.
    if (HasEnded())
        return std::shared_ptr(currentMapBadgeAction)->Cancel();
    const Norvex::ServiceRef<ICRMv3Manager> campaigns;
    if (!isInitialized || processing || currentMapBadgeAction || !campaigns)
        return;
    processing = true;
    campaigns->CheckTrigger(std::string(TRIGGER), Delegate(this, &CRMMapBadgeContainer::OnSuccess),
                            Delegate(this, &CRMMapBadgeContainer::OnFailure));
}

// Takes the badge away when its sale has been paid. The payment may be for an earlier offer of the sale, even from
// before a restart.
void CRMMapBadgeContainer::OnSold(Norvex::CampaignPurchaseCompletedEvent &event) {
    const auto shown = currentMapBadgeAction;
    const auto sale = shown ? shown->LinkedAction() : nullptr;
    // Cancels the badge only if an earlier offer of the sale was paid. If the shown one was paid, it ends by itself.
    if (sale && sale->ActionId() == event.purchase->ActionId() && sale->EventId() != event.purchase->EventId())
        shown->Cancel();
}

void CRMMapBadgeContainer::OnSuccess(const Actions &actions) {
    for (const auto &action : actions) {
        const auto badge = currentMapBadgeAction ? nullptr : std::dynamic_pointer_cast<MapBadgeAction>(action);
        if (badge && !(SellsSomething(*badge) && IAgeGateService::IsKnownToBeUnderAge()))
            currentMapBadgeAction = badge;
        else
            action->Dispose();
    }
    const bool hasBadge = currentMapBadgeAction && currentMapBadgeAction->HasDisplay();
    layoutElement->SetIgnoresLayout(!hasBadge);
    if (hasBadge)
        ShowAction();
    else if (const auto unseen = std::exchange(currentMapBadgeAction, nullptr))
        unseen->Dispose();
    processing = false;
}

// Shows the badge, which starts the sale, gift or link behind it when tapped.
void CRMMapBadgeContainer::ShowAction() {
    MapBadgeAction &action = *currentMapBadgeAction;
    const Action over(this, &CRMMapBadgeContainer::OnActionOver);
    action.OnLoadError.Add(over);
    action.OnNotValid.Add(over);
    action.OnCompleted.Add(over);
    action.OnCancelled.Add(over);
    action.OnLinkedActionClosed.Add(Delegate(this, &CRMMapBadgeContainer::OnLinkedActionClosed));
    action.MayStartLinkedAction = &Greeting::MayAnswer;
    action.AttachTo(*Host());
    action.Start();
    for (int i = 0; i < GetTransform()->ChildCount(); ++i)
        GetTransform()->Child(i)->SetLocalPosition(Vector3::Zero);
}

// Called when the player has bought what the badge offers, but will pay later. The badge gives up its place, and waits
// for the end of the purchase.
void CRMMapBadgeContainer::OnLinkedActionClosed(const gs::crm::v3::actions::OnClosedEventArgs &) {
    layoutElement->SetIgnoresLayout(true);
    const Action end(this, [badge = std::weak_ptr(currentMapBadgeAction)] {
        if (const auto paid = badge.lock())
            paid->Cancel();
    });
    currentMapBadgeAction->LinkedAction()->OnCompleted.Add(end);
    currentMapBadgeAction->LinkedAction()->OnCancelled.Add(end);
}

void CRMMapBadgeContainer::OnActionOver() {
    const Action over(this, &CRMMapBadgeContainer::OnActionOver);
    if (const auto action = std::exchange(currentMapBadgeAction, nullptr)) {
        action->OnLoadError.Remove(over);
        action->OnNotValid.Remove(over);
        action->OnCompleted.Remove(over);
        action->OnCancelled.Remove(over);
        action->OnLinkedActionClosed.Remove(Delegate(this, &CRMMapBadgeContainer::OnLinkedActionClosed));
    }
    layoutElement->SetIgnoresLayout(true);
    Bind();
}

void CRMMapBadgeContainer::Describe(TypeDescription<CRMMapBadgeContainer> type) {
    type.Base<AbstractBindableComponent>().Interface<IWendalMapBadge>().Fields<&CRMMapBadgeContainer::layoutElement>();
}
DESCRIBED_TYPE(CRMMapBadgeContainer, "Tarrowby.CRMMapBadgeContainer")

}
