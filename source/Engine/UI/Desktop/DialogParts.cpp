/*
 * Fills and empties the special parts of a dialog: lines of text, input fields with combo boxes,
 * and a container for any template. The input helper listens to the dialog on its own object and
 * takes its combo box handlers back when that closes, so that they don't pile up when the dialog
 * is used again.
 */
#include "Engine/UI/Desktop/DialogParts.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/TextField.h"

namespace Norvex {

void DialogInfoList::Describe(TypeDescription<DialogInfoList> type) {
    type.Base<Component>().Fields<&DialogInfoList::consoleLogger>();
}
DESCRIBED_TYPE(DialogInfoList, "Norvex.DialogInfoList")

void DialogInfoList::Init(const std::vector<std::string> &infoStrings) {
    consoleLogger->Clear();
    for (const std::string &line : infoStrings)
        consoleLogger->NewLine(line);
}

void DialogInputHelper::Describe(TypeDescription<DialogInputHelper> type) {
    type.Base<Component>()
        .Fields<&DialogInputHelper::inputFields, &DialogInputHelper::iconComboboxes, &DialogInputHelper::assettComboBox,
                &DialogInputHelper::templateComboBox>();
}
DESCRIBED_TYPE(DialogInputHelper, "Norvex.DialogInputHelper")

void DialogInputHelper::OnCreated() {
    if (DesktopDialog *dialog = GetComponent<DesktopDialog>())
        dialog->OnDialogClose.Add(Delegate(this, &DialogInputHelper::OnDialogClose));
}

void DialogInputHelper::Refresh() const {
    for (const Ref<TextField> &field : inputFields)
        field->SetText({});
}

void DialogInputHelper::AddComboSelectHandler(int comboIdx, const SelectHandler &action) {
    if (comboIdx < 0 || comboIdx >= int(iconComboboxes.size()))
        return;
    const Ref<ComboBox> &combo = iconComboboxes[size_t(comboIdx)];
    // Keeps the combo box with the connection, because both are needed to remove the handler.
    handlers.emplace_back(combo, combo->OnSelect.Add(action));
}

void DialogInputHelper::OnDialogClose() {
    // Empties the list first, so that the second call, from OnDestroyed after a close, removes
    // nothing twice.
    for (const auto &[combo, handler] : std::exchange(handlers, {})) {
        if (combo)
            combo->OnSelect.Remove(handler);
    }
}

void DialogTemplateContainer::Describe(TypeDescription<DialogTemplateContainer> type) {
    type.Base<Component>().Fields<&DialogTemplateContainer::container>();
}
DESCRIBED_TYPE(DialogTemplateContainer, "Norvex.DialogTemplateContainer")

void DialogTemplateContainer::KillContainer() const {
    // Children must go at once: with a delayed destruction the count wouldn't fall, and the loop
    // wouldn't end.
    while (container && container->ChildCount() > 0)
        DestroyImmediate(container->Child(0)->Host());
}

}
