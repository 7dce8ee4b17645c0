#pragma once

#include "Game/UI/Scrolling/NestedScrollRect.h"

#include "Foundation/Curve.h"

namespace Hostside {
class Slider;
}

namespace Tarrowby {

// A row of pages, each as wide as the viewport. The player or code scrolls from page to page. The viewport must fill
// its parent, and the row must be anchored in the viewport's middle.
class PaginatedNavigationScroller : public RectComponent, public IDragHandler {
public:
    // Raised when a scroll starts and ends, with the old and the new page. OnScrollStart is raised even if both are the
    // same; a scroll with a duration of 0 raises no OnScrollEnd.
    Signal<PaginatedNavigationScroller, int, int> OnScrollStart;
    Signal<PaginatedNavigationScroller, int, int> OnScrollEnd;
    // Raised during a drag, with the page that comes into view.
    Signal<PaginatedNavigationScroller, int> OnScrollToward;
    // Called before each scroll to a page. If it returns false, the current page stays.
    Delegate<bool(int index)> OnScrollToPageCustomControlProcess;

    // There must be at least one page. The pages are laid out at the end of the frame.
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

    // Only the position's x is used.
    void SetPagesContentAnchoredPosition(const Vector2 &position);
    // 0 is the first page, 1 the last one.
    void SetPagesContentNormalizedPosition(float value);
    // How far the row would be pulled beyond its end if it were moved by delta; 0 if it wouldn't.
    float CalculateContentOverScroll(float delta) const;
    // Returns how far the row follows a pull beyond its end: the further the pull, the less it follows.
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
    // The scroll position in pages: 0 is the first page, 1 the second.
    float Position() const { return (ScrollableWidth() / 2 - X()) / pageWidth; }
    bool TakesDrag(const PointerEvent &event) const { return ScrollPossible() && event.button == PointerButton::Left; }

    Ref<RectTransform> pagesContent;
    Ref<RectTransform> pagesViewport;
    // Whether the row can be pulled beyond its ends.
    bool elastic = false;
    // A drag that takes less than this time, in seconds, and goes further than this distance turns one page.
    float swipeThresholdTime = 0.3f;
    int swipeThresholdDistance = 100;
    float endDragScrollDuration = 0.3f;
    float scrollDuration = 0.6f;
    // For each part of the scroll's duration (0 to 1), the share of the remaining distance that the row moves in a
    // frame.
    AnimationCurve scrollCurve = AnimationCurve::Linear(0, 0.1f, 1, 0.6f);

    // An optional strip of page marks. The handle of its slider marks the current page, and is selectedFlexibleWidth
    // times as wide as the mark of another page.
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

// A scroll view on one of the pages. It passes drags across its own direction on to the row of pages.
class NestedNavigationScroller final : public InnerScrollView {
public:
    static void Describe(TypeDescription<NestedNavigationScroller> type);

protected:
    IDragHandler *Outer() const override;

private:
    // The row of pages; if null, the nearest one above in the hierarchy.
    Ref<PaginatedNavigationScroller> navScroller;
};

}
