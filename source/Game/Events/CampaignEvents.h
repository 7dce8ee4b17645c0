#pragma once

#include "Foundation/Signal.h"
#include "Game/Events/FlowEvent.h"

#include <memory>

// The popups and sales of campaigns.
namespace Tarrowby {

class CustomerRelationshipAction;
class TemplateSaleAction;

struct CRMPopUpOpenedEvent : FlowEvent<CRMPopUpOpenedEvent> {
    CustomerRelationshipAction *Action = nullptr;
};
struct CRMPopUpClosedEvent : FlowEvent<CRMPopUpClosedEvent> {
    CustomerRelationshipAction *Action = nullptr;
};

struct BaseTemplateSaleActionEvent : FlowEvent<BaseTemplateSaleActionEvent> {
    std::shared_ptr<Tarrowby::TemplateSaleAction> TemplateSaleAction;
};
struct TemplateSaleActionReceivedEvent : FlowEvent<TemplateSaleActionReceivedEvent, BaseTemplateSaleActionEvent> {
    // Ends the flow of the campaign's trigger.
    Action TriggerFlowComplete;
};
// Another sale is the current one.
struct TemplateSaleActionRefreshedEvent : FlowEvent<TemplateSaleActionRefreshedEvent, BaseTemplateSaleActionEvent> {};
struct TemplateSaleActionCompleteEvent : FlowEvent<TemplateSaleActionCompleteEvent, BaseTemplateSaleActionEvent> {};

}
