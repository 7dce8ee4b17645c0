/*
 * Arranges the children of a canvas object in a row, a column or a grid, one axis at a time.
 * MeasureLayout gathers the children that take part and stores the lengths the group asks for;
 * ArrangeLayout then sizes and places those same children. An axis therefore has to be measured
 * before it is arranged, since both passes share the child list. The setters only store a value
 * and mark the group for a rebuild. Subclasses think in distances from the left and the top, and
 * Place turns these into anchors and pivot-based positions.
 */
#include "Hostside/Canvas/LayoutGroup.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

DESCRIBED_ENUM(Alignment, "Hostside.Alignment", {"UpperLeft", Alignment::UpperLeft},
               {"UpperCenter", Alignment::UpperCenter}, {"UpperRight", Alignment::UpperRight},
               {"MiddleLeft", Alignment::MiddleLeft}, {"MiddleCenter", Alignment::MiddleCenter},
               {"MiddleRight", Alignment::MiddleRight}, {"LowerLeft", Alignment::LowerLeft},
               {"LowerCenter", Alignment::LowerCenter}, {"LowerRight", Alignment::LowerRight})

void LayoutPadding::Describe(TypeDescription<LayoutPadding> type) {
    type.Fields<&LayoutPadding::left, &LayoutPadding::right, &LayoutPadding::top, &LayoutPadding::bottom>();
}

void LayoutGroup::Describe(TypeDescription<LayoutGroup> type) {
    type.Base<RectComponent>().Abstract().Fields<&LayoutGroup::padding, &LayoutGroup::childAlignment>();
}
DESCRIBED_TYPE(LayoutGroup, "Hostside.LayoutGroup")

void LayoutGroup::SetPadding(const LayoutPadding &newPadding) {
    padding = newPadding;
    SetDirty();
}

void LayoutGroup::SetChildAlignment(Alignment alignment) {
    childAlignment = alignment;
    SetDirty();
}

// The list holds plain pointers and is refilled only here, so it is as fresh as the last
// MeasureLayout.
void LayoutGroup::FindChildren() {
    children.clear();
    for (Transform *child : GetTransform()->Children()) {
        const auto rect = dynamic_cast<RectTransform *>(child);
        // Asks for the child's own active flag, not that of its ancestors, so a group below an
        // inactive object still finds its children.
        if (!rect || !rect->Host()->IsActiveSelf())
            continue;
        // A child without a LayoutElement, or with a disabled one, takes part. Only an enabled one
        // that ignores the layout keeps it out.
        const LayoutElement *element = rect->GetComponent<LayoutElement>();
        if (!element || !element->IsActiveAndEnabled() || !element->IgnoresLayout())
            children.push_back(rect);
    }
}

void LayoutGroup::MeasureLayout(Axis axis) {
    // Has to come first, because Measure reads Children().
    FindChildren();
    lengths[size_t(axis)] = Measure(axis);
}

// Shifts the content by the alignment's share of the spare room. With 10 before, an inner length
// of 200, content of 100 and a share of 0.5, it starts at 10 + 100 * 0.5 = 60. Content longer than
// the inner length makes the spare room negative, so any share above 0 moves it into the padding.
float LayoutGroup::StartOf(Axis axis, float length) const {
    return padding.Before(axis) + (InnerLength(axis) - length) * Along(SpareBefore(childAlignment), axis);
}

void LayoutGroup::Place(RectTransform &child, Axis axis, float start) {
    // Children are placed relative to the upper left corner.
    Vector2 anchorMin = child.AnchorMin();
    Vector2 anchorMax = child.AnchorMax();
    // Read before the anchors change, because a size that comes partly from stretched anchors
    // would be lost with them. SetSize below restores it.
    const float length = Along(child.Size(), axis);
    const bool isAcross = axis == Axis::Horizontal;
    // Anchors count upwards from the bottom, so the top edge is 1.
    const float edge = isAcross ? 0 : 1;
    if (Along(anchorMin, axis) != edge || Along(anchorMax, axis) != edge) {
        Along(anchorMin, axis) = Along(anchorMax, axis) = edge;
        child.SetAnchorMin(anchorMin);
        child.SetAnchorMax(anchorMax);
        child.SetSize(axis, length);
    }
    Vector2 position = child.AnchoredPosition();
    const float pivot = Along(child.Pivot(), axis);
    // The anchored position is that of the pivot. With a start of 10, a length of 40 and a pivot
    // of 0.5 it is 30 across, but -30 downwards, as y points up. There 1 - pivot is the part of
    // the child above its pivot.
    Along(position, axis) = isAcross ? start + length * pivot : -start - length * (1 - pivot);
    child.SetAnchoredPosition(position);
}

void LayoutGroup::Place(RectTransform &child, Axis axis, float start, float length) {
    // The size has to be set first, since the other Place reads it to find the pivot.
    child.SetSize(axis, length);
    Place(child, axis, start);
}

// --- Rows and columns ---

void LinearLayoutGroup::Describe(TypeDescription<LinearLayoutGroup> type) {
    // The four flags are described under names that differ from their members, so renaming a
    // member must leave these strings alone.
    type.Base<LayoutGroup>()
        .Abstract()
        .Fields<&LinearLayoutGroup::spacing>()
        .Field<&LinearLayoutGroup::controlsChildWidth>("controlChildWidth")
        .Field<&LinearLayoutGroup::controlsChildHeight>("controlChildHeight")
        .Field<&LinearLayoutGroup::expandsChildWidth>("expandChildWidth")
        .Field<&LinearLayoutGroup::expandsChildHeight>("expandChildHeight");
}
DESCRIBED_TYPE(LinearLayoutGroup, "Hostside.LinearLayoutGroup")

void HorizontalLayoutGroup::Describe(TypeDescription<HorizontalLayoutGroup> type) { type.Base<LinearLayoutGroup>(); }
DESCRIBED_TYPE(HorizontalLayoutGroup, "Hostside.HorizontalLayoutGroup")

void VerticalLayoutGroup::Describe(TypeDescription<VerticalLayoutGroup> type) { type.Base<LinearLayoutGroup>(); }
DESCRIBED_TYPE(VerticalLayoutGroup, "Hostside.VerticalLayoutGroup")

void LinearLayoutGroup::SetSpacing(float distance) {
    spacing = distance;
    SetDirty();
}

void LinearLayoutGroup::SetControlsChildren(bool width, bool height) {
    controlsChildWidth = width;
    controlsChildHeight = height;
    SetDirty();
}

void LinearLayoutGroup::SetExpandsChildren(bool width, bool height) {
    expandsChildWidth = width;
    expandsChildHeight = height;
    SetDirty();
}

// What a child adds to the group on this axis. A child whose size isn't controlled counts with its
// present size as both minimum and preferred, and expansion then widens only its slot.
LayoutLength LinearLayoutGroup::LengthOf(const RectTransform &child, Axis axis) const {
    if (!Controls(axis)) {
        const float own = Along(child.Size(), axis);
        return {own, own, Expands(axis) ? 1.0f : 0.0f};
    }
    LayoutLength length = Layout::LengthOf(child, axis);
    // Expansion raises the share to at least 1, but a child that asks for 3 keeps its 3.
    if (Expands(axis))
        length.flexible = std::max(length.flexible, 1.0f);
    return length;
}

// Adds the children up along the direction, and takes the largest across it. Two children that
// prefer 50 and 80, with spacing 10 and padding 5 on each side, give 150 along and 90 across.
LayoutLength LinearLayoutGroup::Measure(Axis axis) {
    LayoutLength total{0, 0, 0};
    for (const RectTransform *child : Children()) {
        const LayoutLength length = LengthOf(*child, axis);
        const auto join = [&](float a, float b) { return axis == direction ? a + b : std::max(a, b); };
        total.minimum = join(total.minimum, length.minimum);
        total.preferred = join(total.preferred, length.preferred);
        total.flexible = join(total.flexible, length.flexible);
    }
    // There is one gap fewer than children. The check for an empty list keeps the unsigned size()
    // - 1 from wrapping around.
    const float gaps = axis == direction && !Children().empty() ? spacing * float(Children().size() - 1) : 0;
    total.minimum += gaps + Padding().Of(axis);
    total.preferred += gaps + Padding().Of(axis);
    return total;
}

void LinearLayoutGroup::ArrangeLayout(Axis axis) {
    if (axis == direction)
        ArrangeBehindEachOther(axis);
    else
        ArrangeAcross(axis);
}

void LinearLayoutGroup::ArrangeAcross(Axis axis) {
    for (RectTransform *child : Children()) {
        const LayoutLength wanted = LengthOf(*child, axis);
        const float most = wanted.flexible > 0 ? InnerLength(axis) : wanted.preferred;
        if (Controls(axis)) {
            // The minimum wins over the room. With an inner length of 100, a preferred length of
            // 150 and a minimum of 120, the child gets 120 and sticks out.
            const float length = std::max(std::min(InnerLength(axis), most), wanted.minimum);
            Place(*child, axis, StartOf(axis, length), length);
        } else {
            Place(*child, axis, StartOf(axis, wanted.preferred));
        }
    }
}

void LinearLayoutGroup::ArrangeBehindEachOther(Axis axis) {
    // These lengths were stored by MeasureLayout and include the padding, so they are compared
    // with the full size and not with InnerLength.
    const LayoutLength total = Length(axis);
    const float room = Along(GetRectTransform()->Size(), axis);
    // Between the minimum and the preferred size all children grow at the same pace.
    const float growth = Math::InverseLerp(total.minimum, total.preferred, room);
    // Room beyond the preferred size is dealt out by flexible shares. With 100 to spare and shares
    // of 4 in total, a child with a share of 3 gains 75.
    const float spare = std::max(room - total.preferred, 0.0f);
    const float share = total.flexible > 0 ? spare / total.flexible : 0;
    // Children that take up the spare room fill the group, so they begin at the padding. Otherwise
    // the whole block is aligned, and StartOf wants its length without padding.
    float place = share > 0 ? Padding().Before(axis) : StartOf(axis, total.preferred - Padding().Of(axis));
    // With too little room, StartOf could begin ahead of the padding, so the alignment is dropped.
    if (room < total.preferred)
        place = Padding().Before(axis);
    for (RectTransform *child : Children()) {
        const LayoutLength wanted = LengthOf(*child, axis);
        const float length = Math::Lerp(wanted.minimum, wanted.preferred, growth) + wanted.flexible * share;
        // A child that isn't controlled keeps its size and is aligned within its slot. In a slot
        // of 80, a child of 50 with a share of 0.5 moves by 15.
        if (Controls(axis))
            Place(*child, axis, place, length);
        else
            Place(*child, axis, place + (length - wanted.preferred) * Along(SpareBefore(ChildAlignment()), axis));
        // Advances by the slot, even if the child doesn't fill it.
        place += length + spacing;
    }
}

// --- Grids ---

DESCRIBED_ENUM(GridConstraint, "Hostside.GridConstraint", {"Flexible", GridConstraint::Flexible},
               {"FixedColumnCount", GridConstraint::FixedColumnCount}, {"FixedRowCount", GridConstraint::FixedRowCount})
DESCRIBED_ENUM(GridCorner, "Hostside.GridCorner", {"UpperLeft", GridCorner::UpperLeft},
               {"UpperRight", GridCorner::UpperRight}, {"LowerLeft", GridCorner::LowerLeft},
               {"LowerRight", GridCorner::LowerRight})

void GridLayoutGroup::Describe(TypeDescription<GridLayoutGroup> type) {
    type.Base<LayoutGroup>()
        .Fields<&GridLayoutGroup::cellSize, &GridLayoutGroup::spacing, &GridLayoutGroup::startCorner,
                &GridLayoutGroup::startAxis, &GridLayoutGroup::constraint, &GridLayoutGroup::constraintCount>();
}
DESCRIBED_TYPE(GridLayoutGroup, "Hostside.GridLayoutGroup")

void GridLayoutGroup::SetCellSize(const Vector2 &size) {
    cellSize = size;
    SetDirty();
}

void GridLayoutGroup::SetSpacing(const Vector2 &distance) {
    spacing = distance;
    SetDirty();
}

void GridLayoutGroup::SetStartCorner(GridCorner corner) {
    startCorner = corner;
    SetDirty();
}

void GridLayoutGroup::SetStartAxis(Axis axis) {
    startAxis = axis;
    SetDirty();
}

void GridLayoutGroup::SetConstraint(GridConstraint newConstraint, int count) {
    constraint = newConstraint;
    // Measure and ArrangeLayout divide by this count.
    constraintCount = std::max(count, 1);
    SetDirty();
}

int GridLayoutGroup::CountFitting(Axis axis) const {
    const float step = Along(cellSize, axis) + Along(spacing, axis);
    // The last cell needs no gap, so one spacing is added to the room. An inner length of 320 with
    // cells of 100 and spacing 10 holds 330 / 110 = 3. The small extra keeps rounding from losing
    // a cell that fits exactly, and a step of 0 or less gives one cell.
    return step > 0 ? std::max(1, int((InnerLength(axis) + Along(spacing, axis) + 0.001f) / step)) : 1;
}

float GridLayoutGroup::LengthOfCells(Axis axis, int count) const {
    return float(count) * (Along(cellSize, axis) + Along(spacing, axis)) - Along(spacing, axis);
}

LayoutLength GridLayoutGroup::Measure(Axis axis) {
    const int count = int(Children().size());
    // Rounds up: 7 children with 3 to a line need 3 lines.
    const auto lines = [&](int perLine) { return (count + perLine - 1) / perLine; };
    const bool isWidth = axis == Axis::Horizontal;
    int least;
    int most;
    if (constraint != GridConstraint::Flexible) {
        // The constraint gives the count on its own axis directly. On the other axis it tells how
        // many children share a line.
        const bool isFixed = (constraint == GridConstraint::FixedColumnCount) == isWidth;
        least = most = isFixed ? constraintCount : lines(constraintCount);
    } else if (isWidth) {
        least = 1;
        // Prefers a nearly square grid: 10 children ask for 4 columns.
        most = int(std::ceil(std::sqrt(float(count))));
    } else {
        // Depends on the present width, so the width has to be settled before the height is
        // measured.
        least = most = lines(CountFitting(Axis::Horizontal));
    }
    const auto length = [&](int cells) { return Padding().Of(axis) + (cells > 0 ? LengthOfCells(axis, cells) : 0); };
    return {length(least), length(most), -1};
}

void GridLayoutGroup::ArrangeLayout(Axis axis) {
    const int count = int(Children().size());
    // The number of cells in a line along the start axis, and the number of such lines.
    int inLine = CountFitting(startAxis);
    if (constraint != GridConstraint::Flexible) {
        const bool isAlong = (constraint == GridConstraint::FixedColumnCount) == (startAxis == Axis::Horizontal);
        // If the lines run across the constrained axis, the constraint is the number of lines. 7
        // children in 3 rows, filled along the rows, give 3 to a row.
        inLine = isAlong ? constraintCount : (count + constraintCount - 1) / constraintCount;
    }
    // No more cells than children, so that a short line is aligned by what it holds. The inner
    // maximum keeps the bounds in order, and the divisor above 0, for an empty grid.
    inLine = std::clamp(inLine, 1, std::max(count, 1));
    const int lineCount = (count + inLine - 1) / inLine;

    const bool isAlongLines = axis == startAxis;
    const int cells = isAlongLines ? inLine : lineCount;
    // Relies on the order of GridCorner: odd values are at the right, and 2 and 3 are at the
    // bottom.
    const bool isReversed = axis == Axis::Horizontal ? int(startCorner) % 2 == 1 : int(startCorner) / 2 == 1;
    const float start = StartOf(axis, LengthOfCells(axis, cells));
    for (int i = 0; i < count; ++i) {
        const int cell = isAlongLines ? i % inLine : i / inLine;
        const int place = isReversed ? cells - 1 - cell : cell;
        Place(*Children()[size_t(i)], axis, start + float(place) * (Along(cellSize, axis) + Along(spacing, axis)),
              Along(cellSize, axis));
    }
}

}
