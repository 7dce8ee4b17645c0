#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

// What all lists measure in the same way.
namespace Norvex {

constexpr RectTransform::Axis ScrollAxis(bool isVertical) {
    return isVertical ? RectTransform::Axis::Vertical : RectTransform::Axis::Horizontal;
}

// The corners of a viewport, as distances to the right of a list's pivot and below it.
struct VisibleCorners {
    Vector2 start;
    Vector2 end;

    static VisibleCorners Of(const RectTransform &viewport, const Transform &list);
};

// The paddings at the two ends of the axis stand in for the items that have no view.
void SetEndPaddings(LayoutGroup &group, RectTransform::Axis axis, int before, int after);

// A grid that scrolls along the axis begins at the upper left, and fills one line across it after the other.
void FillAcross(GridLayoutGroup &grid, RectTransform::Axis axis);
// With so many cells in each of these lines.
void FixCellsAcross(GridLayoutGroup &grid, RectTransform::Axis axis, int count);

}
