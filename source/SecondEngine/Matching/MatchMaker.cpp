/*
 * Finds matches in two stages: a flood fill collects connected blocks of one colour into a group,
 * then a shape is laid on each cell of the group until it fits entirely inside. The fill can treat
 * two blocks as swapped, so a move can be judged without touching the board. HasValidMove passes
 * candidate moves to matchMechanic, which runs the same two stages with its own match maker. The
 * board is also reached through matchMechanic, so that must be set before any search.
 */
#include "SecondEngine/Matching/MatchMaker.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Matching/MatchMechanic.h"

#include <algorithm>

namespace PuzzleGame {

void MatchShape::Describe(TypeDescription<MatchShape> type) {
    type.Fields<&MatchShape::definition, &MatchShape::spawnBlock>();
}
void MatchShapesDefinition::Describe(TypeDescription<MatchShapesDefinition> type) {
    type.Base<DataAsset>().Fields<&MatchShapesDefinition::matchShapes>();
}
DESCRIBED_TYPE(MatchShapesDefinition, "PuzzleGame.MatchShapesDefinition")
void MatchMaker::Describe(TypeDescription<MatchMaker> type) {
    type.Fields<&MatchMaker::colorTrait, &MatchMaker::breakableTapTrait, &MatchMaker::depth, &MatchMaker::matchMechanic,
                &MatchMaker::matchFilter>();
}

void MatchShapesDefinition::GetRandomizedList(Norvex::Randomizer &randomizer, std::vector<const Shape *> &list) const {
    list.clear();
    // The list points into matchShapes, so it must not outlive a change to that vector.
    for (const MatchShape &shape : matchShapes)
        list.push_back(&shape.Shape());
    randomizer.ShuffleList(list);
}

BoardSimulator &MatchMaker::Simulator() const { return matchMechanic->Simulator(); }

// --- Groups and shapes ---

void MatchMaker::GetConnectedObjects(const Block &block, const Vector3Int &cell, SlotList &group,
                                     const DualVector3Int &trade) const {
    const BoardSimulator &simulator = Simulator();
    const BoardSpace &space = simulator.BoardSpace();
    // If both cells of the trade are the same, each cell maps to itself and the board is searched
    // as it stands.
    Connect({simulator, group, space.NumberOf(trade.vector0), space.NumberOf(trade.vector1)}, block,
            space.NumberOf(cell));
}

void MatchMaker::Connect(const Search &search, const Block &block, int32_t cell) const {
    const BoardSpace &space = search.simulator.BoardSpace();
    // Add comes last, so that only cells that pass the other tests enter the group. A cell that is
    // already in it ends the recursion.
    if (!space.Contains(cell) || space.IsLocked(cell) || space.IsLocked(block) || search.simulator.IsMoving(block) ||
        !matchFilter.DidPass(block) || !search.group.Add(cell))
        return;
    int32_t color;
    // A block of the default colour has been added by now, but doesn't spread: its group is just
    // itself.
    if (!block.TryGetNonDefaultTraitValue(colorTrait, color))
        return;
    for (const int32_t neighbor : space.NeighborsOf(cell)) {
        // Reads the board as if the swap were done. If a block goes from cell 4 to cell 5, the
        // search starts at 5, and its neighbour 4 is looked up as the occupant of 5. Without this,
        // the block would find itself on its old cell and count twice.
        const Block &other = space.OccupantAt(neighbor == search.traded0   ? search.traded1
                                              : neighbor == search.traded1 ? search.traded0
                                                                           : neighbor);
        if (other && other.GetTraitValue(colorTrait) == color && !search.group.Contains(neighbor))
            Connect(search, other, neighbor);
    }
}

void MatchMaker::GetMatchedCells(const Vector3Int &anchor, const Shape &shape, const SlotList &group,
                                 std::vector<Vector3Int> &matchedCells) const {
    matchedCells.clear();
    const BoardSpace &space = Simulator().BoardSpace();
    shapeEnumerator.Reset(anchor, shape, space);
    while (shapeEnumerator.MoveNext()) {
        const Vector3Int &cell = shapeEnumerator.Current();
        // One cell outside the group spoils the whole fit, and the empty list tells the caller so.
        if (!group.Contains(space.NumberOf(cell))) {
            matchedCells.clear();
            return;
        }
        // Lists a repeated cell once, so that the size can be compared with the shape's
        // RayCount().
        if (std::ranges::count(matchedCells, cell) == 0)
            matchedCells.push_back(cell);
    }
}

bool MatchMaker::FitsAnywhere(const Shape &shape, const SlotList &group, std::vector<Vector3Int> &matchedCells,
                              Vector3Int &matchOrigin, const Vector3Int *origin) const {
    matchOrigin = {};
    if (group.Count() < shape.RayCount())
        return false;
    const BoardSpace &space = Simulator().BoardSpace();
    // The first fitting anchor wins, in the order in which the group was found. If a fit misses
    // `origin`, the search goes on with the next anchor. After a false result, matchedCells and
    // matchOrigin may still hold such a rejected fit, so callers must read them only on success.
    for (const int32_t number : group) {
        GetMatchedCells(space.CellAt(number), shape, group, matchedCells);
        if (std::ssize(matchedCells) < shape.RayCount())
            continue;
        matchOrigin = space.CellAt(number);
        if (!origin || std::ranges::count(matchedCells, *origin) > 0)
            return true;
    }
    return false;
}

bool MatchMaker::MatchesShape(const Shape &shape, const SlotList &group, std::vector<Vector3Int> &matchedCells,
                              Vector3Int &matchOrigin, const Vector3Int &origin) const {
    return FitsAnywhere(shape, group, matchedCells, matchOrigin, &origin);
}

bool MatchMaker::MatchesAnyShape(const MatchShapesDefinition &shapes, const SlotList &group,
                                 std::vector<Vector3Int> &matchedCells) const {
    Vector3Int matchOrigin;
    return std::ranges::any_of(shapes.matchShapes, [&](const MatchShape &shape) {
        return FitsAnywhere(shape.Shape(), group, matchedCells, matchOrigin, nullptr);
    });
}

// --- Moves ---

bool MatchMaker::HasValidMove() const {
    // Two directions are enough for pairs of blocks, because IsValidMove tests both blocks of the
    // pair on each other's cell.
    constexpr Vector3Int up{0, 1, 0}, right{1, 0, 0};
    const BoardSpace &space = Simulator().BoardSpace();
    const int32_t layer = depth ? depth->DefaultValue() : 0;
    for (const Vector3Int &cell : space.OccupiedCells()) {
        if (cell.z != layer)
            continue;
        if (space.TryGetOccupant(cell).TraitEquals(breakableTapTrait, 1) || IsValidMove(cell, cell + up) ||
            IsValidMove(cell, cell + right))
            return true;
        // This loop only visits blocks, and pairs each with the cells above and to the right. So empty cells below and
        // to the left are checked here.
        for (const Vector3Int &gap : {cell - up, cell - right}) {
            if (!space.TryGetOccupant(gap) && IsValidMove(cell, gap))
                return true;
        }
    }
    return false;
}

// The mechanic decides with its own shapes and match maker. Of this object's traits, HasValidMove
// uses only breakableTapTrait and depth.
bool MatchMaker::IsValidMove(const Vector3Int &cell0, const Vector3Int &cell1) const {
    return matchMechanic->CellsHasFutureMatches(cell0, cell1);
}

}
