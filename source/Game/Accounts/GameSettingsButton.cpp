/*
 * Opens the settings on a click or on an event that asks for them, and keeps the button's pip
 * current. Bind registers ShouldShowPip as the pip's condition and subscribes to popup and account
 * events, which merely have the controller refresh its state. Unbind takes both back. One popup
 * configuration, typed in the constructor, serves each opening.
 */
#include "Game/Accounts/GameSettingsButton.h"

#include "Game/Accounts/AccountValidators.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/UI/Binding/ConditionalVisibilityController.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// News that may change whether the player should link an account. One handler without arguments
// serves all three, since none of their data is needed.
static std::array<const Type *, 3> NewsOfAccount() {
    return {&Type::Of<LogoutEvent>(), &Type::Of<LoginSuccessEvent>(), &Type::Of<AuthLinkResultEvent>()};
}

GameSettingsButton::GameSettingsButton() { settingsPopupConfig->type = CanvasViewType::SETTINGS; }

void GameSettingsButton::Bind() {
    if (pipController)
        pipController->Register(Delegate(this, &GameSettingsButton::ShouldShowPip));
    // Comes after the registration, so that the pip starts out with the condition in place.
    RefreshNotificationPipState();
    handlers.Add<PopupClosedEvent>(this, &GameSettingsButton::OnPopupClosed);
    handlers.Add<RequestSocialPanelOpenEvent>(this, &GameSettingsButton::OnRequestSocialPanelOpenEvent);
    for (const Type *event : NewsOfAccount())
        handlers.Add(*event, this, &GameSettingsButton::RefreshNotificationPipState);
}

void GameSettingsButton::Unbind() {
    if (pipController)
        pipController->Remove(Delegate(this, &GameSettingsButton::ShouldShowPip));
    handlers.Remove();
}

bool GameSettingsButton::ShouldShowPip() const { return LinkPopupValidator::ShouldPromptSocialConnect(); }

void GameSettingsButton::RefreshNotificationPipState() {
    if (pipController)
        pipController->RefreshState();
}

void GameSettingsButton::OnPopupClosed(PopupClosedEvent &event) {
    // Compares the type, not the pointer, so a settings popup opened from elsewhere counts as
    // well. The event may carry no configuration.
    if (event.PopupConfig && event.PopupConfig->type == CanvasViewType::SETTINGS)
        RefreshNotificationPipState();
}

void GameSettingsButton::OnPointerClick(PointerEvent &) { OpenSettings(); }

// Opens the settings only: the social panel itself opens its other pages.
void GameSettingsButton::OnRequestSocialPanelOpenEvent(RequestSocialPanelOpenEvent &event) {
    if (event.PanelType == SocialPanelType::Settings)
        OpenSettings();
}

void GameSettingsButton::OpenSettings() const {
    // Input can be blocked even in the waiting state, so both are checked. A request that comes at
    // the wrong time is dropped, not kept for later.
    if (!Services::Blockade()->IsBlocked(BlockadeType::Input) &&
        ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
        Services::Popup()->DisplayImmediate(settingsPopupConfig);
}

void GameSettingsButton::Describe(TypeDescription<GameSettingsButton> type) {
    type.Base<AbstractBindableComponent>().Fields<&GameSettingsButton::pipController>();
}
DESCRIBED_TYPE(GameSettingsButton, "Tarrowby.GameSettingsButton")

}
