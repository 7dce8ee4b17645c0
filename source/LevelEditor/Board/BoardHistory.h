#pragma once

#include "MatchGame/Levels/LevelDefinition.h"

#include <map>

namespace LevelEditor {

class BoardInspectorController;

// What an undo takes back besides the board: the steps of the level's own fields, the cells that configurations name,
// and the configurations that came with placed blocks. Those that somebody has made or deleted himself stay so.
class BoardHistory {
public:
    explicit BoardHistory(BoardInspectorController &inspector) : inspector(inspector) {}

    // Goes with a state of the board, from which the rest can be restored later: the fields first, as they may give the
    // level another board.
    void Note(const Object &state);
    void RestoreLevelFields(const Object &state) const;
    void RestoreConfigs(const MatchGame::BoardStateDefinition &state);
    // The file has all of it.
    void BeginAnew();

    // Links lead from cell to cell. Ends that leave the board keep their place beside it, and can come back.
    void ShiftNamedCells(const Vector2Int &delta);

    // A configuration that the level gets with the placed block, and loses when that is undone.
    void AddWithLastChange(const DataAsset &config);

private:
    struct Place {
        // How far the level's fields had come.
        int32_t ofLevel = 0;
        Vector2Int cellShift;
    };
    Place PlaceOf(const Object &state) const;
    void RestoreAddedConfigs(const MatchGame::BoardStateDefinition &state) const;

    BoardInspectorController &inspector;
    // By state of the board.
    std::map<const Object *, Place> placesBeside;
    // Of all cells since the last save, by resizing at the left and at the bottom.
    Vector2Int cellShift;
    // Those that came with blocks, and what they were then.
    std::vector<std::pair<Ref<DataAsset>, Value>> addedWithBlocks;
};

}
