#pragma once

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"

namespace LevelEditor {

// The strip with the buttons for saving, undoing and redoing.
class SaveUndoHelper : public Component {
public:
    // Bit flags: the buttons that can be used. Without any, the strip is hidden.
    enum class State : int32_t { All_Off = 0, Save = 1, Undo = 2, Redo = 4, All_On = 7 };
    friend constexpr State operator|(State a, State b) { return State(int32_t(a) | int32_t(b)); }
    friend constexpr bool operator&(State a, State b) { return (int32_t(a) & int32_t(b)) != 0; }

    // Adds callbacks for the buttons. Those that were added before are still called.
    void RegisterSaveUndo(const Action &save, const Action &undo, const Action &redo);
    State ButtonStates() const { return state; }
    void SetState(State buttonStates);
    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }

    static void Describe(TypeDescription<SaveUndoHelper> type);

private:
    // A hidden strip keeps its space, so that nothing beside it moves away from under the pointer.
    void SetShown(bool is);

    Ref<Button> saveButton;
    Ref<Button> undoButton;
    Ref<Button> redoButton;
    State state = State::All_Off;
};

}
