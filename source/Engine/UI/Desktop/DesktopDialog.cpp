/*
 * Runs dialogs from opening to answer. Open copies a template and passes the settings to Show,
 * which fills in texts, buttons and keys. While enabled, a modal dialog stands in a process-wide
 * list, and the last one there darkens the background and gets the keys. An answer goes from a
 * click or Press through OnPressed to Close, which raises OnDialogClose, removes the dialog
 * through Return and gives the keyboard focus back.
 */
#include "Engine/UI/Desktop/DesktopDialog.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void DesktopDialog::Describe(TypeDescription<DesktopDialog> type) {
    type.Base<Component>()
        .Fields<&DesktopDialog::title, &DesktopDialog::message, &DesktopDialog::icon, &DesktopDialog::closeButton,
                &DesktopDialog::content, &DesktopDialog::buttons, &DesktopDialog::buttonTemplate,
                &DesktopDialog::defaultButtonTemplate>()
        .Methods<&DesktopDialog::Dismiss, &DesktopDialog::Close>();
}
DESCRIBED_TYPE(DesktopDialog, "Norvex.DesktopDialog")

// --- Open dialogs ---

// The dialogs that block everything behind them, the topmost last.
static std::vector<Ref<DesktopDialog>> &ModalDialogs() {
    static constinit ProcessWide<std::vector<Ref<DesktopDialog>>> dialogs;
    std::vector<Ref<DesktopDialog>> &shown = dialogs.Get();
    // References to destroyed dialogs compare equal to null. Dropping them at each access lets the
    // callers use back() and the loops without a check of their own.
    std::erase(shown, nullptr);
    return shown;
}

int DesktopDialog::ModalCount() { return int(ModalDialogs().size()); }

DesktopDialog *DesktopDialog::Topmost() { return ModalDialogs().empty() ? nullptr : ModalDialogs().back().Get(); }

DesktopDialog *DesktopDialog::Open(const DialogSettings &settings, const SceneObject *model) {
    Ref<SceneObject> message;
    if (!model)
        message = ContentLoader::Current().Load<SceneObject>("ui/desktop/dialogs/Message");
    Transform *parent = settings.canvas ? settings.canvas->GetTransform() : nullptr;
    SceneObject *copy = Instantiate(model ? model : message.Get(), parent);
    copy->SetActive(true);
    auto *dialog = copy->GetComponent<DesktopDialog>();
    dialog->Show(settings);
    return dialog;
}

// Only the topmost dialog darkens the background.
static void ShowScrims() {
    for (const Ref<DesktopDialog> &dialog : ModalDialogs()) {
        if (Graphic *scrim = dialog->GetComponent<Graphic>())
            scrim->SetTint(dialog == DesktopDialog::Topmost() ? Color::White : Color::Clear);
    }
}

void DesktopDialog::OnEnabled() {
    if (!isModal)
        return;
    ModalDialogs().push_back(this);
    ShowScrims();
}

void DesktopDialog::OnDisabled() {
    // Removes nothing if the dialog wasn't modal. Otherwise the one below may now be the topmost,
    // so the scrims are set anew.
    std::erase(ModalDialogs(), this);
    ShowScrims();
}

void DesktopDialog::SetModal(bool is) {
    // The new value is stored first. An inactive dialog needs no more, since OnEnabled reads it
    // later.
    if (std::exchange(isModal, is) == is || !IsActiveAndEnabled())
        return;
    // Together these work in both directions: the entry is removed, and OnEnabled adds it again
    // only for a modal dialog, which then becomes the topmost.
    OnDisabled();
    OnEnabled();
}

// --- Content ---

void DesktopDialog::Show(const DialogSettings &settings) {
    SetTitle(settings.title);
    SetMessage(settings.message);
    SetIcon(settings.icon.Get());
    SetButtons(settings.actions, settings.focusButton);
    SetKeyMapping(settings.keyboardButtonNameMapping);
    ShowCloseButton(settings.showCloseButton);
    isShown = isFresh = true;
    if (!isModal)
        return;
    GetTransform()->SetAsLastSibling();
    const EventSystem *events = EventSystem::Current();
    // Has to be read before FocusFirst moves the focus; Close returns the focus to this object.
    selectedBefore = events ? events->SelectedObject() : nullptr;
    FocusFirst();
}

static void ShowText(const Ref<Label> &label, const std::string &text) {
    if (!label)
        return;
    label->SetText(text);
    label->Host()->SetActive(!text.empty());
}

void DesktopDialog::SetTitle(const std::string &text) { ShowText(title, text); }

void DesktopDialog::SetMessage(const std::string &text) { ShowText(message, text); }

void DesktopDialog::SetIcon(Sprite *sprite) {
    if (!icon)
        return;
    icon->SetSprite(sprite);
    icon->Host()->SetActive(sprite != nullptr);
}

void DesktopDialog::ShowCloseButton(bool does) {
    if (closeButton)
        closeButton->Host()->SetActive(does);
}

void DesktopDialog::SetButtons(const std::vector<std::pair<std::string, DialogSettings::Action>> &actions,
                               std::string_view defaultButton) {
    // Destroys at once, because the loop waits for the child count to fall, and FindButton must
    // not find a former button.
    while (buttons->ChildCount() > 0)
        DestroyImmediate(buttons->Child(0)->Host());
    buttons->Host()->SetActive(!actions.empty());
    defaultLabel = defaultButton;
    for (const auto &[label, action] : actions) {
        const bool isDefault = label == defaultButton;
        Button *button = Instantiate(isDefault ? defaultButtonTemplate : buttonTemplate, buttons.Get());
        // The name is the key by which FindButton, Press and the key mapping find the button, so
        // two actions with the same label can't be told apart there.
        button->SetName(label);
        if (Label *text = button->GetComponentInChildren<Label>(true))
            text->SetText(label);
        button->Clicked.Add({this, [this, action] { OnPressed(action); }});
    }
}

Button *DesktopDialog::FindButton(std::string_view label) const {
    for (const Transform *child : buttons->Children()) {
        if (child->Name() == label)
            return child->GetComponent<Button>();
    }
    return nullptr;
}

// --- Answers ---

bool DesktopDialog::Press(std::string_view label) {
    Button *button = FindButton(label);
    if (!button || !button->IsInteractable())
        return false;
    if (EventSystem *events = EventSystem::Current())
        events->SetSelectedObject(nullptr);
    button->Click();
    return true;
}

void DesktopDialog::OnPressed(const DialogSettings::Action &action) {
    // The action may destroy this dialog, which empties the reference. A missing action counts as
    // consent, while one that returns false keeps the dialog open.
    const Ref<DesktopDialog> self = this;
    if ((!action || action()) && self)
        Close();
}

void DesktopDialog::Dismiss() {
    // With a question, "Cancel" is not pressed and the question alone decides. Without one, a
    // pressed "Cancel" ends the matter here, even if its action keeps the dialog open.
    if (question || !Press(DialogSettings::BUTTON_CANCEL))
        Leave();
}

void DesktopDialog::Leave() {
    if (!question || question())
        Close();
}

void DesktopDialog::Close() {
    // Makes a second call harmless, such as one from a handler of OnDialogClose.
    if (!std::exchange(isShown, false))
        return;
    // Leaves the keyboard focus alone if the answer has opened another dialog, which has the focus now.
    EventSystem *events = isModal && Topmost() != this ? nullptr : EventSystem::Current();
    if (events)
        events->SetSelectedObject(nullptr);
    const Ref<DesktopDialog> self = this;
    OnDialogClose.Raise();
    if (!self)
        return;
    // Copied, because Return is virtual and the dialog's members shouldn't be needed after it.
    const Ref<SceneObject> before = selectedBefore;
    Return();
    if (events && before && before->IsActiveInHierarchy())
        events->SetSelectedObject(before.Get());
}

void DesktopDialog::ShowAgain() {
    Host()->SetActive(true);
    isShown = true;
}

void DesktopDialog::Return() {
    Host()->SetActive(false);
    Destroy(Host());
}

// --- The keyboard ---

void DesktopDialog::FocusFirst() {
    for (TextField *field : GetComponentsInChildren<TextField>()) {
        if (field->IsInteractable() && !field->IsReadOnly())
            return field->Activate();
    }
    // Without an editable field the default button gets the focus. If that is missing too, the
    // selection is cleared, so that keys no longer reach a widget behind the dialog.
    const Button *button = FindButton(defaultLabel);
    if (EventSystem *events = EventSystem::Current())
        events->SetSelectedObject(button ? button->Host() : nullptr);
}

// In OnLateUpdate, so that widgets within the dialog can use the keys first.
void DesktopDialog::OnLateUpdate() {
    if (std::exchange(isFresh, false)) {
        for (TextField *field : GetComponentsInChildren<TextField>()) {
            if (field->IsFocused())
                field->SelectAll();
        }
    }
    if (isShown && isModal && Topmost() == this && Input::AnyWentDown())
        HandleKeys();
    // Recorded last, so that HandleKeys sees the state of the frame before. A field may already
    // have ended its input on the same escape key.
    wasTyping = TextField::Focused() != nullptr;
}

void DesktopDialog::HandleKeys() {
    if (question && wasTyping && Input::Take(KeyCode::Escape))
        return;
    // A copy, since the answer may replace the mapping or destroy the dialog while the label is
    // still in use.
    const auto mapped = keyMapping;
    for (const auto &[key, label] : mapped) {
        // A key whose button is missing is passed over. A mapped escape key can then still reach
        // the close button below, but a mapped return key no longer presses the default button.
        if (!Input::WentDown(key) || (!label.empty() && !FindButton(label)))
            continue;
        // Taken before the answer runs, so that a dialog opened by it doesn't react to the same
        // key press.
        Input::Take(key);
        if (label.empty())
            Leave();
        else
            Press(label);
        return;
    }
    if (!mapped.contains(KeyCode::Return) && FindButton(defaultLabel) && Input::Take(KeyCode::Return))
        Press(defaultLabel);
    else if (Input::WentDown(KeyCode::Escape) && closeButton && closeButton->Host()->IsActiveSelf()) {
        Input::Take(KeyCode::Escape);
        Dismiss();
    }
}

}
