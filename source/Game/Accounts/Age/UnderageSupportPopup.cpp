/*
 * Decides whether the support popup applies to the player, and copies the address it shows to the
 * clipboard with a short confirmation.
 */
#include "Game/Accounts/Age/UnderageSupportPopup.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/UI/Controls/ScreenOverlays.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {

// The permission for social networks decides about the help desk too: the popup is valid exactly
// while that permission is not granted.
bool UnderageSupportPopupConfig::Valid() const { return !IAgeGateService::IsGranted(AgePermission::SocialNetworks); }

void UnderageSupportPopup::CopyToClipboard() {
    // Taken from the label, so the copied address is the one on screen.
    Device::SetClipboard(url->Text());
    overlayMessage->ShowMessage(Norvex::Services::Translation()->Translate("age_gate_link_copied"));
}

void UnderageSupportPopupConfig::Describe(TypeDescription<UnderageSupportPopupConfig> type) {
    type.Base<PopupConfig>();
}
void UnderageSupportPopup::Describe(TypeDescription<UnderageSupportPopup> type) {
    type.Base<BasePopup>()
        .Fields<&UnderageSupportPopup::url, &UnderageSupportPopup::overlayMessage>()
        .Methods<&UnderageSupportPopup::CopyToClipboard>();
}
DESCRIBED_TYPE(UnderageSupportPopupConfig, "Tarrowby.UnderageSupportPopupConfig")
DESCRIBED_TYPE(UnderageSupportPopup, "Tarrowby.UnderageSupportPopup")

}
