/*
 * Picks one of the actions that a trigger has brought, gets it running and passes on the news of
 * its end. Run takes the first action that CanRun accepts and disposes of the others; a template
 * sale is handed on by an event, and another kind of action goes to Start. Either way whenComplete
 * travels along, so that the caller can go on afterwards.
 */
#include "Game/Campaigns/CRMv3ActionStrategy.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Campaigns/TemplateSaleAction.h"
#include "Game/Events/CampaignEvents.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Lenient.h"
#include "GameServices/crm/SupportedOrientationsHelper.h"
#include "GameServices/crm/v3/actions/MapBadgeAction.h"
#include "GameServices/crm/v3/popup/PopupView.h"

namespace Tarrowby {

using namespace Norvex;
using gs::crm::SupportedOrientationsHelper;
using gs::crm::v3::actions::BaseCustomerRelationshipAction;
using gs::crm::v3::actions::CustomerRelationshipAction;
using gs::crm::v3::actions::MapBadgeAction;
using gs::crm::v3::actions::SaleAction;

// Follows a map badge to its linked action: a badge linked to a sale gives true, one without a
// link gives false.
bool SellsSomething(const CustomerRelationshipAction &action) {
    if (const auto *badge = dynamic_cast<const MapBadgeAction *>(&action))
        return badge->LinkedAction() && SellsSomething(*badge->LinkedAction());
    return dynamic_cast<const SaleAction *>(&action) != nullptr;
}

static bool SuitsScreen(const CustomerRelationshipAction &action) {
    // An action of another kind, or one without popup data, has no orientation to respect and
    // counts as suitable.
    const auto *whole = dynamic_cast<const BaseCustomerRelationshipAction *>(&action);
    const Dictionary popup = whole ? DictionaryAt(whole->ActionData(), "popup") : nullptr;
    return !popup || SupportedOrientationsHelper(popup).SupportsCurrentOrientation();
}

void ICRMv3ActionStrategy::DisposeOf(const ICRMv3Manager::Actions &actions) {
    for (const auto &action : actions)
        action->Dispose();
}

bool DefaultCRMv3ActionStrategy::CanRun(const ActionPtr &action) {
    return !dynamic_cast<const MapBadgeAction *>(action.get()) && SuitsScreen(*action) &&
           !(SellsSomething(*action) && IAgeGateService::IsKnownToBeUnderAge());
}

void DefaultCRMv3ActionStrategy::Run(const ICRMv3Manager::Actions &actions, Action whenComplete) {
    ActionPtr chosen;
    // Goes through a copy, so the loop holds even if disposing changes the caller's list. Given a
    // map badge and then two suitable sales, the badge and the second sale are disposed of and the
    // first sale is chosen.
    for (const ActionPtr &action : ICRMv3Manager::Actions(actions)) {
        if (!chosen && CanRun(action))
            chosen = action;
        else
            action->Dispose();
    }
    if (!chosen)
        return whenComplete();
    // A template sale isn't started here. Whoever handles the event gets the sale together with
    // whenComplete.
    if (const auto sale = std::dynamic_pointer_cast<TemplateSaleAction>(chosen)) {
        TemplateSaleActionReceivedEvent event;
        event.TemplateSaleAction = sale;
        event.TriggerFlowComplete = whenComplete;
        Services::Event()->Dispatch(event);
    } else {
        Start(chosen, whenComplete);
    }
}

// Starts the action, and calls whenComplete at the first sign that it is over: its popup may close before the report of
// its end has been answered.
void DefaultCRMv3ActionStrategy::Start(const ActionPtr &action, Action whenComplete) {
    // Shared by the copies of end in the signals below. If the popup closes and OnCompleted
    // follows, the second call finds true and returns, so whenComplete runs once.
    const auto isOver = std::make_shared<bool>(false);
    const Ref<CustomerRelationshipAction> running(action.get(), dynamic_cast<const Target &>(*action));
    const Action end = {this, [=] {
                            if (std::exchange(*isOver, true))
                                return;
                            CRMPopUpClosedEvent event;
                            event.Action = running.Get();
                            Services::Event()->Dispatch(event);
                            whenComplete();
                        }};
    // Added before Start, so that an end which comes during Start isn't missed.
    action->OnCancelled.Add(end);
    action->OnCompleted.Add(end);
    action->OnClosed.Add({this, [end](const gs::crm::v3::actions::OnClosedEventArgs &) { end(); }});
    if (gs::crm::v3::popup::CustomerRelationshipPopup *popup = action->GetPopup())
        popup->OnClose.Add(end);

    // Sent before Start, so that listeners hear of the opening before the closing.
    CRMPopUpOpenedEvent event;
    event.Action = action.get();
    Services::Event()->Dispatch(event);
    action->Start();
}

}
