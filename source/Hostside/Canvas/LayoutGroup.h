#pragma once

#include "Hostside/Canvas/Layout.h"

#include <array>

namespace Hostside {

// Whole canvas units between the edges of a group and its children.
struct LayoutPadding {
    int left = 0;
    int right = 0;
    int top = 0;
    int bottom = 0;

    float Before(RectTransform::Axis axis) const { return float(axis == RectTransform::Axis::Horizontal ? left : top); }
    float Of(RectTransform::Axis axis) const {
        return float(axis == RectTransform::Axis::Horizontal ? left + right : top + bottom);
    }

    static void Describe(TypeDescription<LayoutPadding> type);
    bool operator==(const LayoutPadding &) const = default;
};

// The base of components that arrange the children of their object. Distances run from the left and from the top.
class LayoutGroup : public RectComponent, public ILayoutElement, public ILayoutController {
public:
    using Axis = RectTransform::Axis;

    const LayoutPadding &Padding() const { return padding; }
    void SetPadding(const LayoutPadding &newPadding);
    Alignment ChildAlignment() const { return childAlignment; }
    void SetChildAlignment(Alignment alignment);

    void MeasureLayout(Axis axis) override;
    LayoutLength Length(Axis axis) const override { return lengths[size_t(axis)]; }

    static void Describe(TypeDescription<LayoutGroup> type);

    void OnFieldsChanged() override { SetDirty(); }

protected:
    void OnEnabled() override { SetDirty(); }
    void OnDisabled() override { SetDirty(); }
    void OnRectSizeChanged() override {
        if (!Layout::IsRebuilding())
            SetDirty();
    }

    // Calculates the group's own lengths from those of its children.
    virtual LayoutLength Measure(Axis axis) = 0;

    // The active children that take part in the layout.
    const std::vector<RectTransform *> &Children() const { return children; }
    float InnerLength(Axis axis) const { return Along(GetRectTransform()->Size(), axis) - padding.Of(axis); }
    // The position at which content of this length begins, by the alignment.
    float StartOf(Axis axis, float length) const;
    static void Place(RectTransform &child, Axis axis, float start);
    static void Place(RectTransform &child, Axis axis, float start, float length);
    void SetDirty() const { Layout::MarkForRebuild(GetRectTransform()); }

private:
    void FindChildren();

    LayoutPadding padding;
    Alignment childAlignment = Alignment::UpperLeft;

    std::vector<RectTransform *> children;
    std::array<LayoutLength, 2> lengths;
};

// Places its children one after the other, in a row or a column.
class LinearLayoutGroup : public LayoutGroup {
public:
    float Spacing() const { return spacing; }
    void SetSpacing(float distance);
    // Whether the group sets the children's sizes, by what they ask for. Otherwise they keep their own.
    bool ControlsChildWidth() const { return controlsChildWidth; }
    bool ControlsChildHeight() const { return controlsChildHeight; }
    void SetControlsChildren(bool width, bool height);
    // Whether children share all spare room, even those that don't ask for it.
    bool ExpandsChildWidth() const { return expandsChildWidth; }
    bool ExpandsChildHeight() const { return expandsChildHeight; }
    void SetExpandsChildren(bool width, bool height);

    void ArrangeLayout(Axis axis) override;

    static void Describe(TypeDescription<LinearLayoutGroup> type);

protected:
    explicit LinearLayoutGroup(Axis direction) : direction(direction) {}

    LayoutLength Measure(Axis axis) override;

private:
    LayoutLength LengthOf(const RectTransform &child, Axis axis) const;
    bool Controls(Axis axis) const { return axis == Axis::Horizontal ? controlsChildWidth : controlsChildHeight; }
    bool Expands(Axis axis) const { return axis == Axis::Horizontal ? expandsChildWidth : expandsChildHeight; }
    void ArrangeAcross(Axis axis);
    void ArrangeBehindEachOther(Axis axis);

    const Axis direction;
    float spacing = 0;
    bool controlsChildWidth = false, controlsChildHeight = false;
    bool expandsChildWidth = false, expandsChildHeight = false;
};

// A row, with the first child at the left.
class HorizontalLayoutGroup final : public LinearLayoutGroup {
public:
    HorizontalLayoutGroup() : LinearLayoutGroup(Axis::Horizontal) {}
    static void Describe(TypeDescription<HorizontalLayoutGroup> type);
};

// Places its children from the top to the bottom.
class VerticalLayoutGroup final : public LinearLayoutGroup {
public:
    VerticalLayoutGroup() : LinearLayoutGroup(Axis::Vertical) {}
    static void Describe(TypeDescription<VerticalLayoutGroup> type);
};

enum class GridConstraint { Flexible, FixedColumnCount, FixedRowCount };
enum class GridCorner { UpperLeft, UpperRight, LowerLeft, LowerRight };

// Cells of one size, in rows or columns.
class GridLayoutGroup final : public LayoutGroup {
public:
    const Vector2 &CellSize() const { return cellSize; }
    void SetCellSize(const Vector2 &size);
    const Vector2 &Spacing() const { return spacing; }
    void SetSpacing(const Vector2 &distance);
    // The corner in which the first child stands. The next ones follow it along the StartAxis.
    GridCorner StartCorner() const { return startCorner; }
    void SetStartCorner(GridCorner corner);
    Axis StartAxis() const { return startAxis; }
    void SetStartAxis(Axis axis);
    // A flexible grid has as many cells in a line as fit.
    GridConstraint Constraint() const { return constraint; }
    int ConstraintCount() const { return constraintCount; }
    void SetConstraint(GridConstraint newConstraint, int count = 2);

    void ArrangeLayout(Axis axis) override;

    static void Describe(TypeDescription<GridLayoutGroup> type);

protected:
    LayoutLength Measure(Axis axis) override;

private:
    int CountFitting(Axis axis) const;
    float LengthOfCells(Axis axis, int count) const;

    Vector2 cellSize{100, 100};
    Vector2 spacing;
    GridCorner startCorner = GridCorner::UpperLeft;
    Axis startAxis = Axis::Horizontal;
    GridConstraint constraint = GridConstraint::Flexible;
    int constraintCount = 2;
};

}

using namespace Hostside;
