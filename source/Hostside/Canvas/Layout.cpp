/*
 * Decides which rectangle a layout change must be calculated from, joins the lengths that an
 * object's components ask for, and fits rectangles to their content or to an aspect ratio. Marking
 * climbs through the parents that arrange their children and hands the topmost to the CanvasLoop,
 * which also knows whether a rebuild is running. ContentSizeFitter waits for that rebuild, since
 * it needs the lengths from LengthOf. AspectRatioFitter needs only its ratio, its own rectangle
 * and the parent's, so it also acts as soon as it changes.
 */
#include "Hostside/Canvas/Layout.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasLoop.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>

namespace Hostside {

using Axis = RectTransform::Axis;

static bool ArrangesChildren(const RectTransform *rect) {
    // Accepts null, which ends the climb in MarkForRebuild at the topmost rectangle. Disabled
    // groups don't count.
    return rect && std::ranges::any_of(rect->Host()->Components(), [](const std::unique_ptr<Component> &component) {
               return component->IsActiveAndEnabled() && dynamic_cast<LayoutGroup *>(component.get());
           });
}

void Layout::MarkForRebuild(RectTransform *rect) {
    if (!rect->Host()->IsActiveInHierarchy())
        return;
    // The size of a child can change its group, and that group the one around it, so the
    // calculation must begin at the outermost. The climb ends at the first parent without an
    // active group, even if there is another group further up.
    while (ArrangesChildren(rect->ParentRect()))
        rect = rect->ParentRect();
    CanvasLoop::Current().MarkLayout(*rect);
}

void Layout::MarkChildrenChanged(RectTransform *rect) {
    // Without a group on the rectangle itself, a child that comes or goes moves nothing, so no
    // rebuild is needed.
    if (ArrangesChildren(rect))
        MarkForRebuild(rect);
}

void Layout::RebuildImmediately(RectTransform *rect) { CanvasLoop::Current().Rebuild(*rect); }

bool Layout::IsRebuilding() { return CanvasLoop::Current().IsRebuilding(); }

LayoutLength Layout::LengthOf(const RectTransform &rect, Axis axis) {
    LayoutLength total;
    // Each of the three lengths has its own priority, so a component can decide the width it
    // prefers and leave the minimum to another. Starting at the lowest integer lets the first
    // length given win, whatever its priority.
    struct {
        int minimum = std::numeric_limits<int>::min();
        int preferred = minimum;
        int flexible = minimum;
    } priorities;
    const auto join = [](float &length, int &priority, float other, int otherPriority) {
        // A negative length is skipped before its priority counts. If an image prefers 100 at
        // priority 0 and a LayoutElement 60 at priority 1, the result is 60; if the LayoutElement
        // has -1, it stays 100.
        if (other < 0 || otherPriority < priority)
            return;
        length = otherPriority > priority ? other : std::max(length, other);
        priority = otherPriority;
    };
    for (const std::unique_ptr<Component> &component : rect.Host()->Components()) {
        if (!component->IsActiveAndEnabled())
            continue;
        const auto element = dynamic_cast<ILayoutElement *>(component.get());
        if (!element)
            continue;
        const LayoutLength length = element->Length(axis);
        const int priority = element->LayoutPriority();
        join(total.minimum, priorities.minimum, length.minimum, priority);
        join(total.preferred, priorities.preferred, length.preferred, priority);
        join(total.flexible, priorities.flexible, length.flexible, priority);
    }
    // Lengths that nobody gave are still -1 here. The minimum must be settled first, because the
    // preferred length is raised to it: a minimum of 50 and a preferred length of 30 give 50 for
    // both.
    total.minimum = std::max(total.minimum, 0.0f);
    total.preferred = std::max(total.preferred, total.minimum);
    total.flexible = std::max(total.flexible, 0.0f);
    return total;
}

// --- Elements ---

void LayoutElement::Describe(TypeDescription<LayoutElement> type) {
    type.Base<RectComponent>()
        .Field<&LayoutElement::ignoresLayout>("ignoreLayout")
        .Fields<&LayoutElement::minWidth, &LayoutElement::minHeight, &LayoutElement::preferredWidth,
                &LayoutElement::preferredHeight, &LayoutElement::flexibleWidth, &LayoutElement::flexibleHeight,
                &LayoutElement::priority>();
}
DESCRIBED_TYPE(LayoutElement, "Hostside.LayoutElement")

void LayoutElement::OnFieldsChanged() { Layout::MarkForRebuild(GetRectTransform()); }

void LayoutElement::SetIgnoresLayout(bool does) {
    ignoresLayout = does;
    OnFieldsChanged();
}

LayoutLength LayoutElement::Length(Axis axis) const {
    return axis == Axis::Horizontal ? LayoutLength{minWidth, preferredWidth, flexibleWidth}
                                    : LayoutLength{minHeight, preferredHeight, flexibleHeight};
}

void LayoutElement::SetLength(Axis axis, const LayoutLength &length) {
    const bool isWidth = axis == Axis::Horizontal;
    (isWidth ? minWidth : minHeight) = length.minimum;
    (isWidth ? preferredWidth : preferredHeight) = length.preferred;
    (isWidth ? flexibleWidth : flexibleHeight) = length.flexible;
    OnFieldsChanged();
}

void LayoutElement::SetLayoutPriority(int newPriority) {
    priority = newPriority;
    OnFieldsChanged();
}

// --- Fitters ---

DESCRIBED_ENUM(FitMode, "Hostside.FitMode", {"Unconstrained", FitMode::Unconstrained}, {"MinSize", FitMode::MinSize},
               {"PreferredSize", FitMode::PreferredSize})

void ContentSizeFitter::Describe(TypeDescription<ContentSizeFitter> type) {
    type.Base<RectComponent>().Fields<&ContentSizeFitter::horizontalFit, &ContentSizeFitter::verticalFit>();
}
DESCRIBED_TYPE(ContentSizeFitter, "Hostside.ContentSizeFitter")

void ContentSizeFitter::SetHorizontalFit(FitMode mode) {
    horizontalFit = mode;
    OnFieldsChanged();
}

void ContentSizeFitter::SetVerticalFit(FitMode mode) {
    verticalFit = mode;
    OnFieldsChanged();
}

void ContentSizeFitter::OnFieldsChanged() {
    // Resizing during a rebuild leads here through OnRectSizeChanged. Marking the layout then
    // would ask for yet another rebuild because of the fitter's own work.
    if (!Layout::IsRebuilding())
        Layout::MarkForRebuild(GetRectTransform());
}

void ContentSizeFitter::ArrangeLayout(Axis axis) {
    const FitMode mode = axis == Axis::Horizontal ? horizontalFit : verticalFit;
    if (mode == FitMode::Unconstrained)
        return;
    RectTransform &rect = *GetRectTransform();
    // Asks the components on this same object, such as an image or a LayoutElement. If none gives
    // a length, the result is 0 and the rectangle collapses along this axis.
    const LayoutLength length = Layout::LengthOf(rect, axis);
    rect.SetSize(axis, mode == FitMode::MinSize ? length.minimum : length.preferred);
}

DESCRIBED_ENUM(AspectMode, "Hostside.AspectMode", {"None", AspectMode::None},
               {"WidthControlsHeight", AspectMode::WidthControlsHeight},
               {"HeightControlsWidth", AspectMode::HeightControlsWidth}, {"FitInParent", AspectMode::FitInParent},
               {"EnvelopeParent", AspectMode::EnvelopeParent})

void AspectRatioFitter::Describe(TypeDescription<AspectRatioFitter> type) {
    type.Base<RectComponent>().Fields<&AspectRatioFitter::mode, &AspectRatioFitter::aspectRatio>();
}
DESCRIBED_TYPE(AspectRatioFitter, "Hostside.AspectRatioFitter")

void AspectRatioFitter::SetMode(AspectMode newMode) {
    mode = newMode;
    OnFieldsChanged();
}

void AspectRatioFitter::SetAspectRatio(float ratio) {
    aspectRatio = ratio;
    OnFieldsChanged();
}

// Sets the size at once, since it doesn't depend on the content.
void AspectRatioFitter::OnFieldsChanged() {
    // The axis passed here is arbitrary, since ArrangeLayout ignores it and sets both sides.
    if (IsActiveAndEnabled())
        ArrangeLayout(Axis::Horizontal);
}

void AspectRatioFitter::ArrangeLayout(Axis) {
    RectTransform &rect = *GetRectTransform();
    // Keeps the divisions below from getting a zero or negative ratio; the rectangle then keeps
    // its size.
    if (aspectRatio <= 0)
        return;
    // The leading side keeps its length, so running this again gives the same size. With a ratio
    // of 2, a width of 100 leads to a height of 50.
    if (mode == AspectMode::WidthControlsHeight)
        rect.SetSize({rect.Width(), rect.Width() / aspectRatio});
    else if (mode == AspectMode::HeightControlsWidth)
        rect.SetSize({rect.Height() * aspectRatio, rect.Height()});
    const RectTransform *parent = rect.ParentRect();
    if (!parent || (mode != AspectMode::FitInParent && mode != AspectMode::EnvelopeParent))
        return;
    // Both candidates have the right ratio; one is as wide as the parent, the other as high.
    const Vector2 byWidth(parent->Width(), parent->Width() / aspectRatio);
    const Vector2 byHeight(parent->Height() * aspectRatio, parent->Height());
    // If the candidate by width is low enough, it is the one that fits inside, and the other one
    // covers the parent; if not, they swap roles. For a parent of 200 by 100 and a ratio of 1, the
    // candidates are 200 by 200 and 100 by 100: FitInParent takes the second, EnvelopeParent the
    // first.
    const bool takesWidth = (byWidth.y <= parent->Height()) == (mode == AspectMode::FitInParent);
    rect.SetSize(takesWidth ? byWidth : byHeight);
}

}
