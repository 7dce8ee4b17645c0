/*
 * Forwards clicks on three buttons to registered callbacks, and turns a set of bit flags into
 * which buttons can be used and whether the strip is seen.
 */
#include "LevelEditor/Inspectors/SaveUndoHelper.h"

#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Scene/SceneObject.h"

namespace LevelEditor {

void SaveUndoHelper::RegisterSaveUndo(const Action &save, const Action &undo, const Action &redo) {
    saveButton->Clicked.Add(save);
    undoButton->Clicked.Add(undo);
    redoButton->Clicked.Add(redo);
}

void SaveUndoHelper::SetState(State buttonStates) {
    state = buttonStates;
    // With Save | Undo, which is 3, the first two tests are true and 3 & 4 is 0, so only the redo
    // button is disabled.
    saveButton->SetInteractable(state & State::Save);
    undoButton->SetInteractable(state & State::Undo);
    redoButton->SetInteractable(state & State::Redo);
    SetShown(state != State::All_Off);
}

void SaveUndoHelper::SetShown(bool is) {
    // The group is created on first use, so the strip's object need not have one beforehand.
    auto *const group = Host()->GetOrAddComponent<CanvasGroup>();
    group->SetAlpha(is ? 1 : 0);
    group->SetInteractable(is);
    group->SetBlocksRaycasts(is);
}

void SaveUndoHelper::Describe(TypeDescription<SaveUndoHelper> type) {
    type.Base<Component>()
        .Fields<&SaveUndoHelper::saveButton, &SaveUndoHelper::undoButton, &SaveUndoHelper::redoButton>();
}
DESCRIBED_TYPE(SaveUndoHelper, "LevelEditor.SaveUndoHelper")

}
