/*
 * Decides at the start of a drag whether a scroll view or the object around it gets the drag.
 * OnBeginDrag stores the choice in routeToParent, OnDrag follows it, and OnEndDrag clears it.
 */
#include "Game/UI/Scrolling/NestedScrollRect.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void InnerScrollView::OnBeginDrag(PointerEvent &event) {
    const float sideways = std::abs(event.delta.x), upright = std::abs(event.delta.y);
    // In a vertical view, a first movement of (8, 3) goes to the outer object and (3, 8) stays
    // here. Equal parts stay here too.
    routeToParent = (!ScrollsHorizontally() && sideways > upright) || (!ScrollsVertically() && sideways < upright);
    if (IDragHandler *outer = Receiver())
        outer->OnBeginDrag(event);
    else
        ScrollView::OnBeginDrag(event);
}

void InnerScrollView::OnDrag(PointerEvent &event) {
    if (IDragHandler *outer = Receiver())
        outer->OnDrag(event);
    else
        ScrollView::OnDrag(event);
}

void InnerScrollView::OnEndDrag(PointerEvent &event) {
    if (IDragHandler *outer = Receiver())
        outer->OnEndDrag(event);
    else
        ScrollView::OnEndDrag(event);
    // Cleared last, because Receiver() needs it to deliver the end of the drag.
    routeToParent = false;
}

void NestedScrollRect::OnStart() {
    // The search starts at the parent, so that the view doesn't find itself.
    if (const Transform *parent = GetTransform()->Parent(); parent && !parentScrollRect)
        parentScrollRect = parent->GetComponentInParent<ScrollView>();
}

void NestedScrollRect::OnPotentialDrag(PointerEvent &event) {
    // The direction isn't known yet, so both views are prepared.
    if (parentScrollRect)
        parentScrollRect->OnPotentialDrag(event);
    ScrollView::OnPotentialDrag(event);
}

void InnerScrollView::Describe(TypeDescription<InnerScrollView> type) { type.Base<ScrollView>(); }
void NestedScrollRect::Describe(TypeDescription<NestedScrollRect> type) {
    type.Base<InnerScrollView>().Fields<&NestedScrollRect::parentScrollRect>();
}
DESCRIBED_TYPE(InnerScrollView, "Tarrowby.InnerScrollView")
DESCRIBED_TYPE(NestedScrollRect, "Tarrowby.NestedScrollRect")

}
