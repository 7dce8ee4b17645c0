/*
 * Slides a sheet that contains a scrolling list, either by changing its height or by moving its
 * top or bottom edge. A single number, the slider value, stands for the sheet's position in each
 * of these modes. Calls such as Expand start a tween that OnLateUpdate carries out, while drags
 * set the value directly and pass to the list what the sheet can't use. Changes of the safe area
 * shift the collapsed and expanded offsets, which limit the drags.
 */
#include "Game/UI/Scrolling/SlideScrollRect.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

// --- Position of the sheet ---

float SlideScrollRect::SliderValue() const {
    if (SlidesHeight())
        return sliderTransform->SizeDelta().y;
    return SlidesTop() ? sliderTransform->OffsetMax().y : sliderTransform->OffsetMin().y;
}

void SlideScrollRect::SetSliderValue(float value) {
    RectTransform &sheet = *sliderTransform;
    if (SlidesHeight())
        sheet.SetSizeDelta({sheet.SizeDelta().x, value});
    else if (SlidesTop())
        sheet.SetOffsetMax({sheet.OffsetMax().x, value});
    else if (Slides())
        sheet.SetOffsetMin({sheet.OffsetMin().x, value});
}

float SlideScrollRect::HiddenValue() const {
    // A sheet without height is hidden. Otherwise the edge is moved by the parent's whole height:
    // for 800, the top edge to -800 or the bottom edge to 800.
    const float room = SlidesHeight() ? 0 : sliderTransform->ParentRect()->Height();
    return SlidesTop() ? -room : room;
}

float SlideScrollRect::WithinLimits(float value) const {
    // The collapsed value can be the larger one, depending on the edge, and std::clamp needs its
    // limits in order.
    return std::clamp(value, std::min(CollapsedValue(), ExpandedValue()), std::max(CollapsedValue(), ExpandedValue()));
}

// --- Slides by code ---

void SlideScrollRect::Expand() {
    ResetScrollListPosition();
    // A sheet that changes its height grows from its present height; one that moves an edge starts
    // from its hidden position, wherever it is now.
    TweenSliderSetup(SlidesHeight() ? SliderValue() : HiddenValue(), ExpandedValue());
}

void SlideScrollRect::ExpandInstant() {
    ResetScrollListPosition();
    JumpTo(ExpandedValue());
}

void SlideScrollRect::ExpandFromCollapsedOffset() {
    ResetScrollListPosition();
    TweenSliderSetup(CollapsedValue(), ExpandedValue());
}

void SlideScrollRect::TweenSliderSetup(float start, float end) {
    // Replaces a running tween. The sheet itself first moves in the next late update.
    if (Slides())
        tween = Tween{start, end, 0};
}

void SlideScrollRect::JumpTo(float value) {
    // A tween left running would overwrite the value in the next late update.
    tween.reset();
    SetSliderValue(value);
}

void SlideScrollRect::SetExpandedOffset(float value) {
    expandedOffset = value;
    CompensateForSafeArea();
}

void SlideScrollRect::ResetScrollListPosition() {
    if (ScrollsHorizontally())
        SetNormalizedPosition(RectTransform::Axis::Horizontal, 1);
    if (ScrollsVertically())
        SetNormalizedPosition(RectTransform::Axis::Vertical, 1);
}

void SlideScrollRect::OnLateUpdate() {
    // The list's own movement rests while the sheet slides.
    if (!tween)
        return ScrollView::OnLateUpdate();
    // Tested before the division, so a duration of 0 jumps straight to the end.
    if (tween->elapsed >= tweenDuration)
        return JumpTo(tween->end);
    // Halfway through the duration, a slide from -800 to -100 is at -450. The time is added
    // afterwards, so the first frame shows the start.
    const float value = Math::Lerp(tween->start, tween->end, tween->elapsed / tweenDuration);
    tween->elapsed += FrameTime::Delta();
    SetSliderValue(value);
}

// --- Slides by the player ---

// Converts a screen point into a height in the sheet's parent, which doesn't move.
std::optional<float> SlideScrollRect::HeightOf(const Vector2 &screenPoint, const Camera *camera) const {
    const std::optional<Vector2> point = sliderTransform->ParentRect()->ScreenToLocal(screenPoint, camera);
    return point ? std::optional(point->y) : std::nullopt;
}

void SlideScrollRect::OnBeginDrag(PointerEvent &event) {
    if (event.button != PointerButton::Left || !IsActiveAndEnabled())
        return;
    // Lets the player catch the sheet in the middle of a slide.
    tween.reset();
    dragStartValue = SliderValue();
    // Goes back by the delta, so that the movement that began the drag counts too.
    dragStartHeight = HeightOf(event.position - event.delta, event.PressCamera()).value_or(0);
    ScrollView::OnBeginDrag(event);
}

void SlideScrollRect::OnDrag(PointerEvent &event) {
    const std::optional<float> height = HeightOf(event.position, event.PressCamera());
    if (event.button != PointerButton::Left || !IsActiveAndEnabled() || !height)
        return;
    if (!disableManualSlide) {
        // Measured from the start of the drag, so that errors don't add up. A start value of -500
        // and a finger that rises from -300 to -200 give -400.
        const float wanted = dragStartValue + *height - dragStartHeight;
        const float allowed = WithinLimits(wanted);
        // The tolerance keeps rounding from restarting the list's drag in each event while the
        // sheet rests at a limit.
        if (Slides() && std::abs(allowed - SliderValue()) > 0.01f) {
            SetSliderValue(allowed);
            // Begins the list's drag here, so that the distance that the sheet has moved doesn't scroll the list.
            PointerEvent fromHere = event;
            fromHere.delta = {};
            ScrollView::OnBeginDrag(fromHere);
        }
        // Within the limits, the sheet uses up the whole drag. Only beyond them does the list
        // scroll.
        if (allowed == wanted)
            return;
    }
    if (!disableScrollList)
        ScrollView::OnDrag(event);
}

// --- The safe area ---

// Returns the unsafe margin at the screen edge that the sheet is attached to, in pixels.
float SlideScrollRect::UnsafeMargin() const {
    const Rect safe = Screen::SafeArea();
    const Vector2 low = safe.Min(), high = Vector2(Screen::Size()) - safe.Max();
    // The edge opposite the moving one is attached, so a moving top edge needs the margin at the
    // bottom. If the safe area spans 60 to 2300 on a screen 2400 high, low.y is 60 and high.y is
    // 100.
    if (!SlidesHeight())
        return SlidesTop() ? low.y : Slides() ? high.y : 0;
    if (!ScrollsHorizontally() && !ScrollsVertically())
        return 0;
    const auto axis = ScrollsHorizontally() ? RectTransform::Axis::Horizontal : RectTransform::Axis::Vertical;
    // A sheet that changes its height is attached where its pivot lies; a pivot in the middle
    // belongs to neither edge.
    const float pivot = Along(sliderTransform->Pivot(), axis);
    return pivot == 0.5f ? 0 : Along(pivot < 0.5f ? low : high, axis);
}

void SlideScrollRect::CompensateForSafeArea() {
    if (!compensateForSafeArea || !Host()->IsActiveInHierarchy() || lastSafeArea == Screen::SafeArea())
        return;
    lastSafeArea = Screen::SafeArea();
    // Kept from the first run, so that margins of later safe areas replace each other instead of
    // adding up.
    if (!originalOffsets)
        originalOffsets = {collapsedOffset, expandedOffset};
    // For a reference of 1080 x 1920 and a screen of 2160 x 4800, the ratios are 0.5 and 0.4. The
    // larger one counts, so 120 pixels become 60 units.
    const float unitsPerPixel =
        std::max(referenceResolution.x / float(Screen::Width()), referenceResolution.y / float(Screen::Height()));
    const float margin = UnsafeMargin() * unitsPerPixel;
    // Enlarges the sheet by the unsafe margin: its height grows, or the gap at its edge shrinks. A collapsed height of
    // 0 stays 0, so that the sheet stays hidden.
    const float change = SlidesHeight() ? margin : -margin;
    if (!SlidesHeight() || originalOffsets->x > 0)
        collapsedOffset = originalOffsets->x + change;
    expandedOffset = originalOffsets->y + change;
    // Moves the sheet only if its value lies outside the new limits.
    SetSliderValue(WithinLimits(SliderValue()));
    // Comes after the offsets are updated, and passes the margin in canvas units, not pixels.
    OnSafeAreaChanged(margin);
}

DESCRIBED_ENUM(SlideScrollRect::SlideMethod, "Tarrowby.SlideScrollRect.SlideMethod",
               {"offsets", SlideScrollRect::SlideMethod::offsets}, {"distance", SlideScrollRect::SlideMethod::distance})
DESCRIBED_ENUM(SlideScrollRect::ExpandingEdge, "Tarrowby.SlideScrollRect.ExpandingEdge",
               {"top", SlideScrollRect::ExpandingEdge::top}, {"bottom", SlideScrollRect::ExpandingEdge::bottom},
               {"left", SlideScrollRect::ExpandingEdge::left}, {"right", SlideScrollRect::ExpandingEdge::right})

void SlideScrollRect::Describe(TypeDescription<SlideScrollRect> type) {
    using Self = SlideScrollRect;
    type.Base<ScrollView>()
        .Fields<&Self::sliderTransform, &Self::tweenDuration, &Self::disableScrollList, &Self::disableManualSlide,
                &Self::slideMethod, &Self::expandingEdge, &Self::collapsedOffset, &Self::expandedOffset,
                &Self::compensateForSafeArea, &Self::referenceResolution, &Self::onSafeAreaChanged>()
        .Methods<&Self::Collapse, &Self::CollapseInstant, &Self::CollapseToCollapsedOffset,
                 &Self::CollapseToCollapsedOffsetInstant, &Self::Expand, &Self::ExpandInstant,
                 &Self::ExpandFromCollapsedOffset, &Self::EnableManualSlide, &Self::EnableScrollList,
                 &Self::SetExpandedOffset>();
}
DESCRIBED_TYPE(SlideScrollRect, "Tarrowby.SlideScrollRect")

}
