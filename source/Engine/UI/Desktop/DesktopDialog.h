#pragma once

#include "Engine/UI/Desktop/DialogSettings.h"
#include "Hostside/Scene/SceneObject.h"

namespace Hostside {
class Button;
class Image;
class Label;
}

namespace Norvex {

// A window over the others, which waits for an answer. While it is shown, nothing behind it can be used.
//
// Templates derive from "ui/desktop/dialogs/Dialog", and add what they ask for to its content.
class DesktopDialog : public Component {
public:
    // Before it leaves the screen.
    Signal<DesktopDialog> OnDialogClose;

    // A copy of the template on the canvas that the settings name; without a template, a plain message.
    static DesktopDialog *Open(const DialogSettings &settings, const SceneObject *model = nullptr);
    // How many dialogs hold back everything else.
    static int ModalCount();
    static DesktopDialog *Topmost();

    void Show(const DialogSettings &settings);
    bool IsShown() const { return isShown; }

    // An empty text or none hides its part.
    void SetTitle(const std::string &text);
    void SetMessage(const std::string &text);
    void SetIcon(Sprite *sprite);
    void SetButtons(const std::vector<std::pair<std::string, DialogSettings::Action>> &actions,
                    std::string_view defaultButton);
    // None where there is no such button.
    Button *FindButton(std::string_view label) const;
    void SetKeyMapping(std::map<KeyCode, std::string> mapping) { keyMapping = std::move(mapping); }
    void ShowCloseButton(bool does);

    // Does what a click on the button does, once the text that is being typed has been taken over. False where there is
    // none, or it can't be used.
    bool Press(std::string_view label);
    // What its cross and the escape key do: the same as the button "Cancel", or else it only closes.
    void Dismiss();
    // Asked before they close it. Then the escape key only ends the typing while somebody types.
    void SetQuestion(DialogSettings::Action mayClose) { question = std::move(mayClose); }
    void Close();
    // Brings back one that only hides when it is closed.
    void ShowAgain();

    // What the template's own parts belong to.
    Transform *Content() const { return content.Get(); }

    static void Describe(TypeDescription<DesktopDialog> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    // Leaves the screen.
    virtual void Return();
    // Without this it stands among the rest like any panel.
    void SetModal(bool is);

private:
    void OnLateUpdate() override;
    void HandleKeys();
    void Leave();
    void FocusFirst();
    void OnPressed(const DialogSettings::Action &action);

    Ref<Label> title;
    Ref<Label> message;
    Ref<Image> icon;
    Ref<Button> closeButton;
    Ref<Transform> content;
    Ref<Transform> buttons;
    Ref<Button> buttonTemplate;
    Ref<Button> defaultButtonTemplate;

    bool isShown = false;
    // Whoever has opened it may still fill its fields.
    bool isFresh = false;
    bool isModal = true;
    bool wasTyping = false;
    DialogSettings::Action question;
    std::string defaultLabel;
    std::map<KeyCode, std::string> keyMapping;
    // Who had the keyboard before.
    Ref<SceneObject> selectedBefore;
};

}
