#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

// Measurements that all lists share.
namespace Norvex {

constexpr RectTransform::Axis ScrollAxis(bool isVertical) {
    return isVertical ? RectTransform::Axis::Vertical : RectTransform::Axis::Horizontal;
}

// The corners of a viewport, as distances from a list's pivot, to the right and down.
struct VisibleCorners {
    Vector2 start;
    Vector2 end;

    static VisibleCorners Of(const RectTransform &viewport, const Transform &list);
};

// Sets the group's paddings at the start and end of the axis. Lists use them to leave room for items out of sight.
void SetEndPaddings(LayoutGroup &group, RectTransform::Axis axis, int before, int after);

// Makes a grid that scrolls along `axis` fill up from the upper left: row by row if it scrolls vertically, else column
// by column.
void FillAcross(GridLayoutGroup &grid, RectTransform::Axis axis);
// Sets the number of cells in a line across the scrolling axis.
void FixCellsAcross(GridLayoutGroup &grid, RectTransform::Axis axis, int count);

}
