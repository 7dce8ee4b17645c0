#include "LevelEditor/Inspectors/SaveUndoHelper.h"

#include "Hostside/Scene/SceneObject.h"

namespace LevelEditor {

void SaveUndoHelper::RegisterSaveUndo(const Action &save, const Action &undo, const Action &redo) {
    saveButton->Clicked.Add(save);
    undoButton->Clicked.Add(undo);
    redoButton->Clicked.Add(redo);
}

void SaveUndoHelper::SetState(State buttonStates) {
    state = buttonStates;
    saveButton->SetInteractable(state & State::Save);
    undoButton->SetInteractable(state & State::Undo);
    redoButton->SetInteractable(state & State::Redo);
    Host()->SetActive(state != State::All_Off);
}

void SaveUndoHelper::Show() { Host()->SetActive(true); }
void SaveUndoHelper::Hide() { Host()->SetActive(false); }

void SaveUndoHelper::Describe(TypeDescription<SaveUndoHelper> type) {
    type.Base<Component>()
        .Fields<&SaveUndoHelper::saveButton, &SaveUndoHelper::undoButton, &SaveUndoHelper::redoButton>();
}
DESCRIBED_TYPE(SaveUndoHelper, "LevelEditor.SaveUndoHelper")

}
