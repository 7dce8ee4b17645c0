#pragma once

#include "Foundation/Random.h"

#include <array>
#include <string>

namespace Hostside {

// Shapes for playing fields of nine by nine cells, drawn by rules: mirrored, in one piece, and nowhere only one cell
// wide.
class LayoutShape {
public:
    static constexpr int size = 9;

    static LayoutShape Draw(RandomGenerator &random);

    // From the lower left.
    bool IsCell(int x, int y) const { return cells[size_t(x)][size_t(y)]; }
    int Count() const;
    // Whether it keeps the rules.
    bool IsPlayable() const;
    // A picture with one pixel for each: cells are white, and all else black.
    std::string ToPng() const;

private:
    LayoutShape();
    // On both sides.
    void Cut(int x, int y, int width, int height);

    std::array<std::array<bool, size>, size> cells;
};

}
