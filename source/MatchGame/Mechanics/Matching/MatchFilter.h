#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Mechanics/Matching/MatchShapes.h"

namespace MatchGame {

// The cells of shapes: who forms any of the definition's, forms one of these.
std::vector<std::vector<Vector2Int>> SimplestShapes(const MatchShapesDefinition &shapes);

// Tells at a glance where a board has matches. Most boards have none, and then nothing needs to be searched.
class MatchFilter {
public:
    // Takes a picture of the board: whether it may have a match.
    bool Look(const BoardModel &board, int depth, const MatchShapesDefinition &shapes);
    // Whether what stands there may hang together with one.
    bool MayMatch(const Vector2Int &cell) const { return isMatching[size_t(PlaceOf(cell))]; }

private:
    static constexpr int32_t noColor = std::numeric_limits<int32_t>::min();

    void Prepare(const MatchShapesDefinition &shapes, const Vector2Int &size);
    int32_t PlaceOf(const Vector2Int &cell) const { return margin + cell.x * stride + cell.y; }
    // With all of its colour that hangs together with it.
    void MarkGroup(int32_t place);

    // What the shapes were prepared for.
    const MatchShapesDefinition *preparedShapes = nullptr;
    Vector2Int preparedSize;
    // For each shape where its other cells lie, seen from the first one.
    std::vector<std::vector<int32_t>> distances;
    int32_t stride = 0;
    int32_t margin = 0;

    // Column by column, with cells between and around them that are always empty.
    std::vector<int32_t> colors;
    std::vector<uint8_t> isMatching;
};

}
