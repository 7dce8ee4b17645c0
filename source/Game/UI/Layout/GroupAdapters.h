#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

// Components that fit a layout group into the layout around it.
namespace Tarrowby {

// Pads a layout group so that its first and its last item can be scrolled to the middle of the parent.
class CenterLayoutPadding final : public Component {
public:
    void RefreshPaddingForCentering() { CenterPadding(); }
    void CenterPadding();

    static void Describe(TypeDescription<CenterLayoutPadding> type);

protected:
    void OnStart() override { CenterPadding(); }
    void OnRectSizeChanged() override { CenterPadding(); }

private:
    float LengthOf(const Transform *item, float given) const;

    Ref<RectTransform> parent;
    Ref<LayoutGroup> layoutGroup;
    // Optional children of the group, before the first item and after the last one.
    Ref<RectTransform> startCap;
    Ref<RectTransform> endCap;
    bool reverseOrder = false;
    RectTransform::Axis axis = RectTransform::Axis::Horizontal;
    // The fixed sizes of an item, the startCap and the endCap; with 0, the size is measured.
    float itemSize = 0;
    float startCapSize = 0;
    float endCapSize = 0;
};

// Reports the size of another object's layout group, plus a padding, to the layout that this object belongs to.
class PassThroughLayoutGroup final : public RectComponent, public ILayoutElement, public ILayoutController {
public:
    void MeasureLayout(RectTransform::Axis axis) override;
    LayoutLength Length(RectTransform::Axis axis) const override;
    int LayoutPriority() const override { return layoutGroup ? layoutGroup->LayoutPriority() : 0; }
    void ArrangeLayout(RectTransform::Axis) override {}

    static void Describe(TypeDescription<PassThroughLayoutGroup> type);

protected:
    void OnEnabled() override { Layout::MarkForRebuild(GetRectTransform()); }

private:
    Ref<LayoutGroup> layoutGroup;
    float minimumWidth = 0, minimumHeight = 0;
    float paddingLeft = 0, paddingRight = 0, paddingTop = 0, paddingBottom = 0;

    Vector2 lastPreferred;
};

}
