#pragma once

#include "Hostside/Canvas/Alignment.h"
#include "Hostside/Canvas/RectTransform.h"

#include <vector>

namespace Hostside {

// The length that a component asks for along one axis. If there is room it gets at least the minimum, then up to the
// preferred length, and a share of the rest by its flexible length. A negative length leaves the choice to other
// components.
struct LayoutLength {
    float minimum = -1;
    float preferred = -1;
    float flexible = -1;
};

// A component that influences the size of its rectangle.
class ILayoutElement {
public:
    virtual ~ILayoutElement() = default;

    // Called before lengths are asked for, children first. The vertical axis comes when the widths are settled.
    virtual void MeasureLayout(RectTransform::Axis axis) {}
    virtual LayoutLength Length(RectTransform::Axis axis) const = 0;
    // If several components on one object give a length, the one with the highest priority is used; among equals, the
    // longest length.
    virtual int LayoutPriority() const { return 0; }
};

// A component that sets the sizes of its children, or its own.
class ILayoutController {
public:
    virtual ~ILayoutController() = default;
    // Called for parents before their children.
    virtual void ArrangeLayout(RectTransform::Axis axis) = 0;
    virtual bool ControlsItself() const { return false; }
};

// Calculates the layouts that have changed, once before each frame is drawn.
class Layout {
public:
    // Call this when the content of the rectangle has changed, since the layout around it may then change, too.
    static void MarkForRebuild(RectTransform *rect);
    // Call this when the rectangle has got or lost a child.
    static void MarkChildrenChanged(RectTransform *rect);
    // Calculates the layout at once, from this rectangle on down.
    static void RebuildImmediately(RectTransform *rect);
    // Whether layouts are being calculated. Changes made in that time take effect in the next frame.
    static bool IsRebuilding();

    // The minimum, preferred and flexible length that the rectangle's components ask for; 0 where none asks. The
    // preferred length is at least the minimum.
    static LayoutLength LengthOf(const RectTransform &rect, RectTransform::Axis axis);
};

// Gives its object a minimum, preferred and flexible size, in place of those that other components ask for.
class LayoutElement : public RectComponent, public ILayoutElement {
public:
    // Whether layout groups act as if the object were not there.
    bool IgnoresLayout() const { return ignoresLayout; }
    void SetIgnoresLayout(bool does);
    LayoutLength Length(RectTransform::Axis axis) const override;
    void SetLength(RectTransform::Axis axis, const LayoutLength &length);
    int LayoutPriority() const override { return priority; }
    void SetLayoutPriority(int newPriority);

    static void Describe(TypeDescription<LayoutElement> type);

    void OnFieldsChanged() override;

protected:
    void OnEnabled() override { OnFieldsChanged(); }
    void OnDisabled() override { OnFieldsChanged(); }

private:
    bool ignoresLayout = false;
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;
    int priority = 1;
};

enum class FitMode { Unconstrained, MinSize, PreferredSize };

// Gives its own rectangle the size that its content asks for.
class ContentSizeFitter final : public RectComponent, public ILayoutController {
public:
    FitMode HorizontalFit() const { return horizontalFit; }
    void SetHorizontalFit(FitMode mode);
    FitMode VerticalFit() const { return verticalFit; }
    void SetVerticalFit(FitMode mode);

    void ArrangeLayout(RectTransform::Axis axis) override;
    bool ControlsItself() const override { return true; }

    static void Describe(TypeDescription<ContentSizeFitter> type);

    void OnFieldsChanged() override;

protected:
    void OnEnabled() override { OnFieldsChanged(); }
    void OnRectSizeChanged() override { OnFieldsChanged(); }

private:
    FitMode horizontalFit = FitMode::Unconstrained;
    FitMode verticalFit = FitMode::Unconstrained;
};

enum class AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };

// Keeps the aspect ratio of its own rectangle: width by height.
class AspectRatioFitter : public RectComponent, public ILayoutController {
public:
    AspectMode Mode() const { return mode; }
    void SetMode(AspectMode newMode);
    float AspectRatio() const { return aspectRatio; }
    void SetAspectRatio(float ratio);

    void ArrangeLayout(RectTransform::Axis axis) override;
    bool ControlsItself() const override { return true; }

    static void Describe(TypeDescription<AspectRatioFitter> type);

    void OnFieldsChanged() override;

protected:
    void OnEnabled() override { OnFieldsChanged(); }
    void OnRectSizeChanged() override { OnFieldsChanged(); }

private:
    AspectMode mode = AspectMode::None;
    float aspectRatio = 1;
};

}

using namespace Hostside;
