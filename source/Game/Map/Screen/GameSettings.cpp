/*
 * Scrolls the settings list to its top when the popup is set up, and opens the two legal texts
 * outside the popup through the device.
 */
#include "Game/Map/Screen/GameSettings.h"

#include "Game/UI/Text/TextLinkHandlers.h"

#include "Foundation/Describe.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {

using namespace Norvex;

bool GameSettingsPopup::Setup() {
    // Vertical positions run from 0 at the bottom to 1 at the top. A popup without a scroller is
    // still set up successfully.
    if (settingsScroller)
        settingsScroller->SetNormalizedPosition(RectTransform::Axis::Vertical, 1);
    return true;
}

void GameSettingsPopup::OpenPrivacyPolicy() {
    Device::OpenAddress(PrivacyPolicyAndTermsOfServiceLinks::PrivacyPolicyLink());
}

void GameSettingsPopup::OpenTermsOfService() {
    Device::OpenAddress(PrivacyPolicyAndTermsOfServiceLinks::TermsOfServiceLink());
}

void GameSettingsPopup::Describe(TypeDescription<GameSettingsPopup> type) {
    // The two methods are described along with the field, so that the popup's links can be tied to
    // them.
    type.Base<BasePopup<GenericPopupConfig>>()
        .Fields<&GameSettingsPopup::settingsScroller>()
        .Methods<&GameSettingsPopup::OpenPrivacyPolicy, &GameSettingsPopup::OpenTermsOfService>();
}
DESCRIBED_TYPE(GameSettingsPopup, "Tarrowby.GameSettingsPopup")

}
