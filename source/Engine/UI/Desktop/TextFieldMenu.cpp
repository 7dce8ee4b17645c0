/*
 * Opens a context menu when the user right-clicks an interactable text field. The field gets the
 * focus first, then each entry is enabled according to its selection, content type and read-only
 * state, and calls the field's own method when chosen.
 */
#include "Engine/UI/Desktop/TextFieldMenu.h"

#include "Engine/UI/Desktop/ContextMenu.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Device/Device.h"

namespace Norvex {

void TextFieldMenu::Describe(TypeDescription<TextFieldMenu> type) { type.Base<Component>(); }
DESCRIBED_TYPE(TextFieldMenu, "Norvex.TextFieldMenu")

void TextFieldMenu::OnPointerClick(PointerEvent &event) {
    TextField *field = GetComponent<TextField>();
    if (event.button != PointerButton::Right || !field || !field->IsInteractable())
        return;
    if (!field->IsFocused())
        field->Activate();
    MenuItem cut{"Cut", Delegate(field, &TextField::Cut)};
    MenuItem copy{"Copy", Delegate(field, &TextField::Copy)};
    MenuItem paste{"Paste", Delegate(field, &TextField::Paste)};
    const MenuItem all{"Select all", Delegate(field, &TextField::SelectAll)};
    cut.shortcut = "Ctrl+X";
    copy.shortcut = "Ctrl+C";
    paste.shortcut = "Ctrl+V";
    // Passwords can't be copied out of the field. Cutting also changes the text, so it needs both
    // a permitted copy and a writable field.
    const bool mayCopy = field->HasSelection() && field->ContentType() != TextFieldContent::Password;
    cut.isEnabled = mayCopy && !field->IsReadOnly();
    copy.isEnabled = mayCopy;
    paste.isEnabled = !field->IsReadOnly() && !Device::Clipboard().empty();
    ContextMenu::Open({cut, copy, paste, MenuItem::Separator(), all}, *this, event.position);
}

}
