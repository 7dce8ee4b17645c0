/*
 * Moves a content rectangle behind a viewport in answer to drags, the wheel, scrollbars and its
 * own momentum. Drags and the wheel propose an anchored position, ask OffsetToFit how far that
 * lies beyond the ends, and hand the result to SetContentAnchoredPosition, which holds back axes
 * that don't scroll. In OnLateUpdate, a drag feeds the velocity, and without a drag Coast uses it
 * up. NotifyIfMoved then compares the content's area and the viewport's size with the last ones it
 * saw and, on a change, updates the scrollbars and raises the events. ContentArea needs content
 * that isn't null, so its callers must check that first.
 */
#include "Hostside/Canvas/ScrollView.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Frames/FrameTime.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

DESCRIBED_ENUM(ScrollMovement, "Hostside.ScrollMovement", {"Unrestricted", ScrollMovement::Unrestricted},
               {"Elastic", ScrollMovement::Elastic}, {"Clamped", ScrollMovement::Clamped})

ScrollView::~ScrollView() = default;

void ScrollView::Describe(TypeDescription<ScrollView> type) {
    type.Base<RectComponent>()
        .Fields<&ScrollView::content, &ScrollView::viewport, &ScrollView::horizontalScrollbar,
                &ScrollView::verticalScrollbar, &ScrollView::horizontal, &ScrollView::vertical, &ScrollView::movement,
                &ScrollView::elasticity, &ScrollView::inertia, &ScrollView::decelerationRate,
                &ScrollView::scrollSensitivity, &ScrollView::onValueChanged>();
}
DESCRIBED_TYPE(ScrollView, "Hostside.ScrollView")

static constexpr RectTransform::Axis bothAxes[] = {RectTransform::Axis::Horizontal, RectTransform::Axis::Vertical};

RectTransform *ScrollView::Viewport() const { return viewport ? viewport.Get() : GetRectTransform(); }

void ScrollView::OnEnabled() {
    if (horizontalScrollbar)
        horizontalScrollbar->ValueChanged.Add(Delegate(this, &ScrollView::OnScrollbarMoved));
    if (verticalScrollbar)
        verticalScrollbar->ValueChanged.Add(Delegate(this, &ScrollView::OnScrollbarMoved));
}

void ScrollView::SetVerticalScrollbar(Scrollbar *scrollbar) {
    // The old scrollbar is let go first, so setting the same one again leaves a single
    // subscription. While the view is inactive the new one is only stored, and OnEnabled
    // subscribes to it.
    if (verticalScrollbar)
        verticalScrollbar->ValueChanged.Remove(Delegate(this, &ScrollView::OnScrollbarMoved));
    verticalScrollbar = scrollbar;
    if (!scrollbar || !IsActiveAndEnabled())
        return;
    scrollbar->ValueChanged.Add(Delegate(this, &ScrollView::OnScrollbarMoved));
    if (content)
        ShowOnScrollbars();
}

void ScrollView::OnDisabled() {
    if (horizontalScrollbar)
        horizontalScrollbar->ValueChanged.Remove(Delegate(this, &ScrollView::OnScrollbarMoved));
    if (verticalScrollbar)
        verticalScrollbar->ValueChanged.Remove(Delegate(this, &ScrollView::OnScrollbarMoved));
    // Without this, the view would go on with an old drag or glide when it is enabled again.
    isDragging = false;
    velocity = {};
}

// --- Position ---

Rect ScrollView::ContentArea() const {
    const Matrix4x4 toViewport = Viewport()->WorldToLocal();
    // Min and Max put the corners in order again, since content that is turned by 180 degrees or
    // mirrored against the viewport swaps them.
    const Vector3 a = toViewport.MultiplyPoint(content->TransformPoint(content->Rect().Min()));
    const Vector3 b = toViewport.MultiplyPoint(content->TransformPoint(content->Rect().Max()));
    return Rect::MinMax(Math::Min(a.XY(), b.XY()), Math::Max(a.XY(), b.XY()));
}

Vector2 ScrollView::OffsetToFit(const Vector2 &ahead) const {
    const Rect &view = Viewport()->Rect();
    const Rect area = ContentArea();
    Vector2 offset;
    for (const RectTransform::Axis axis : bothAxes) {
        if (!Scrolls(axis))
            continue;
        // How far the content's ends lie past those of the view after the move. In a view from 0
        // to 100, content from 30 to 230 has low 30, so its offset is -30. Content from 10 to 70
        // is too short: horizontally it moves by -10 to the left edge, vertically by 30 to the
        // top.
        const float low = Along(area.Min() + ahead - view.Min(), axis);
        const float high = Along(area.Max() + ahead - view.Max(), axis);
        // Content that is too short stays at the left or at the top.
        const bool isAcross = axis == RectTransform::Axis::Horizontal;
        const bool isShort = high - low < 0;
        if (isShort)
            Along(offset, axis) = isAcross ? -low : -high;
        else if (low > 0)
            Along(offset, axis) = -low;
        else if (high < 0)
            Along(offset, axis) = -high;
    }
    return offset;
}

Vector2 ScrollView::NormalizedPosition() const {
    if (!content)
        return {};
    const Rect &view = Viewport()->Rect();
    const Rect area = ContentArea();
    Vector2 position;
    for (const RectTransform::Axis axis : bothAxes) {
        // A view 100 long that begins 50 after the start of content 300 long hides 200, so the
        // position is 50 / 200 = 0.25.
        const float hidden = Along(area.Size() - view.Size(), axis);
        const float before = Along(view.Min() - area.Min(), axis);
        // Content that fits into the view is at 0, or at 1 while it sticks out at the left or the bottom.
        Along(position, axis) = hidden > 0.001f ? before / hidden : before > 0 ? 1.0f : 0.0f;
    }
    return position;
}

void ScrollView::SetNormalizedPosition(const Vector2 &position) {
    for (const RectTransform::Axis axis : bothAxes)
        SetNormalizedPosition(axis, Along(position, axis));
}

void ScrollView::SetNormalizedPosition(RectTransform::Axis axis, float position) {
    if (!content)
        return;
    const Rect &view = Viewport()->Rect();
    const Rect area = ContentArea();
    const float hidden = Along(area.Size() - view.Size(), axis);
    Vector2 place = content->AnchoredPosition();
    // The first term brings the content's start to the view's start, the second moves it on by the
    // hidden part. With 200 hidden and 50 of it before the view, position 1 moves the content by
    // 50 - 200 = -150, and its far end meets the view's. This writes to the content directly, so
    // it also works along an axis that doesn't scroll.
    Along(place, axis) += Along(view.Min() - area.Min(), axis) - position * std::max(hidden, 0.0f);
    content->SetAnchoredPosition(place);
    Along(velocity, axis) = 0;
}

void ScrollView::SetContentAnchoredPosition(Vector2 position) {
    const Vector2 before = content->AnchoredPosition();
    if (!horizontal)
        position.x = before.x;
    if (!vertical)
        position.y = before.y;
    if (position != before)
        content->SetAnchoredPosition(position);
}

// --- Input ---

void ScrollView::OnPotentialDrag(PointerEvent &event) {
    if (event.button != PointerButton::Left)
        return;
    // In canvas units a second. A tap on content that still glides along stops it, and presses nothing.
    constexpr float slow = 200;
    if (velocity.Magnitude() > slow)
        event.mayClick = false;
    velocity = {};
}

void ScrollView::OnBeginDrag(PointerEvent &event) {
    if (event.button != PointerButton::Left || !IsActiveAndEnabled() || !content)
        return;
    // The drag begins where the pointer was in the last frame, so that the movement since then is a part of it.
    const Vector2 start = event.position - event.delta;
    // If the pointer misses the viewport's plane, the drag is measured from the viewport's pivot.
    dragStartPointer = Viewport()->ScreenToLocal(start, event.PressCamera()).value_or(Vector2());
    dragStartContent = content->AnchoredPosition();
    isDragging = true;
}

// The further the content is pulled beyond its end, the less it follows.
static float Stretched(float pull, float viewLength) {
    // Grows with the pull but stays below the view's length. A pull of 100 in a view of 100 gives
    // (1 - 1 / 1.55) * 100, about 35.
    return (1 - 1 / (std::abs(pull) * 0.55f / viewLength + 1)) * viewLength * (pull < 0 ? -1.0f : 1.0f);
}

void ScrollView::OnDrag(PointerEvent &event) {
    const std::optional<Vector2> pointer = Viewport()->ScreenToLocal(event.position, event.PressCamera());
    if (!isDragging || event.button != PointerButton::Left || !content || !pointer)
        return;
    // Worked out from the start of the drag, not from the last event, so that the damping below
    // doesn't add up and the content follows the pointer back the same way.
    Vector2 position = dragStartContent + *pointer - dragStartPointer;
    const Vector2 offset = OffsetToFit(position - content->AnchoredPosition());
    if (movement != ScrollMovement::Unrestricted)
        position += offset;
    // The position is at the content's end by now. The offset points back inside, so subtracting
    // its stretched length lets the content stick out by that much in the direction of the pull.
    if (movement == ScrollMovement::Elastic) {
        const Vector2 view = Viewport()->Size();
        position -=
            Vector2(offset.x != 0 ? Stretched(offset.x, view.x) : 0, offset.y != 0 ? Stretched(offset.y, view.y) : 0);
    }
    SetContentAnchoredPosition(position);
}

void ScrollView::OnEndDrag(PointerEvent &event) {
    if (event.button == PointerButton::Left)
        isDragging = false;
}

void ScrollView::OnScroll(PointerEvent &event) {
    if (!content)
        return;
    // If only the horizontal axis scrolls, turning the wheel up and down moves the content along it.
    Vector2 way(-event.scrollDelta.x, -event.scrollDelta.y);
    if (!vertical)
        way = {way.x != 0 ? way.x : way.y, 0};
    // With vertical off, a scroll delta of (0, 1) becomes (-1, 0) and moves the content left by
    // the sensitivity. Elastic content is held at its ends here too, without any stretch.
    Vector2 position = content->AnchoredPosition() + way * scrollSensitivity;
    if (movement != ScrollMovement::Unrestricted)
        position += OffsetToFit(position - content->AnchoredPosition());
    SetContentAnchoredPosition(position);
    velocity = {};
}

// --- Frames ---

void ScrollView::OnLateUpdate() {
    if (!content)
        return;
    const float seconds = FrameTime::UnscaledDelta();
    // The velocity must be measured before NotifyIfMoved, which overwrites lastPosition. Blending
    // it in, by a fifth in a frame of 0.02 seconds, evens out jerky pointer movement before the
    // content is let go.
    if (!isDragging)
        Coast(seconds);
    else if (inertia && seconds > 0)
        velocity = Math::Lerp(velocity, (content->AnchoredPosition() - lastPosition) / seconds, seconds * 10);
    NotifyIfMoved();
}

void ScrollView::Coast(float seconds) {
    const Vector2 offset = OffsetToFit({});
    if (seconds <= 0 || (offset == Vector2::Zero && velocity == Vector2::Zero))
        return;
    Vector2 position = content->AnchoredPosition();
    for (const RectTransform::Axis axis : bothAxes) {
        float &speed = Along(velocity, axis);
        float &place = Along(position, axis);
        // Content beyond its end is drawn back even without inertia. Once both speed and distance
        // are below 1 it is set exactly to the end, so that the movement finishes.
        if (movement == ScrollMovement::Elastic && Along(offset, axis) != 0) {
            const float end = place + Along(offset, axis);
            place = Math::SmoothDamp(place, end, speed, elasticity, seconds);
            if (std::abs(speed) < 1 && std::abs(end - place) < 1) {
                speed = 0;
                place = end;
            }
        } else if (inertia) {
            // The power makes the decay independent of the frame rate: at a rate of 0.135, a speed
            // of 1000 is about 367 after half a second, however many frames that took.
            speed *= std::pow(decelerationRate, seconds);
            if (std::abs(speed) < 1)
                speed = 0;
            place += speed * seconds;
        } else {
            speed = 0;
        }
    }
    if (movement == ScrollMovement::Clamped)
        position += OffsetToFit(position - content->AnchoredPosition());
    SetContentAnchoredPosition(position);
}

void ScrollView::NotifyIfMoved() {
    const Rect area = ContentArea();
    const Vector2 view = Viewport()->Size();
    if (std::exchange(lastArea, area) == area && std::exchange(lastView, view) == view)
        return;
    // Needed because a changed area ends the condition above before lastView is exchanged.
    lastView = view;
    lastPosition = content->AnchoredPosition();
    ShowOnScrollbars();
    const Vector2 position = NormalizedPosition();
    // Copied before the signal is raised, so that nothing after it reads a member, even if a
    // handler destroys the view.
    const EventList calls = onValueChanged;
    ValueChanged.Raise(position);
    if (!calls.empty())
        calls.Invoke(Value::Box(position));
}

void ScrollView::ShowOnScrollbars() {
    const Vector2 position = NormalizedPosition();
    const Vector2 size = ContentArea().Size();
    for (const RectTransform::Axis axis : bothAxes) {
        const bool isAcross = axis == RectTransform::Axis::Horizontal;
        Scrollbar *bar = isAcross ? horizontalScrollbar.Get() : verticalScrollbar.Get();
        if (!bar)
            continue;
        // The bar's size is the visible share: a view of 100 on content of 400 gives 0.25. Empty
        // content gives 1 instead of a division by zero.
        bar->SetSize(Along(size, axis) > 0 ? Along(Viewport()->Size(), axis) / Along(size, axis) : 1);
        // A notification here would reach OnScrollbarMoved, which sets the position again and
        // zeroes the velocity, ending any glide.
        bar->SetValueWithoutNotify(Along(position, axis));
    }
}

// Both scrollbars share this handler, so it ignores the argument and reads each bar's own value.
void ScrollView::OnScrollbarMoved(float) {
    if (horizontalScrollbar)
        SetNormalizedPosition(RectTransform::Axis::Horizontal, horizontalScrollbar->Value());
    if (verticalScrollbar)
        SetNormalizedPosition(RectTransform::Axis::Vertical, verticalScrollbar->Value());
}

}
