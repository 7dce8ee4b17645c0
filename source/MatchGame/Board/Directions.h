#pragma once

#include "Foundation/Geometry.h"

#include <array>

namespace MatchGame {

// The board's compass. North is up, towards higher rows; row 0 is the bottom row, to which blocks fall by default.
struct Directions {
    enum class Key : int32_t { None, N, S, E, W, NE, NW, SE, SW, Any, CW, CCW };

    // The first and last of the eight real directions.
    static constexpr Key Start = Key::N;
    static constexpr Key End = Key::SW;

    // One step in the direction; zero for None, Any, CW and CCW.
    static constexpr Vector2Int GetVector(Key key) { return steps[static_cast<size_t>(key)]; }
    static constexpr Key GetOpposite(Key key) { return opposites[static_cast<size_t>(key)]; }
    // Whether the direction is north, south, east or west.
    static constexpr bool IsSide(Key key) { return key >= Key::N && key <= Key::W; }
    // The side of `from` on which `to` lies. If `to` lies diagonally, this is east or west.
    static constexpr Key Between(const Vector2Int &from, const Vector2Int &to) {
        if (from.x != to.x)
            return from.x < to.x ? Key::E : Key::W;
        if (from.y != to.y)
            return from.y < to.y ? Key::N : Key::S;
        return Key::None;
    }

private:
    static constexpr std::array<Vector2Int, 12> steps{Vector2Int(0, 0), {0, 1},  {0, -1},  {1, 0}, {-1, 0}, {1, 1},
                                                      {-1, 1},          {1, -1}, {-1, -1}, {0, 0}, {0, 0},  {0, 0}};
    static constexpr std::array<Key, 12> opposites{Key::Any, Key::S,  Key::N,  Key::W,    Key::E,   Key::SW,
                                                   Key::SE,  Key::NW, Key::NE, Key::None, Key::CCW, Key::CW};
};

}
