#include "LevelEditor/Board/Mechanics/BoardBeside.h"

#include "LevelEditor/Board/BoardDrawing.h"
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"

namespace LevelEditor {

void BoardBeside::FindBoard(const DataAsset &config) {
    board = BoardDefinitions::OnlyBoardBeside(config);
    if (board && !board->boardDefinition)
        board = nullptr;
    lists = board ? entries.Find(*board) : NumberedLists::Orders();
    hasChanged = false;
}

template <typename Change>
void BoardBeside::Edit(Change change) {
    BoardDrawing drawing(*board);
    const auto live = drawing.CreateBoardModel();
    if (!change(NumberedLists::FieldsOf(*live)))
        return;
    board->boardModel = drawing.Draw(*live);
    hasChanged = true;
}

void BoardBeside::RenumberBoard() {
    if (SaveWithBoard || !board)
        return;
    const NumberedLists::Orders before = std::exchange(lists, entries.Find(*board));
    if (before != lists)
        Edit([&](const NumberedLists::Fields &fields) { return entries.Renumber(fields, before, lists); });
}

bool BoardBeside::SaveBoard(const std::function<bool()> &write) {
    if (!hasChanged || !board)
        return write();
    const MatchGame::StoredBoard unsaved = board->boardModel;
    Edit(&NumberedLists::ForgetGone);
    hasChanged = !write();
    if (hasChanged)
        board->boardModel = unsaved;
    return !hasChanged;
}

}
