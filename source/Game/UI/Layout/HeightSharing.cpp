/*
 * Divides a height by plain arithmetic on the rectangles, without a layout group.
 * ExpandPanelsWithLimits first works out by how much its panels exceed the rectangle, then sets
 * all heights, and finally places the panels by those heights. RectTransFillVertical splits the
 * height beneath the source's top edge between the source and its targets.
 */
#include "Game/UI/Layout/HeightSharing.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ExpandPanelsWithLimits::UpdatePanels() {
    if (!rectTransform || panels.size() < 2)
        return;
    // Above 0, this is the height that is lacking; below 0, the height left over. A last panel
    // without a max counts with its min.
    float excess = -rectTransform->Height();
    for (const Panel &panel : panels)
        excess += panel.max == 0 ? panel.min : panel.max;

    const Panel &last = panels.back();
    const bool fits = excess <= 0;
    // In a height of 1000, with 500 taken by the others, a last panel with min 100 and max 0 has
    // an excess of -400 and gets 100 + 400 = 500.
    SetPanelSize(last, !fits ? last.min : last.max > 0 ? last.max : last.min - excess);
    // Goes upwards from the last panel but one, and hands on what a panel can't absorb. With an
    // excess of 100, a panel of 150 to 200 gives 50, and the one above it, of 200 to 300, shrinks
    // to 250.
    for (size_t i = panels.size() - 1; i-- > 0;) {
        const Panel &panel = panels[i];
        const float height = fits ? panel.max : std::max(panel.max - excess, panel.min);
        SetPanelSize(panel, height);
        excess -= panel.max - height;
    }

    // Placing adds up the heights that were just set, so it must come after all the resizing.
    topOffset = 0;
    for (const Panel &panel : panels)
        SetPanelPosition(panel, &panel != &last);
}

void ExpandPanelsWithLimits::SetPanelSize(const Panel &panel, float height) {
    panel.rectTransform->SetSize(RectTransform::Axis::Vertical, height);
}

void ExpandPanelsWithLimits::SetPanelPosition(const Panel &panel, bool top) {
    RectTransform &rect = *panel.rectTransform;
    // The pivot moves to the edge that the panel is placed by, so that the position is that of its
    // upper or lower edge, whatever its height.
    rect.SetPivot({rect.Pivot().x, top ? 1.0f : 0.0f});
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, top ? -topOffset : 0});
    if (top)
        topOffset += rect.Height();
}

void RectTransFillVertical::MatchEdge() {
    if (!parentRectTrans || !sourceRectTrans || targetRectTrans.empty())
        return;
    // A source below the parent's top has a negative y. With a parent of 600 by 1000 and a y of
    // -100, 900 remain: 300 for the targets and 600 for the source. A minTargetSpace of 400 leaves
    // the source 500.
    const float below = parentRectTrans->Height() + sourceRectTrans->AnchoredPosition().y;
    const float space = std::max(below - parentRectTrans->Width(), minTargetSpace);
    for (const Ref<RectTransform> &target : targetRectTrans)
        target->SetSize(RectTransform::Axis::Vertical, space - target->AnchoredPosition().y + targetOffset);
    sourceRectTrans->SetSize(RectTransform::Axis::Vertical, below - space);
}

void ExpandPanelsWithLimits::Panel::Describe(TypeDescription<Panel> type) {
    type.Fields<&Panel::rectTransform, &Panel::min, &Panel::max, &Panel::height>();
}
void ExpandPanelsWithLimits::Describe(TypeDescription<ExpandPanelsWithLimits> type) {
    using Self = ExpandPanelsWithLimits;
    type.Base<Component>().Fields<&Self::rectTransform, &Self::panels>().Methods<&Self::UpdatePanels>();
}
void RectTransFillVertical::Describe(TypeDescription<RectTransFillVertical> type) {
    type.Base<Component>()
        .Fields<&RectTransFillVertical::parentRectTrans, &RectTransFillVertical::sourceRectTrans,
                &RectTransFillVertical::targetRectTrans, &RectTransFillVertical::targetOffset,
                &RectTransFillVertical::minTargetSpace>()
        .Methods<&RectTransFillVertical::MatchEdge>();
}

DESCRIBED_TYPE(ExpandPanelsWithLimits, "Tarrowby.ExpandPanelsWithLimits")
DESCRIBED_TYPE(RectTransFillVertical, "Tarrowby.RectTransFillVertical")

}
