/*
 * Collects posted events in a queue and turns them, once a frame, into input that the queries can
 * read for the whole frame. The Post functions only append to `waiting`. BeginFrame, run in the
 * Input phase, clears what lasts a single frame and then applies events in order until one of them
 * has to wait; that one and those behind it stay for later frames. Touches, wheel, keys and text
 * are also filtered by `part`, which InputShare sets for the component being updated.
 */
#include "Hostside/Window/Input.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Window/InputShare.h"

#include <algorithm>
#include <bitset>
#include <deque>
#include <variant>
#include <vector>

namespace Hostside {

namespace {

struct TouchEvent {
    TouchPhase phase;
    Vector2 position;
    int fingerId;
};
struct MouseEvent {
    Vector2 position;
};
struct ScrollEvent {
    Vector2 lines;
};
struct KeyEvent {
    size_t key;
    bool isDown;
};
struct TextEvent {
    std::string text;
};
struct ReleaseEvent {};
using Event = std::variant<TouchEvent, MouseEvent, ScrollEvent, KeyEvent, TextEvent, ReleaseEvent>;

// The input that the game sees in this frame, and the events that wait for the next ones.
class State : public Target {
public:
    // BeginFrame is the only place that empties `waiting`, so without this step nothing posted
    // would ever show.
    State() { FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &State::BeginFrame)); }

    using Keys = std::bitset<size_t(KeyCode::Count)>;

    std::vector<Touch> touches;
    Vector2 pointer;
    Vector2 scroll;
    Keys held;
    // `down` and `up` hold this frame's changes, `held` lasts over frames. The Apply methods never
    // put a key into both `down` and `up`.
    Keys down;
    Keys up;
    std::string text;
    std::deque<Event> waiting;
    bool isMultiTouchEnabled = true;

    InputShare::Part (*partOf)(const Component &component) = nullptr;
    // The input that the component being updated may see.
    InputShare::Part part;

private:
    void BeginFrame() {
        // Must come before the loop, which would turn Ended into Stationary and so keep a lifted
        // finger forever.
        std::erase_if(touches, [](const Touch &touch) { return IsOver(touch); });
        for (Touch &touch : touches) {
            touch.phase = TouchPhase::Stationary;
            touch.deltaPosition = {};
        }
        scroll = {};
        down.reset();
        up.reset();
        text.clear();
        // Stops at the first event that must wait instead of skipping it, so no later event
        // overtakes it. If a key's press and release are both waiting, this frame shows the press
        // and the next one the release.
        while (!waiting.empty() && std::visit([this](const auto &event) { return Apply(event); }, waiting.front()))
            waiting.pop_front();
    }

    static bool IsOver(const Touch &touch) {
        return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
    }

    // Whether this frame shows a press, a release or scrolling. Then a change of a key waits for the next frame, so
    // that keys such as Control count as they were held at that moment.
    bool HasPointerNews() const {
        return scroll != Vector2::Zero || std::ranges::any_of(touches, [](const Touch &touch) {
                   return touch.phase == TouchPhase::Began || IsOver(touch);
               });
    }
    // `up` doesn't count here, so several keys can be released in the same frame.
    bool HasNews() const { return down.any() || HasPointerNews(); }

    // Apply the event to this frame's input. Return false if it must wait for the next frame, since this one already
    // shows another change.
    bool Apply(const TouchEvent &event) {
        const auto touch = std::ranges::find(touches, event.fingerId, &Touch::fingerId);
        // Returning true drops the event. The ignored finger's later movements add no touch
        // either, since only Began does.
        if (touch == touches.end() && !isMultiTouchEnabled && !std::ranges::all_of(touches, IsOver))
            return true;
        // The event must wait if this frame shows the finger's release, or its press: a movement now would change the
        // place of the press.
        if (touch != touches.end() && (IsOver(*touch) || touch->phase == TouchPhase::Began))
            return false;
        // Set only after the check above, so that an event that waits doesn't move the pointer
        // early.
        pointer = event.position;
        if (touch == touches.end()) {
            if (event.phase == TouchPhase::Began)
                touches.push_back({event.fingerId, TouchPhase::Began, event.position, {}});
            return true;
        }
        // Movements within a frame add up: from x = 10 to 14 and then to 20 gives 4 + 6 = 10. The
        // old position is needed here, so it is replaced afterwards.
        touch->deltaPosition += event.position - touch->position;
        touch->position = event.position;
        touch->phase = event.phase == TouchPhase::Began ? TouchPhase::Moved : event.phase;
        return true;
    }
    bool Apply(const MouseEvent &event) {
        pointer = event.position;
        return true;
    }
    bool Apply(const ScrollEvent &event) {
        scroll += event.lines;
        return true;
    }
    bool Apply(const KeyEvent &event) {
        // A repeated press of a held key changes nothing and is dropped.
        if (held[event.key] == event.isDown)
            return true;
        // A release also waits for presses of other keys. With Control down, a touch and Control
        // up in the queue, the first frame shows Control and the touch, the second the release.
        if (down[event.key] || up[event.key] || (event.isDown ? HasPointerNews() : HasNews()))
            return false;
        held[event.key] = event.isDown;
        (event.isDown ? down : up)[event.key] = true;
        return true;
    }
    bool Apply(const TextEvent &event) {
        text += event.text;
        return true;
    }
    bool Apply(const ReleaseEvent &) {
        if (HasNews())
            return false;
        // Adds to `up`, since keys released earlier in this frame must still show.
        up |= held;
        held.reset();
        for (Touch &touch : touches)
            touch.phase = TouchPhase::Canceled;
        return true;
    }
};

constinit ProcessWide<State> state;

void Post(Event event) { state.Get().waiting.push_back(std::move(event)); }

// The range check is needed because the bitset's [] has none; a negative code becomes a huge
// number and fails it.
bool Has(const State::Keys &keys, KeyCode key) {
    const auto number = size_t(key);
    return state.Get().part.hasKeys && number < keys.size() && keys[number];
}

}

std::span<const Touch> Input::Touches() {
    return state.Get().part.hasPointer ? std::span<const Touch>(state.Get().touches) : std::span<const Touch>();
}

bool Input::IsMultiTouchEnabled() { return state.Get().isMultiTouchEnabled; }

void Input::SetMultiTouchEnabled(bool isEnabled) { state.Get().isMultiTouchEnabled = isEnabled; }

// Doesn't depend on `part`: a component without the pointer still gets the position.
Vector2 Input::PointerPosition() { return state.Get().pointer; }

Vector2 Input::ScrollDelta() { return state.Get().part.hasPointer ? state.Get().scroll : Vector2::Zero; }

bool Input::IsHeld(KeyCode key) { return Has(state.Get().held, key); }

bool Input::WentDown(KeyCode key) { return Has(state.Get().down, key); }

bool Input::WentUp(KeyCode key) { return Has(state.Get().up, key); }

bool Input::AnyWentDown() { return state.Get().part.hasKeys && state.Get().down.any(); }

// Asks WentDown, so a component without the keys takes nothing. `held` stays, so IsHeld remains
// true.
bool Input::Take(KeyCode key) {
    const bool wentDown = WentDown(key);
    if (wentDown)
        state.Get().down[size_t(key)] = false;
    return wentDown;
}

const std::string &Input::TypedText() {
    static const std::string nothing;
    return state.Get().part.hasKeys ? state.Get().text : nothing;
}

void Input::PostTouch(TouchPhase phase, const Vector2 &position, int fingerId) {
    Post(TouchEvent{phase, position, fingerId});
}

void Input::PostPointer(const Vector2 &position) { Post(MouseEvent{position}); }

void Input::PostScroll(const Vector2 &lines) { Post(ScrollEvent{lines}); }

void Input::PostKey(KeyCode key, bool isDown) {
    // Keeps the index valid for the bitsets in Apply. None passes and counts for AnyWentDown.
    if (size_t(key) < size_t(KeyCode::Count))
        Post(KeyEvent{size_t(key), isDown});
}

void Input::PostText(std::string_view text) { Post(TextEvent{std::string(text)}); }

void Input::PostRelease() { Post(ReleaseEvent{}); }

void InputShare::Divide(Part (*partOf)(const Component &component)) {
    state.Get().partOf = partOf;
    End();
}

bool InputShare::IsDivided() { return state.Get().partOf != nullptr; }

// Calls `partOf` unchecked, so this may run only while IsDivided is true.
void InputShare::Begin(const Component &component) { state.Get().part = state.Get().partOf(component); }

// The default part has keys and pointer, so code outside component updates sees all input.
void InputShare::End() { state.Get().part = {}; }

}
