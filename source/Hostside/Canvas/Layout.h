#pragma once

#include "Hostside/Canvas/Alignment.h"
#include "Hostside/Canvas/RectTransform.h"

#include <vector>

namespace Hostside {

// What something wants to measure along one axis. It never gets less than the minimum if there is room, then up to the
// preferred length, and a share of what is left by its flexible length. Negative ones leave the question to others.
struct LayoutLength {
    float minimum = -1;
    float preferred = -1;
    float flexible = -1;
};

// A component with a say in the size of its rectangle.
class ILayoutElement {
public:
    virtual ~ILayoutElement() = default;

    // Called before lengths are asked for, children first. The vertical axis comes when the widths are settled.
    virtual void MeasureLayout(RectTransform::Axis axis) {}
    virtual LayoutLength Length(RectTransform::Axis axis) const = 0;
    // Of several on one object the highest one that answers counts; among equals, the longest.
    virtual int LayoutPriority() const { return 0; }
};

// A component that sets sizes: those of its children, or its own.
class ILayoutController {
public:
    virtual ~ILayoutController() = default;
    // Called from the outside to the inside.
    virtual void ArrangeLayout(RectTransform::Axis axis) = 0;
    virtual bool ControlsItself() const { return false; }
};

// Layouts are worked out once before each frame is drawn, where something has changed.
class Layout {
public:
    // What is shown in the rectangle has changed, and with it the layout that it takes part in.
    static void MarkForRebuild(RectTransform *rect);
    // It has got or lost a child.
    static void MarkChildrenChanged(RectTransform *rect);
    // The same within the call, from this rectangle on down.
    static void RebuildImmediately(RectTransform *rect);
    // Changes made meanwhile count from the next frame on.
    static bool IsRebuilding();

    // What all its components say together; nothing said is 0.
    static LayoutLength LengthOf(const RectTransform &rect, RectTransform::Axis axis);
};

// Says what the rectangle beside it should measure, over what others say.
class LayoutElement : public RectComponent, public ILayoutElement {
public:
    // Layout groups act as if it were not there.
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

// Keeps the shape of its own rectangle: the width by the height.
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
