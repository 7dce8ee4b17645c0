#pragma once

#include "Foundation/Signal.h"
#include "Game/Events/FlowEvent.h"

#include <memory>

namespace gs::crm::v3::actions {
class CustomerRelationshipAction;
}

// The popups and sales of campaigns.
namespace Tarrowby {

class TemplateSaleAction;

struct CRMPopUpOpenedEvent : FlowEvent<CRMPopUpOpenedEvent> {
    gs::crm::v3::actions::CustomerRelationshipAction *Action = nullptr;
};
struct CRMPopUpClosedEvent : FlowEvent<CRMPopUpClosedEvent> {
    gs::crm::v3::actions::CustomerRelationshipAction *Action = nullptr;
};

struct BaseTemplateSaleActionEvent : FlowEvent<BaseTemplateSaleActionEvent> {
    std::shared_ptr<Tarrowby::TemplateSaleAction> TemplateSaleAction;
};
struct TemplateSaleActionReceivedEvent : FlowEvent<TemplateSaleActionReceivedEvent, BaseTemplateSaleActionEvent> {
    // Ends the flow of the campaign's trigger.
    Action TriggerFlowComplete;
};
// Another sale has become the current one.
struct TemplateSaleActionRefreshedEvent : FlowEvent<TemplateSaleActionRefreshedEvent, BaseTemplateSaleActionEvent> {};
struct TemplateSaleActionCompleteEvent : FlowEvent<TemplateSaleActionCompleteEvent, BaseTemplateSaleActionEvent> {};

// The campaigns have said what the store holds, after it was opened with something else.
struct StorefrontChanged : FlowEvent<StorefrontChanged> {};

// A sale has been bought, and the campaigns have no further one for the map's sale badge.
struct CRMEndTimeSale : FlowEvent<CRMEndTimeSale> {};
// The countdown on a sale badge begins.
struct CRMTimeSaleBadgeActivated : FlowEvent<CRMTimeSaleBadgeActivated> {};

}
