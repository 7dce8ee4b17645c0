#pragma once

#include "MatchGame/Mechanics/Matching/MatchShapes.h"
#include "MatchGame/Simulator/Simulator.h"

#include <span>

namespace MatchGame {

// Recolours the blocks that a refill has just spawned, before anybody sees them: so that they match, or so that they
// don't. It holds nothing beyond one pass.
class CascadePlanter {
public:
    static constexpr int32_t UNLIMITED = -1;

    // New blocks that hang together, as far as they are still free to change.
    using Group = std::span<Simulator::SpawnedBlock>;

    // Starts a pass: the groups, in random order.
    std::span<Group> Begin(Simulator &simulator);

    // Completes the best shape that some of the group can have a part in, and takes these out of the group. The answer
    // is how many blocks changed their colour, never more than the limit; none when no shape is possible.
    std::optional<int32_t> Plant(Group &group, const MatchShapesDefinition &shapes, int32_t pieceLimit);
    // Where the member is part of a shape of at least that size, gives it a colour with which it is part of none, or
    // of a lesser one, and takes it out of the group.
    bool Spoil(Group &group, size_t member, const MatchShapesDefinition &shapes, int32_t minShapeSize);
    // Whether a block has changed its colour in this pass.
    bool DidRecolor() const { return didRecolor; }

private:
    struct Cell {
        // None where nothing matchable lies.
        std::optional<int32_t> color;
        int32_t originalColor = 0;
        const Simulator::SpawnedBlock *spawned = nullptr;
        bool isGrouped = false;
        // Part of what was planted or spoilt before.
        bool isTaken = false;
    };
    // A shape where it fits.
    struct Fit {
        int32_t shapeIndex;
        Vector2Int origin;
    };

    Cell &CellOf(const Simulator::SpawnedBlock &spawned) { return cells[spawned.block->GridKey()]; }
    void AddToGroup(const Vector2Int &gridKey);
    std::optional<Fit> FindBestFit(const MatchShapesDefinition &shapes, const Vector2Int &gridKey,
                                   int32_t pieceLimit) const;
    bool Fits(const ShapeModel &shape, const Vector2Int &origin, int32_t color, int32_t pieceLimit) const;
    // Settles the member's colour, and takes it out of the group: whether it had another one.
    bool Settle(Group &group, size_t member, int32_t color);

    BoardModel *board = nullptr;
    Grid<Cell> cells;
    std::vector<Simulator::SpawnedBlock> members;
    std::vector<Group> groups;
    std::vector<int32_t> colors;
    bool didRecolor = false;
};

}
