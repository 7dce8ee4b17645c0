#pragma once

#include "Foundation/Signal.h"
#include "LevelEditor/Board/NumberedLists.h"

#include <functional>

namespace LevelEditor {

// The base of whoever edits a configuration: the board in its file, whose blocks may refer to entries of the
// configuration's list. They keep them, whatever becomes of the list.
class BoardBeside {
public:
    // For the board's own editor, if that is open too: it changes and saves the board itself. Where the board in the
    // file wouldn't fit the configuration any more, it saves both, and tells that it has done so.
    Delegate<bool()> SaveWithBoard;

protected:
    BoardBeside() = default;
    virtual ~BoardBeside() = default;

    // The configuration is as the board knows it.
    void FindBoard(const DataAsset &config);
    // It has changed.
    void RenumberBoard();
    // Then both must be saved.
    bool HasRenumberedBoard() const { return hasChanged; }
    // The board gets what files say for entries that are gone, unless the write fails.
    bool SaveBoard(const std::function<bool()> &write);

private:
    template <typename Change>
    void Edit(Change change);

    // None without one.
    Ref<MatchGame::BoardStateDefinition> board;
    NumberedLists entries;
    NumberedLists::Orders lists;
    bool hasChanged = false;
};

}
