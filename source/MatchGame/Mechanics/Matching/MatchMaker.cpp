/*
 * Collects groups of linked blocks, lists the blocks that a placed shape takes, and tests which
 * swaps and taps have an effect. Group searches read the board through a View, so Flood handles
 * the real board and a swap that hasn't been made in the same way. The visited grid lasts from one
 * StartSearch to the next, while group is overwritten by each Flood. HasValidMove and FindMoves
 * let filter drop pairs of cells before IsValidMove examines the rest in full.
 */
#include "MatchGame/Mechanics/Matching/MatchMaker.h"

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

using Key = Properties::Key;

namespace {

bool Contains(const Blocks &blocks, const BlockModel &block) {
    return std::find(blocks.begin(), blocks.end(), &block) != blocks.end();
}

}

void BlockGroup::Clear(const Vector2Int &gridSize) {
    if (byCell.Size() != gridSize)
        byCell = Grid<BlockModel *>(gridSize);
    else
        for (const Member &member : members)
            byCell[member.cell] = nullptr;
    members.clear();
}

void BlockGroup::Add(const Member &member) {
    members.push_back(member);
    byCell[member.cell] = member.block;
}

// Keeps the order of the other members, on which the choice between equal fits depends. A block
// that isn't in the group is ignored.
void BlockGroup::Remove(const BlockModel &block) {
    const auto found =
        std::find_if(members.begin(), members.end(), [&](const Member &member) { return member.block == &block; });
    if (found == members.end())
        return;
    byCell[found->cell] = nullptr;
    members.erase(found);
}

// The blocks at one depth of the board, as they are or as they would be after a swap.
class MatchMaker::View {
public:
    View(const BoardModel &board, int depth) : board(board), depth(depth) {}
    // One of the blocks may be null: then the other one goes to the empty cell.
    View(const BoardModel &board, int depth, const Move &move, BlockModel *block0, BlockModel *block1)
        : View(board, depth) {
        // Each entry pairs one block's cell with the other block, so swapped[1] is block0 at its
        // new cell. An empty cell has no block to ask, so its position comes from the move.
        swapped = {{{block0 ? block0->GridKey() : move[0], block1}, {block1 ? block1->GridKey() : move[1], block0}}};
        isSwapped = true;
    }

    const BoardModel &board;
    // The two cells of the swap, with the blocks that it brings there.
    std::array<Member, 2> swapped;

    Member At(const Vector2Int &cell) const {
        const Vector3Int key = board.ResolveKey(Vector3Int(cell, depth));
        for (const Member &member : swapped) {
            // The key is compared after it was resolved, because the resolved cell may differ from
            // the one asked for. A view without a swap never fills swapped, hence the check of
            // isSwapped first.
            if (isSwapped && member.cell == key.XY())
                return member;
        }
        return {key.XY(), board.GetBlockModel(key, true)};
    }
    bool CanMatch(const Member &member) const {
        return member.block && member.block->HasColor() && Has(member, Key::Matchable) && Has(member, Key::Breakable);
    }

private:
    // The tile's value goes before the block's if the tile has the key. The member's cell is used
    // rather than the block's own, so a swapped block is judged by the tile it would come to.
    bool Has(const Member &member, Key key) const {
        const Vector3Int cubeKey(member.cell, member.block->Depth());
        const bool tileDecides =
            !board.GetTileModel(member.cell).properties.empty() && board.TileModelContains(cubeKey, key);
        return tileDecides ? board.GetBoolFromTileModel(cubeKey, key) : board.GetBoolFromBlock(*member.block, key);
    }

    int depth;
    bool isSwapped = false;
};

// --- Groups ---

void MatchMaker::Visit(const Member &member) {
    // Flood has checked the cell it asked for, but At may have resolved it to another cell that
    // was visited already.
    if (std::exchange(visited[member.cell], true))
        return;
    group.Add(member);
    path.push_back({member, 0});
}

// Fills group with the blocks reached from start. If start can't match or was visited since
// StartSearch, the group stays empty. The order of the sides determines the order of the members,
// and so which cell wins when a shape fits at several.
void MatchMaker::Flood(const View &view, const Member &start) {
    static constexpr std::array<Vector2Int, 4> sides{Vector2Int(-1, 0), {1, 0}, {0, 1}, {0, -1}};
    group.Clear(view.board.GridSize());
    if (!view.CanMatch(start))
        return;
    // A depth-first search: a neighbour's own neighbours come before the next neighbour.
    Visit(start);
    while (!path.empty()) {
        Step &step = path.back();
        if (step.triedSides == sides.size()) {
            path.pop_back();
            continue;
        }
        // The block and the cell are taken out here because Visit adds to path, after which the
        // reference step may no longer be valid.
        const BlockModel &from = *step.from.block;
        const Vector2Int cell = step.from.cell + sides[step.triedSides++];
        if (!visited.HasKey(cell) || visited[cell])
            continue;
        const Member next = view.At(cell);
        // Compared with the block it is reached from, not with the start. A block with two colours
        // can therefore link neighbours that have no colour in common.
        if (view.CanMatch(next) && from.MatchesVariant(*next.block))
            Visit(next);
    }
}

BlockGroup &MatchMaker::GetConnectedObjects(const BoardModel &board, BlockModel &block) {
    Flood(View(board, depth), {block.GridKey(), &block});
    return group;
}

// The order of the list decides, not the size: a small shape listed first is returned even if a
// larger one fits too.
const Shape *MatchMaker::MatchesAnyShape(const MatchShapesDefinition &shapes, const BlockGroup &group) {
    for (const Shape &shape : shapes.shapes) {
        if (group.Count() < shape.Size())
            continue;
        for (const BlockGroup::Member &member : group.Members()) {
            if (shape.shapeModel.Fits(member.cell, [&](const Vector2Int &cell) { return group.Find(cell); }))
                return &shape;
        }
    }
    return nullptr;
}

const Shape *MatchMaker::FindMatch(const BoardModel &board, const MatchShapesDefinition &shapes, BlockModel &block) {
    StartSearch(board);
    return MatchesAnyShape(shapes, GetConnectedObjects(board, block));
}

// --- Matches ---

void MatchMaker::GetMatchedBlocks(const Shape &shape, const BlockGroup &from, const Vector2Int &cell,
                                  Blocks &matchedBlocks, bool matchExtensions, const MatchShapesDefinition &shapes) {
    const ShapeModel &model = shape.shapeModel;
    if (from.Count() < shape.Size() || !model.Fits(cell, [&](const Vector2Int &root) { return from.Find(root); }))
        return;
    for (const ShapeModel::Root &root : model.roots)
        matchedBlocks.push_back(from.Find(cell + root.position));
    // AddPerpendicular reads the first block, so an empty list must not get there.
    if (matchedBlocks.empty())
        return;

    for (const ShapeModel::Root &root : model.roots) {
        for (const Vector2Int &direction : root.directions) {
            if (!matchExtensions || direction == Vector2Int::Zero)
                continue;
            Vector2Int next = cell + root.position + direction;
            // Runs on until a gap or a block that is already in the list. In a row of five, a
            // shape of three cells whose last one points right also takes the fourth and fifth.
            for (BlockModel *block = from.Find(next); block && !Contains(matchedBlocks, *block);
                 block = from.Find(next)) {
                matchedBlocks.push_back(block);
                next += direction;
            }
        }
    }
    if (shape.breakPerpendicular >= 1)
        AddPerpendicular(shape, from, matchedBlocks, shapes);
}

// Adds blocks that stick out at right angles from a straight match. Each matched block looks to
// both sides and takes its neighbours there if, together with itself, they number at least
// breakPerpendicular.
void MatchMaker::AddPerpendicular(const Shape &shape, const BlockGroup &from, Blocks &matchedBlocks,
                                  const MatchShapesDefinition &shapes) {
    Vector2Int across = Vector2Int::One;
    const Vector2Int first = matchedBlocks[0]->GridKey();
    // Finds the direction across the line. Blocks at (2, 5), (3, 5) and (4, 5) differ in x, which
    // leaves (0, 1). A single block leaves (1, 1) and an L leaves (0, 0); neither has one
    // direction across, so nothing is added.
    for (const BlockModel *block : matchedBlocks) {
        if (block->cubeKey.x != first.x)
            across.x = 0;
        else if (block->cubeKey.y != first.y)
            across.y = 0;
    }
    if (across.x == across.y)
        return;

    // Counted before the loop, so that blocks added here don't grow arms of their own.
    const size_t count = matchedBlocks.size();
    for (size_t i = 0; i < count; i++) {
        arms.clear();
        for (const Vector2Int &step : {across, -across}) {
            arm.Clear(from.Size());
            Vector2Int next = matchedBlocks[i]->GridKey() + step;
            for (BlockModel *block = from.Find(next); block && !Contains(matchedBlocks, *block);
                 block = from.Find(next)) {
                arm.Add({next, block});
                next += step;
            }
            // If the blocks on this side match by themselves, they are left for that match.
            if (MatchesAnyShape(shapes, arm))
                continue;
            for (const Member &member : arm.Members())
                arms.push_back(member.block);
        }
        // The matched block counts as one. With breakPerpendicular at 3, one block above and one
        // below are enough, but a single one isn't.
        if (!arms.empty() && static_cast<int32_t>(arms.size()) + 1 >= shape.breakPerpendicular)
            matchedBlocks.insert(matchedBlocks.end(), arms.begin(), arms.end());
    }
}

const Combo *MatchMaker::MatchesAnyCombo(const BoardModel &board, const MatchCombos &combos, BlockModel *block0,
                                         BlockModel *block1) {
    for (BlockModel *block : {block0, block1}) {
        // Both blocks must exist and pass, which also makes it possible to read their names below.
        if (!block || !board.GetBool(*block, Key::Movable) || !board.GetBool(*block, Key::Comboable))
            return nullptr;
    }
    return combos.GetCombo(block0->name, block1->name);
}

// --- Moves ---

bool MatchMaker::IsValidMove(const BoardModel &board, const Move &move, const MatchShapesDefinition &shapes,
                             const MatchCombos &combos, bool allowSingles) {
    const bool allowSwapWithNoBlock = board.variables.GetBool(Variables::Key::AllowSwapWithNoBlock);
    // A pair that can't be swapped may still be a tap, which is given as the same cell twice.
    if (!board.IsPossibleSwap(move[0], move[1], depth, true, allowSwapWithNoBlock))
        return allowSingles && move[0] == move[1] && IsValidTap(board, move[0]);
    BlockModel *block0 = board.GetBlockModel(move[0], depth);
    BlockModel *block1 = board.GetBlockModel(move[1], depth);
    auto breaksAlone = [&](BlockModel *block) {
        return block && !block->HasModifier() && board.GetBool(*block, Key::BreakableSingle);
    };
    if (allowSingles && (breaksAlone(block0) || breaksAlone(block1)))
        return true;
    if (MatchesAnyCombo(board, combos, block0, block1))
        return true;

    // Both blocks may match at their new cells.
    const View view(board, depth, move, block0, block1);
    for (const Member &moved : {view.swapped[1], view.swapped[0]}) {
        // Each block needs a fresh search. Otherwise cells visited for the first one would be
        // missing from the second one's group.
        StartSearch(board);
        Flood(view, moved);
        if (group.Count() > 0 && MatchesAnyShape(shapes, group))
            return true;
    }
    return false;
}

bool MatchMaker::IsValidTap(const BoardModel &board, const Vector2Int &cell) const {
    BlockModel *block = board.TryGetBlockModel(Vector3Int(cell, depth));
    // A tile that redirects hits to a greater depth than this one rules the tap out.
    return block && !block->HasModifier() && board.GetBool(*block, Key::BreakableTap) &&
           board.GetIntFromTileModel(Vector3Int(cell, depth), Key::InterceptDepth) <= depth;
}

bool MatchMaker::HasValidMove(const BoardModel &board, const MatchShapesDefinition &shapes, const MatchCombos &combos,
                              bool allowSingles) {
    // Tries the move that was found last. Look-aheads call this again and again, and mostly that move is still there.
    thread_local Move known{};
    // The move may come from another board or match maker on this thread, so it is checked in full
    // against this board.
    if (IsValidMove(board, known, shapes, combos, allowSingles))
        return true;
    // Has to look at this board before MayBeValid is asked, as its answers rest on that look.
    filter.Look(board, depth, shapes, combos);
    for (const Vector2Int &cell : GridCells(board.GridSize())) {
        // The cell itself stands for a tap. Up and Right are enough for swaps, since each pair of
        // neighbours is then met once, from its lower or left cell.
        for (const Vector2Int &other : {cell, cell + Vector2Int::Up, cell + Vector2Int::Right}) {
            if (!filter.MayBeValid(cell, other) || !IsValidMove(board, {cell, other}, shapes, combos, allowSingles))
                continue;
            known = {cell, other};
            return true;
        }
    }
    return false;
}

// Appends to moves without emptying it. Moves that break a block without a match are included, as
// singles are always allowed here.
void MatchMaker::FindMoves(const BoardModel &board, const MatchShapesDefinition &shapes, const MatchCombos &combos,
                           std::vector<Move> &moves) {
    filter.Look(board, depth, shapes, combos);
    auto check = [&](const Vector2Int &cell, const Vector2Int &other) {
        if (filter.MayBeValid(cell, other) && IsValidMove(board, {cell, other}, shapes, combos, true))
            moves.push_back({cell, other});
    };
    for (const Vector2Int &cell : GridCells(board.GridSize())) {
        // Empty cells never begin a move. With a block at (3, 2) and nothing at (2, 2), the swap
        // is only met from the block, through the look to the left below.
        if (!board.GetBlockModel(cell, depth, true))
            continue;
        check(cell, cell + Vector2Int::Up);
        check(cell, cell + Vector2Int::Right);
        // Also tries swaps with empty cells on the left and below. Swaps with blocks there are already in the list.
        for (const Vector2Int &side : {Vector2Int::Left, Vector2Int::Down}) {
            if (!board.HasBlockModel(Vector3Int(cell + side, depth)))
                check(cell, cell + side);
        }
        check(cell, cell);
    }
}

}
