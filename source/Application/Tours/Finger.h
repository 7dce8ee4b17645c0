#pragma once

#include "Application/Tours/Sight.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Window/Input.h"

#include <functional>

namespace Tarrowby {

// Touches the screen, or uses the right or middle mouse button, as a player does: the game learns of it only through
// its input.
class Finger {
public:
    explicit Finger(Tour &tour, PointerButton button = PointerButton::Left) : tour(tour), button(button) {}

    // Waits until the place can be reached and has come to rest. Returns its point on the screen.
    Vector2 Reach(const std::function<Sight::Aim()> &aim);
    Vector2 Reach(std::string_view place);
    // Where the place is now, whatever lies over it.
    static Vector2 Locate(std::string_view place);

    void Tap(const Vector2 &point) { Drag(point, point, {}); }
    // Comes down, moves evenly, and lifts.
    void Drag(const Vector2 &from, const Vector2 &to, TimeSpan duration,
              const std::function<void()> &beforeLifting = {});
    // Makes the whole drag between two frames, as on a slow computer.
    void Flick(const Vector2 &from, const Vector2 &to);

private:
    void Post(TouchPhase phase, const Vector2 &point) const;

    Tour &tour;
    const PointerButton button;
};

}
