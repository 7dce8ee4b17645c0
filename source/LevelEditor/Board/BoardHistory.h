#pragma once

#include "MatchGame/Levels/LevelDefinition.h"

#include <functional>
#include <map>

namespace LevelEditor {

class BoardInspectorController;

// What an undo takes back besides the board: the steps of the level's own fields, the cells that configurations name,
// and the configurations that came with placed blocks. Others are in the file at once, and stay.
class BoardHistory {
public:
    explicit BoardHistory(BoardInspectorController &inspector) : inspector(inspector) {}

    // Goes with a state of the board, from which the rest can be restored later: the fields first, as they may give the
    // level another board.
    void Note(const Object &state);
    void RestoreLevelFields(const Object &state) const;
    void RestoreConfigs(const MatchGame::BoardStateDefinition &state);
    // Where the write succeeds, the history begins anew after it.
    bool Save(const std::function<bool()> &write);

    // Links lead from cell to cell. Ends that leave the board keep their place beside it, and can come back.
    void ShiftNamedCells(const Vector2Int &delta);
    // Since the last save.
    bool HasShiftedCells() const { return cellShift != Vector2Int::Zero; }

    // A configuration that the level gets with the placed block, and loses when that is undone.
    void AddWithLastChange(const DataAsset &config);
    // Somebody has made or deleted one, and the file has it.
    void OnConfigsWritten();
    // What no undo takes back still has to be saved, such as what the file has said wrongly.
    bool HasOtherParts() const { return hasOtherParts; }
    void NoteOtherParts() { hasOtherParts = true; }
    void ForgetOtherParts() { hasOtherParts = false; }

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
    bool hasOtherParts = false;
};

}
