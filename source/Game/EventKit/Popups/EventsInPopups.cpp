#include "Game/EventKit/Popups/EventsInPopups.h"

#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Engine/UI/Screens/IPopupService.h"

namespace Tarrowby {

using namespace Norvex;

// Whether this popup, or one of those that follow it, belongs to the event.
static bool IsOfEvent(std::shared_ptr<PopupConfig> config, std::string_view eventId) {
    for (; config; config = config->Next)
        if (const auto *own = dynamic_cast<const EventPopupConfig *>(config.get()); own && own->ID == eventId)
            return true;
    return false;
}

bool EventsInPopups::Has(std::string_view eventId) {
    const ServiceRef<IPopupService> popups;
    if (!popups)
        return false;
    if (IsOfEvent(popups->CurrentPopupConfig(), eventId) || IsOfEvent(popups->NextPopup(), eventId))
        return true;
    // Below the current popup, others may still be open.
    const ServiceRef<PopupContainer> container;
    const auto open = container ? container->GetComponentsInChildren<AbstractPopup>() : std::vector<AbstractPopup *>();
    return std::ranges::any_of(
        open, [&](const AbstractPopup *popup) { return popup->IsOpen() && IsOfEvent(popup->Config(), eventId); });
}

}
