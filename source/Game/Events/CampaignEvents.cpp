/*
 * Names the events about campaign popups, template sales and the sale badge.
 */
#include "Game/Events/CampaignEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The two popup events have "Tarrowby.Events." in their names, the others just "Tarrowby.". The
// C++ namespace is the same for all, so take the name from here rather than deriving it from the
// type.
DESCRIBED_TYPE(CRMPopUpOpenedEvent, "Tarrowby.Events.CRMPopUpOpenedEvent")
DESCRIBED_TYPE(CRMPopUpClosedEvent, "Tarrowby.Events.CRMPopUpClosedEvent")
DESCRIBED_TYPE(BaseTemplateSaleActionEvent, "Tarrowby.BaseTemplateSaleActionEvent")
DESCRIBED_TYPE(TemplateSaleActionReceivedEvent, "Tarrowby.TemplateSaleActionReceivedEvent")
DESCRIBED_TYPE(TemplateSaleActionRefreshedEvent, "Tarrowby.TemplateSaleActionRefreshedEvent")
DESCRIBED_TYPE(TemplateSaleActionCompleteEvent, "Tarrowby.TemplateSaleActionCompleteEvent")
DESCRIBED_TYPE(StorefrontChanged, "Tarrowby.StorefrontChanged")
DESCRIBED_TYPE(CRMEndTimeSale, "Tarrowby.CRMEndTimeSale")
DESCRIBED_TYPE(CRMTimeSaleBadgeActivated, "Tarrowby.CRMTimeSaleBadgeActivated")

}
