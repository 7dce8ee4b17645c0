#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

class LinkedCells;
class SettleMechanic;
class SpawnMechanic;

// Handles the layer of pieces that lie over cells without filling them: blocks fall through such a cell, and a hit on
// it meets the piece. Also tells whether a column has room for one more block, so every board needs this rule.
class PassThroughMechanic final : public Mechanic, public IInitialSetup {
public:
    // Raised when a cell of the pass-through layer becomes free over a free cell of the default layer. Passes the lower
    // cell.
    OrderedEvent<Vector3Int> cellVacated;

    void InitialSetup() override;

    int32_t DefaultDepth() const { return defaultDepth ? defaultDepth->DefaultValue() : 0; }
    int32_t PassThroughDepth() const { return passThroughDepth ? passThroughDepth->DefaultValue() : 0; }

    bool IsPassThroughCell(const Vector3Int &cell) const;
    // Whether other blocks can fall through the cell that this block lies over. With `checkHp`, only while this block
    // has hit points left.
    bool IsPassThroughBlock(const Block &block, bool checkHp) const;
    // Whether the cell itself, or the piece over it on the pass-through layer, lets blocks fall through.
    bool AnyPassThrough(const Vector3Int &cell, bool checkHp) const;

    // Whether the cell is on the board, and neither locked nor claimed.
    bool IsAvailable(const Vector3Int &cell) const;
    // Returns the cell that feeds this cell's column with blocks, or (0, 0, 0) if there is none.
    Vector3Int Origin(const Vector3Int &cell) const;
    bool AvailableBeyondPassThrough(const Vector3Int &cell) const;
    // Whether the column below the cell can take one more block.
    bool HasFreeSpaceFrom(const Vector3Int &cell) const;
    bool HasFreeSpaceFrom(int32_t number) const;
    bool HasFreeSpace(const Vector3Int &cell) const { return HasFreeSpaceFrom(Origin(cell)); }

    // Whether a hit on this cell of the default layer meets a piece above it instead. That piece lies on
    // `passThroughCell`.
    bool InterceptDefault(const Vector3Int &cell, Vector3Int &passThroughCell) const;
    bool InterceptPassThrough(const Vector3Int &passThroughCell, Vector3Int &cell) const;
    void OnCellBecameAvailable(const Vector3Int &cell);

    static void Describe(TypeDescription<PassThroughMechanic> type);

private:
    bool AvailableBeyondPassThrough(int32_t number) const;

    const LinkedCells *links = nullptr;

    Ref<Trait> defaultDepth, passThroughDepth, passThrough, hitPoints, spawnerCell, movable;
    Ref<SettleMechanic> settleMechanic;
    Ref<SpawnMechanic> spawnMechanic;
};

}
