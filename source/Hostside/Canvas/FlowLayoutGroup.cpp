/*
 * Lays out children in lines that wrap like words in a text, as rows or, with a vertical start
 * axis, as columns. SetLayout breaks the children into lines for both passes: Measure runs it
 * without placing to learn the extent across the lines, and ArrangeLayout runs it again to place
 * them through PlaceLine. That extent is kept in extentAcross, which PositionAcross reads, so the
 * group must be measured across its lines before it is arranged there.
 */
#include "Hostside/Canvas/FlowLayoutGroup.h"

#include "Foundation/Describe.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

void FlowLayoutGroup::Describe(TypeDescription<FlowLayoutGroup> type) {
    using Self = FlowLayoutGroup;
    type.Base<LayoutGroup>()
        .Fields<&Self::SpacingX, &Self::SpacingY, &Self::ExpandHorizontalSpacing, &Self::ChildForceExpandWidth,
                &Self::ChildForceExpandHeight, &Self::invertOrder, &Self::MHeight, &Self::MaxItemHeight,
                &Self::MaxWidth, &Self::MinWidth, &Self::useMaxColumn, &Self::maxColumn, &Self::startAxis>();
}
DESCRIBED_TYPE(FlowLayoutGroup, "Hostside.FlowLayoutGroup")

void FlowLayoutGroup::SetStartAxis(Axis axis) {
    if (std::exchange(startAxis, axis) != axis)
        SetDirty();
}

static float PreferredLength(const RectTransform &item, RectTransform::Axis axis) {
    return Layout::LengthOf(item, axis).preferred;
}

LayoutLength FlowLayoutGroup::Measure(Axis axis) {
    if (axis != startAxis) {
        extentAcross = SetLayout(axis, false);
        return {extentAcross, extentAcross, -1};
    }
    // Padding comes on top of MinWidth: with MinWidth 200, minimums of 120 and 150 and a padding
    // of 20, the result is 220.
    float longest = axis == Axis::Horizontal ? MinWidth : 0;
    for (const RectTransform *child : Children())
        longest = std::max(longest, Layout::LengthOf(*child, axis).minimum);
    return {longest + Padding().Of(axis), axis == Axis::Horizontal ? GetMaxWidth() : -1, -1};
}

void FlowLayoutGroup::ArrangeLayout(Axis axis) { SetLayout(axis, true); }

float FlowLayoutGroup::GetMaxWidth() const {
    float width = Padding().Of(Axis::Horizontal);
    for (const RectTransform *child : Children())
        width += Layout::LengthOf(*child, Axis::Horizontal).minimum;
    if (!Children().empty())
        width += Layout::LengthOf(*Children().back(), Axis::Horizontal).minimum;
    return std::min(MaxWidth, width);
}

float FlowLayoutGroup::GetMaxHeight() const {
    const Vector2 size = GetRectTransform()->Size();
    float widths = 0;
    for (const RectTransform *child : Children())
        widths += child->Width();
    // Estimates the rows from the children's present widths: 700 in a group 300 wide gives 3, and
    // a group without width counts as one row.
    const float rows = size.x > 0 ? std::max(std::ceil(widths / size.x), 1.0f) : 1;
    return (size.y - 2 * SpacingY - Padding().Of(Axis::Vertical)) / rows;
}

float FlowLayoutGroup::SetLayout(Axis axis, bool places) {
    const float available = InnerLength(startAxis);
    const float gap = Gap(startAxis);
    const bool fromEnd = Aligned(Across()) == 1;
    const float before = Padding().Before(Across());
    const float after = Padding().Of(Across()) - before;

    std::vector<RectTransform *> children = Children();
    // Five children in rows of three then fill the bottom row with 5, 4, 3 and the next with 2, 1.
    // PlaceLine turns each row round, so they read 1 2 above 3 4 5.
    if (invertOrder && fromEnd)
        std::ranges::reverse(children);
    Line line;
    // With lines aligned to the end, offsets count from there, so that side's padding comes first
    // and the other is added in the result.
    line.offset = fromEnd ? after : before;
    for (RectTransform *child : children) {
        const float length = std::min(PreferredLength(*child, startAxis), available);
        const bool isFull = useMaxColumn && line.items.size() >= size_t(std::max(maxColumn, 1));
        // The length includes a gap after the last item. With 100 available, a gap of 10 and three
        // children of 40, two reach 100, the third starts a new line, and the first line is placed
        // with 90. An empty line isn't broken, so even a child that fills the room gets a place.
        if (!line.items.empty() && (line.length + length > available || isFull)) {
            line.length -= gap;
            if (places)
                PlaceLine(line, axis, available);
            line = {.items = {}, .length = 0, .thickness = 0, .offset = line.offset + line.thickness + Gap(Across())};
        }
        line.items.push_back(child);
        line.thickness = std::max(line.thickness, std::min(PreferredLength(*child, Across()), available));
        line.length += length + (child == children.back() ? 0 : gap);
    }
    if (places)
        PlaceLine(line, axis, FillsLines(startAxis) ? available : available - gap);
    return line.offset + line.thickness + (fromEnd ? before : after);
}

float FlowLayoutGroup::PositionAcross(const Line &line) const {
    const float room = Along(GetRectTransform()->Size(), Across());
    const float aligned = Aligned(Across());
    if (aligned == 1)
        return room - line.offset - line.thickness;
    // Moves all lines as one block: with a room of 200, an extent of 100 and an alignment of 0.5,
    // an offset of 10 becomes 60.
    return line.offset + aligned * (room - extentAcross);
}

void FlowLayoutGroup::PlaceLine(const Line &line, Axis axis, float available) const {
    const size_t count = line.items.size();
    if (count == 0)
        return;
    const float spare = available - line.length;
    float place = Padding().Before(startAxis);
    float growth = 0;
    float extraGap = 0;
    // With 60 to spare and three items, each grows by 20, or each of the two gaps by 30, or the
    // line moves by 30 if centered. A single item has no gap to widen, so it is aligned.
    if (FillsLines(startAxis)) {
        growth = spare / float(count);
    } else if (ExpandHorizontalSpacing && count > 1) {
        extraGap = spare / float(count - 1);
    } else {
        place += spare * Aligned(startAxis);
    }

    std::vector<RectTransform *> items = line.items;
    if (Aligned(Across()) == 1)
        std::ranges::reverse(items);
    const bool areRows = startAxis == Axis::Horizontal;
    for (RectTransform *item : items) {
        const float length = std::min(PreferredLength(*item, startAxis) + growth, available);
        if (axis == startAxis) {
            LayoutGroup::Place(*item, axis, place, length);
        } else {
            float thickness = PreferredLength(*item, axis);
            if (FillsLines(axis))
                thickness = areRows && MHeight ? GetMaxHeight() : line.thickness;
            // A MaxItemHeight of 0 means no limit. An item thinner than its line is aligned within
            // it: 30 in a line of 50 moves by 10 if centered.
            if (areRows && MaxItemHeight > 0)
                thickness = std::min(thickness, MaxItemHeight);
            LayoutGroup::Place(*item, axis, PositionAcross(line) + (line.thickness - thickness) * Aligned(axis),
                               thickness);
        }
        place += length + Gap(startAxis) + extraGap;
    }
}

}
