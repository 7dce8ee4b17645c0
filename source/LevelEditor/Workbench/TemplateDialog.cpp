/*
 * Builds the settings of a dialog from the caller's buttons and title, then opens it with the
 * container template from the main configuration, which must be loaded by then. The content is put
 * in by the caller afterwards.
 */
#include "LevelEditor/Workbench/TemplateDialog.h"

#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Workbench/Dialogs.h"

namespace LevelEditor::PexlarUtils {

Norvex::DesktopDialog *ShowTemplateContainer(const Transform *parentTransform, const ButtonActions &buttonsActions,
                                             const std::string &title) {
    const std::string ok(Norvex::DialogSettings::BUTTON_OK);
    Norvex::DialogSettings settings;
    settings.canvas = TopmostCanvas(parentTransform);
    settings.actions = buttonsActions;
    // The first button gets the focus, while Return below stands for OK. With Cancel listed before
    // OK, the two differ.
    settings.focusButton = buttonsActions.empty() ? ok : buttonsActions.front().first;
    settings.title = title;
    settings.keyboardButtonNameMapping = {{KeyCode::Escape, ""}};
    if (!buttonsActions.empty())
        settings.keyboardButtonNameMapping[KeyCode::Return] = ok;
    const PexlarConfigMain &main = *PexlarConfig::Instance()->MainConfig();
    return ShowDialog(settings, main.uiSettings.templateContainerDialogTemplate.Get());
}

}
