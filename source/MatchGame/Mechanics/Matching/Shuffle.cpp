/*
 * Rearranges the blocks of a board so that a move becomes possible. The free blocks and their
 * cells are pooled first; then a few placements are searched for that leave a match or a combo one
 * swap away, or, failing that, a ready match. This search works on a map of colours and leaves the
 * board as it is, so giving up costs nothing. Only then are those blocks put down, and the others
 * spread at random and moved about until they make no matches or the iterations run out. The steps
 * share their lists, so their order matters.
 */
#include "MatchGame/Mechanics/Matching/Shuffle.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

using Key = Properties::Key;
using DataKey = Simulator::DataKey;

// Returns true only if blocks were moved and the commands to show it were queued.
bool Shuffle::Apply(Queue &queue) {
    if (simulator->GetBoolData(DataKey::GameOver))
        return false;
    const bool isForced = simulator->GetBoolData(DataKey::ForceShuffle);
    // The request is used up at once, even if the shuffle fails further down.
    if (isForced)
        simulator->SetBoolData(DataKey::ForceShuffle, false);
    else if (HasValidMove())
        return false;

    CollectPool();
    if (!FindMove()) {
        // An unforced shuffle gets here only without a valid move, so the game is over. A forced
        // one may fail on a board that can still be played, which must then go on.
        if (!isForced || !HasValidMove()) {
            simulator->SetBoolData(DataKey::GameOver, true);
            simulator->SetBoolData(DataKey::NoLegalMoves, true);
        }
        return false;
    }
    // An initial count of 0 means that moves aren't limited. With 20 initial moves and 0 left, the
    // board stays as it is and the game isn't marked as over here.
    const bool hasMovesLeft = simulator->CurrentMoveCount() > 0 || simulator->InitialMoveCount() == 0;
    if (!hasMovesLeft)
        return false;
    // Must run first: it takes its blocks and cells out of the pools that PlaceOthers hands out.
    Place();
    PlaceOthers();
    ++state.count;

    Queue &shown = simulator->NewQueue(Queue::Order::Parallel);
    shown.Enqueue<GenericAlert>(InSeries, *this, 0u);
    shown.Enqueue<Commands::Shuffle>(InSeries, settings.effectorViewDefinition.Get(), movedBlocks, settings.delay);
    queue.Enqueue(shown, InSeries);
    return true;
}

// A block stays in place if its properties, its tile, its own data field or the board's list of
// names says so. Without a ShuffleConfigDefinition no name is excluded.
bool Shuffle::IsShuffleable(BlockModel &block) const {
    if (!Board().GetBool(block, Key::Shuffleable) || Board().GetTileModel(block).noShuffle ||
        block.GetDataField(BlockDataField::Key::NoShuffle, true) != 0)
        return false;
    const auto *config = Board().TryGetDefinitionOfType<ShuffleConfigDefinition>();
    return !config || !ContainsName(config->noShuffleList, block.name);
}

// Fills the pools and the colour map. In the map a cell is noBlock, the colour of a matchable
// block that stays, or freeCell if its block can be shuffled. A block that stays but can't match
// also leaves noBlock, so nothing is placed there. blocks and positions get one entry each for
// every free block, and later steps rely on their equal length.
void Shuffle::CollectPool() {
    sides = {Vector2Int::Up, Vector2Int::Down, Vector2Int::Left, Vector2Int::Right};
    ShuffleList(sides, Board().random);
    if (colors.Size() != Board().Size())
        colors = Cube<int32_t>(Board().Size());
    std::fill(colors.begin(), colors.end(), noBlock);
    blocks.clear();
    positions.clear();
    movedBlocks.clear();
    // Keeps the lists, to save allocations. If this board needs fewer of them, the last ones stay empty.
    for (ColorBlocks &list : colorBlocks)
        list.blocks.clear();
    size_t colorCount = 0;

    Board().ForEachBlock([&](BlockModel &block) {
        const bool isMatchable = block.HasColor() && Board().GetBool(block, Key::Matchable);
        const int32_t color = block.VariantIndex();
        if (isMatchable)
            colors[block.cubeKey] = color;
        if (!IsShuffleable(block))
            return;
        // Overwrites the colour set above, since a block that will move away can't be counted on
        // for a match.
        colors[block.cubeKey] = freeCell;
        blocks.push_back(&block);
        positions.push_back(block.cubeKey);
        if (!isMatchable)
            return;
        const auto isSame = [&](const ColorBlocks &other) { return other.color == color; };
        // Searches only the lists in use. A new colour gets the index colorCount: with 2 colours
        // found and 3 lists kept, it takes over list 2, and colorCount becomes 3. A list is added
        // only when none is left over.
        const size_t index =
            std::find_if(colorBlocks.begin(), colorBlocks.begin() + colorCount, isSame) - colorBlocks.begin();
        if (index == colorBlocks.size())
            colorBlocks.emplace_back().blocks.reserve(Board().Tiles().size());
        colorCount = std::max(colorCount, index + 1);
        colorBlocks[index].color = color;
        colorBlocks[index].blocks.push_back(&block);
    });
    ShuffleList(positions, Board().random);
    // Shuffles only the lists in use, so that the colours are tried in random order and the empty
    // lists stay at the end.
    std::span<ColorBlocks> found(colorBlocks.data(), colorCount);
    ShuffleList(found, Board().random);
}

// --- Placing a few blocks for a move ---

bool Shuffle::FindMove() {
    placements.clear();
    fallback.clear();
    // A combo is looked for only if no colour can be brought one swap away from a match.
    if (FindMatch() || FindCombo())
        return true;
    // As a last resort, uses placements that match by themselves, without a move.
    placements.swap(fallback);
    return !placements.empty();
}

bool Shuffle::FindMatch() {
    // freePositions isn't in use yet, so it serves as a scratch list here.
    std::vector<Vector3Int> &cells = freePositions;
    auto assign = [&](std::vector<Placement> &list, const ColorBlocks &color) {
        for (size_t i = 0; i < cells.size(); i++)
            list.push_back({color.blocks[i], cells[i]});
    };
    // Lists left empty are harmless here, because FindShape refuses a colour without blocks at its
    // first cell.
    for (const ColorBlocks &color : colorBlocks) {
        for (const Vector3Int &cubeKey : positions) {
            path.clear();
            if (!FindShape(color, cubeKey, cubeKey))
                continue;
            // A copy, because MoveOneAside changes one of the cells, while path must still name
            // the original ones for the cleanup below.
            cells.assign(path.rbegin(), path.rend());
            // Keeps the first match found, before any cell is moved aside, in case no move turns
            // up.
            if (fallback.empty())
                assign(fallback, color);
            ShuffleList(cells, Board().random);
            if (MoveOneAside(cells, color.color)) {
                assign(placements, color);
                return true;
            }
            // MoveOneAside has undone its swaps, so freeing the cells of the path restores the map
            // for the next attempt.
            for (const Vector3Int &cell : path)
                colors[cell] = freeCell;
        }
    }
    return false;
}

// Finds free cells, from cubeKey on through its neighbours, where blocks of this colour would match. Blocks that stay
// in place may be part of the match. Adds the cells to `path`.
bool Shuffle::FindShape(const ColorBlocks &color, const Vector3Int &cubeKey, const Vector3Int &anchor) {
    const auto length = static_cast<int32_t>(path.size());
    // Each cell of the path uses up one block of the colour. With 2 free blocks the path ends at 2
    // cells, so a shape of 3 can only come about with a block that stays in place.
    if (length == state.shapes->MaxShapeSize() || length == static_cast<int32_t>(color.blocks.size()) ||
        ColorAt(cubeKey) != freeCell)
        return false;
    colors[cubeKey] = color.color;
    path.push_back(cubeKey);
    // Tested after each added cell, so the search stops as soon as blocks that stay supply the
    // rest of a shape. The path and its colours are left in place for the caller.
    if (FormsShape(anchor, color.color))
        return true;
    for (const Vector2Int &side : sides) {
        if (FindShape(color, cubeKey + Vector3Int(side), anchor))
            return true;
    }
    // Steps back: a failed call leaves the map and the path as it found them, which the next side
    // relies on.
    colors[cubeKey] = freeCell;
    path.pop_back();
    return false;
}

bool Shuffle::FormsShape(const Vector3Int &anchor, int32_t color) const {
    return std::any_of(state.shapes->shapes.begin(), state.shapes->shapes.end(), [&](const Shape &shape) {
        // Shapes are flat, so all their cells are looked up in the anchor's layer.
        return shape.shapeModel.Fits(anchor.XY(),
                                     [&](const Vector2Int &cell) { return ColorAt({cell, anchor.z}) == color; });
    });
}

// Turns a match into a possible move: moves one of its cells aside, so that the blocks match only after a swap.
bool Shuffle::MoveOneAside(std::vector<Vector3Int> &cells, int32_t color) {
    for (Vector3Int &cell : cells) {
        for (const Vector2Int &side : sides) {
            const Vector3Int beside = cell + Vector3Int(side);
            // Only a free cell can take the block. The match's other cells are no longer free: they already have its
            // colour.
            if (ColorAt(beside) != freeCell || !Board().IsPossibleSwap(cell.XY(), beside.XY(), Depth(), false, false))
                continue;
            // Tries the step on the map alone. The block must be able to swap back to its cell,
            // which is why the test above asks for a possible swap.
            std::swap(colors[cell], colors[beside]);
            // Looks at the whole layer, not just near the cell, as the moved block may complete
            // another shape with blocks that stay.
            if (!HasShape(color, cell.z)) {
                cell = beside;
                return true;
            }
            std::swap(colors[cell], colors[beside]);
        }
    }
    return false;
}

bool Shuffle::HasShape(int32_t color, int32_t depth) const {
    for (const Vector3Int &anchor : CubeCells(Board().GridSize(), depth)) {
        if (FormsShape(anchor, color))
            return true;
    }
    return false;
}

bool Shuffle::FindCombo() {
    auto isPiece = [&](BlockModel *block) {
        return block && combos.InCombo(block->name) && Board().GetBool(*block, Key::Movable);
    };
    Blocks pieces;
    for (const Vector2Int &cell : GridCells(Board().GridSize())) {
        BlockModel *block = Board().GetBlockModel(cell, Depth(), true);
        if (isPiece(block) && IsShuffleable(*block))
            pieces.push_back(block);
    }
    // A combo needs two pieces that can be moved. One is not enough, even if it could lie beside a piece that stays.
    if (pieces.size() < 2)
        return false;
    ShuffleList(pieces, Board().random);

    auto makeCombo = [&](BlockModel *block0, BlockModel *block1) {
        return MatchMaker::MatchesAnyCombo(Board(), combos, block0, block1) != nullptr;
    };
    std::pair<BlockModel *, BlockModel *> pair;
    Blocks kinds;
    for (BlockModel *piece : pieces) {
        // Compares the piece with earlier ones only, so it is never paired with itself. Two pieces
        // of the same name can still pair up: if only A combines with A, then in the order A, B, A
        // the third piece meets the first.
        const auto other =
            std::find_if(kinds.begin(), kinds.end(), [&](BlockModel *kind) { return makeCombo(piece, kind); });
        if (!pair.first && other != kinds.end())
            pair = {piece, *other};
        // One piece of each name is enough to try against the pieces that stay.
        if (std::none_of(kinds.begin(), kinds.end(), [&](const BlockModel *kind) { return kind->name == piece->name; }))
            kinds.push_back(piece);
    }

    for (const Vector3Int &cubeKey : positions) {
        for (const Vector2Int &side : sides) {
            const Vector3Int beside = cubeKey + Vector3Int(side);
            if (!Board().IsPossibleSwap(cubeKey.XY(), beside.XY(), Depth(), false, false))
                continue;
            // Both cells must be free, because both pieces are put down anew.
            if (pair.first && ColorAt(beside) == freeCell) {
                placements = {{pair.first, cubeKey}, {pair.second, beside}};
                return true;
            }
            BlockModel *fixed = Board().GetBlockModel(beside, true);
            // A shuffleable piece can't serve as the fixed half, since it will be moved elsewhere.
            if (!isPiece(fixed) || IsShuffleable(*fixed))
                continue;
            const auto fitting =
                std::find_if(kinds.begin(), kinds.end(), [&](BlockModel *kind) { return makeCombo(kind, fixed); });
            if (fitting != kinds.end()) {
                placements = {{*fitting, cubeKey}};
                return true;
            }
        }
    }
    return false;
}

void Shuffle::Place() {
    for (const auto &[block, cubeKey] : placements) {
        Board().SetBlockModel(cubeKey, block);
        // Removes one cell and one block for each placement, so the two pools stay equally long.
        std::erase(positions, cubeKey);
        std::erase(blocks, block);
        movedBlocks.push_back(block);
    }
}

// --- Placing the remaining blocks ---

void Shuffle::PlaceOthers() {
    ShuffleList(blocks, Board().random);
    // Every remaining block gets a cell, matches or not. The blocks from Place aren't in the list,
    // so the prepared move stays where it is.
    for (size_t i = 0; i < blocks.size(); i++)
        Board().SetBlockModel(positions[i], blocks[i]);

    cleanBlocks.clear();
    dirtyBlocks.clear();
    freePositions.clear();
    for (BlockModel *block : blocks) {
        // Blocks are taken off one by one, so later ones are judged without them. In a lone row of
        // three, the first one tested is removed, and the other two then make no match and stay.
        if (!matchMaker.FindMatch(Board(), *state.shapes, *block)) {
            cleanBlocks.push_back(block);
            continue;
        }
        freePositions.push_back(block->cubeKey);
        dirtyBlocks.push_back(block);
        Board().SetBlockModel(block->cubeKey, nullptr);
    }
    // The limit is needed because some boards have no arrangement without matches, and blocks
    // could be exchanged forever.
    for (int32_t i = 0; i < settings.maxIterations && !dirtyBlocks.empty(); i++)
        PlaceElsewhere();
    // Puts back what is left, even where it matches, so that no block is lost. There is a free
    // cell for each, as PlaceElsewhere adds or removes cells and blocks in equal numbers.
    for (BlockModel *block : dirtyBlocks) {
        Board().SetBlockModel(freePositions.back(), block);
        freePositions.pop_back();
    }
    movedBlocks.insert(movedBlocks.end(), blocks.begin(), blocks.end());
}

// Puts one of the dirtyBlocks on a free cell where it makes no match. If there is no such cell, takes a block that was
// already placed off the board again, to make room.
void Shuffle::PlaceElsewhere() {
    BlockModel *block = dirtyBlocks.front();
    dirtyBlocks.erase(dirtyBlocks.begin());
    for (auto cell = freePositions.begin(); cell != freePositions.end(); ++cell) {
        Board().SetBlockModel(*cell, block);
        if (!matchMaker.FindMatch(Board(), *state.shapes, *block)) {
            // Erasing invalidates the iterator, so the loop must not go on after this.
            freePositions.erase(cell);
            cleanBlocks.push_back(block);
            return;
        }
        Board().SetBlockModel(*cell, nullptr);
    }
    // Goes to the back of the queue, so that the other blocks get their turn before this one is
    // tried again.
    dirtyBlocks.push_back(block);
    if (cleanBlocks.empty())
        return;
    BlockModel *clean = cleanBlocks.front();
    cleanBlocks.erase(cleanBlocks.begin());
    // With 2 blocks waiting for 2 cells, there are now 3 for 3, which gives the next call one more
    // cell to try.
    freePositions.push_back(clean->cubeKey);
    dirtyBlocks.push_back(clean);
    Board().SetBlockModel(clean->cubeKey, nullptr);
}

bool ShuffleLogic::ShouldApply() {
    const BlockGoalSet *goals = simulator->GetBlockGoalSet();
    // A board whose goals are complete needs no further move, so even a forced shuffle is held
    // back.
    if (simulator->GetBoolData(DataKey::GameOver) || (goals && goals->IsComplete()))
        return false;
    // A forced shuffle skips the search for a valid move. The flag is only read here and is
    // cleared in Apply.
    return simulator->GetBoolData(DataKey::ForceShuffle) ||
           !matchMaker.HasValidMove(Board(), *state.shapes, combos, !settings.shuffleSingles);
}

void ShuffleConfigDefinition::Describe(TypeDescription<ShuffleConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>().Fields<&ShuffleConfigDefinition::noShuffleList>();
}
DESCRIBED_TYPE(ShuffleConfigDefinition, "MatchGame.ShuffleConfigDefinition")

void ShuffleSettings::Describe(TypeDescription<ShuffleSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&ShuffleSettings::maxIterations, &ShuffleSettings::delay, &ShuffleSettings::effectorViewDefinition,
                &ShuffleSettings::shuffleSingles>();
    // Adds the inherited rules for shapes and combos to the shuffle's own fields.
    MatchRules::DescribeIn(type);
}
DESCRIBED_TYPE(MechanicDefinitionOf<Shuffle>, "MatchGame.ShuffleDefinition")

void ShuffleLogicSettings::Describe(TypeDescription<ShuffleLogicSettings> type) {
    type.Base<MechanicListSettings>().Fields<&ShuffleLogicSettings::shuffleSingles>();
    MatchRules::DescribeIn(type);
}
DESCRIBED_TYPE(MechanicListDefinitionOf<ShuffleLogic>, "MatchGame.ShuffleLogicDefinition")

}
