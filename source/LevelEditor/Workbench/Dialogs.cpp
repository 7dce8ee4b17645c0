/*
 * Opens dialogs over the canvas around the caller's object, and takes a template or icon that the
 * caller leaves out from the configuration. ShowOKCancelDialog only fills in the settings and
 * hands them to ShowDialog, which switches off hot keys and then opens the dialog. No state is
 * kept here: the count of open dialogs comes from DesktopDialog.
 */
#include "LevelEditor/Workbench/Dialogs.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

namespace LevelEditor::PexlarUtils {

using Norvex::DesktopDialog;
using Norvex::DialogSettings;

// Null while there is no configuration or it has no main part, so callers test the result before
// they read from it.
static const PexlarConfigMain::UISettings *Looks() {
    const PexlarConfig *const config = PexlarConfig::Instance();
    const PexlarConfigMain *const settings = config ? config->MainConfig() : nullptr;
    return settings ? &settings->uiSettings : nullptr;
}

// Null for a null transform or an object without a canvas; ShowDialog then leaves the hot keys
// alone.
Canvas *TopmostCanvas(const Transform *transform) {
    Canvas *const canvas = transform ? Canvas::Of(*transform->Host()) : nullptr;
    return canvas ? canvas->Root() : nullptr;
}

DesktopDialog *ShowDialog(const DialogSettings &settings, const SceneObject *dialogTemplate) {
    // All dialogs share one hot key manager. Its keys are switched off unless an open dialog still needs them.
    PexlarHotKeyManager *const keys = settings.canvas ? GetHotKeyManager(settings.canvas->GetTransform()) : nullptr;
    if (keys && DesktopDialog::ModalCount() == 0)
        keys->ClearAllContexts();
    // The caller's template wins over the configured one; if both are missing, Open gets null.
    if (!dialogTemplate && Looks())
        dialogTemplate = Looks()->mainDialogTemplate.Get();
    return DesktopDialog::Open(settings, dialogTemplate);
}

DesktopDialog *ShowOKCancelDialog(const Transform *transform, std::string_view title, std::string_view message,
                                  DialogSettings::Action okAction, DialogSettings::Action cancelAction,
                                  const SceneObject *dialogTemplate, Sprite *icon, bool showCloseButton) {
    // These texts link each button with its key, and "Ok" with the focus, so they must be the same
    // everywhere below.
    const std::string ok(DialogSettings::BUTTON_OK), cancel(DialogSettings::BUTTON_CANCEL);
    DialogSettings settings;
    settings.title = title;
    settings.message = message;
    settings.canvas = TopmostCanvas(transform);
    settings.showCloseButton = showCloseButton;
    settings.icon = icon || !Looks() ? icon : Looks()->warningIcon.Get();
    settings.focusButton = ok;
    settings.actions = {{ok, okAction}};
    // Without any action, there is nothing to cancel, so only "Ok" is shown.
    if (okAction || cancelAction)
        settings.actions.emplace_back(cancel, cancelAction);
    settings.keyboardButtonNameMapping = {{KeyCode::Return, ok}, {KeyCode::Escape, cancel}};
    return ShowDialog(settings, dialogTemplate);
}

}
