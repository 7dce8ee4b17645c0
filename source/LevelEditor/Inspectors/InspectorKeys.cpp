#include "LevelEditor/Inspectors/InspectorKeys.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

#include <algorithm>

namespace LevelEditor {

using Hostside::Input;

void InspectorKeys::Describe(TypeDescription<InspectorKeys> type) { type.Base<Component>(); }
DESCRIBED_TYPE(InspectorKeys, "LevelEditor.InspectorKeys")

bool InspectorKeys::MayListen() const {
    const Norvex::DesktopDialog *const dialog = Norvex::DesktopDialog::Topmost();
    return CanvasGroup::AllowInteraction(*this) && (!dialog || GetTransform()->IsChildOf(dialog->GetTransform()));
}

// Returns the inspector that contains this one. Null if the same key press has just closed this inspector, which then
// has no parent.
static AbstractInspectorController *Above(const Component &inspector) {
    const Transform *const parent = inspector.GetTransform()->Parent();
    return parent ? parent->GetComponentInParent<AbstractInspectorController>() : nullptr;
}

// Whether this inspector, or one around it, can't save or undo although it has unsaved changes. This is so while a
// board is being played.
static bool IsResting(const AbstractInspectorController *inspector) {
    for (; inspector; inspector = Above(*inspector)) {
        const SaveUndoHelper *const buttons = inspector->saveUndoInstance.Get();
        if (buttons && buttons->ButtonStates() == SaveUndoHelper::State::All_Off && inspector->Dirty())
            return true;
    }
    return false;
}

void InspectorKeys::OnUpdate() {
    const auto isHeld = [](KeyCode left, KeyCode right) { return Input::IsHeld(left) || Input::IsHeld(right); };
    if (!Input::AnyWentDown() || !isHeld(KeyCode::LeftControl, KeyCode::RightControl) || !MayListen())
        return;
    auto &inspector = *GetComponent<AbstractInspectorController>();
    if (IsResting(&inspector))
        return;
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
    } else if (!isTyping && !Above(*this)) {
        const bool isAgain = isHeld(KeyCode::LeftShift, KeyCode::RightShift);
        if (Input::WentDown(KeyCode('z')))
            isAgain ? Redo(selected.Get()) : Undo(selected.Get());
        else if (Input::WentDown(KeyCode('y')))
            Redo(selected.Get());
    }
}

// This inspector and those within it, in the order in which they are asked to undo or redo a change. The one that the
// user works in comes first.
std::vector<AbstractInspectorController *> InspectorKeys::InOrder(const SceneObject *selected) const {
    std::vector<AbstractInspectorController *> inspectors = GetComponentsInChildren<AbstractInspectorController>();
    std::erase_if(inspectors,
                  [](const auto *inspector) { return inspector->IsPartOfParent || !inspector->MayChange(); });
    auto *own = selected ? selected->GetComponentInParent<AbstractInspectorController>() : nullptr;
    if (own && own->IsPartOfParent)
        own = Above(*own);
    std::ranges::stable_partition(inspectors, [own](const auto *inspector) { return inspector == own; });
    return inspectors;
}

void InspectorKeys::Undo(const SceneObject *selected) const {
    for (AbstractInspectorController *const inspector : InOrder(selected)) {
        if (inspector->HistoryPlace() > 0)
            return inspector->OnUndo();
    }
}

void InspectorKeys::Redo(const SceneObject *selected) const {
    for (AbstractInspectorController *const inspector : InOrder(selected)) {
        const SaveUndoHelper *const buttons = inspector->saveUndoInstance.Get();
        if (buttons && buttons->ButtonStates() & SaveUndoHelper::State::Redo)
            return inspector->OnRedo();
    }
}

}
