/*
 * Recolours blocks of a refill so that they complete a match, or so that they don't. Begin copies
 * the board's colours into a grid of cells and splits the spawned blocks into connected groups.
 * Plant and Spoil try out colours on that grid only, and Settle then applies the chosen one to the
 * real block. Cells that are used up are marked as taken, and their blocks leave the group, so
 * that later calls for the same refill don't undo earlier ones.
 */
#include "MatchGame/Mechanics/Difficulty/Cascades/CascadePlanter.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"

namespace MatchGame {

// Must run before Plant and Spoil for each refill. The groups it returns point into members and
// become invalid with the next Begin.
std::span<CascadePlanter::Group> CascadePlanter::Begin(Simulator &simulator) {
    board = &simulator.Board();
    didRecolor = false;
    ResetGrid(cells, board->GridSize());
    board->ForEachBlock([&](BlockModel &block) {
        if (board->GetBool(block, Properties::Key::Matchable))
            cells[block.GridKey()] = {.color = block.VariantIndex(), .originalColor = block.VariantIndex()};
    });
    const std::vector<Simulator::SpawnedBlock> &spawnedBlocks = simulator.GetSpawnedBlocks();
    for (const Simulator::SpawnedBlock &spawned : spawnedBlocks) {
        if (board->GetBool(*spawned.block, Properties::Key::Matchable))
            CellOf(spawned).spawned = &spawned;
    }

    // Reserves memory for a whole board, since the groups point into the list.
    const size_t cellCount = board->Tiles().size();
    members.clear();
    members.reserve(cellCount);
    groups.clear();
    groups.reserve(cellCount);
    for (const Simulator::SpawnedBlock &spawned : spawnedBlocks) {
        const size_t first = members.size();
        AddToGroup(spawned.block->GridKey());
        // The group is what this call has added: if the list grew from 3 to 5 entries, it is
        // entries 3 and 4. Blocks that already belong to a group, or that can't match, add nothing
        // and so start no group.
        if (members.size() > first)
            ShuffleList(groups.emplace_back(std::span(members).subspan(first)), board->random);
    }
    ShuffleList(groups, board->random);
    board->GetRandomColorIndexList(colors, false, false);
    return groups;
}

void CascadePlanter::AddToGroup(const Vector2Int &gridKey) {
    if (!IsInside(gridKey, cells.Size()) || !cells[gridKey].spawned || cells[gridKey].isGrouped)
        return;
    // Marked before the neighbours are visited, or two adjacent blocks would call each other
    // without end.
    cells[gridKey].isGrouped = true;
    members.push_back(*cells[gridKey].spawned);
    for (const Vector2Int &offset : BoardModel::neighborOffsets)
        AddToGroup(gridKey + offset);
}

// Looks for the shape earliest in the list that the group can complete in a single colour, then
// recolours only the members which that shape covers. Returns how many of them changed colour, or
// nullopt if no shape fits. pieceLimit bounds the changes.
std::optional<int32_t> CascadePlanter::Plant(Group &group, const MatchShapesDefinition &shapes, int32_t pieceLimit) {
    ShuffleList(colors, board->random);
    std::optional<Fit> best;
    int32_t bestColor = 0;
    for (const int32_t color : colors) {
        // The whole group takes the colour on trial, so that a shape may cover several of its
        // members together with older blocks around them.
        for (const Simulator::SpawnedBlock &member : group)
            CellOf(member).color = color;
        for (const Simulator::SpawnedBlock &member : group) {
            const std::optional<Fit> fit = FindBestFit(shapes, member.block->GridKey(), pieceLimit);
            // Only a strictly earlier shape replaces the best one. Among equals the first found
            // stays, and the shuffled colours make that choice random.
            if (fit && (!best || fit->shapeIndex < best->shapeIndex)) {
                best = fit;
                bestColor = color;
            }
        }
    }
    // Undoes the trial colours, also for members that the shape won't cover. The real blocks
    // haven't been touched yet.
    for (const Simulator::SpawnedBlock &member : group)
        CellOf(member).color = member.block->VariantIndex();
    if (!best)
        return std::nullopt;

    const ShapeModel &shape = shapes.shapes[best->shapeIndex].shapeModel;
    // Covers cells outside the group as well, so that no later shape counts on the same blocks.
    for (const ShapeModel::Root &root : shape.roots)
        cells[best->origin + root.position].isTaken = true;
    int32_t recolored = 0;
    // Runs backwards because Settle removes the member and moves the following ones down. Removing
    // entry 2 of 4 moves entry 3 to its place, and that one has already been handled.
    for (size_t i = group.size(); i-- > 0;) {
        if (shape.Contains(group[i].block->GridKey() - best->origin))
            recolored += Settle(group, i, bestColor);
    }
    return recolored;
}

// Gives one member a colour that matches less well. Returns false, without a change, if it is in
// no match, if the match is smaller than minShapeSize, or if no colour is an improvement.
bool CascadePlanter::Spoil(Group &group, size_t member, const MatchShapesDefinition &shapes, int32_t minShapeSize) {
    const Vector2Int gridKey = group[member].block->GridKey();
    const std::optional<Fit> present = FindBestFit(shapes, gridKey, UNLIMITED);
    if (!present || shapes.shapes[present->shapeIndex].Size() < minShapeSize)
        return false;

    ShuffleList(colors, board->random);
    // One past the last index, so that no match at all ranks above every shape. With 4 shapes and
    // a present match of index 1, a colour that leads to shape 3 is chosen, but is replaced if a
    // later one leads to none (4).
    const int32_t noShape = static_cast<int32_t>(shapes.shapes.size());
    int32_t leastShape = present->shapeIndex;
    std::optional<int32_t> chosen;
    Cell &cell = cells[gridKey];
    for (const int32_t color : colors) {
        cell.color = color;
        const std::optional<Fit> fit = FindBestFit(shapes, gridKey, UNLIMITED);
        if (const int32_t shape = fit ? fit->shapeIndex : noShape; shape > leastShape) {
            leastShape = shape;
            chosen = color;
        }
    }
    cell.color = group[member].block->VariantIndex();
    if (!chosen)
        return false;
    // Keeps later shapes from using this cell, which could otherwise bring the block back into a
    // match.
    cell.isTaken = true;
    Settle(group, member, *chosen);
    return true;
}

// Lays each part of each shape on the cell in turn, so every position that covers the cell is
// tried. The first hit has the lowest index. The cell must have a colour, as those of group
// members do.
std::optional<CascadePlanter::Fit> CascadePlanter::FindBestFit(const MatchShapesDefinition &shapes,
                                                               const Vector2Int &gridKey, int32_t pieceLimit) const {
    const int32_t color = *cells[gridKey].color;
    for (int32_t index = 0; index < std::ssize(shapes.shapes); index++) {
        const ShapeModel &shape = shapes.shapes[index].shapeModel;
        for (const ShapeModel::Root &anchor : shape.roots) {
            if (Fits(shape, gridKey - anchor.position, color, pieceLimit))
                return Fit{index, gridKey - anchor.position};
        }
    }
    return std::nullopt;
}

bool CascadePlanter::Fits(const ShapeModel &shape, const Vector2Int &origin, int32_t color, int32_t pieceLimit) const {
    int32_t pieces = 0;
    return shape.Fits(origin, [&](const Vector2Int &gridKey) {
        if (!IsInside(gridKey, cells.Size()))
            return false;
        const Cell &cell = cells[gridKey];
        if (cell.color != color || cell.isTaken)
            return false;
        // Counts the blocks that would have to change colour. A shape of three with one spawned
        // block already in the right colour and two in others needs a limit of at least 2. Older
        // blocks cost nothing, as they only fit in their own colour.
        pieces += cell.isGrouped && cell.originalColor != color;
        return pieceLimit < 0 || pieces <= pieceLimit;
    });
}

// Takes the member out of the group and makes its colour final. The result tells whether the
// colour differs from the block's own, while didRecolor also needs SetColor to report success.
bool CascadePlanter::Settle(Group &group, size_t member, int32_t color) {
    // A copy, because the shift overwrites this entry. The span then shrinks by one, while the
    // list behind it keeps its size, so the other groups stay valid.
    const Simulator::SpawnedBlock spawned = group[member];
    std::shift_left(group.begin() + static_cast<ptrdiff_t>(member), group.end(), 1);
    group = group.first(group.size() - 1);

    CellOf(spawned).color = color;
    BlockModel &block = *spawned.block;
    if (block.VariantIndex() == color)
        return false;
    if (!block.variants.empty() && SetColor(*board, block, block.variants[0], color)) {
        didRecolor = true;
        if (spawned.command)
            spawned.command->Refresh(block);
    }
    return true;
}

}
