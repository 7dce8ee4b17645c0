#pragma once

#include "Game/UI/Scrolling/NestedScrollRect.h"

#include "Foundation/Curve.h"

namespace Hostside {
class Slider;
}

namespace Tarrowby {

// A row of pages, each as wide as the viewport, that is dragged, swiped or sent to one of them. The viewport fills its
// parent, and the row is anchored in the middle of it.
class PaginatedNavigationScroller : public RectComponent, public IDragHandler {
public:
    // From which page to which. A start is told also where both are the same; a jump tells no end.
    Signal<PaginatedNavigationScroller, int, int> OnScrollStart;
    Signal<PaginatedNavigationScroller, int, int> OnScrollEnd;
    // The page that a drag is bringing into view.
    Signal<PaginatedNavigationScroller, int> OnScrollToward;
    // Asked before it goes to a page; false keeps the present one.
    Delegate<bool(int index)> OnScrollToPageCustomControlProcess;

    // There must be at least one. They are laid out at the end of the frame.
    void InitializePages(int pageCount, int startingIndex);
    void HandleRectTransformSizeChanges();

    int CurrentPageIndex() const { return currentPageIndex; }
    float ScrollDuration() const { return scrollDuration; }
    bool ActiveAndEnabled() const { return IsActiveAndEnabled(); }
    bool ScrollPossible() const { return ScrollableWidth() > 0 && noOfPages > 1; }

    void ScrollToPage(int index) { ScrollToPage(index, scrollDuration); }
    void ScrollToPage(int index, float duration);
    void ScrollTowardPage(int index) { OnScrollToward.Raise(index); }
    void StopMovement() { isDragging = isScrolling = false; }

    // Only its x counts.
    void SetPagesContentAnchoredPosition(const Vector2 &position);
    // 0 is the first page, 1 the last one.
    void SetPagesContentNormalizedPosition(float value);
    // How far the row would have to go back to leave no gap, were it so much further on.
    float CalculateContentOverScroll(float delta) const;
    // The further it is pulled, the less it follows.
    static float RubberDelta(float overStretching, float viewSize);

    void OnBeginDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<PaginatedNavigationScroller> type);

protected:
    void OnEnabled() override { HandleRectTransformSizeChanges(); }
    void OnDisabled() override { sizeChangeHandlerRoutine.Stop(); }
    void OnRectSizeChanged() override { HandleRectTransformSizeChanges(); }
    void OnLateUpdate() override;

private:
    Routine HandleRectTransformSizeChangesRoutine();
    void LayOutIndicator();
    void Glide(float seconds);

    float X() const { return pagesContent->AnchoredPosition().x; }
    float ScrollableWidth() const { return pageWidth * float(std::max(noOfPages - 1, 1)); }
    float XAt(float normalized) const { return noOfPages < 2 ? 0 : ScrollableWidth() * (0.5f - normalized); }
    float NormalizedOf(int page) const { return float(page) / float(std::max(noOfPages - 1, 1)); }
    // In pages.
    float Position() const { return (ScrollableWidth() / 2 - X()) / pageWidth; }
    bool TakesDrag(const PointerEvent &event) const { return ScrollPossible() && event.button == PointerButton::Left; }

    Ref<RectTransform> pagesContent;
    Ref<RectTransform> pagesViewport;
    // It gives way at the ends.
    bool elastic = false;
    // A drag that is shorter in time and longer in way turns one page.
    float swipeThresholdTime = 0.3f;
    int swipeThresholdDistance = 100;
    float endDragScrollDuration = 0.3f;
    float scrollDuration = 0.6f;
    // The part of the remaining way that it goes in a frame, over the time of a scroll.
    AnimationCurve scrollCurve = AnimationCurve::Linear(0, 0.1f, 1, 0.6f);

    // A strip whose slider shows where the row is, with a handle that is so much wider than the marks of other pages.
    Ref<RectTransform> pageIndicatorsViewport;
    Ref<Slider> activePageIndicatorSlider;
    Ref<RectTransform> pageIndicatorSliderRectTransform;
    Ref<RectTransform> pageIndicatorSliderHighlighterRectTrans;
    float selectedFlexibleWidth = 1.43f;

    int noOfPages = 0;
    int currentPageIndex = 0;
    int prevIndex = -1;
    float pageWidth = 0;
    Routine sizeChangeHandlerRoutine;

    bool isDragging = false;
    float dragStartTime = 0;
    float dragStartCursorPosition = 0;
    float dragLastCursorPosition = 0;
    float dragStartContentPosition = 0;

    bool isScrolling = false;
    float scrollTimeElapsed = 0;
    float currentScrollDuration = 0;
    float contentTargetOffset = 0;
    float contentPrevPosition = 0;
};

// A scroll view on one of the pages.
class NestedNavigationScroller final : public InnerScrollView {
public:
    static void Describe(TypeDescription<NestedNavigationScroller> type);

protected:
    IDragHandler *Outer() const override;

private:
    // The nearest one above, if none is named.
    Ref<PaginatedNavigationScroller> navScroller;
};

}
