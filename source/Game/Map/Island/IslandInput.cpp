/*
 * Checks touches and the wheel in each handler's Update and notifies a single listener, the last
 * in the handler's list. The notice carries no values, so whoever receives it reads the input
 * itself.
 */
#include "Game/Map/Island/IslandInput.h"

#include "Foundation/Describe.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

// Earlier listeners hear nothing as long as a later one is in the list, even if that one is null.
static void NotifyNewestListener(const Norvex::AbstractInputHandler &handler) {
    if (handler.Count() > 0 && handler.Listeners().back())
        handler.Listeners().back()->Notify();
}

void IslandZoomHandler::Update() {
    if (Input::Touches().size() == 2 || Input::ScrollDelta().y != 0)
        NotifyNewestListener(*this);
}

void IslandReleaseHandler::Update() {
    const bool isTouched = !Input::Touches().empty();
    // The exchange stores the new state every frame, so one release is reported once. Going from
    // two fingers to one isn't a release.
    if (std::exchange(wasTouched, isTouched) && !isTouched)
        NotifyNewestListener(*this);
}

void IslandZoomHandler::Describe(TypeDescription<IslandZoomHandler> type) { type.Interface<Norvex::IInputHandler>(); }
void IslandReleaseHandler::Describe(TypeDescription<IslandReleaseHandler> type) {
    type.Interface<Norvex::IInputHandler>();
}
void IslandZoomListener::Describe(TypeDescription<IslandZoomListener> type) {
    type.Base<AbstractInputListener<IslandZoomHandler>>();
}
void IslandReleaseListener::Describe(TypeDescription<IslandReleaseListener> type) {
    type.Base<AbstractInputListener<IslandReleaseHandler>>();
}
DESCRIBED_TYPE(IslandZoomHandler, "Tarrowby.IslandZoomHandler")
DESCRIBED_TYPE(IslandReleaseHandler, "Tarrowby.IslandReleaseHandler")
DESCRIBED_TYPE(IslandZoomListener, "Tarrowby.IslandZoomListener")
DESCRIBED_TYPE(IslandReleaseListener, "Tarrowby.IslandReleaseListener")

}
