#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Workbench/Dialogs.h"

namespace LevelEditor {

// Lies on the same object as a button, and opens a dialog when the button is clicked.
class DialogButton final : public Component {
public:
    void Open() {
        Norvex::DialogSettings settings;
        settings.title = title;
        settings.message = settings.focusButton = "";
        settings.canvas = PexlarUtils::TopmostCanvas(GetTransform());
        settings.keyboardButtonNameMapping = {{KeyCode::Escape, ""}};
        PexlarUtils::ShowDialog(settings, dialog.Get());
    }

    static void Describe(TypeDescription<DialogButton> type) {
        type.Base<Component>().Fields<&DialogButton::dialog, &DialogButton::title>().Methods<&DialogButton::Open>();
    }

private:
    Ref<SceneObject> dialog;
    std::string title;
};
DESCRIBED_TYPE(DialogButton, "LevelEditor.DialogButton")

}
