/*
 * Turns presses and drags into a number and puts the parts of a slider or scroll bar where that
 * number says. SetValue and drags both end in Set, which lets the subclass limit the value, stores
 * it, places the parts and then tells the listeners. In a drag, the point on the handle's parent
 * becomes a fraction of its length, and ValueAt makes a value of that.
 */
#include "Hostside/Canvas/Slider.h"

#include "Foundation/Describe.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

DESCRIBED_ENUM(SliderDirection, "Hostside.SliderDirection", {"LeftToRight", SliderDirection::LeftToRight},
               {"RightToLeft", SliderDirection::RightToLeft}, {"BottomToTop", SliderDirection::BottomToTop},
               {"TopToBottom", SliderDirection::TopToBottom})

void DraggedValue::Describe(TypeDescription<DraggedValue> type) {
    using Self = DraggedValue;
    type.Base<Selectable>().Abstract().Fields<&Self::value, &Self::direction, &Self::handle, &Self::onValueChanged>();
}
DESCRIBED_TYPE(DraggedValue, "Hostside.DraggedValue")

void DraggedValue::SetDirection(SliderDirection newDirection) {
    direction = newDirection;
    PlaceParts();
}

void DraggedValue::Set(float newValue, bool notifies) {
    newValue = Allowed(newValue);
    if (std::exchange(value, newValue) == newValue)
        return;
    PlaceParts();
    if (!notifies)
        return;
    const EventList calls = onValueChanged;
    ValueChanged.Raise(newValue);
    calls.Invoke(newValue);
}

void DraggedValue::OnEnabled() {
    Selectable::OnEnabled();
    PlaceParts();
}

void DraggedValue::OnFieldsChanged() {
    Selectable::OnFieldsChanged();
    PlaceParts();
}

void DraggedValue::Cover(const Ref<RectTransform> &rect, float from, float to) const {
    if (!rect)
        return;
    Vector2 min = rect->AnchorMin();
    Vector2 max = rect->AnchorMax();
    // Reversed directions mirror the span: 0 to 0.3 becomes 0.7 to 1. The anchors across the axis
    // keep their values.
    Along(min, Axis()) = IsReversed() ? 1 - to : from;
    Along(max, Axis()) = IsReversed() ? 1 - from : to;
    rect->SetAnchorMin(min);
    rect->SetAnchorMax(max);
}

void DraggedValue::OnPointerDown(PointerEvent &event) {
    Selectable::OnPointerDown(event);
    if (event.button != PointerButton::Left || !MayBeUsed() || !handle)
        return;
    // A press on the handle keeps its distance from the middle for the whole drag. A press beside
    // it has no grip, so the middle goes there at once.
    grip = 0;
    if (handle->ContainsScreenPoint(event.position, event.PressCamera()))
        grip = Along(*handle->ScreenToLocal(event.position, event.PressCamera()) - handle->Rect().Center(), Axis());
    else
        OnDrag(event);
}

// The drag begins at once, so that the handle follows from the first pixel on.
void DraggedValue::OnPotentialDrag(PointerEvent &event) {
    event.isDragging = event.button == PointerButton::Left && MayBeUsed();
}

void DraggedValue::OnDrag(PointerEvent &event) {
    const RectTransform *way = handle ? handle->ParentRect() : nullptr;
    if (event.button != PointerButton::Left || !MayBeUsed() || !way)
        return;
    const std::optional<Vector2> point = way->ScreenToLocal(event.position, event.PressCamera());
    const float length = Along(way->Size(), Axis());
    if (!point || length <= 0)
        return;
    // On a way 200 long, a touch at 130 with a grip of 10 gives 0.6, or 0.4 when reversed.
    const float part = (Along(*point - way->Rect().Min(), Axis()) - grip) / length;
    SetValue(ValueAt(IsReversed() ? 1 - part : part));
}

// --- Sliders ---

void Slider::Describe(TypeDescription<Slider> type) {
    type.Base<DraggedValue>().Fields<&Slider::minValue, &Slider::maxValue, &Slider::wholeNumbers, &Slider::fill>();
}
DESCRIBED_TYPE(Slider, "Hostside.Slider")

void Slider::SetRange(float lowest, float highest) {
    minValue = lowest;
    maxValue = highest;
    // Limits the value to the new range. The parts are placed again even if it stays: 5 lies at
    // 0.5 between 0 and 10, but at 0.25 between 0 and 20.
    SetValue(Value());
    PlaceParts();
}

void Slider::SetWholeNumbers(bool whole) {
    wholeNumbers = whole;
    SetValue(Value());
}

float Slider::Allowed(float wanted) const {
    wanted = std::max(minValue, std::min(wanted, maxValue));
    // In the default rounding mode, halves go to the even number: 2.5 becomes 2.
    return wholeNumbers ? std::nearbyint(wanted) : wanted;
}

void Slider::PlaceParts() {
    Cover(fill, 0, NormalizedValue());
    Cover(Handle(), NormalizedValue(), NormalizedValue());
}

// --- Scroll bars ---

void Scrollbar::Describe(TypeDescription<Scrollbar> type) { type.Base<DraggedValue>().Fields<&Scrollbar::size>(); }
DESCRIBED_TYPE(Scrollbar, "Hostside.Scrollbar")

void Scrollbar::SetSize(float part) {
    size = Math::Clamp01(part);
    PlaceParts();
}

void Scrollbar::PlaceParts() {
    // The start moves only over what the handle's length leaves free: with size 0.2, value 0.5
    // covers 0.4 to 0.6, and value 1 ends exactly at 1.
    const float start = Value() * (1 - size);
    Cover(Handle(), start, start + size);
}

}
