#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"

#include <cstdint>
#include <string>
#include <vector>

namespace PuzzleGame {

// The ways from a cell to its neighbours. North is up (+y), east is to the right (+x).
class Directions {
public:
    enum class Key : int32_t { None, N, S, E, W, NE, NW, SE, SW, Any, CW, CCW };

    // The step in this direction; zero for keys that lead to no neighbour.
    static Vector3Int ToVector(Key key);
    static Key GetOpposite(Key key);
};

// The directions in which a piece may move: the primary one is tried first, then the others in their order.
class DirectionSet final : public DataAsset {
public:
    Vector3Int primaryDirection;
    std::vector<Vector3Int> alternateDirections;

    static void Describe(TypeDescription<DirectionSet> type);
};

// Two cells, such as those of a swap or a drag.
struct DualVector2Int {
    Vector2Int vector0, vector1;

    bool operator==(const DualVector2Int &) const = default;
    static void Describe(TypeDescription<DualVector2Int> type);
};
struct DualVector3Int {
    Vector3Int vector0, vector1;

    bool operator==(const DualVector3Int &) const = default;
    static void Describe(TypeDescription<DualVector3Int> type);
};
// Returns a text such as "(1, 2) (1, 3)".
std::string ToText(const DualVector2Int &pair);
std::string ToText(const DualVector3Int &pair);

}
