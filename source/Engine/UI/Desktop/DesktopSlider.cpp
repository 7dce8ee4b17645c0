/*
 * Turns positions along a slider into whole numbers and back, and keeps handle, bar and text field
 * in step with the value. ValueAt and PartOf are inverses of each other and must change together.
 * Input comes from dragging, typing and keys; the latter two go through SetValue.
 */
#include "Engine/UI/Desktop/DesktopSlider.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void DesktopSlider::Describe(TypeDescription<DesktopSlider> type) {
    type.Base<DraggedValue>()
        .Fields<&DesktopSlider::limitMin, &DesktopSlider::limitMax, &DesktopSlider::fullRange, &DesktopSlider::fill,
                &DesktopSlider::field>();
}
DESCRIBED_TYPE(DesktopSlider, "Norvex.DesktopSlider")

void DesktopSlider::OnCreated() {
    DraggedValue::OnCreated();
    if (field)
        field->EditEnded.Add(Delegate(this, &DesktopSlider::OnTyped));
}

void DesktopSlider::SetLimits(int32_t min, int32_t max) {
    limitMin = min;
    // An upper limit below the lower one is raised to it, so the range is never reversed.
    limitMax = std::max(min, max);
    SetValueWithoutNotify(Value());
    // Needed even if the value stays the same, because new limits give it another position.
    PlaceParts();
}

void DesktopSlider::SetFullRange(bool is) {
    fullRange = is;
    PlaceParts();
}

float DesktopSlider::Allowed(float wanted) const {
    // The limits are whole, so rounding after clamping cannot leave the range. In the default
    // rounding mode 2.5 becomes 2.
    return std::nearbyint(std::max(float(limitMin), std::min(wanted, float(limitMax))));
}

float DesktopSlider::ValueAt(float part) const {
    if (!IsCentred())
        return Math::Lerp(float(limitMin), float(limitMax), part);
    // With limits -10 and 100, a part of 0.25 gives -5 and 0.75 gives 50.
    return part < 0.5f ? Math::Lerp(float(limitMin), 0.0f, part * 2) : Math::Lerp(0.0f, float(limitMax), part * 2 - 1);
}

float DesktopSlider::PartOf(float value) const {
    if (limitMin == limitMax)
        return 0;
    if (!IsCentred())
        return Math::InverseLerp(float(limitMin), float(limitMax), value);
    return value < 0 ? Math::InverseLerp(float(limitMin), 0.0f, value) / 2
                     : 0.5f + Math::InverseLerp(0.0f, float(limitMax), value) / 2;
}

void DesktopSlider::PlaceParts() {
    const float part = PartOf(Value());
    // With a single scale from -50 to 100 the bar starts at a third; with centred halves it starts
    // at 0.5.
    const float start = limitMin < 0 && limitMax > 0 ? PartOf(0) : 0;
    Cover(fill, std::min(start, part), std::max(start, part));
    Cover(Handle(), part, part);
    // While the user is typing, the text is left alone; OnTyped writes the result when editing
    // ends.
    if (field && !field->IsFocused())
        field->SetTextWithoutNotify(ToText(Number()));
}

void DesktopSlider::OnTyped(const std::string &text) {
    if (const auto number = TryParse<int32_t>(text))
        SetValue(float(*number));
    // Also replaces text that is not a whole number, which leaves the value unchanged.
    field->SetTextWithoutNotify(ToText(Number()));
}

void DesktopSlider::OnUpdateSelected() {
    if (!MayBeUsed())
        return;
    const bool isShifted = Input::IsHeld(KeyCode::LeftShift) || Input::IsHeld(KeyCode::RightShift);
    const float step = isShifted ? 10 : 1;
    if (keys.IsTyped(KeyCode::LeftArrow) || keys.IsTyped(KeyCode::DownArrow))
        SetValue(Value() - step);
    if (keys.IsTyped(KeyCode::RightArrow) || keys.IsTyped(KeyCode::UpArrow))
        SetValue(Value() + step);
    if (Input::WentDown(KeyCode::Home))
        SetValue(float(limitMin));
    if (Input::WentDown(KeyCode::End))
        SetValue(float(limitMax));
}

void DesktopSlider::ShowState(bool isInstant) {
    DraggedValue::ShowState(isInstant);
    if (field)
        field->SetInteractable(Interactable());
}

}
