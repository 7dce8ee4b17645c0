#pragma once

#include "LevelEditor/Board/NumberedLists.h"
#include "MatchGame/Levels/LevelDefinition.h"

#include <functional>
#include <map>

namespace LevelEditor {

class BoardInspectorController;

// What an undo takes back besides the board: the steps of the level's own fields, the cells that configurations name,
// and the configurations that came with placed blocks. Others are in the file at once, and stay. So do their lists,
// whose entries the blocks of former boards find by where they stand now.
class BoardHistory {
public:
    explicit BoardHistory(BoardInspectorController &inspector) : inspector(inspector) {}

    // Goes with a state of the board, from which the rest can be restored later: the fields first, as they may give the
    // level another board.
    void Note(const Object &state);
    void RestoreLevelFields(const Object &state) const;
    void RestoreConfigs(const MatchGame::BoardStateDefinition &state);
    // The board is that of the state, whose blocks count by the lists of its time.
    void RestorePlaces(const MatchGame::BoardStateDefinition &state) { Renumber(PlaceOf(state).lists); }
    // Where the write succeeds, the history begins anew after it.
    bool Save(const std::function<bool()> &write);

    // Links lead from cell to cell. Ends that leave the board keep their place beside it, and can come back.
    void ShiftNamedCells(const Vector2Int &delta);
    // Blocks keep their entries of the board's lists, whatever has changed those.
    void FollowLists();
    // The board and its lists are read anew.
    void ForgetLists() { lists = {}; }
    // One of them can't be saved alone: by the changed lists or cells, what stays as it is in the file would mean
    // something else.
    bool IsTiedToBoard(const DataAsset &part) const;
    // Nor can it be saved alone that the board lists another one, or none, in place of a list.
    bool ListsOthers() const;
    // A new part alone, whose blocks then count by the lists that the file has. The text says what went wrong.
    std::string SavePart(DataAsset &part) const;

    // A configuration that the level gets with the placed block, and loses when that is undone.
    void AddWithLastChange(const DataAsset &config);
    // Somebody has made or deleted one.
    void OnConfigsChanged(bool areInFile);
    // They still have to be saved.
    bool HasOtherParts() const { return hasOtherParts; }
    void ForgetOtherParts() { hasOtherParts = false; }

private:
    struct Place {
        // How far the level's fields had come.
        int32_t ofLevel = 0;
        Vector2Int cellShift;
        NumberedLists::Orders lists;
    };
    Place PlaceOf(const Object &state) const;
    void Renumber(const NumberedLists::Orders &before);
    // Blocks in the file, if they were saved with these lists.
    bool MeansOtherThan(const NumberedLists::Orders &saved) const;
    void RestoreAddedConfigs(const MatchGame::BoardStateDefinition &state) const;

    BoardInspectorController &inspector;
    // By state of the board.
    std::map<const Object *, Place> placesBeside;
    // The first one.
    const MatchGame::BoardStateDefinition *inFile = nullptr;
    // Of all cells since the last save, by resizing at the left and at the bottom.
    Vector2Int cellShift;
    NumberedLists entries;
    // By which the board's blocks count.
    NumberedLists::Orders lists;
    // Those that came with blocks, and what they were then.
    std::vector<std::pair<Ref<DataAsset>, Value>> addedWithBlocks;
    bool hasOtherParts = false;
};

}
