#pragma once

#include "MatchGame/Mechanics/Matching/MatchMaker.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct FinalizeBoardSettings : MechanicSettings, MatchRules {
    bool allowMatchesOnStart = false;
    static void Describe(TypeDescription<FinalizeBoardSettings> type);
};

// Chooses the random looks and colours of a board at the start of a level, so that nothing matches yet, but a move is
// possible.
class FinalizeBoard final : public MechanicOf<FinalizeBoardSettings> {
public:
    explicit FinalizeBoard(const Settings &settings)
        : MechanicOf(settings), matchMaker(Depth()), combos(settings.matchCombos) {}

    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override { return false; }

private:
    struct Cell {
        // Whether the block's colour must not be changed.
        bool isLocked = false;
        bool isMatchable = false;
        bool isMovable = false;
    };

    void Settle(const Vector3Int &cubeKey);
    void PaintRandomBlocks();
    void PaintAnyBlocks();
    void PreventMatches(const MatchShapesDefinition &shapes);
    void EnsureMove(const MatchShapesDefinition &shapes);
    bool Fits(const Shape &shape, const Vector2Int &cell) const;
    // Returns cells to paint in one colour for a match that is one swap away.
    std::vector<Vector2Int> FindPreparedMatch(const std::vector<Vector2Int> &anchors,
                                              const MatchShapesDefinition &shapes);
    // Replaces one of the cells by a neighbour, so that the cells match only after a swap. Returns false if that isn't
    // possible.
    bool MoveOneAside(std::vector<Vector2Int> &painted, const std::array<Vector2Int, 4> &sides,
                      const MatchShapesDefinition &shapes) const;
    bool HasShape(const std::vector<Vector2Int> &painted, const MatchShapesDefinition &shapes) const;

    MatchMaker matchMaker;
    MatchCombos combos;
    Grid<Cell> cells;
    Blocks randomBlocks;
    Blocks anyBlocks;
};

}
