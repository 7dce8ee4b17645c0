/*
 * Translates direction keys into steps between cells and into their opposites, and describes the
 * direction types for saved data. Both lookups read one constant table by the key's number and
 * check the range first, so they need no setup and keep no state. The pairs of cells are plain
 * values that can also be turned into text.
 */
#include "SecondEngine/Core/Directions.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "SecondEngine/Core/Block.h"

#include <array>

namespace PuzzleGame {

DESCRIBED_ENUM(Directions::Key, "PuzzleGame.Directions.Key", {"None", Directions::Key::None}, {"N", Directions::Key::N},
               {"S", Directions::Key::S}, {"E", Directions::Key::E}, {"W", Directions::Key::W},
               {"NE", Directions::Key::NE}, {"NW", Directions::Key::NW}, {"SE", Directions::Key::SE},
               {"SW", Directions::Key::SW}, {"Any", Directions::Key::Any}, {"CW", Directions::Key::CW},
               {"CCW", Directions::Key::CCW})

namespace {

struct Direction {
    Vector3Int vector;
    Directions::Key opposite;
};
// The entries stand in the order of Directions::Key, since the key's number is the index; a new
// key needs its entry at the same place. Opposites are mutual: NE is 5 and gives SW, which is 8
// and gives NE again. None pairs with Any, and CW with CCW.
constexpr std::array<Direction, 12> directions{{{{}, Directions::Key::Any},
                                                {{0, 1}, Directions::Key::S},
                                                {{0, -1}, Directions::Key::N},
                                                {{1, 0}, Directions::Key::W},
                                                {{-1, 0}, Directions::Key::E},
                                                {{1, 1}, Directions::Key::SW},
                                                {{-1, 1}, Directions::Key::SE},
                                                {{1, -1}, Directions::Key::NW},
                                                {{-1, -1}, Directions::Key::NE},
                                                {{}, Directions::Key::None},
                                                {{}, Directions::Key::CCW},
                                                {{}, Directions::Key::CW}}};

}

// Blocks store keys as plain numbers, so a key may be out of range.
Vector3Int Directions::ToVector(Key key) {
    // The cast turns a negative key into a huge number, so one comparison covers both ends of the
    // range.
    return size_t(key) < directions.size() ? directions[size_t(key)].vector : Vector3Int();
}

Directions::Key Directions::GetOpposite(Key key) {
    // A key out of range is treated like None, whose opposite is Any.
    return size_t(key) < directions.size() ? directions[size_t(key)].opposite : Key::Any;
}

void DirectionSet::Describe(TypeDescription<DirectionSet> type) {
    type.Base<DataAsset>().Fields<&DirectionSet::primaryDirection, &DirectionSet::alternateDirections>();
}
DESCRIBED_TYPE(DirectionSet, "PuzzleGame.DirectionSet")

void DualVector2Int::Describe(TypeDescription<DualVector2Int> type) {
    type.Field<&DualVector2Int::vector0>("vector0").Field<&DualVector2Int::vector1>("vector1");
}
void DualVector3Int::Describe(TypeDescription<DualVector3Int> type) {
    type.Field<&DualVector3Int::vector0>("vector0").Field<&DualVector3Int::vector1>("vector1");
}

std::string ToText(const DualVector2Int &pair) {
    return Format("({0}, {1}) ({2}, {3})", pair.vector0.x, pair.vector0.y, pair.vector1.x, pair.vector1.y);
}
// The overload for Vector3Int writes each cell.
std::string ToText(const DualVector3Int &pair) { return ToText(pair.vector0) + " " + ToText(pair.vector1); }

}
