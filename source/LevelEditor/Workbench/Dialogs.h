#pragma once

#include "Engine/UI/Desktop/DialogSettings.h"

namespace Hostside {
class Transform;
}

namespace Norvex {
class DesktopDialog;
}

namespace LevelEditor::PexlarUtils {

// The outermost canvas that holds the object.
Canvas *TopmostCanvas(const Transform *transform);

// Opens a dialog made from the template, or a plain one without a template. Switches off all key contexts below the
// dialog.
Norvex::DesktopDialog *ShowDialog(const Norvex::DialogSettings &settings, const SceneObject *dialogTemplate = nullptr);

// Shows "Ok" and "Cancel", or only "Ok" if both actions are empty.
Norvex::DesktopDialog *ShowOKCancelDialog(const Transform *transform, std::string_view title, std::string_view message,
                                          Norvex::DialogSettings::Action okAction = {},
                                          Norvex::DialogSettings::Action cancelAction = {},
                                          const SceneObject *dialogTemplate = nullptr, Sprite *icon = nullptr,
                                          bool showCloseButton = true);

}
