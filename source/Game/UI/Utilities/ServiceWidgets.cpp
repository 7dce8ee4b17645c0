/*
 * Carries a click on the start button to the action. The header's OnStartButtonPressed leads to
 * OnStartButtonClicked, which reports the click as an event and then calls ExecuteAction.
 */
#include "Game/UI/Utilities/ServiceWidgets.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void ReportStartOf(const ServiceAction &widget) {
    Norvex::OnButtonPressedEvent event;
    event.Context = Type::OfObject(widget).Name();
    Norvex::Services::Event()->Dispatch(event);
}

// The report goes out first, so it is sent even if ExecuteAction returns at once because of a
// running request, or if Run finds nothing to do.
void ServiceActionUIWidget::OnStartButtonClicked() {
    ReportStartOf(*this);
    ExecuteAction();
}

void ServiceUIWidgetBase::Describe(TypeDescription<ServiceUIWidgetBase> type) { type.Base<StatusWidget>(); }
void ServiceActionUIWidget::Describe(TypeDescription<ServiceActionUIWidget> type) {
    type.Base<StartableWidget>().Methods<&ServiceActionUIWidget::OnStartButtonClicked>();
}
DESCRIBED_TYPE(ServiceUIWidgetBase, "Tarrowby.ServiceUIWidgetBase")
DESCRIBED_TYPE(ServiceActionUIWidget, "Tarrowby.ServiceActionUIWidget")

}
