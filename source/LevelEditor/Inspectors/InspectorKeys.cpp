#include "LevelEditor/Inspectors/InspectorKeys.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

namespace LevelEditor {

void InspectorKeys::Describe(TypeDescription<InspectorKeys> type) { type.Base<Component>(); }
DESCRIBED_TYPE(InspectorKeys, "LevelEditor.InspectorKeys")

bool InspectorKeys::MayListen() const {
    const Norvex::DesktopDialog *const dialog = Norvex::DesktopDialog::Topmost();
    return !dialog || GetTransform()->IsChildOf(dialog->GetTransform());
}

void InspectorKeys::OnUpdate() {
    const auto isHeld = [](KeyCode left, KeyCode right) { return Input::IsHeld(left) || Input::IsHeld(right); };
    if (!Input::AnyWentDown() || !isHeld(KeyCode::LeftControl, KeyCode::RightControl) || !MayListen())
        return;
    auto &inspector = *GetComponent<AbstractInspectorController>();
    EventSystem *const events = EventSystem::Current();
    const Ref<SceneObject> selected = events ? events->SelectedObject() : nullptr;
    const bool isTyping = selected && selected->GetComponent<TextField>();
    if (Input::WentDown(KeyCode('s'))) {
        if (isTyping)
            events->SetSelectedObject(nullptr);
        if (inspector.Dirty())
            inspector.OnSave();
        if (isTyping && selected)
            events->SetSelectedObject(selected.Get());
    } else if (!isTyping && Input::WentDown(KeyCode('z'))) {
        isHeld(KeyCode::LeftShift, KeyCode::RightShift) ? inspector.OnRedo() : inspector.OnUndo();
    } else if (!isTyping && Input::WentDown(KeyCode('y'))) {
        inspector.OnRedo();
    }
}

}
