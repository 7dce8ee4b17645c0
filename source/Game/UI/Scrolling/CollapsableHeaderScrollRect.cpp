/*
 * Moves a tall and a low header along with the scroll position and snaps the list when it is let
 * go between them. Touches set isHeld and clear snapTarget; letting go may set a target.
 * OnLateUpdate then moves the content towards it and places the headers.
 */
#include "Game/UI/Scrolling/CollapsableHeaderScrollRect.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

static void SetAnchoredY(RectTransform &rect, float y) {
    // PlaceHeaders runs in each late update, so a list at rest writes no positions.
    if (rect.AnchoredPosition().y != y)
        rect.SetAnchoredPosition({rect.AnchoredPosition().x, y});
}

void CollapsableHeaderScrollRect::ScrollToBeginning() {
    isHeld = false;
    snapTarget = 0;
}

void CollapsableHeaderScrollRect::ResetToBeginning() {
    isHeld = false;
    snapTarget.reset();
    StopAt(0);
}

void CollapsableHeaderScrollRect::Hold() {
    isHeld = true;
    snapTarget.reset();
}

void CollapsableHeaderScrollRect::OnBeginDrag(PointerEvent &event) {
    ScrollView::OnBeginDrag(event);
    Hold();
}

void CollapsableHeaderScrollRect::OnDrag(PointerEvent &event) {
    ScrollView::OnDrag(event);
    // Takes hold again if ScrollToBeginning was called during the drag.
    Hold();
}

void CollapsableHeaderScrollRect::OnEndDrag(PointerEvent &event) {
    ScrollView::OnEndDrag(event);
    OnPointerUp(event);
}

void CollapsableHeaderScrollRect::OnPointerUp(PointerEvent &) {
    // Letting go after a drag can arrive here twice, also through OnEndDrag; the exchange lets
    // only the first call choose a target.
    if (std::exchange(isHeld, false) && NeedsToSnap())
        snapTarget = GetSnapTarget();
}

void CollapsableHeaderScrollRect::OnScroll(PointerEvent &event) {
    snapTarget.reset();
    ScrollView::OnScroll(event);
}

void CollapsableHeaderScrollRect::OnLateUpdate() {
    ScrollView::OnLateUpdate();
    // With snapSpeed 10 and a frame of 1/60 s, a sixth of the remaining way is covered: from 120
    // to 100 for target 0.
    if (snapTarget)
        StopAt(Math::Lerp(Scrolled(), *snapTarget, FrameTime::Delta() * snapSpeed));
    else if (MovingUp() && !isHeld && Scrolled() < HeaderOffset())
        StopAt(HeaderOffset());
    PlaceHeaders();
}

void CollapsableHeaderScrollRect::StopAt(float scrolled) {
    StopMovement();
    SetAnchoredY(*Content(), scrolled);
}

void CollapsableHeaderScrollRect::PlaceHeaders() {
    const float way = HeaderOffset();
    // For heights 300 and 100, the way is 200. Scrolled by 50, collapsed is 0.25: the tall header
    // is at 50, the low one at 75 with alpha 0.25.
    const float collapsed = way > 0 ? std::min(Scrolled(), way) / way : 1;
    SetAnchoredY(*header, way * collapsed);
    SetAnchoredY(*headerCollapsed, (1 - collapsed) * headerCollapsed->Height());
    headerCollapsedCg->SetAlpha(Math::Clamp01(collapsed));
}

void CollapsableHeaderScrollRect::Describe(TypeDescription<CollapsableHeaderScrollRect> type) {
    using Self = CollapsableHeaderScrollRect;
    type.Base<ScrollView>()
        .Fields<&Self::header, &Self::headerCollapsed, &Self::headerCollapsedCg, &Self::snapSpeed>()
        .Methods<&Self::ScrollToBeginning, &Self::ResetToBeginning>();
}
DESCRIBED_TYPE(CollapsableHeaderScrollRect, "Tarrowby.CollapsableHeaderScrollRect")

}
