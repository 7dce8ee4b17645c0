/*
 * Finds out where matches are possible without building groups of blocks. Look writes the block
 * colours into one flat array and tries each coloured place as the first cell of the simplest
 * shapes. Where one fits, MarkGroup marks the whole connected area, and MayMatch reads these marks
 * afterwards. Prepare has to run before any use of PlaceOf, since it sets the stride and margin.
 */
#include "MatchGame/Mechanics/Matching/MatchFilter.h"

namespace MatchGame {

using Key = Properties::Key;
using Cells = std::vector<Vector2Int>;

// Whether the smaller shape lies somewhere within the larger one.
static bool Contains(const Cells &larger, const Cells &smaller) {
    // Moves the smaller shape so that its first cell lies on each cell of the larger one in turn.
    // Shapes aren't rotated, so a row and a column stay separate.
    return std::ranges::any_of(larger, [&](const Vector2Int &place) {
        return std::ranges::all_of(
            smaller, [&](const Vector2Int &cell) { return std::ranges::count(larger, cell - smaller[0] + place) > 0; });
    });
}

std::vector<Cells> SimplestShapes(const MatchShapesDefinition &shapes) {
    std::vector<Cells> simplest;
    for (const Shape &shape : shapes.shapes) {
        Cells cells;
        for (const ShapeModel::Root &root : shape.shapeModel.roots)
            cells.push_back(root.position);
        // A shape without cells fits every block, so it counts as one with a single cell.
        if (cells.empty())
            cells.emplace_back();
        // Keeps the list minimal in whatever order the shapes come. After a row of three, a row of
        // five is skipped; if the five came first, the three removes it below.
        if (std::ranges::any_of(simplest, [&](const Cells &other) { return Contains(cells, other); }))
            continue;
        std::erase_if(simplest, [&](const Cells &other) { return Contains(other, cells); });
        simplest.push_back(std::move(cells));
    }
    return simplest;
}

void MatchFilter::Prepare(const MatchShapesDefinition &shapes, const Vector2Int &size) {
    // The definition is compared by address, so the distances are only worked out again for
    // another definition or board size.
    if (preparedShapes == &shapes && preparedSize == size)
        return;
    preparedShapes = &shapes;
    preparedSize = size;
    const std::vector<Cells> simplest = SimplestShapes(shapes);
    // The furthest any shape extends from its first cell on each axis. It is at least one, because
    // MarkGroup looks one step to each side.
    Vector2Int reach = Vector2Int::One;
    for (const Cells &cells : simplest) {
        for (const Vector2Int &cell : cells)
            reach = Math::Max(reach, Math::Max(cell - cells[0], cells[0] - cell));
    }
    // The gap of reach.y places stops a shape from running from one column into the next. For a
    // board 9 high and a reach of 2 by 2, the stride is 11 and the margin 24, so cell (1, 0) is at
    // 35.
    stride = size.y + reach.y;
    margin = reach.x * stride + reach.y;
    distances.clear();
    for (const Cells &cells : simplest) {
        std::vector<int32_t> &others = distances.emplace_back();
        for (size_t i = 1; i < cells.size(); i++)
            others.push_back((cells[i].x - cells[0].x) * stride + cells[i].y - cells[0].y);
    }
}

void MatchFilter::MarkGroup(int32_t place) {
    // Marked before its neighbours are visited, which ends the recursion. It never enters the
    // gaps, since it starts on a colour and they have none.
    if (std::exchange(isMatching[size_t(place)], true))
        return;
    for (const int32_t side : {place - 1, place + 1, place - stride, place + stride}) {
        if (colors[size_t(side)] == colors[size_t(place)])
            MarkGroup(side);
    }
}

bool MatchFilter::Look(const BoardModel &board, int depth, const MatchShapesDefinition &shapes) {
    Prepare(shapes, board.GridSize());
    // Whether all cells count as matching, since the board has a block that the filter can't judge.
    bool everything = false;
    colors.assign(size_t(PlaceOf({preparedSize.x, 0}) + margin), noColor);
    for (const TileModel &tile : board.Tiles()) {
        BlockModel *const block = board.GetBlockModel(tile.gridKey, depth);
        if (!block || !block->HasColor())
            continue;
        // Without tile properties, and with the block on its own cell, the block alone decides.
        // This saves the full lookup.
        const bool isPlain = tile.properties.empty() && block->GridKey() == tile.gridKey;
        const auto is = [&](Key key) {
            return isPlain ? board.GetBoolFromBlock(*block, key) : board.GetBool(*block, key);
        };
        if (!is(Key::Matchable) || !is(Key::Breakable))
            continue;
        colors[size_t(PlaceOf(tile.gridKey))] = block->VariantIndex();
        // All cells count as matching if a block has several colours or cells, as the filter can't judge it.
        everything |= block->variants.size() > 1 || block->GridSize() != Vector2Int::One;
    }
    isMatching.assign(colors.size(), everything);
    if (everything)
        return true;

    bool found = false;
    const int32_t end = PlaceOf({preparedSize.x, 0});
    for (int32_t place = margin; place != end; ++place) {
        const int32_t *const cell = &colors[size_t(place)];
        const auto isSame = [&](int32_t distance) { return cell[distance] == *cell; };
        // Empty places equal each other, so they have to be ruled out before the comparison.
        if (*cell != noColor && std::ranges::any_of(distances, [&](const std::vector<int32_t> &others) {
                return std::ranges::all_of(others, isSame);
            })) {
            // Marking the first cell's group is enough, since matches are only searched for within
            // connected groups.
            MarkGroup(place);
            found = true;
        }
    }
    return found;
}

}
