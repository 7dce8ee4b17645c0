#include "Game/Events/AdEvents.h"
#include "Game/UI/Controls/ScreenOverlays.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// Tells the player, over whatever is open, that he gets no video. This component belongs on the object of the
// OverlayMessageComponent.
class NoVideoMessage final : public Component {
public:
    static void Describe(TypeDescription<NoVideoMessage> type) { type.Base<Component>(); }

protected:
    void OnCreated() override { Services::Event()->AddEventHandler<NoVideoEvent>(this, &NoVideoMessage::Show); }

private:
    void Show() {
        GetComponent<OverlayMessageComponent>()->ShowMessage(
            Services::Translation()->Translate("clubs_operation_failed"));
    }
};
DESCRIBED_TYPE(NoVideoMessage, "Tarrowby.NoVideoMessage")

}
