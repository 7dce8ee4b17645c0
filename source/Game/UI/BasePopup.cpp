#include "Game/UI/BasePopup.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

void PopupBackKey::OnUpdate() {
    if (!Input::WentDown(KeyCode::Escape))
        return;
    const auto popup = GetComponent<Norvex::AbstractPopup>();
    if (popup == Norvex::Services::Popup()->CurrentPopup())
        popup->Close();
}

void PopupBackKey::Describe(TypeDescription<PopupBackKey> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PopupBackKey, "Tarrowby.PopupBackKey")

}
