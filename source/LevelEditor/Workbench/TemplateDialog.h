#pragma once

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DialogParts.h"

namespace LevelEditor::PexlarUtils {

using ButtonActions = std::vector<std::pair<std::string, Norvex::DialogSettings::Action>>;

// Opens an empty dialog that can hold a template, on the outermost canvas above the parent.
Norvex::DesktopDialog *ShowTemplateContainer(const Transform *parentTransform, const ButtonActions &buttonsActions,
                                             const std::string &title);

// Shows a copy of the template in a dialog, and returns both. Without a title, the dialog has the name of the template.
template <typename T>
std::pair<Norvex::DesktopDialog *, T *> ShowTemplateDialog(const T *model, const Transform *parentTransform,
                                                           const ButtonActions &buttonsActions = {},
                                                           const std::optional<std::string> &title = {}) {
    Norvex::DesktopDialog *const dialog =
        ShowTemplateContainer(parentTransform, buttonsActions, title.value_or(model ? model->Name() : ""));
    return {dialog, dialog->template GetComponent<Norvex::DialogTemplateContainer>()->Init(model)};
}

}
