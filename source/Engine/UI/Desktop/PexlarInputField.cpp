/*
 * Takes the keyboard focus shortly after a field appears and again after its text is submitted,
 * and shows a button for clearing while there is text. Both focus steps are requests, kept in
 * counter and selectAllEndOfFrame, which the next OnUpdate and OnLateUpdate carry out.
 */
#include "Engine/UI/Desktop/PexlarInputField.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void PexlarInputField::Describe(TypeDescription<PexlarInputField> type) {
    type.Base<TextField>().Fields<&PexlarInputField::takesKeyboard>();
}
DESCRIBED_TYPE(PexlarInputField, "Norvex.PexlarInputField")

void PexlarInputField::OnCreated() {
    TextField::OnCreated();
    Submitted.Add(Delegate(this, &PexlarInputField::OnSubmit));
}

void PexlarInputField::OnEnabled() {
    TextField::OnEnabled();
    counter = takesKeyboard ? 1 : 0;
}

void PexlarInputField::OnUpdate() {
    // OnEnabled sets counter to 1, so the first update brings it to 0 and goes on. The request is
    // then used up, even if a dialog keeps the focus.
    if (counter == 0 || --counter > 0 || IsFocused())
        return;
    // While a dialog is open, only its own fields may get the keyboard focus.
    const DesktopDialog *dialog = DesktopDialog::Topmost();
    if (!dialog || GetTransform()->IsChildOf(dialog->GetTransform()))
        Activate();
}

void PexlarInputField::OnUpdateSelected() {
    if (IsFocused() && !IsReadOnly() && Input::WentDown(KeyCode::Escape)) {
        SetText("");
        Deactivate();
    }
    TextField::OnUpdateSelected();
}

void PexlarInputField::OnLateUpdate() {
    TextField::OnLateUpdate();
    // The exchange resets the request, so one submission activates the field once.
    if (!std::exchange(selectAllEndOfFrame, false))
        return;
    SetTextWithoutNotify(Trim(Text(), "\n"));
    Activate();
}

void PexlarInputField::Append(std::string_view input) {
    if (!IsReadOnly())
        SetText(input);
}

void InputFieldHelper::Describe(TypeDescription<InputFieldHelper> type) {
    type.Base<Component>()
        .Fields<&InputFieldHelper::clearButton>()
        .Methods<&InputFieldHelper::ClearTextField, &InputFieldHelper::OnTextValueChanged>();
}
DESCRIBED_TYPE(InputFieldHelper, "Norvex.InputFieldHelper")

void InputFieldHelper::OnCreated() {
    TextField &field = *Ref<TextField>(GetComponent<TextField>());
    field.ValueChanged.Add(Delegate(this, &InputFieldHelper::OnTextValueChanged));
    // ValueChanged reports only later changes, so the button is set here for the text already
    // present.
    OnTextValueChanged(field.Text());
    if (clearButton)
        clearButton->Clicked.Add(Delegate(this, &InputFieldHelper::ClearTextField));
}

// The button is hidden through ValueChanged, not here.
void InputFieldHelper::ClearTextField() { GetComponent<TextField>()->SetText({}); }

void InputFieldHelper::OnTextValueChanged(const std::string &value) {
    if (clearButton)
        clearButton->Host()->SetActive(!value.empty());
}

}
