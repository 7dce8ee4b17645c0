/*
 * Works out from a belt piece's orientation which way blocks enter and leave it. The public
 * functions build on CourseOf: GetTargetKey gives the cell ahead, CanLink compares directions, and
 * AreConnected compares cells.
 */
#include "MatchGame/Mechanics/Movers/PathOrientation.h"

#include "MatchGame/Board/BlockModel.h"
#include "MatchGame/Board/Directions.h"

namespace MatchGame {
namespace {

// Both stay None for an orientation that is not in the table.
struct PathCourse {
    Directions::Key arrives = Directions::Key::None;
    Directions::Key leaves = Directions::Key::None;
};

PathCourse CourseOf(const BlockModel &block) {
    using enum Directions::Key;
    // In the order of PathOrientation::Key.
    static constexpr PathCourse courses[] = {{N, N}, {N, W}, {N, E}, {S, S}, {S, W}, {S, E}, {W, W}, {W, N},
                                             {W, S}, {E, E}, {E, N}, {E, S}, {N, S}, {S, N}, {W, E}, {E, W}};
    const Variant *variant = block.TryGetPrimaryVariant();
    const BlockDataField *field =
        variant ? FindDataField(variant->dataFields, BlockDataField::Key::Direction) : nullptr;
    // A Direction data field overrides the variant index. A negative value becomes a huge size_t
    // and so fails the range check below.
    const auto orientation = static_cast<size_t>(field ? field->value : block.VariantIndex());
    return orientation < std::size(courses) ? courses[orientation] : PathCourse();
}

}

Vector2Int PathOrientation::GetTargetKey(const BlockModel &block) {
    return block.GridKey() + Directions::GetVector(CourseOf(block).leaves);
}

bool PathOrientation::CanLink(const BlockModel *block, const BlockModel *next) {
    if (!block || !next)
        return false;
    // Orientation 1 leaves west, so it links to 6, 7 and 8, which arrive west.
    const Directions::Key way = CourseOf(*block).leaves;
    return way != Directions::Key::None && way == CourseOf(*next).arrives;
}

bool PathOrientation::AreConnected(const BlockModel *from, const BlockModel *to) {
    return from && to && from != to && GetTargetKey(*from) == to->GridKey();
}

}
