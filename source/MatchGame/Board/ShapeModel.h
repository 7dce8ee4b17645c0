#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Types.h"

#include <algorithm>
#include <string>
#include <vector>

namespace MatchGame {

// A pattern of cells around an anchor: what counts as a match, or what an effector reaches.
class ShapeModel {
public:
    struct Root {
        // Relative to the anchor.
        Vector2Int position;
        // Where a match may go on beyond this cell; (0, 0) is nowhere.
        std::vector<Vector2Int> directions;
        // For effectors: after how many milliseconds this cell is reached, and whether nothing flies to it.
        uint32_t delay = 0;
        bool disableFireworks = false;

        static void Describe(TypeDescription<Root> type);
    };

    std::string name;
    std::vector<Root> roots;

    // Columns and rows from the anchor to the farthest cells on the right and at the top.
    Vector2Int Size() const;
    // The cells around the shape, each once.
    std::vector<Vector2Int> Neighbors() const;
    bool Contains(const Vector2Int &position) const;
    // Whether all cells of the shape are accepted when its anchor lies on the given cell.
    template <typename Predicate>
    bool Fits(const Vector2Int &anchor, Predicate accepts) const {
        return std::all_of(roots.begin(), roots.end(),
                           [&](const Root &root) { return accepts(anchor + root.position); });
    }

    static void Describe(TypeDescription<ShapeModel> type);
};

}
