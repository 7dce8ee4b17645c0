#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace Hostside {

enum class SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// The base of widgets that hold a number, which the player changes by dragging a handle within the rectangle of its
// parent.
class DraggedValue : public Selectable, public IDragHandler {
public:
    Signal<DraggedValue, float> ValueChanged;

    float Value() const { return value; }
    void SetValue(float newValue) { Set(newValue, true); }
    void SetValueWithoutNotify(float newValue) { Set(newValue, false); }
    SliderDirection Direction() const { return direction; }
    void SetDirection(SliderDirection newDirection);

    void OnPointerDown(PointerEvent &event) override;
    void OnPotentialDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<DraggedValue> type);

    void OnFieldsChanged() override;

protected:
    void OnEnabled() override;

    // The allowed value that is nearest to the wanted one.
    virtual float Allowed(float wanted) const = 0;
    // The value when the middle of the handle has reached this part of its way, from 0 at the beginning to 1 at the
    // end.
    virtual float ValueAt(float part) const = 0;
    // Puts the handle and the other parts where the value says.
    virtual void PlaceParts() = 0;

    // Stretches a rectangle over a part of its parent, in the direction in which the handle moves.
    void Cover(const Ref<RectTransform> &rect, float from, float to) const;
    RectTransform *Handle() const { return handle.Get(); }

private:
    RectTransform::Axis Axis() const {
        return direction < SliderDirection::BottomToTop ? RectTransform::Axis::Horizontal
                                                        : RectTransform::Axis::Vertical;
    }
    bool IsReversed() const {
        return direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    }
    void Set(float newValue, bool notifies);

    float value = 0;
    SliderDirection direction = SliderDirection::LeftToRight;
    Ref<RectTransform> handle;
    EventList onValueChanged;

    // The distance from the handle's middle to where it was taken, so that it does not jump.
    float grip = 0;
};

// A widget for a value between a minimum and a maximum.
class Slider : public DraggedValue {
public:
    float NormalizedValue() const { return Math::InverseLerp(minValue, maxValue, Value()); }
    void SetNormalizedValue(float part) { SetValue(Math::Lerp(minValue, maxValue, part)); }
    float MinValue() const { return minValue; }
    float MaxValue() const { return maxValue; }
    void SetRange(float lowest, float highest);
    bool HasWholeNumbers() const { return wholeNumbers; }
    void SetWholeNumbers(bool whole);

    static void Describe(TypeDescription<Slider> type);

protected:
    float Allowed(float wanted) const override;
    float ValueAt(float part) const override { return Math::Lerp(minValue, maxValue, part); }
    void PlaceParts() override;

private:
    float minValue = 0;
    float maxValue = 1;
    bool wholeNumbers = false;
    // The rectangle that is stretched from the beginning of the slider up to the value.
    Ref<RectTransform> fill;
};

// Shows which part of a longer content is visible, and moves the content. The value goes from 0 to 1.
class Scrollbar final : public DraggedValue {
public:
    // The length of the handle, as a fraction of its parent's length.
    float Size() const { return size; }
    void SetSize(float part);

    static void Describe(TypeDescription<Scrollbar> type);

protected:
    float Allowed(float wanted) const override { return Math::Clamp01(wanted); }
    float ValueAt(float part) const override { return size < 1 ? (part - size / 2) / (1 - size) : Value(); }
    void PlaceParts() override;

private:
    float size = 0.2f;
};

}

using namespace Hostside;
