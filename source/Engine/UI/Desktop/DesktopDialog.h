#pragma once

#include "Engine/UI/Desktop/DialogSettings.h"
#include "Hostside/Scene/SceneObject.h"

namespace Hostside {
class Button;
class Image;
class Label;
}

namespace Norvex {

// A window above the others that waits for an answer. While it is visible, nothing behind it can be used.
//
// Templates derive from "ui/desktop/dialogs/Dialog", and add their own parts to its content.
class DesktopDialog : public Component {
public:
    // Raised before the dialog is removed.
    Signal<DesktopDialog> OnDialogClose;

    // Shows a copy of the template on the canvas that the settings name; without a template, a plain message.
    static DesktopDialog *Open(const DialogSettings &settings, const SceneObject *model = nullptr);
    // The number of open dialogs that block everything behind them.
    static int ModalCount();
    static DesktopDialog *Topmost();

    void Show(const DialogSettings &settings);
    bool IsShown() const { return isShown; }

    // An empty text hides its label, and a null sprite hides the icon.
    void SetTitle(const std::string &text);
    void SetMessage(const std::string &text);
    void SetIcon(Sprite *sprite);
    void SetButtons(const std::vector<std::pair<std::string, DialogSettings::Action>> &actions,
                    std::string_view defaultButton);
    // Returns null if there is no such button.
    Button *FindButton(std::string_view label) const;
    void SetKeyMapping(std::map<KeyCode, std::string> mapping) { keyMapping = std::move(mapping); }
    void ShowCloseButton(bool does);

    // Acts like a click on the button, after a text that is being typed has been applied. Returns false if there is no
    // such button, or it is disabled.
    bool Press(std::string_view label);
    // Called by the close button and the escape key: presses the button "Cancel" or, without one, only closes the
    // dialog.
    void Dismiss();
    // Sets a function that is called before the close button or the escape key closes the dialog; false keeps it open.
    // With such a function, pressing escape while typing only ends the input.
    void SetQuestion(DialogSettings::Action mayClose) { question = std::move(mayClose); }
    void Close();
    // Shows the dialog again, if closing it has only hidden it.
    virtual void ShowAgain();

    // The parent of the parts that a template adds to the dialog.
    Transform *Content() const { return content.Get(); }

    static void Describe(TypeDescription<DesktopDialog> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    // Removes the dialog from the screen.
    virtual void Return();
    // A dialog that isn't modal behaves like any panel among others.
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
    // Whether no frame has passed since the dialog was opened. Until then, the caller may still fill in its fields.
    bool isFresh = false;
    bool isModal = true;
    bool wasTyping = false;
    DialogSettings::Action question;
    std::string defaultLabel;
    std::map<KeyCode, std::string> keyMapping;
    // The object that had the keyboard focus before the dialog opened.
    Ref<SceneObject> selectedBefore;
};

}
