/*
 * Wraps a WelcomeCanvasView in a popup. The methods that bind, show and hide run the step of
 * BasePopup first and then the same step of the view. Input is blocked through a static weak
 * reference to a token that the popup owns, so other code can block or free it without knowing the
 * popup.
 */
#include "Game/Welcome/WelcomeScreenPopup.h"

#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/Welcome/WelcomeCanvasView.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// Locking the weak reference keeps the token alive until the call to the service is over.
void WelcomeScreenPopup::BlockInput() {
    if (const auto token = BlockadeToken.lock())
        Services::Blockade()->Add(*token);
}

void WelcomeScreenPopup::FreeInput() {
    if (const auto token = BlockadeToken.lock())
        Services::Blockade()->Remove(*token);
}

void WelcomeScreenPopup::OnCreated() {
    BasePopup::OnCreated();
    ownToken = std::make_shared<Norvex::TypedBlockadeToken<GameSpecificBlockadeType>>(
        this, GameSpecificBlockadeType::WelcomePopupInput);
    // From here on, BlockInput and FreeInput act on this popup's token and no longer on that of an
    // earlier popup.
    BlockadeToken = ownToken;
}

bool WelcomeScreenPopup::Setup() {
    // The last screen may have been destroyed while it was open, which left the input blocked.
    FreeInput();
    // Has to stay ahead of the view's Setup, so that listeners can react to the start before the
    // view is filled.
    Services::Event()->Dispatch<WelcomeScreenStartEvent>();
    welcomeCanvasView->Setup();
    return true;
}

void WelcomeScreenPopup::BindComponents() {
    BasePopup::BindComponents();
    welcomeCanvasView->BindComponents();
}

void WelcomeScreenPopup::UnbindComponents() {
    BasePopup::UnbindComponents();
    welcomeCanvasView->UnbindComponents();
}

void WelcomeScreenPopup::ShowView() {
    BasePopup::ShowView();
    welcomeCanvasView->ShowView();
}

void WelcomeScreenPopup::HideView() {
    BasePopup::HideView();
    welcomeCanvasView->HideView();
}

void WelcomeScreenPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    welcomeCanvasView->OnShowComplete();
}

void WelcomeScreenPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    // A listener may have opened the popup again.
    if (IsOpen())
        return;
    // Skipped by the return above if the popup is open again: the view then keeps its content, and
    // a block on the input stays.
    welcomeCanvasView->OnHideComplete();
    welcomeCanvasView->Cleanup();
    FreeInput();
}

void WelcomeScreenPopupConfig::Describe(TypeDescription<WelcomeScreenPopupConfig> type) { type.Base<PopupConfig>(); }
void WelcomeScreenPopup::Describe(TypeDescription<WelcomeScreenPopup> type) {
    type.Base<BasePopup>().Fields<&WelcomeScreenPopup::welcomeCanvasView>();
}
DESCRIBED_TYPE(WelcomeScreenPopupConfig, "Tarrowby.WelcomeScreenPopupConfig")
DESCRIBED_TYPE(WelcomeScreenPopup, "Tarrowby.WelcomeScreenPopup")

}
