#pragma once

#include "Foundation/Signal.h"
#include "Game/Events/FlowEvent.h"

#include <memory>

namespace gs::crm::v3::actions {
class CustomerRelationshipAction;
}

// Events about the popups and sales of campaigns.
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
    // Must be called once the sale has been shown or passed over, so that the game goes on.
    Action TriggerFlowComplete;
};
// Another sale has become the current one.
struct TemplateSaleActionRefreshedEvent : FlowEvent<TemplateSaleActionRefreshedEvent, BaseTemplateSaleActionEvent> {};
struct TemplateSaleActionCompleteEvent : FlowEvent<TemplateSaleActionCompleteEvent, BaseTemplateSaleActionEvent> {};

// The store was opened before the campaigns' new offers had arrived, and must now show them.
struct StorefrontChanged : FlowEvent<StorefrontChanged> {};

// A sale has been bought, and the campaigns have no further one for the map's sale badge.
struct CRMEndTimeSale : FlowEvent<CRMEndTimeSale> {};
// The countdown on a sale badge begins.
struct CRMTimeSaleBadgeActivated : FlowEvent<CRMTimeSaleBadgeActivated> {};

}
