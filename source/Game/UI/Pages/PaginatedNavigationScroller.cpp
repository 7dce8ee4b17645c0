/*
 * Moves a row of pages by setting the x of pagesContent, which is 0 when the middle of the row is
 * in view. Initialization and size changes start a routine that lays out the row at the end of the
 * frame. ScrollToPage sets a target, and OnLateUpdate moves the row there through Glide. A drag
 * moves the row directly, and its release calls ScrollToPage. currentPageIndex changes when a
 * scroll starts, not when it ends.
 */
#include "Game/UI/Pages/PaginatedNavigationScroller.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

// --- Layout ---

void PaginatedNavigationScroller::InitializePages(int pageCount, int startingIndex) {
    if (pageCount < 1)
        throw ArgumentError("A row of pages needs at least one");
    noOfPages = pageCount;
    currentPageIndex = std::clamp(startingIndex, 0, pageCount - 1);
    HandleRectTransformSizeChanges();
}

void PaginatedNavigationScroller::HandleRectTransformSizeChanges() {
    // An inactive row isn't laid out now; OnEnabled calls this again.
    if (!ActiveAndEnabled() || noOfPages < 1)
        return;
    // Replaces a waiting layout, so that several size changes in one frame lead to a single one.
    sizeChangeHandlerRoutine.Stop();
    sizeChangeHandlerRoutine = StartRoutine(HandleRectTransformSizeChangesRoutine());
}

Routine PaginatedNavigationScroller::HandleRectTransformSizeChangesRoutine() {
    co_await WaitForEndOfFrame();
    pageWidth = pagesViewport->Width();
    pagesContent->SetSize(RectTransform::Axis::Horizontal, pageWidth * float(noOfPages));
    Layout::MarkForRebuild(pagesContent.Get());
    // Scrolls to the current page at once, or the next frame would show the middle of the row.
    SetPagesContentNormalizedPosition(NormalizedOf(currentPageIndex));
    LayOutIndicator();
    co_await WaitForEndOfFrame();
    // Ends a drag or glide that was based on the old width, and raises OnScrollStart with the
    // current page as both old and new.
    ScrollToPage(currentPageIndex, 0);
}

void PaginatedNavigationScroller::LayOutIndicator() {
    if (!pageIndicatorSliderRectTransform)
        return;
    // The selected mark takes selectedFlexibleWidth shares of the strip and each other mark one.
    // With 3 pages, a factor of 1.43 and a strip of 343, a share is 100 and the handle is 143
    // wide.
    const float width =
        pageIndicatorsViewport->Width() / (selectedFlexibleWidth + float(noOfPages - 1)) * selectedFlexibleWidth;
    pageIndicatorSliderHighlighterRectTrans->SetSize(RectTransform::Axis::Horizontal, width);
    RectTransform &way = *pageIndicatorSliderRectTransform;
    // Shortens the slider's way by half the handle's width on each side, to leave room for the
    // handle at both ends.
    way.SetOffsetMin({width / 2, way.OffsetMin().y});
    way.SetOffsetMax({-width / 2, way.OffsetMax().y});
}

void PaginatedNavigationScroller::SetPagesContentAnchoredPosition(const Vector2 &position) {
    if (std::abs(position.x - X()) >= 1e-5f)
        pagesContent->SetAnchoredPosition({position.x, pagesContent->AnchoredPosition().y});
}

// Later pages lie at smaller x. With three pages of 1000, the values 0, 0.5 and 1 give an x of
// 1000, 0 and -1000.
void PaginatedNavigationScroller::SetPagesContentNormalizedPosition(float value) {
    if (std::abs(XAt(value) - X()) > 0.01f)
        SetPagesContentAnchoredPosition({XAt(value), 0});
}

// --- Scrolling ---

void PaginatedNavigationScroller::ScrollToPage(int index, float duration) {
    if (noOfPages < 1)
        return;
    // The delegate sees the index before it is clamped, so a swipe before the first page asks for
    // -1. A refusal still scrolls to the current page, which brings a dragged row back into place.
    if (OnScrollToPageCustomControlProcess && !OnScrollToPageCustomControlProcess(index))
        index = currentPageIndex;
    const int target = std::clamp(index, 0, noOfPages - 1);
    isDragging = false;
    isScrolling = duration > 0;
    contentTargetOffset = XAt(NormalizedOf(target));
    scrollTimeElapsed = 0;
    currentScrollDuration = duration;
    if (!isScrolling)
        SetPagesContentNormalizedPosition(NormalizedOf(target));
    // Both indices are set before the signal, so listeners that read CurrentPageIndex() get the
    // new page.
    prevIndex = std::exchange(currentPageIndex, target);
    OnScrollStart.Raise(prevIndex, target);
}

void PaginatedNavigationScroller::OnLateUpdate() {
    if (isScrolling && !isDragging && FrameTime::UnscaledDelta() > 0)
        Glide(FrameTime::UnscaledDelta());
    // Comparing positions catches glides, drags and jumps alike, so the page marks follow each of
    // them.
    const bool hasMoved = std::exchange(contentPrevPosition, X()) != X();
    if (hasMoved && activePageIndicatorSlider && pageWidth > 0)
        activePageIndicatorSlider->SetValue(noOfPages < 2 ? 0 : Math::Clamp01(Position() / float(noOfPages - 1)));
}

void PaginatedNavigationScroller::Glide(float seconds) {
    // Starts from the present position, not from where the scroll began. With the default curve
    // and 600 left, the first frame moves 0.1 of that, 60; at half time the share is 0.35.
    float x = Math::Lerp(X(), contentTargetOffset, scrollCurve.Evaluate(scrollTimeElapsed / currentScrollDuration));
    scrollTimeElapsed += seconds;
    if (scrollTimeElapsed >= currentScrollDuration) {
        // The shares of the default curve stay below 1, so the row would stop short without this
        // last step.
        x = contentTargetOffset;
        // Cleared before the signal, so that a scroll which a listener starts isn't switched off
        // here.
        isScrolling = false;
        OnScrollEnd.Raise(prevIndex, currentPageIndex);
    }
    SetPagesContentAnchoredPosition({x, 0});
}

// --- Dragging ---

float PaginatedNavigationScroller::RubberDelta(float overStretching, float viewSize) {
    // The result keeps the sign of the pull and stays below viewSize. With a viewSize of 1000, a
    // pull of 200 gives about 99, and one of 1000 about 355.
    return std::copysign((1 - 1 / (std::abs(overStretching) * 0.55f / viewSize + 1)) * viewSize, overStretching);
}

float PaginatedNavigationScroller::CalculateContentOverScroll(float delta) const {
    const float left = pagesViewport->OffsetMin().x - (pagesContent->OffsetMin().x + delta) - pageWidth / 2;
    const float right = pagesViewport->OffsetMax().x - (pagesContent->OffsetMax().x + delta) + pageWidth / 2;
    // Negative if the row is pulled right beyond the first page, positive if it is pulled left
    // beyond the last. Tiny values count as 0 to absorb rounding.
    return left < -0.001f ? left : right > 0.001f ? right : 0;
}

void PaginatedNavigationScroller::OnBeginDrag(PointerEvent &event) {
    if (!TakesDrag(event) || !ActiveAndEnabled())
        return;
    dragStartTime = FrameTime::UnscaledSinceStart();
    dragStartContentPosition = X();
    // The drag starts from where the pointer was before this frame.
    dragLastCursorPosition = dragStartCursorPosition =
        pagesViewport->ScreenToLocal(event.position - event.delta, event.PressCamera()).value_or(Vector2()).x;
    isScrolling = false;
    isDragging = true;
}

void PaginatedNavigationScroller::OnDrag(PointerEvent &event) {
    const std::optional<Vector2> cursor = pagesViewport->ScreenToLocal(event.position, event.PressCamera());
    // isDragging is also false once ScrollToPage or StopMovement has interrupted the drag; the
    // rest of the gesture is then ignored.
    if (!TakesDrag(event) || !ActiveAndEnabled() || !isDragging || !cursor)
        return;
    dragLastCursorPosition = cursor->x;
    // Measured from the start of the drag, so that the rubber effect doesn't add up from frame to
    // frame.
    float x = dragStartContentPosition + dragLastCursorPosition - dragStartCursorPosition;
    if (elastic) {
        const float over = CalculateContentOverScroll(x - X());
        // At x 1000, the first page of three with a width of 1000, a pull of 200 to the right
        // gives an over of -200. x becomes 1200 - 200 + 99 = 1099.
        x += over - RubberDelta(over, pageWidth);
    } else {
        x = std::clamp(x, XAt(1), XAt(0));
    }
    SetPagesContentAnchoredPosition({x, 0});
    // A pointer moving left reveals the next page: at position 1.3 this reports page 2, and page 1
    // when moving right.
    ScrollTowardPage(event.delta.x < 0 ? Math::CeilToInt(Position()) : Math::FloorToInt(Position()));
}

void PaginatedNavigationScroller::OnEndDrag(PointerEvent &event) {
    if (!TakesDrag(event) || !isDragging)
        return;
    const float way = dragStartCursorPosition - dragLastCursorPosition;
    // A short, quick drag turns a page even if rounding wouldn't: 150 to the left in 0.2 seconds
    // goes from page 1 to 2, though the position is only 1.15. Other drags settle on the nearest
    // page.
    const bool isSwipe = std::abs(way) > float(swipeThresholdDistance) && std::abs(way) < pageWidth &&
                         FrameTime::UnscaledSinceStart() - dragStartTime < swipeThresholdTime;
    ScrollToPage(isSwipe ? currentPageIndex + (way > 0 ? 1 : -1) : Math::RoundToInt(Position()), endDragScrollDuration);
}

IDragHandler *NestedNavigationScroller::Outer() const {
    return navScroller ? navScroller.Get() : GetComponentInParent<PaginatedNavigationScroller>();
}

void PaginatedNavigationScroller::Describe(TypeDescription<PaginatedNavigationScroller> type) {
    using Self = PaginatedNavigationScroller;
    type.Base<RectComponent>()
        .Fields<&Self::pagesContent, &Self::pagesViewport, &Self::elastic, &Self::swipeThresholdTime,
                &Self::swipeThresholdDistance, &Self::endDragScrollDuration, &Self::scrollDuration, &Self::scrollCurve,
                &Self::pageIndicatorsViewport, &Self::activePageIndicatorSlider,
                &Self::pageIndicatorSliderRectTransform, &Self::pageIndicatorSliderHighlighterRectTrans,
                &Self::selectedFlexibleWidth>();
}
void NestedNavigationScroller::Describe(TypeDescription<NestedNavigationScroller> type) {
    type.Base<InnerScrollView>().Fields<&NestedNavigationScroller::navScroller>();
}
DESCRIBED_TYPE(PaginatedNavigationScroller, "Tarrowby.PaginatedNavigationScroller")
DESCRIBED_TYPE(NestedNavigationScroller, "Tarrowby.NestedNavigationScroller")

}
