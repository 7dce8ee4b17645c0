/*
 * Makes random mirrored board shapes by trial and error. Draw starts from a full board, removes a
 * few rectangles with Cut, and throws the whole shape away unless both Count and IsPlayable accept
 * it. ToPng turns a finished shape into a small picture.
 */
#include "Hostside/Drawing/LayoutShapes.h"

#include "Hostside/Drawing/Picture.h"

#include <algorithm>

namespace Hostside {

LayoutShape::LayoutShape() {
    for (auto &column : cells)
        column.fill(true);
}

void LayoutShape::Cut(int x, int y, int width, int height) {
    // Only the upper ends are clipped, so x and y must not be negative. With x = 1 and width = 2,
    // columns 1 and 2 go, and with them 7 and 6. Column 4 is its own mirror image.
    for (int column = x; column < std::min(x + width, size); column++) {
        for (int row = y; row < std::min(y + height, size); row++)
            cells[size_t(column)][size_t(row)] = cells[size_t(size - 1 - column)][size_t(row)] = false;
    }
}

LayoutShape LayoutShape::Draw(RandomGenerator &random) {
    while (true) {
        LayoutShape shape;
        const int cuts = random.NextInt(1, 5);
        for (int i = 0; i < cuts; i++) {
            const int width = random.NextInt(1, 4), height = random.NextInt(1, 4);
            // Most cuts begin at the left edge. Cut repeats each one, mirrored, on the right.
            const int x = random.NextInt(0, 3) > 0 ? 0 : random.NextInt(1, 5);
            const int edges[]{0, size - height, random.NextInt(0, size - height + 1)};
            shape.Cut(x, edges[random.NextInt(0, 3)], width, height);
        }
        // At most 37 of the 81 cells may go. Four cuts of 3 x 3 cells with their mirror images
        // could take 72.
        constexpr int fewestCells = 44;
        if (shape.Count() >= fewestCells && shape.IsPlayable())
            return shape;
    }
}

int LayoutShape::Count() const {
    int count = 0;
    for (const auto &column : cells)
        count += int(std::ranges::count(column, true));
    return count;
}

// Whether a square of 2 x 2 cells, moved one cell at a time within the shape, can get to every cell.
bool LayoutShape::IsPlayable() const {
    constexpr int squares = size - 1;
    const auto isSquare = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < squares && y < squares && IsCell(x, y) && IsCell(x + 1, y) && IsCell(x, y + 1) &&
               IsCell(x + 1, y + 1);
    };
    LayoutShape reached;
    reached.Cut(0, 0, size, size);
    std::array<std::array<bool, squares>, squares> seen{};
    const auto visit = [&](auto &&self, int x, int y) -> void {
        if (!isSquare(x, y) || seen[size_t(x)][size_t(y)])
            return;
        seen[size_t(x)][size_t(y)] = true;
        for (const int dx : {0, 1}) {
            for (const int dy : {0, 1})
                reached.cells[size_t(x + dx)][size_t(y + dy)] = true;
        }
        self(self, x - 1, y);
        self(self, x + 1, y);
        self(self, x, y - 1);
        self(self, x, y + 1);
    };
    // One starting square is enough: cells that can't be reached from it stay missing in
    // `reached`, so the comparison below fails.
    for (int i = 0; i < squares * squares; i++) {
        if (!isSquare(i / squares, i % squares))
            continue;
        visit(visit, i / squares, i % squares);
        break;
    }
    // An empty shape would equal the empty `reached`, so the count rules it out.
    return reached.cells == cells && Count() > 0;
}

std::string LayoutShape::ToPng() const {
    std::vector<Color32> pixels;
    for (int y = 0; y < size; y++) {
        for (int x = 0; x < size; x++) {
            const uint8_t light = IsCell(x, y) ? 255 : 0;
            pixels.push_back({light, light, light, 255});
        }
    }
    return EncodePng({size, size}, pixels);
}

}
