#pragma once

#include "Foundation/Random.h"

#include <array>
#include <string>

namespace Hostside {

// Shapes for boards of nine by nine cells, drawn at random by rules: mirrored, in one piece, and nowhere only one cell
// wide.
class LayoutShape {
public:
    static constexpr int size = 9;

    static LayoutShape Draw(RandomGenerator &random);

    // Whether there is a cell at this place, counted from the lower left.
    bool IsCell(int x, int y) const { return cells[size_t(x)][size_t(y)]; }
    int Count() const;
    // Whether the shape is in one piece, and nowhere only one cell wide.
    bool IsPlayable() const;
    // A picture with one pixel for each place: cells are white, and all else is black.
    std::string ToPng() const;

private:
    LayoutShape();
    // Removes a rectangle, and its left-right mirror image.
    void Cut(int x, int y, int width, int height);

    std::array<std::array<bool, size>, size> cells;
};

}
