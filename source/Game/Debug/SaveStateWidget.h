#pragma once

#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/State/SavedStates.h"

namespace Tarrowby {

// Keeps the player's state under a name, so that a tester can play on and come back to it; see SavedStates. Loading one
// restarts the game.
class SaveStateWidget final : public AbstractCanvasTool {
public:
    enum class UndoableActions : int32_t { Null, Delete };

    void BindOrGenerateUI(DebugForm &page) override;

    void SaveButtonHandler();
    void LoadButtonHandler();
    void DeleteButtonHandler();
    void UndoButtonHandler();
    // Goes back to the state of a new player.
    void PurgeButtonHandler();

    void UpdateListOfSavedStatesView() const { listOfSavedStates.Refresh(); }
    // Empty where none is selected.
    std::string SelectedSaveStateName() const;

    static void Describe(TypeDescription<SaveStateWidget> type);

private:
    void SaveNow(const std::string &name) const;
    void SetLastUndoableAction(UndoableActions action);
    void DisplayMessage(std::string_view message) const;
    // Runs the step, and shows the error that it throws.
    void Try(const std::function<void()> &step) const;

    const Norvex::SavedStates states;
    std::string baseStateWeakRef;
    DebugRow listOfSavedStates, saveStateName, undoButton, actionFeedback;
    UndoableActions lastUndoableAction = UndoableActions::Null;
    std::string undoableActionSaveStateName;
};

}
