/*
 * Offers two ways into the next level. One only dispatches a request and leaves the popup to
 * whoever handles the event; the other goes straight to the GameController. Neither keeps any
 * state.
 */
#include "Game/Flow/RequestPlayLevelPopupComponent.h"

#include "Game/Events/MapEvents.h"
#include "Game/Flow/GameController.h"
#include "Game/Player/User.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void RequestPlayLevelPopupComponent::RequestPlayLevelPopup() {
    Norvex::Services::Event()->Dispatch<RequestPreLevelPopup>();
}

// Asks the User for the level at each call, so a button needn't know which one is next.
void RequestPlayLevelPopupComponent::GameControllerPlayLevel() {
    Norvex::ServiceRef<GameController>()->PlayLevel(Norvex::ServiceRef<User>()->UnlockedLevel());
}

void RequestPlayLevelPopupComponent::Describe(TypeDescription<RequestPlayLevelPopupComponent> type) {
    type.Base<Component>()
        .Methods<&RequestPlayLevelPopupComponent::RequestPlayLevelPopup,
                 &RequestPlayLevelPopupComponent::GameControllerPlayLevel>();
}
DESCRIBED_TYPE(RequestPlayLevelPopupComponent, "Tarrowby.UI.Components.RequestPlayLevelPopupComponent")

}
