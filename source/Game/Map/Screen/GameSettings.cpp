#include "Game/Map/Screen/GameSettings.h"

#include "Game/Flow/IGameController.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Text/TextLinkHandlers.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {

using namespace Norvex;

bool GameSettingsPopup::Setup() {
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

void GameSettingsButton::OnPointerClick(PointerEvent &) {
    if (Services::Blockade()->IsBlocked(BlockadeType::Input) ||
        !ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
        return;
    const auto config = std::make_shared<GenericPopupConfig>();
    config->type = CanvasViewType::SETTINGS;
    Services::Popup()->DisplayImmediate(config);
}

void GameSettingsPopup::Describe(TypeDescription<GameSettingsPopup> type) {
    type.Base<BasePopup<GenericPopupConfig>>()
        .Field<&GameSettingsPopup::settingsScroller>("settingsScroller")
        .Method<&GameSettingsPopup::OpenPrivacyPolicy>("OpenPrivacyPolicy")
        .Method<&GameSettingsPopup::OpenTermsOfService>("OpenTermsOfService");
}
void GameSettingsButton::Describe(TypeDescription<GameSettingsButton> type) { type.Base<Component>(); }
DESCRIBED_TYPE(GameSettingsPopup, "Tarrowby.GameSettingsPopup")
DESCRIBED_TYPE(GameSettingsButton, "Tarrowby.GameSettingsButton")

}
