#pragma once

#include "MatchGame/Mechanics/Matching/MatchShapes.h"
#include "MatchGame/Simulator/Simulator.h"

#include <span>

namespace MatchGame {

// Recolours the blocks that a refill has just spawned, before anybody sees them: so that they match, or so that they
// don't. It keeps nothing from one pass to the next.
class CascadePlanter {
public:
    static constexpr int32_t UNLIMITED = -1;

    // Connected new blocks whose colours may still be changed.
    using Group = std::span<Simulator::SpawnedBlock>;

    // Starts a pass over the newly spawned blocks that can match. Returns them in connected groups, in random order.
    std::span<Group> Begin(Simulator &simulator);

    // Recolours up to pieceLimit blocks of the group to complete the best possible shape, and removes the shape's
    // blocks from the group. Returns how many changed colour; nullopt if no shape is possible.
    std::optional<int32_t> Plant(Group &group, const MatchShapesDefinition &shapes, int32_t pieceLimit);
    // Prevents the member's match if that has at least minShapeSize blocks: recolours the member, so that it matches
    // nothing or only a less important shape, and removes it from the group. Returns whether it did.
    bool Spoil(Group &group, size_t member, const MatchShapesDefinition &shapes, int32_t minShapeSize);
    // Whether a block has changed its colour in this pass.
    bool DidRecolor() const { return didRecolor; }

private:
    struct Cell {
        // The colour of the cell's block; nullopt if it has none that can match.
        std::optional<int32_t> color;
        int32_t originalColor = 0;
        const Simulator::SpawnedBlock *spawned = nullptr;
        bool isGrouped = false;
        // Whether a match was planted or spoilt here already.
        bool isTaken = false;
    };
    // A shape and the cell where it fits.
    struct Fit {
        int32_t shapeIndex;
        Vector2Int origin;
    };

    Cell &CellOf(const Simulator::SpawnedBlock &spawned) { return cells[spawned.block->GridKey()]; }
    void AddToGroup(const Vector2Int &gridKey);
    std::optional<Fit> FindBestFit(const MatchShapesDefinition &shapes, const Vector2Int &gridKey,
                                   int32_t pieceLimit) const;
    bool Fits(const ShapeModel &shape, const Vector2Int &origin, int32_t color, int32_t pieceLimit) const;
    // Gives the member its final colour, and removes it from the group. Returns whether the colour has changed.
    bool Settle(Group &group, size_t member, int32_t color);

    BoardModel *board = nullptr;
    Grid<Cell> cells;
    std::vector<Simulator::SpawnedBlock> members;
    std::vector<Group> groups;
    std::vector<int32_t> colors;
    bool didRecolor = false;
};

}
