#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Scene/EventList.h"

namespace Hostside {

class Scrollbar;

// What happens when the content is dragged beyond its ends: it goes on, it gives way and comes back, or it stops.
enum class ScrollMovement { Unrestricted, Elastic, Clamped };

// Shows a part of something larger, which is dragged, thrown or scrolled with the wheel.
class ScrollView : public RectComponent, public IDragHandler, public IScrollHandler {
public:
    ~ScrollView() override;

    // Raised with the normalised position whenever the content has moved, even by its own momentum.
    Signal<ScrollView, const Vector2 &> ValueChanged;

    // What moves inside the viewport. The viewport is the view's own rectangle if no other is set.
    RectTransform *Content() const { return content.Get(); }
    void SetContent(RectTransform *rect) { content = rect; }
    RectTransform *Viewport() const;
    void SetViewport(RectTransform *rect) { viewport = rect; }

    // Null removes the scrollbar.
    void SetVerticalScrollbar(Scrollbar *scrollbar);

    bool ScrollsHorizontally() const { return horizontal; }
    void SetScrollsHorizontally(bool does) { horizontal = does; }
    bool ScrollsVertically() const { return vertical; }
    void SetScrollsVertically(bool does) { vertical = does; }
    ScrollMovement Movement() const { return movement; }
    void SetMovement(ScrollMovement newMovement) { movement = newMovement; }
    bool HasInertia() const { return inertia; }
    void SetInertia(bool has) { inertia = has; }
    // The part of the speed that is left after a second.
    float DecelerationRate() const { return decelerationRate; }
    void SetDecelerationRate(float rate) { decelerationRate = rate; }
    // Canvas units for each line of the wheel.
    void SetScrollSensitivity(float sensitivity) { scrollSensitivity = sensitivity; }

    // From 0 to 1: at 1 the right end or the top is visible.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(const Vector2 &position);
    void SetNormalizedPosition(RectTransform::Axis axis, float position);
    float HorizontalNormalizedPosition() const { return NormalizedPosition().x; }
    float VerticalNormalizedPosition() const { return NormalizedPosition().y; }

    // In canvas units a second.
    const Vector2 &Velocity() const { return velocity; }
    void SetVelocity(const Vector2 &speed) { velocity = speed; }
    void StopMovement() { velocity = {}; }
    bool IsDragging() const { return isDragging; }

    void OnPotentialDrag(PointerEvent &event) override;
    void OnBeginDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;
    void OnScroll(PointerEvent &event) override;

    static void Describe(TypeDescription<ScrollView> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

    // Moves the content, but not along an axis that doesn't scroll.
    virtual void SetContentAnchoredPosition(Vector2 position);

private:
    bool Scrolls(RectTransform::Axis axis) const {
        return axis == RectTransform::Axis::Horizontal ? horizontal : vertical;
    }
    // The content's rectangle in the viewport's coordinates.
    Rect ContentArea() const;
    // Returns how far the content has to move back after a move by `ahead`, so that it isn't beyond its ends.
    Vector2 OffsetToFit(const Vector2 &ahead) const;
    void Coast(float seconds);
    void NotifyIfMoved();
    void ShowOnScrollbars();
    void OnScrollbarMoved(float value);

    Ref<RectTransform> content;
    Ref<RectTransform> viewport;
    Ref<Scrollbar> horizontalScrollbar;
    Ref<Scrollbar> verticalScrollbar;
    bool horizontal = true;
    bool vertical = true;
    ScrollMovement movement = ScrollMovement::Elastic;
    float elasticity = 0.1f;
    bool inertia = true;
    float decelerationRate = 0.135f;
    float scrollSensitivity = 100;
    EventList onValueChanged;

    Vector2 velocity;
    bool isDragging = false;
    Vector2 dragStartPointer;
    Vector2 dragStartContent;
    // The content's position and area, and the viewport's size, at the end of the last frame.
    Vector2 lastPosition;
    Rect lastArea;
    Vector2 lastView;
};

}

using namespace Hostside;
