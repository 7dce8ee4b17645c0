#pragma once

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// A list in a sheet that slides. A drag first moves the sheet; once the sheet has reached a limit, the same drag
// scrolls the list.
class SlideScrollRect final : public ScrollView {
public:
    // What sliding sets: the sheet's height (`distance`), or the gap between it and its parent's edge (`offsets`).
    enum class SlideMethod : int32_t { offsets, distance };
    // Only the top and the bottom edge can slide.
    enum class ExpandingEdge : int32_t { top, bottom, left, right };

    // Slides the sheet to its collapsed position, or out of sight if the player cannot pull it back.
    void Collapse() { TweenSliderSetup(SliderValue(), ClosedValue()); }
    void CollapseInstant() { JumpTo(ClosedValue()); }
    void CollapseToCollapsedOffset() { TweenSliderSetup(SliderValue(), CollapsedValue()); }
    void CollapseToCollapsedOffsetInstant() { JumpTo(CollapsedValue()); }
    // Scrolls the list to its beginning, and expands the sheet. With SlideMethod::offsets, the sheet first jumps out of
    // sight.
    void Expand();
    void ExpandInstant();
    void ExpandFromCollapsedOffset();
    void TweenSliderSetup(float start, float end);

    void EnableManualSlide(bool enabled) { disableManualSlide = !enabled; }
    void EnableScrollList(bool enabled) { disableScrollList = !enabled; }
    void SetExpandedOffset(float value);
    void ResetScrollListPosition();
    using ScrollView::SetContentAnchoredPosition;
    // Called when the screen's safe area has changed. The offset is how far the sheet's limits now are from where
    // designers set them.
    void OnSafeAreaChanged(float offset) { onSafeAreaChanged.Invoke(offset); }

    void OnBeginDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<SlideScrollRect> type);

protected:
    void OnLateUpdate() override;
    void OnRectSizeChanged() override { CompensateForSafeArea(); }

private:
    struct Tween {
        float start;
        float end;
        float elapsed;
    };

    bool SlidesHeight() const { return slideMethod == SlideMethod::distance; }
    bool SlidesTop() const { return !SlidesHeight() && expandingEdge == ExpandingEdge::top; }
    bool Slides() const { return SlidesHeight() || SlidesTop() || expandingEdge == ExpandingEdge::bottom; }

    // The sheet's height or, if only an edge slides, the offset of that edge.
    float SliderValue() const;
    void SetSliderValue(float value);
    float CollapsedValue() const { return SlidesTop() ? -collapsedOffset : collapsedOffset; }
    float ExpandedValue() const { return SlidesTop() ? -expandedOffset : expandedOffset; }
    float HiddenValue() const;
    float ClosedValue() const { return disableManualSlide ? HiddenValue() : CollapsedValue(); }
    float WithinLimits(float value) const;
    void JumpTo(float value);
    std::optional<float> HeightOf(const Vector2 &screenPoint, const Camera *camera) const;

    void CompensateForSafeArea();
    float UnsafeMargin() const;

    Ref<RectTransform> sliderTransform;
    float tweenDuration = 0.5f;
    bool disableScrollList = false;
    bool disableManualSlide = false;
    SlideMethod slideMethod = SlideMethod::offsets;
    ExpandingEdge expandingEdge = ExpandingEdge::top;
    // The limits of the sliding: the sheet's heights or, with SlideMethod::offsets, the gaps between its sliding edge
    // and the parent's edge.
    float collapsedOffset = 0;
    float expandedOffset = 0;
    bool compensateForSafeArea = false;
    Vector2 referenceResolution{750, 1334};
    EventList onSafeAreaChanged;

    std::optional<Tween> tween;
    float dragStartValue = 0;
    float dragStartHeight = 0;
    Rect lastSafeArea;
    // collapsedOffset (x) and expandedOffset (y), as they were before the sheet was fitted to the safe area.
    std::optional<Vector2> originalOffsets;
};

}
