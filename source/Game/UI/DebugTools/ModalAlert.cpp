/*
 * Opens a message dialog over a tool's canvas from a loaded model, and closes it through the
 * DesktopDialog that sits on the same object as the ModalAlert.
 */
#include "Game/UI/DebugTools/ModalAlert.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

using Norvex::DesktopDialog;

void ModalAlert::Describe(TypeDescription<ModalAlert> type) { type.Base<Component>(); }
DESCRIBED_TYPE(ModalAlert, "Tarrowby.ModalAlert")

ModalAlert &ModalAlert::Show(const ComponentAccess &tool, std::string_view title, std::string_view message) {
    Norvex::DialogSettings settings;
    settings.canvas = Canvas::Of(tool)->Root();
    settings.title = title;
    settings.message = message;
    settings.actions = {{"Close", {}}};
    settings.focusButton = "Close";
    const Ref<SceneObject> model = ContentLoader::Current().Load<SceneObject>("debug/form/Modal");
    SceneObject &alert = *DesktopDialog::Open(settings, model.Get())->Host();
    alert.SetName("modal-alert");
    // The model must carry a ModalAlert, since the returned reference is to that component.
    return *alert.GetComponent<ModalAlert>();
}

void ModalAlert::Hide() {
    DesktopDialog *dialog = DesktopDialog::Topmost();
    // A topmost dialog of another kind stays open, even if a ModalAlert lies below it.
    if (dialog && dialog->GetComponent<ModalAlert>())
        dialog->Close();
}

void ModalAlert::EndAllOver(const ComponentAccess &menu) {
    for (const ModalAlert *alert : menu.GetComponentsInChildren<ModalAlert>(true))
        DestroyImmediate(alert->Host());
}

Transform *ModalAlert::Content() const { return GetComponent<DesktopDialog>()->Content(); }

void ModalAlert::OnPointerDown(PointerEvent &event) {
    // A press on something inside the dialog hits another object than the host, and leaves the
    // dialog open.
    if (event.hit.object == Host())
        GetComponent<DesktopDialog>()->Close();
}

}
