/*
 * Builds the controls of the developers' menu from prepared pieces of content. Each method puts a
 * copy of a piece under the given root, fetches the components it needs from it and fills them in,
 * so a piece must keep those components when it is changed. Start values are set without a
 * notification, so that building a page doesn't look like input.
 */
#include "Game/UI/AbstractDebugMenuWidget.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/Dropdown.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The name is a path below "ui/kit/", so "text/Body" loads "ui/kit/text/Body". The loaded piece
// serves as the template, and callers get and change only the copy.
static SceneObject &AddPiece(SceneObject &root, std::string_view name) {
    const Ref<SceneObject> piece = ContentLoader::Current().Load<SceneObject>("ui/kit/" + std::string(name));
    return *Instantiate(piece, root.GetTransform());
}

// Pass the returned box as root to the other methods to put controls under its heading.
SceneObject &AbstractDebugMenuWidget::AddChildBox(SceneObject &root, std::string_view title) {
    SceneObject &box = AddPiece(root, "layout/Column");
    AddPiece(box, "text/Heading").GetComponent<Label>()->SetText(title);
    return box;
}

Label &AbstractDebugMenuWidget::AddLabel(SceneObject &root, std::string_view text) {
    Label &label = *AddPiece(root, "text/Body").GetComponent<Label>();
    label.SetText(text);
    return label;
}

// The button itself isn't returned, so its text and handler are fixed here.
void AbstractDebugMenuWidget::AddButton(SceneObject &root, std::string_view text, const Action &clicked) {
    SceneObject &button = AddPiece(root, "buttons/Small");
    button.GetComponentInChildren<Label>()->SetText(text);
    button.GetComponent<Button>()->Clicked.Add(clicked);
}

Toggle &AbstractDebugMenuWidget::AddToggle(SceneObject &root, std::string_view text, bool isOn) {
    Toggle &toggle = *AddPiece(root, "form/Toggle").GetComponent<Toggle>();
    Label &caption = *toggle.GetComponentInChildren<Label>();
    caption.SetText(text);
    caption.SetFontSize(40);
    toggle.SetOnWithoutNotify(isOn);
    return toggle;
}

Dropdown &AbstractDebugMenuWidget::AddDropdown(SceneObject &root, const std::vector<std::string> &entries,
                                               std::string_view chosen) {
    Dropdown &dropdown = *AddPiece(root, "form/Dropdown").GetComponent<Dropdown>();
    // Removes the options that the piece may bring along; otherwise the index below wouldn't match
    // entries.
    dropdown.ClearOptions();
    dropdown.AddOptions(entries);
    const auto place = std::ranges::find(entries, chosen);
    // With the entries "a", "b", "c", choosing "b" gives 1 and an unknown name gives -1. Of equal
    // entries the first is chosen.
    dropdown.SetValueWithoutNotify(place == entries.end() ? -1 : int(place - entries.begin()));
    return dropdown;
}

TextField &AbstractDebugMenuWidget::AddField(SceneObject &root, std::string_view label, std::string_view value) {
    SceneObject &piece = AddPiece(root, "form/TextField");
    Label &caption = *piece.GetTransform()->Find("Caption")->GetComponent<Label>();
    // Switched on here, so the caption shows even if the piece has it turned off.
    caption.Host()->SetActive(true);
    caption.SetText(label);
    TextField &field = *piece.GetComponentInChildren<TextField>();
    field.SetTextWithoutNotify(value);
    field.SetReadOnly(true);
    return field;
}

// Takes the read-only field of AddField and opens it for input.
template <typename Number>
TextField &AbstractDebugMenuWidget::AddNumberField(SceneObject &root, std::string_view label, Number value,
                                                   const Delegate<void(Number)> &changed) {
    TextField &field = AddField(root, label, ToText(value));
    field.SetReadOnly(false);
    // The handler is const, so the last valid text sits behind a pointer where it can be changed.
    // It starts as the text that the field shows.
    field.EditEnded.Add([&field, changed, last = std::make_shared<std::string>(field.Text())](const std::string &text) {
        const std::string typed = text;
        if (typed == *last)
            return;
        // After "5", typing "abc" brings back "5" without a call, "7" is stored and reported as 7,
        // and "5" again does nothing.
        const std::optional<Number> number = TryParse<Number>(typed);
        if (!number)
            return field.SetTextWithoutNotify(*last);
        *last = typed;
        // The new text is already stored, so if this call ends the edit again with the same text,
        // it isn't reported twice.
        changed(*number);
    });
    return field;
}
// The template's body is only in this file, so widgets elsewhere can use just the number types
// listed here. Another type needs its own line.
template TextField &AbstractDebugMenuWidget::AddNumberField(SceneObject &, std::string_view, int32_t,
                                                            const Delegate<void(int32_t)> &);
template TextField &AbstractDebugMenuWidget::AddNumberField(SceneObject &, std::string_view, float,
                                                            const Delegate<void(float)> &);

void AbstractDebugMenuWidget::Describe(TypeDescription<AbstractDebugMenuWidget> type) {
    type.Base<DataAsset>().Abstract();
}
DESCRIBED_TYPE(AbstractDebugMenuWidget, "Tarrowby.AbstractDebugMenuWidget")

}
