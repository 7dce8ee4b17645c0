#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

#include <vector>

namespace Hostside {

// Children of different sizes in lines that wrap: rows from the left, or columns from the top. What its public fields
// say counts from the next layout on.
class FlowLayoutGroup final : public LayoutGroup {
public:
    float SpacingX = 0;
    float SpacingY = 0;
    // Spare room of a line goes between its items.
    bool ExpandHorizontalSpacing = false;
    // Items share the length of their line, or take its thickness.
    bool ChildForceExpandWidth = false;
    bool ChildForceExpandHeight = false;
    // Lines that are aligned to the end are filled from the last child on.
    bool invertOrder = false;
    // Items that take the thickness of their row all get the same height.
    bool MHeight = false;
    // Of an item in a row; 0 is any height.
    float MaxItemHeight = 0;
    float MaxWidth = -1;
    float MinWidth = 0;
    // No line has more than so many items.
    bool useMaxColumn = false;
    int maxColumn = 0;

    // Along which lines run.
    Axis StartAxis() const { return startAxis; }
    void SetStartAxis(Axis axis);

    bool IsCenterAlign() const { return Aligned(Axis::Horizontal) == 0.5f; }
    bool IsRightAlign() const { return Aligned(Axis::Horizontal) == 1; }
    bool IsMiddleAlign() const { return Aligned(Axis::Vertical) == 0.5f; }
    bool IsLowerAlign() const { return Aligned(Axis::Vertical) == 1; }
    // The width that it prefers, and the height that all rows get where they get the same.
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
        // From the edge that lines begin at.
        float offset = 0;
    };

    // Gives the extent across the lines; only places the items if asked to.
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
    // All lines together, from the last measuring.
    float extentAcross = 0;
};

}

using namespace Hostside;
