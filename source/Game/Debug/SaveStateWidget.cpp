/*
 * Lets a tester save, load, delete and restore named copies of the player's state. The buttons
 * call handlers that first check their input and then run the work through a common wrapper, which
 * shows errors as feedback and refreshes the list. Saving is spread over several frames, while
 * loading and returning to the base state end in a soft reset. One deletion can be undone, and its
 * name is remembered for that.
 */
#include "Game/Debug/SaveStateWidget.h"

#include "Game/Debug/BaseState.h"
#include "Game/Launch/SoftReset.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/State/ClientStore.h"
#include "GameServices/Client.h"
#include "GameServices/persist/Persistence.h"

namespace Tarrowby {

using AppUpdate::SoftReset;
using Norvex::Services;

DESCRIBED_ENUM(SaveStateWidget::UndoableActions, "Tarrowby.SaveStateWidget.UndoableActions",
               {"Null", SaveStateWidget::UndoableActions::Null}, {"Delete", SaveStateWidget::UndoableActions::Delete})

void SaveStateWidget::BindOrGenerateUI(DebugForm &page) {
    // Turns a handler into a callback without arguments. It holds this widget's pointer, so the
    // widget must outlive its buttons.
    const auto call = [this](void (SaveStateWidget::*handler)()) { return [this, handler] { (this->*handler)(); }; };
    saveStateName = page.Field("Name", {.name = "saveStateName"});
    page.Button("Save", call(&SaveStateWidget::SaveButtonHandler));
    listOfSavedStates = page.Choice("Saved", [this] { return states.Names(); }, {.name = "savedStates"});
    const DebugForm buttons = page.Row();
    buttons.Button("Load", call(&SaveStateWidget::LoadButtonHandler));
    buttons.Button("Delete", call(&SaveStateWidget::DeleteButtonHandler));
    undoButton = buttons.Button("Undo", call(&SaveStateWidget::UndoButtonHandler), {.name = "undoDelete"});
    page.Button("Reset to Base State", call(&SaveStateWidget::PurgeButtonHandler));
    actionFeedback = page.Text("", {.name = "saveStateFeedback"});
    // The last action outlives a rebuild of the page, so the new Undo button gets its caption from
    // it. The empty message hides the feedback row.
    SetLastUndoableAction(lastUndoableAction);
    DisplayMessage("");
}

std::string SaveStateWidget::SelectedSaveStateName() const {
    // A negative index means that nothing is chosen; the row's text isn't used as a name then.
    return listOfSavedStates.Chosen() < 0 ? "" : listOfSavedStates.Text();
}

void SaveStateWidget::DisplayMessage(std::string_view message) const {
    actionFeedback.Show(message);
    actionFeedback.SetShown(!message.empty());
}

void SaveStateWidget::SetLastUndoableAction(UndoableActions action) {
    lastUndoableAction = action;
    undoButton.Show(Detail::DebugTextOf(action, "Undo {0}"));
}

void SaveStateWidget::Try(const std::function<void()> &step) const {
    try {
        step();
    } catch (const std::exception &error) {
        DisplayMessage(error.what());
    }
    // Runs after a failure, too, since a step may have changed the folders before it threw.
    UpdateListOfSavedStatesView();
}

// --- Saving and loading ---

// Saves two frames later, since what the game does at the end of this frame belongs to the state, too.
void SaveStateWidget::SaveButtonHandler() {
    const std::string name = saveStateName.Text();
    if (!exists(states.Data()))
        return DisplayMessage("The persistent data folder did not exist");
    if (name.empty())
        return DisplayMessage("Must enter a name of a state to save");
    Try([this, &name] {
        // The state is updated and committed before the wait, so that the later copy includes it.
        Services::Client()->Update();
        Services::Client()->Persistence().Commit();
        // The step may use name by reference because Try runs it at once. The delayed callbacks
        // outlive this handler and therefore copy it.
        Services::Async()->OnNextFrame(
            {this, [this, name] { Services::Async()->OnNextFrame({this, [this, name] { SaveNow(name); }}); }});
    });
}

// Waits until another thread has written the player's state to the disk, and then copies the files.
void SaveStateWidget::SaveNow(const std::string &name) const {
    // Needs a Try of its own, because the one in SaveButtonHandler has returned two frames earlier
    // and can't catch what is thrown here.
    Try([this, &name] {
        // The files mustn't be copied before this has succeeded, or the saved state could be out
        // of date.
        if (!Norvex::WriteClientStore())
            throw Error("The player's state can't be written");
        // The list shows folder names, which may differ from the typed name. This one is asked for
        // before Save creates the folder.
        const std::string saved = states.GetNewSaveStateFolder(name).filename();
        states.Save(name);
        // Refreshed before the new entry is selected, since the list doesn't contain it until
        // then.
        UpdateListOfSavedStatesView();
        listOfSavedStates.Show(saved);
        DisplayMessage("Successfully saved " + name);
    });
}

void SaveStateWidget::LoadButtonHandler() {
    const std::string name = SelectedSaveStateName();
    if (name.empty())
        return DisplayMessage("Must select a state to load");
    Try([this, &name] {
        states.Load(name);
        DisplayMessage("Successfully loaded " + name);
        // Comes last and isn't reached if loading throws, so a failed load doesn't restart the
        // game.
        SoftReset::PerformSoftReset(true);
    });
}

// --- Deleting ---

void SaveStateWidget::DeleteButtonHandler() {
    const std::string name = SelectedSaveStateName();
    if (name.empty())
        return DisplayMessage("Must select a state to delete");
    Try([this, &name] {
        const auto folder = states.GetSaveStateFolder(name);
        if (!exists(folder))
            throw Error("Failed to delete " + name + " directory " + folder.string() + " does not exist");
        states.Delete(name);
        // Remembered after the deletion has succeeded, so a failed one leaves the earlier undo as
        // it was. A further deletion replaces the name, so undo reaches back one step.
        undoableActionSaveStateName = name;
        SetLastUndoableAction(UndoableActions::Delete);
        DisplayMessage("Successfully deleted " + name);
    });
}

void SaveStateWidget::UndoButtonHandler() {
    if (lastUndoableAction == UndoableActions::Null)
        return DisplayMessage("Failed to undo null previous action");
    Try([this] {
        if (!exists(states.UndoFolder()))
            throw Error("Failed to undo directory " + states.UndoFolder().string() + " does not exist");
        states.BringBack(undoableActionSaveStateName);
        // The message has to be made before the action is set back to Null, since it names the
        // action that was undone.
        DisplayMessage(Detail::DebugTextOf(lastUndoableAction, "Successful undo of {0}"));
        SetLastUndoableAction(UndoableActions::Null);
    });
}

// --- Restoring the base state ---

void SaveStateWidget::PurgeButtonHandler() {
    if (!exists(states.Data()))
        return DisplayMessage("Failed to purge directory " + states.Data().string() + " does not exist");
    Try([this] {
        // If this throws, Try shows the error and the soft reset is skipped.
        RestoreBaseState(baseStateWeakRef);
        DisplayMessage("Successfully purged");
        SoftReset::PerformSoftReset();
    });
}

void SaveStateWidget::Describe(TypeDescription<SaveStateWidget> type) {
    type.Base<AbstractCanvasTool>().Fields<&SaveStateWidget::baseStateWeakRef>();
}
DESCRIBED_TYPE(SaveStateWidget, "Tarrowby.SaveStateWidget")

}
