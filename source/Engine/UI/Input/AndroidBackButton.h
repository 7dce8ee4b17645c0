#pragma once

#include "Engine/UI/Input/InputService.h"
#include "Hostside/Window/KeyCode.h"

// The key to go back: Escape, since phones report their back button as this key, too.
namespace Norvex {

class AbstractPopup;

class AndroidBackButton : public AbstractInputHandler {
public:
    static constexpr KeyCode ANDROID_BACK_BUTTON = KeyCode::Escape;

    bool IsValid() const override { return true; }
    bool CanHandle() override { return true; }
    void Update() override;

    static void Describe(TypeDescription<AndroidBackButton> type);
};

// Runs calls that designers have set, when the player goes back:
//
//     "AndroidBackButtonListener": { "onInput": [{ "target": ".", "call": "AskToQuit" }] }
using AndroidBackButtonListener = AbstractInputListener<AndroidBackButton>;

// Closes its popup when the back button is pressed. Trap: that doesn't work at first, only after another popup has
// closed.
class AndroidBackButtonPopupHandler final : public Target, public IUpdateReceiver {
public:
    // The name in analytics for closing a popup with the back button.
    static constexpr std::string_view ANDROID_BACK_BUTTON_CLOSE = "AndroidBackButtonClose";

    AndroidBackButtonPopupHandler(AbstractPopup &popup, Delegate<bool()> canCloseCallback);

    bool IsValid() const { return CanClose(); }
    bool CanClose() const;

private:
    void OnPopupClosed();
    void OnPopupDisplayed();
    void OnUpdate() override;

    Ref<AbstractPopup> popup;
    Delegate<bool()> canCloseCallback;
};

}
