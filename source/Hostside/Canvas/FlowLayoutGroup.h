#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

#include <vector>

namespace Hostside {

// Children of different sizes in lines that wrap: rows from the left, or columns from the top. A change of the public
// fields takes effect with the next layout.
class FlowLayoutGroup final : public LayoutGroup {
public:
    float SpacingX = 0;
    float SpacingY = 0;
    // Whether the spare room of a line goes between its items.
    bool ExpandHorizontalSpacing = false;
    // Whether items grow: along a line they share its spare room, across it they get as large as its largest item.
    bool ChildForceExpandWidth = false;
    bool ChildForceExpandHeight = false;
    // Whether the last child comes first if the lines are aligned to the end.
    bool invertOrder = false;
    // Whether the items of all rows get the same height. This needs ChildForceExpandHeight.
    bool MHeight = false;
    // The largest height that items in rows may have; 0 for any height.
    float MaxItemHeight = 0;
    float MaxWidth = -1;
    float MinWidth = 0;
    // Whether maxColumn limits the number of items in a line.
    bool useMaxColumn = false;
    int maxColumn = 0;

    // The direction in which lines run.
    Axis StartAxis() const { return startAxis; }
    void SetStartAxis(Axis axis);

    bool IsCenterAlign() const { return Aligned(Axis::Horizontal) == 0.5f; }
    bool IsRightAlign() const { return Aligned(Axis::Horizontal) == 1; }
    bool IsMiddleAlign() const { return Aligned(Axis::Vertical) == 0.5f; }
    bool IsLowerAlign() const { return Aligned(Axis::Vertical) == 1; }
    // The group's preferred width, and the height of each row if the rows share the group's height equally.
    float GetMaxWidth() const;
    float GetMaxHeight() const;

    void ArrangeLayout(Axis axis) override;

    static void Describe(TypeDescription<FlowLayoutGroup> type);

protected:
    LayoutLength Measure(Axis axis) override;

private:
    struct Line {
        std::vector<RectTransform *> items;
        float length = 0;
        float thickness = 0;
        // The distance from the edge at which the first line begins.
        float offset = 0;
    };

    // Returns the total height of the rows, or the total width of the columns, with padding. If `places` is true, also
    // places the items along `axis`.
    float SetLayout(Axis axis, bool places);
    void PlaceLine(const Line &line, Axis axis, float available) const;
    float PositionAcross(const Line &line) const;

    Axis Across() const { return startAxis == Axis::Horizontal ? Axis::Vertical : Axis::Horizontal; }
    float Gap(Axis axis) const { return axis == Axis::Horizontal ? SpacingX : SpacingY; }
    bool FillsLines(Axis axis) const {
        return axis == Axis::Horizontal ? ChildForceExpandWidth : ChildForceExpandHeight;
    }
    // 0 at the left or the top, 0.5 in the middle, 1 at the end.
    float Aligned(Axis axis) const { return Along(SpareBefore(ChildAlignment()), axis); }

    Axis startAxis = Axis::Horizontal;
    // The extent of all lines together, from the last measuring.
    float extentAcross = 0;
};

}

using namespace Hostside;
