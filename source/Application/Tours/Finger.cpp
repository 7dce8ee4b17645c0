/*
 * Turns gestures into posted input and plays the tour's frames in between, which decides whether
 * the game meets a press, its movement and its release one by one or all at once.
 */
#include "Application/Tours/Finger.h"

#include "Application/Tours/Tour.h"

namespace Tarrowby {

Vector2 Finger::Reach(const std::function<Sight::Aim()> &aim) {
    // The speed in pixels per frame below which a place counts as still, so that things that only sway can be hit.
    constexpr float slow = 0.5f;
    std::optional<Vector2> last;
    tour.WaitUntil([&] {
        const Sight::Aim now = aim();
        // The point is kept even while something covers the place, so the first free look can
        // already be compared with the one before. A look without a point empties it.
        const std::optional<Vector2> before = std::exchange(last, now.point);
        if (!now.obstacle.empty())
            return now.obstacle;
        return Unless(before && Math::Distance(*before, *now.point) < slow, "It keeps moving");
    });
    return *last;
}

Vector2 Finger::Reach(std::string_view place) {
    return Reach([place] { return Sight::AimAt(place); });
}

Vector2 Finger::Locate(std::string_view place) {
    const Sight::Aim aim = Sight::AimAt(place);
    if (!aim.point)
        throw TourFailure(aim.obstacle);
    return *aim.point;
}

void Finger::Post(TouchPhase phase, const Vector2 &point) const {
    if (button == PointerButton::Left)
        return Input::PostTouch(phase, point);
    // The pointer goes first, so that the button changes at this point and not at the previous
    // one.
    Input::PostPointer(point);
    if (phase != TouchPhase::Moved)
        Input::PostKey(button == PointerButton::Right ? KeyCode::Mouse1 : KeyCode::Mouse2, phase == TouchPhase::Began);
}

void Finger::Drag(const Vector2 &from, const Vector2 &to, TimeSpan duration,
                  const std::function<void()> &beforeLifting) {
    Post(TouchPhase::Began, from);
    tour.Frame();
    // Rounds up: one tick more than a usual frame makes two steps. A duration of zero makes none,
    // so a tap is a press and a release with a frame after each.
    const int64_t frames = (duration.Ticks() + SteppedTime::usualFrame.Ticks() - 1) / SteppedTime::usualFrame.Ticks();
    for (int64_t frame = 1; frame <= frames; ++frame) {
        if (from != to)
            Post(TouchPhase::Moved, from + (to - from) * (float(frame) / float(frames)));
        tour.Frame();
    }
    if (beforeLifting)
        beforeLifting();
    Post(TouchPhase::Ended, to);
    tour.Frame();
}

void Finger::Flick(const Vector2 &from, const Vector2 &to) {
    Post(TouchPhase::Began, from);
    Post(TouchPhase::Moved, to);
    Post(TouchPhase::Ended, to);
    tour.Frame();
}

}
