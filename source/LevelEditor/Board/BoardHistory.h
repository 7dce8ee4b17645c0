#pragma once

#include "MatchGame/Levels/LevelDefinition.h"

#include <map>

namespace LevelEditor {

class BoardInspectorController;

// What an undo takes back besides the board: changes of the level's own fields, shifted cells in configurations, and
// configurations that came with placed blocks. Undo doesn't affect configurations that the user has added or deleted.
class BoardHistory {
public:
    explicit BoardHistory(BoardInspectorController &inspector) : inspector(inspector) {}

    // Remembers, for this state of the board, the values of the level's fields and how far resizing has shifted the
    // cells. An undo must begin with RestoreLevelFields, which may give the level another board.
    void Note(const Object &state);
    void RestoreLevelFields(const Object &state) const;
    void RestoreConfigs(const MatchGame::BoardStateDefinition &state);
    // Called after a save, which leaves nothing to undo.
    void BeginAnew();

    // Call this when the board's cells have moved by `delta`: the ends of the links between conveyor belts then move
    // with them. Ends outside the board are kept, so a later move can bring them back.
    void ShiftNamedCells(const Vector2Int &delta);

    // Notes a configuration that the level has got with the placed block. Undoing the placement removes the
    // configuration.
    void AddWithLastChange(const DataAsset &config);

private:
    struct Place {
        // The state of the level's fields: an index in the States() of their inspector.
        int32_t ofLevel = 0;
        Vector2Int cellShift;
    };
    Place PlaceOf(const Object &state) const;
    void RestoreAddedConfigs(const MatchGame::BoardStateDefinition &state) const;

    BoardInspectorController &inspector;
    // For each state of the board, which state of the level's fields goes with it, and how far the cells had been
    // shifted.
    std::map<const Object *, Place> placesBeside;
    // How far all cells have moved since the last save, by resizing at the left and at the bottom.
    Vector2Int cellShift;
    // The configurations that came with placed blocks, and their content at that time. An undo removes only unchanged
    // ones.
    std::vector<std::pair<Ref<DataAsset>, Value>> addedWithBlocks;
};

}
