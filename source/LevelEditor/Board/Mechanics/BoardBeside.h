#pragma once

#include "Foundation/Signal.h"
#include "LevelEditor/Board/NumberedLists.h"

#include <functional>

namespace LevelEditor {

// The base of whoever edits a configuration: what stands in its file beside it, where blocks may refer to entries of
// the configuration's list. They keep them, whatever becomes of the list.
class BoardBeside {
public:
    // For the board's own editor, if that is open too: it changes and saves the board itself. Where the board in the
    // file wouldn't fit the configuration any more, it saves both, and tells that it has done so.
    Delegate<bool()> SaveWithBoard;

protected:
    BoardBeside() = default;
    virtual ~BoardBeside() = default;

    // The configuration is as the board knows it.
    void FindBoard(DataAsset &edited);
    // It has changed.
    void RenumberBoard();
    // Then all of its file must be saved.
    bool HasRenumberedBoard() const { return hasChanged; }
    // What is gone from the list is gone for good then.
    bool SaveBoard(const std::function<bool()> &write);

private:
    // Those of the board, or only the configuration.
    NumberedLists::Definitions Definitions() const;
    // Levels that share the list aren't changed with it.
    void TellIfMoved() const;

    Ref<DataAsset> config;
    // One of those in the file, which all list the same ones; none without one.
    Ref<MatchGame::BoardStateDefinition> board;
    NumberedLists entries;
    NumberedLists::Orders lists;
    NumberedLists::Orders saved;
    bool hasChanged = false;
};

}
