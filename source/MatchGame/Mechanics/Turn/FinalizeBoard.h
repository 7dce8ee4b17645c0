#pragma once

#include "MatchGame/Mechanics/Matching/MatchMaker.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct FinalizeBoardSettings : MechanicSettings, MatchRules {
    // Leaves matches that are there from the start.
    bool allowMatchesOnStart = false;
    static void Describe(TypeDescription<FinalizeBoardSettings> type);
};

// Settles at the start of a level what its board leaves to chance: looks and colours, so that nothing matches yet, but
// a move is there.
class FinalizeBoard final : public MechanicOf<FinalizeBoardSettings> {
public:
    explicit FinalizeBoard(const Settings &settings)
        : MechanicOf(settings), matchMaker(Depth()), combos(settings.matchCombos) {}

    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override { return false; }

private:
    struct Cell {
        // Its colour is not to be changed.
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
    // The cells to paint for a match that is one swap away.
    std::vector<Vector2Int> FindPreparedMatch(const std::vector<Vector2Int> &anchors,
                                              const MatchShapesDefinition &shapes);
    // Puts one of the cells beside the others, so that nothing matches yet.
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
