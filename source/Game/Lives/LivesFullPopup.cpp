/*
 * Closes the popup and then announces it on the event bus.
 */
#include "Game/Lives/LivesFullPopup.h"

#include "Game/Events/StoreEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void LivesFullPopup::Close() {
    // Without this, a second call while the popup is hiding would send the event again.
    if (!IsOpen() || Hiding())
        return;
    BasePopup::Close();
    Norvex::Services::Event()->Dispatch<LivesFullPopupClosedEvent>();
}

void LivesFullPopup::Describe(TypeDescription<LivesFullPopup> type) { type.Base<BasePopup>(); }
DESCRIBED_TYPE(LivesFullPopup, "Tarrowby.LivesFullPopup")

}
