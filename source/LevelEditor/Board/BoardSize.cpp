/*
 * Changes the size of the edited board by one row or column per click, and remembers whether the
 * foldout with these buttons is open. ResizeBoard turns the button's name into a change of size,
 * lets the editor apply it within the configured limits, and then applies the edit and reloads the
 * board.
 */
#include "LevelEditor/Board/BoardSize.h"

#include "Engine/UI/Desktop/Foldouts.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"

namespace LevelEditor {

void BoardSize::Begin() {
    const UserSettingsDefinitionBoardEditing &user = UserSettingsDefinitionBoardEditing::Instance();
    GetComponent<Norvex::Foldout>()->SetOpen(user.boardInspectorSettings.openResizer);
}

void BoardSize::OnResizerStateChanged() {
    UserSettingsDefinitionBoardEditing &user = UserSettingsDefinitionBoardEditing::Instance();
    const bool isOpen = GetComponent<Norvex::Foldout>()->IsOpen();
    // Before the inspector is initialised, the && stops early and the stored setting stays
    // untouched. Afterwards the exchange stores the new state, and the settings are saved only if
    // it differs from the old one.
    if (inspector && inspector->PostInited() &&
        std::exchange(user.boardInspectorSettings.openResizer, isOpen) != isOpen)
        user.SaveSettings();
}

void BoardSize::ResizeBoard(const std::string &button) {
    if (!inspector->HasBoard() || inspector->SelectMode() == ESelectMode::Play || inspector->InEmbeddedConfigWorkflow())
        return;
    struct Change {
        Vector2Int delta;
        bool shifts = false;
    };
    // Cells count from the left and the bottom, so a change on those sides moves the existing
    // ones. After "+Left" the cell (2, 3) is (3, 3), while "+Right" leaves it at (2, 3).
    const std::map<std::string_view, Change> changes{
        {"+Right", {{1, 0}}}, {"-Right", {{-1, 0}}}, {"+Left", {{1, 0}, true}},   {"-Left", {{-1, 0}, true}},
        {"+Top", {{0, 1}}},   {"-Top", {{0, -1}}},   {"+Bottom", {{0, 1}, true}}, {"-Bottom", {{0, -1}, true}}};
    const auto found = changes.find(button);
    const Change change = found == changes.end() ? Change() : found->second;
    const PexlarError result = inspector->Editor().Resize(
        change.delta, change.shifts, boardInspectorConfig->minBoardSize, boardInspectorConfig->maxBoardSize);
    if (!result.NoError())
        return result.ShowNotification(*editorConfig);
    // Cells that the history refers to by position must move along with the board.
    if (change.shifts)
        inspector->History().ShiftNamedCells(change.delta);
    inspector->ApplyEdit();
    // The board is loaded again, as its views and mechanics still have the old size.
    inspector->LoadBoard();
}

void BoardSize::Describe(TypeDescription<BoardSize> type) {
    type.Base<Component>().Methods<&BoardSize::ResizeBoard, &BoardSize::OnResizerStateChanged>();
}
DESCRIBED_TYPE(BoardSize, "LevelEditor.BoardSize")

}
