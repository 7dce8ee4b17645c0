/*
 * Answers questions about a pattern of cells by walking its list of roots: how far it reaches,
 * whether it has a cell, and which cells border it. Neighbors relies on Contains to leave out the
 * shape's own cells.
 */
#include "MatchGame/Board/ShapeModel.h"

#include "MatchGame/Board/BoardModel.h"

#include "Foundation/Describe.h"

namespace MatchGame {

Vector2Int ShapeModel::Size() const {
    Vector2Int size;
    // Only positions from the anchor to the right and upwards can enlarge the size. Roots at (0,
    // 0) and (2, 1) give (3, 2).
    for (const Root &root : roots)
        size = Math::Max(size, root.position + Vector2Int::One);
    return size;
}

bool ShapeModel::Contains(const Vector2Int &position) const {
    return std::any_of(roots.begin(), roots.end(), [&](const Root &root) { return root.position == position; });
}

std::vector<Vector2Int> ShapeModel::Neighbors() const {
    std::vector<Vector2Int> neighbors;
    for (const Root &root : roots) {
        for (const Vector2Int &offset : BoardModel::neighborOffsets) {
            const Vector2Int cell = root.position + offset;
            if (!Contains(cell) && std::find(neighbors.begin(), neighbors.end(), cell) == neighbors.end())
                neighbors.push_back(cell);
        }
    }
    return neighbors;
}

void ShapeModel::Root::Describe(TypeDescription<Root> type) {
    type.Fields<&Root::position, &Root::directions, &Root::delay, &Root::disableFireworks>();
}

void ShapeModel::Describe(TypeDescription<ShapeModel> type) { type.Fields<&ShapeModel::name, &ShapeModel::roots>(); }

}
