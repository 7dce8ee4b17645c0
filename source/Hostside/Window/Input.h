#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Window/KeyCode.h"

#include <span>
#include <string>
#include <string_view>

namespace Hostside {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

// A finger on the screen, or the mouse with its first button held. In its last frame the phase is Ended or Canceled.
struct Touch {
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    // In pixels of the screen, from the bottom left.
    Vector2 position;
    // Since the last frame.
    Vector2 deltaPosition;
};

// What the player does, as it stands for the whole frame. What happens faster than frames is spread over several, so
// that no tap is lost.
class Input {
public:
    // In the order in which they began. The mouse is finger 0.
    static std::span<const Touch> Touches();
    // Without it, a finger that comes while another one is down is passed over. It is on at the start.
    static bool IsMultiTouchEnabled();
    static void SetMultiTouchEnabled(bool isEnabled);
    // Where the mouse is, pressed or not, or else the first finger.
    static Vector2 PointerPosition();
    // Of the wheel, in lines: up is positive.
    static Vector2 ScrollDelta();

    static bool IsHeld(KeyCode key);
    static bool WentDown(KeyCode key);
    static bool WentUp(KeyCode key);
    static bool AnyWentDown();
    // For whatever lies on top: true where the key went down in this frame, and then nobody else sees that.
    static bool Take(KeyCode key);
    // The characters typed in this frame.
    static const std::string &TypedText();

    // --- Where it comes from: the window, tests and autoplay. It counts from the next frame on. ---

    // Began, Moved, Ended or Canceled.
    static void PostTouch(TouchPhase phase, const Vector2 &position, int fingerId = 0);
    // The mouse without a button held.
    static void PostPointer(const Vector2 &position);
    static void PostScroll(const Vector2 &lines);
    static void PostKey(KeyCode key, bool isDown);
    static void PostText(std::string_view text);
    // Lets go of everything, as when the window loses the keyboard.
    static void PostRelease();
};

}

using namespace Hostside;
