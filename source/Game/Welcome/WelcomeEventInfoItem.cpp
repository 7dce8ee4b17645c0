/*
 * Handles a tap on an event's info tile: it announces the start of a flow, begins the event's info
 * flow if there is one, and closes the popup that was open at the tap.
 */
#include "Game/Welcome/WelcomeEventInfoItem.h"

#include "Game/EventKit/Flow/EventInfoUIFlows.h"
#include "Game/Events/LaunchEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"

namespace Tarrowby {

using Norvex::Services;

void WelcomeEventInfoItem::OnPointerClick(PointerEvent &) {
    // Taken before the flow begins, which may change the current popup.
    const Ref<Norvex::AbstractPopup> welcomeScreen = Services::Popup()->CurrentPopup();
    Services::Event()->Dispatch<StartWelcomeScreenUIFlow>();
    if (auto *flow = EventModel() ? EventModel()->GetComponent<DefaultEventInfoUIFlow>() : nullptr) {
        flow->SetEventModel(EventModel());
        flow->Begin([] { Services::Event()->Dispatch<CompleteWelcomeScreenUIFlow>(); });
    }
    if (welcomeScreen)
        welcomeScreen->Close();
}

}
