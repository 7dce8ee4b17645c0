#pragma once

#include "Engine/UI/Desktop/DialogSettings.h"

namespace Hostside {
class Transform;
}

namespace Norvex {
class DesktopDialog;
}

// The dialogs of the workbench.
namespace LevelEditor::PexlarUtils {

// The outermost canvas that holds it.
Canvas *TopmostCanvas(const Transform *transform);

// Without a template it is a plain question. The keys below it are silent from then on.
Norvex::DesktopDialog *ShowDialog(const Norvex::DialogSettings &settings, const SceneObject *dialogTemplate = nullptr);

// "Ok" and "Cancel", which also closes; without any action there is only "Ok".
Norvex::DesktopDialog *ShowOKCancelDialog(const Transform *transform, std::string_view title, std::string_view message,
                                          Norvex::DialogSettings::Action okAction = {},
                                          Norvex::DialogSettings::Action cancelAction = {},
                                          const SceneObject *dialogTemplate = nullptr, Sprite *icon = nullptr,
                                          bool showCloseButton = true);

}
