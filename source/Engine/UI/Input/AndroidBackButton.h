#pragma once

#include "Engine/UI/Input/InputService.h"
#include "Hostside/Window/KeyCode.h"

// The key for going back: Escape, as which phones report their button too.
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

// On a screen:
//
//     "AndroidBackButtonListener": { "onInput": [{ "target": ".", "call": "AskToQuit" }] }
using AndroidBackButtonListener = AbstractInputListener<AndroidBackButton>;

// Closes a popup by the key without the input service. It watches from the close of any popup until the next one is
// displayed.
class AndroidBackButtonPopupHandler final : public Target, public IUpdateReceiver {
public:
    // What the click is reported as.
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
