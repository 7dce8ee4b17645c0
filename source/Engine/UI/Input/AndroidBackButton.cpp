/*
 * Reacts to the back key in two ways. AndroidBackButton is polled as an input handler and notifies
 * its newest listener. AndroidBackButtonPopupHandler serves a single popup and polls the key
 * itself, but only while it is registered for updates, which the popup events on the bus switch on
 * and off.
 */
#include "Engine/UI/Input/AndroidBackButton.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void AndroidBackButton::Update() {
    if (!Input::WentDown(ANDROID_BACK_BUTTON) || Count() == 0 || !CanHandle())
        return;
    // The reference is empty if the listener is gone; the press then has no effect, and no older
    // listener is tried.
    if (IInputListener *last = Listeners().back().Get())
        last->Notify();
}

void AndroidBackButton::Describe(TypeDescription<AndroidBackButton> type) { type.Interface<IInputHandler>(); }
DESCRIBED_TYPE(AndroidBackButton, "Norvex.AndroidBackButton")
DESCRIBED_TYPE(AndroidBackButtonListener, "Norvex.AndroidBackButtonListener")

AndroidBackButtonPopupHandler::AndroidBackButtonPopupHandler(AbstractPopup &popup, Delegate<bool()> canCloseCallback)
    : popup(&popup), canCloseCallback(std::move(canCloseCallback)) {
    Services::Event()->AddEventHandler<PopupClosedEvent>(this, &AndroidBackButtonPopupHandler::OnPopupClosed);
    Services::Event()->AddEventHandler<PopupDisplayedEvent>(this, &AndroidBackButtonPopupHandler::OnPopupDisplayed);
}

void AndroidBackButtonPopupHandler::OnPopupClosed() { Services::Async()->AddUpdateReceiver(*this); }
void AndroidBackButtonPopupHandler::OnPopupDisplayed() { Services::Async()->RemoveUpdateReceiver(*this); }

bool AndroidBackButtonPopupHandler::CanClose() const {
    // The callback comes last, so it is asked only about a popup that is showing and not already
    // hiding.
    return popup && popup->IsShowing() && !popup->Hiding() && canCloseCallback();
}

void AndroidBackButtonPopupHandler::OnUpdate() {
    if (!Input::WentDown(AndroidBackButton::ANDROID_BACK_BUTTON) || !IsValid())
        return;
    // Built from the popup before Close() is called, but dispatched afterwards, so handlers of the
    // click run when closing has already been requested.
    PopupClickEvent click(*popup, ANDROID_BACK_BUTTON_CLOSE);
    popup->Close();
    Services::Event()->Dispatch(click);
}

}
