/*
 * Converts a viewport's corners into a list's space and turns the scrolling axis into paddings and
 * grid settings.
 */
#include "Engine/UI/Lists/ListGeometry.h"

namespace Norvex {

VisibleCorners VisibleCorners::Of(const RectTransform &viewport, const Transform &list) {
    const std::array<Vector3, 4> worldCorners = viewport.WorldCorners();
    const Matrix4x4 toList = list.WorldToLocal();
    // List space has y pointing up, so a corner 30 below the pivot has y -30 and becomes 30.
    const Vector2 downwards(1, -1);
    return {toList.MultiplyPoint(worldCorners[1]).XY() * downwards,
            toList.MultiplyPoint(worldCorners[3]).XY() * downwards};
}

void SetEndPaddings(LayoutGroup &group, RectTransform::Axis axis, int before, int after) {
    // Changes a copy and sets it back, so the paddings across the axis keep their values.
    LayoutPadding padding = group.Padding();
    const bool isVertical = axis == RectTransform::Axis::Vertical;
    (isVertical ? padding.top : padding.left) = before;
    (isVertical ? padding.bottom : padding.right) = after;
    group.SetPadding(padding);
}

void FillAcross(GridLayoutGroup &grid, RectTransform::Axis axis) {
    grid.SetStartCorner(GridCorner::UpperLeft);
    // The start axis is the one across the scrolling: a vertical list passes false and gets
    // Horizontal.
    grid.SetStartAxis(ScrollAxis(axis != RectTransform::Axis::Vertical));
}

void FixCellsAcross(GridLayoutGroup &grid, RectTransform::Axis axis, int count) {
    const bool isVertical = axis == RectTransform::Axis::Vertical;
    grid.SetConstraint(isVertical ? GridConstraint::FixedColumnCount : GridConstraint::FixedRowCount, count);
}

}
