#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Mechanics/Matching/MatchShapes.h"

namespace MatchGame {

// The cells of the simplest shapes. Blocks that form any of the definition's shapes also form one of these.
std::vector<std::vector<Vector2Int>> SimplestShapes(const MatchShapesDefinition &shapes);

// Tells at a glance where a board has matches. Most boards have none, and then nothing needs to be searched.
class MatchFilter {
public:
    // Examines the board, and returns whether it may have a match.
    bool Look(const BoardModel &board, int depth, const MatchShapesDefinition &shapes);
    // Whether the block on the cell may be connected with a match.
    bool MayMatch(const Vector2Int &cell) const { return isMatching[size_t(PlaceOf(cell))]; }

private:
    static constexpr int32_t noColor = std::numeric_limits<int32_t>::min();

    void Prepare(const MatchShapesDefinition &shapes, const Vector2Int &size);
    int32_t PlaceOf(const Vector2Int &cell) const { return margin + cell.x * stride + cell.y; }
    // Marks the cell, and all cells of its colour that are connected with it.
    void MarkGroup(int32_t place);

    // The shapes and the board size that this was prepared for.
    const MatchShapesDefinition *preparedShapes = nullptr;
    Vector2Int preparedSize;
    // For each shape the distances of its other cells from the first one.
    std::vector<std::vector<int32_t>> distances;
    int32_t stride = 0;
    int32_t margin = 0;

    // The colours of the cells, column by column. Cells between and around the columns are always empty.
    std::vector<int32_t> colors;
    std::vector<uint8_t> isMatching;
};

}
