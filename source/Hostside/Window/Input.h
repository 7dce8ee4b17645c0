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
    // The movement since the last frame.
    Vector2 deltaPosition;
};

// The player's input, which stays the same for the whole frame. Events that come faster than frames are spread over
// several frames, so that no tap is lost.
class Input {
public:
    // In the order in which the touches began. The mouse is finger 0.
    static std::span<const Touch> Touches();
    // Whether the game gets several fingers at once. Otherwise a finger that comes while another one is down is
    // ignored. True by default.
    static bool IsMultiTouchEnabled();
    static void SetMultiTouchEnabled(bool isEnabled);
    // The position of the mouse, pressed or not, or else of the first finger.
    static Vector2 PointerPosition();
    // The movement of the wheel, in lines: up is positive.
    static Vector2 ScrollDelta();

    static bool IsHeld(KeyCode key);
    static bool WentDown(KeyCode key);
    static bool WentUp(KeyCode key);
    static bool AnyWentDown();
    // Returns true if the key went down in this frame, and hides that from all other code. Used by whatever lies on
    // top, such as a dialog.
    static bool Take(KeyCode key);
    // The characters typed in this frame.
    static const std::string &TypedText();

    // --- Posted by the window, tests and autoplay; counts from the next frame on ---

    // The phase is Began, Moved, Ended or Canceled.
    static void PostTouch(TouchPhase phase, const Vector2 &position, int fingerId = 0);
    // Moves the mouse without a button held.
    static void PostPointer(const Vector2 &position);
    static void PostScroll(const Vector2 &lines);
    static void PostKey(KeyCode key, bool isDown);
    static void PostText(std::string_view text);
    // Releases all keys and touches, as when the window loses the keyboard.
    static void PostRelease();
};

}

using namespace Hostside;
