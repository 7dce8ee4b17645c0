/*
 * Edits a colour field by text or through a popup with sliders. Typing only previews the colour on
 * the swatch; OnEndEdit and OnMixed store it in the field and report the change. Both compare
 * colours as text, so a colour that reads the same is not stored again.
 */
#include "LevelEditor/Fields/Color/GenericDataColor.h"

#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Fields/Color/ColorPanel.h"

namespace LevelEditor {

void GenericDataColor::OnCreated() {
    input->ValueChanged.Add(Delegate(this, &GenericDataColor::OnTyping));
    button->Clicked.Add(Delegate(this, &GenericDataColor::OpenPanel));
    input->EditEnded.Add(Delegate(this, &GenericDataColor::OnEndEdit));
}

void GenericDataColor::Initialize(const GenericField &newField, Action changedEvent) {
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    input->SetInteractable(newField->Options.Editable);
    ShowValue();
}

void GenericDataColor::ShowValue() {
    const auto *const color = As<Color>(dataField);
    if (!color)
        return;
    // Set without notifying, so that showing a value doesn't count as typing.
    input->SetTextWithoutNotify(ToText(color->Value));
    swatch->SetColor(color->Value);
}

void GenericDataColor::OnTyping(const std::string &text) {
    if (const std::optional<Color> color = Color::TryParse(text))
        swatch->SetColor(*color);
}

void GenericDataColor::OnEndEdit(const std::string &text) {
    auto *const color = As<Color>(dataField);
    const std::optional<Color> typed = Color::TryParse(text);
    // An unchanged text keeps the colour as it is, since colours can be brighter than a text can express.
    if (color && typed && text != ToText(color->Value)) {
        color->Value = *typed;
        InvokeDataChangeEvent();
    }
    // Also runs after a rejected text, which puts the stored colour back into the input and the
    // swatch.
    ShowValue();
}

void GenericDataColor::OpenPanel() {
    const auto *const color = As<Color>(dataField);
    // A field that isn't editable shows its colour but opens no panel.
    if (!color || !color->Options.Editable)
        return;
    const Norvex::DesktopPopup *const popup = Norvex::DesktopPopup::Open(*panelTemplate, *this);
    auto *const panel = popup->Panel().GetComponent<ColorPanel>();
    panel->Show(color->Value);
    // Added after Show, so that filling in the sliders can't reach OnMixed.
    panel->Changed.Add(Delegate(this, &GenericDataColor::OnMixed));
    popup->PlaceBelow(popup->Panel(), *button->GetRectTransform());
}

void GenericDataColor::OnMixed(const Color &mixed) {
    auto *const color = As<Color>(dataField);
    // Mixed colours that differ by less than the text can express are ignored.
    if (!color || ToText(mixed) == ToText(color->Value))
        return;
    color->Value = mixed;
    ShowValue();
    InvokeDataChangeEvent();
}

void GenericDataColor::Describe(TypeDescription<GenericDataColor> type) {
    // Color32 values are edited as Color and converted back when written.
    type.Base<GenericAbstractDataEditor>()
        .Fields<&GenericDataColor::input, &GenericDataColor::swatch, &GenericDataColor::button,
                &GenericDataColor::panelTemplate>()
        .Mark(EditedTypes{EditedType::Of<Color>(), EditedType::Of<Color32, Color>()});
}
DESCRIBED_TYPE(GenericDataColor, "LevelEditor.GenericDataColor")

}
