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
    // Whether the block on the cell may be part of a match, or of a group of one colour that has a match in it.
    bool MayMatch(const Vector2Int &cell) const { return isMatching[size_t(PlaceOf(cell))]; }

private:
    static constexpr int32_t noColor = std::numeric_limits<int32_t>::min();

    void Prepare(const MatchShapesDefinition &shapes, const Vector2Int &size);
    int32_t PlaceOf(const Vector2Int &cell) const { return margin + cell.x * stride + cell.y; }
    // Marks the cell as matching, and with it all cells of its colour that are connected with it.
    void MarkGroup(int32_t place);

    // What Prepare was last called with. It does nothing if it is called with the same again.
    const MatchShapesDefinition *preparedShapes = nullptr;
    Vector2Int preparedSize;
    // For each shape: what to add to its first cell's index in `colors` to get the index of each other cell.
    std::vector<std::vector<int32_t>> distances;
    int32_t stride = 0;
    int32_t margin = 0;

    // The colours of the cells, column by column. Empty places separate the columns and surround them.
    std::vector<int32_t> colors;
    std::vector<uint8_t> isMatching;
};

}
