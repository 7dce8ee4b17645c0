/*
 * Opens an SDL window with an OpenGL context and connects it with the game. PollEvents turns SDL's
 * events into posted input and into changes of the stage, WaitForFrame keeps the frame rate and
 * measures the time passed, and Present shows the finished frame. Wishes go the other way: the
 * full-screen mode, alerts and the cursor's shape are fetched from Screen, Device and MouseCursor
 * and passed on to SDL. Parts owns the SDL objects and remembers what was last applied, so that
 * SDL is called only on a change of mode or cursor.
 */
#include "Hostside/Window/Window.h"

#include "Hostside/Device/Device.h"
#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/MouseCursor.h"
#include "Hostside/Window/Screen.h"
#include "Hostside/Window/ScreenArea.h"
#include "Hostside/Window/WindowClosing.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <thread>
#include <vector>

#ifdef __SANITIZE_ADDRESS__
// The leak check ignores the graphics driver, since newer drivers leak a little as they start.
extern "C" const char *__lsan_default_suppressions() { return "leak:libgallium"; }
// Keeps the leak check from printing a list of the suppressions it used.
extern "C" const char *__lsan_default_options() { return "print_suppressions=0"; }
#endif

namespace Hostside {

using Clock = std::chrono::steady_clock;

// No frame counts as longer than this: a game that was held up, as by a moved window, continues where it stopped.
static constexpr TimeSpan longestFrame = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 3);

struct Window::Parts {
    struct Close {
        void operator()(SDL_Window *opened) const { SDL_DestroyWindow(opened); }
    };
    struct DeleteContext {
        void operator()(void *made) const { SDL_GL_DeleteContext(made); }
    };

    explicit Parts(const Options &options);

    // In pixels, of which there may be more than SDL's points on a dense display. Input and Screen
    // both count in pixels.
    Vector2Int PixelSize() const {
        Vector2Int size;
        SDL_GL_GetDrawableSize(window.get(), &size.x, &size.y);
        return size;
    }
    // Converts SDL's points, which are counted from the upper left, into pixels of the screen.
    Vector2 ToScreen(float x, float y) const {
        Vector2Int points;
        SDL_GetWindowSize(window.get(), &points.x, &points.y);
        const Vector2Int pixels = PixelSize();
        // In a window of 800 by 600 points and 1600 by 1200 pixels, the point (100, 50) becomes
        // (200, 1100): x is doubled, and y is first turned over to 550. The origin of the game's
        // part is then subtracted.
        const Vector2 place(x * float(pixels.x) / float(points.x),
                            (float(points.y) - y) * float(pixels.y) / float(points.y));
        return place - Vector2(ScreenArea::Origin());
    }
    // Returns the game's number for the finger. With `ends`, the number is still returned for this
    // last event, but is free afterwards.
    int FingerNumber(SDL_FingerID finger, bool ends);

    void FollowFullScreen();
    void ShowAlerts() const;
    void FollowCursor();

    void Handle(const SDL_Event &event);
    void HandleWindow(const SDL_WindowEvent &event) const;
    void HandleButton(const SDL_MouseButtonEvent &event);
    void HandleFinger(const SDL_TouchFingerEvent &event);

    // Members are destroyed in reverse order: the hold on `graphics` ends while the context still
    // exists, and the context goes before its window. Keep this order when adding members.
    std::unique_ptr<SDL_Window, Close> window;
    std::unique_ptr<void, DeleteContext> context;
    std::shared_ptr<Graphics> graphics;
    const bool isOffscreen;
    bool isFullScreen = false;

    struct FreeCursor {
        void operator()(SDL_Cursor *made) const { SDL_FreeCursor(made); }
    };
    // The cursors by shape, made when they are first shown.
    std::array<std::unique_ptr<SDL_Cursor, FreeCursor>, size_t(CursorShape::Count)> cursors;
    CursorShape cursor = CursorShape::Arrow;

    // A finger that touches or has touched the screen. Its index in `fingers` is the game's number for it.
    struct Finger {
        SDL_FingerID id = 0;
        bool isDown = false;

        // Compares both fields, so a search for a finger that is down skips an entry with the same
        // id that has been lifted.
        bool operator==(const Finger &) const = default;
    };
    std::vector<Finger> fingers;
    Clock::time_point lastFrame = Clock::now();
};

// The mouse takes its number from the same list as the fingers, so a mouse press and a touch at
// the same time get different numbers.
static constexpr SDL_FingerID mouse = -1;

// Hands the pointer through, so that it can wrap a call of SDL. When it throws within the
// constructor of Parts, the members made so far are destroyed, such as the window if the context
// fails.
template <typename T>
static T *Require(T *made) {
    if (!made)
        throw WindowError(std::string("No window could be opened: ") + SDL_GetError());
    return made;
}

// The driver stays loaded for the life of the process: unloading it saves nothing, and drivers leak then.
static void LoadDriver() {
    static bool isLoaded = false;
    if (isLoaded)
        return;
    // The OpenGL library is loaded only if video has started. After a failure `isLoaded` stays
    // false, so the next window tries again.
    isLoaded = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
    if (!isLoaded)
        Require<void>(nullptr);
}

// Returns the size, or a smaller one of the same shape if the screen has no room for the window and its title bar. With
// the title bar out of reach, the window couldn't be moved.
static Vector2Int FitToScreen(const Vector2Int &size) {
    static constexpr int titleHeight = 40;
    static constexpr float partForWindow = 0.9f;
    SDL_Rect room;
    // If the usable area is unknown, the size stays as asked.
    if (SDL_GetDisplayUsableBounds(0, &room) != 0 || (size.x <= room.w && size.y + titleHeight <= room.h))
        return size;
    // The tighter direction decides. For 1080 by 1920 in a room of 1600 by 960, the ratios are
    // about 1.48 and 0.5, so the scale is 0.9 * 0.5 = 0.45 and the window gets 486 by 864. The
    // remaining 96 points of height leave space for the title bar.
    const float scale = partForWindow * std::min(float(room.w) / float(size.x), float(room.h) / float(size.y));
    return Math::RoundToInt(Vector2(size) * scale);
}

Window::Parts::Parts(const Options &options) : isOffscreen(options.isOffscreen) {
    // SDL reads the driver hint when video starts, so it must be set before LoadDriver. As that
    // does its work only once, a later window keeps the driver of the first.
    if (options.isOffscreen)
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    // The hint lets SDL use only the display that the environment names. If that doesn't answer, starting fails;
    // without the hint, SDL would go on offscreen.
    else if (SDL_getenv("WAYLAND_DISPLAY") || SDL_getenv("DISPLAY"))
        SDL_SetHint(SDL_HINT_VIDEODRIVER, SDL_getenv("WAYLAND_DISPLAY") ? "x11,wayland" : "x11");
    // Otherwise SDL would also report each touch as a mouse event, and one finger would be posted
    // twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // The click that brings the window to the front reaches the game, too.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    LoadDriver();

    // These attributes count for windows and contexts created afterwards, so they must be set
    // first.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    const Vector2Int size = options.fitsScreen ? FitToScreen(options.size) : options.size;
    window.reset(
        Require(SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                 SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI)));
    context.reset(Require(SDL_GL_CreateContext(window.get())));
    // Frames wait for the screen's refresh, where the driver supports that.
    SDL_GL_SetSwapInterval(options.isOffscreen ? 0 : 1);
    // Creating the context has also made it current, so it is in place when the graphics start.
    graphics = Graphics::Start();
    // SDL sends SDL_TEXTINPUT only while text input is started; PostText depends on that.
    SDL_StartTextInput();
}

// The real size is read back, since it may differ from the one asked for and is in pixels instead
// of points.
Window::Window(const Options &options) : parts(std::make_unique<Parts>(options)) {
    Screen::SetSize(parts->PixelSize());
}

// Defined here because Parts must be a complete type where it is deleted.
Window::~Window() = default;

void Window::SetSize(const Vector2Int &size) {
    SDL_SetWindowSize(parts->window.get(), size.x, size.y);
    Screen::SetSize(parts->PixelSize());
}

void Window::Parts::FollowFullScreen() {
    // The exchange stores the new wish and yields the old one, so SDL is called only when they
    // differ. The desktop variant keeps the display's resolution.
    if (!isOffscreen && std::exchange(isFullScreen, Screen::IsFullScreen()) != Screen::IsFullScreen())
        SDL_SetWindowFullscreen(window.get(), isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

// Each message waits for its button. If nobody could press that, the message is only written to the console.
void Window::Parts::ShowAlerts() const {
    for (const auto &[title, body] : Device::TakeAlerts())
        if (isOffscreen ||
            SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), body.c_str(), window.get()) != 0)
            Console::Warning(title + ": " + body);
}

void Window::Parts::FollowCursor() {
    const CursorShape wanted = MouseCursor::Shape();
    if (isOffscreen || std::exchange(cursor, wanted) == wanted)
        return;
    // In the order of CursorShape, which is the index. A new shape needs its entry at the same
    // place; a missing one at the end would be zero, the arrow.
    static constexpr std::array<SDL_SystemCursor, size_t(CursorShape::Count)> shapes = {
        SDL_SYSTEM_CURSOR_ARROW,  SDL_SYSTEM_CURSOR_HAND,    SDL_SYSTEM_CURSOR_IBEAM, SDL_SYSTEM_CURSOR_SIZEWE,
        SDL_SYSTEM_CURSOR_SIZENS, SDL_SYSTEM_CURSOR_SIZEALL, SDL_SYSTEM_CURSOR_NO,    SDL_SYSTEM_CURSOR_WAIT};
    auto &made = cursors[size_t(wanted)];
    // If SDL can't make the cursor, null remains, and SDL_SetCursor with null only redraws the
    // present one.
    if (!made)
        made.reset(SDL_CreateSystemCursor(shapes[size_t(wanted)]));
    SDL_SetCursor(made.get());
}

void Window::PollEvents() {
    parts->FollowFullScreen();
    parts->ShowAlerts();
    SDL_Event event;
    while (SDL_PollEvent(&event))
        parts->Handle(event);
    // While the stage is paused, this blocks until an event arrives instead of running frames. It
    // ends when an event resumes the stage or asks it to quit, or when waiting fails.
    while (Stage::Current().IsPaused() && !Stage::Current().IsAskedToQuit() && SDL_WaitEvent(&event))
        parts->Handle(event);
    // Read after the events, so that a resize among them counts at once.
    Screen::SetSize(parts->PixelSize());
}

TimeSpan Window::WaitForFrame() {
    // A target of 60 gives 16,666,666 ns. Zero or a negative target counts as 1, which avoids a
    // division by zero and makes a frame last one second.
    const auto frame = std::chrono::nanoseconds(1'000'000'000 / std::max(FrameTime::TargetFrameRate(), 1));
    // Counted from the end of the last wait, so the frame's own work is part of the time. If that
    // took longer, this returns at once.
    std::this_thread::sleep_until(parts->lastFrame + frame);
    const Clock::time_point now = Clock::now();
    const auto passed =
        std::chrono::duration_cast<std::chrono::nanoseconds>(now - std::exchange(parts->lastFrame, now));
    // A tick is 100 ns, so 16,666,666 ns become 166,666 ticks. `lastFrame` already holds the real
    // time, so whatever exceeds the limit is dropped and not made up for later.
    return std::min(TimeSpan::FromTicks(passed.count() / 100), longestFrame);
}

Owned<Texture2D> Window::TakePicture() {
    // Counted from the corner of the game's part, so a tool's interface beside it is in the
    // picture, too.
    const RectInt whole = ScreenArea::Window();
    Owned<Texture2D> picture = Texture2D::Create(whole.width, whole.height);
    picture->ReadPixels(nullptr, whole);
    return picture;
}

// The cursor comes last, since its shape may change until the end of the frame.
void Window::Present() {
    parts->graphics->Present(parts->PixelSize());
    SDL_GL_SwapWindow(parts->window.get());
    parts->FollowCursor();
}

// --- Events ---

static KeyCode KeyCodeOf(SDL_Keycode key) {
    // SDL numbers the keys of plain characters like KeyCode does: by the character.
    if (key > 0 && key <= int(KeyCode::Delete))
        return KeyCode(key);
    // SDL numbers these keys in a row as well: F5 lies 4 after SDLK_F1 and becomes F1 + 4.
    if (key >= SDLK_F1 && key <= SDLK_F12)
        return KeyCode(int(KeyCode::F1) + key - SDLK_F1);
    // Two entries share a code with another key: Enter on the keypad acts as Return, and the back
    // button as Escape.
    static constexpr std::pair<SDL_Keycode, KeyCode> others[] = {{SDLK_UP, KeyCode::UpArrow},
                                                                 {SDLK_DOWN, KeyCode::DownArrow},
                                                                 {SDLK_RIGHT, KeyCode::RightArrow},
                                                                 {SDLK_LEFT, KeyCode::LeftArrow},
                                                                 {SDLK_INSERT, KeyCode::Insert},
                                                                 {SDLK_HOME, KeyCode::Home},
                                                                 {SDLK_END, KeyCode::End},
                                                                 {SDLK_PAGEUP, KeyCode::PageUp},
                                                                 {SDLK_PAGEDOWN, KeyCode::PageDown},
                                                                 {SDLK_LSHIFT, KeyCode::LeftShift},
                                                                 {SDLK_RSHIFT, KeyCode::RightShift},
                                                                 {SDLK_LCTRL, KeyCode::LeftControl},
                                                                 {SDLK_RCTRL, KeyCode::RightControl},
                                                                 {SDLK_LALT, KeyCode::LeftAlt},
                                                                 {SDLK_RALT, KeyCode::RightAlt},
                                                                 {SDLK_LGUI, KeyCode::LeftCommand},
                                                                 {SDLK_RGUI, KeyCode::RightCommand},
                                                                 {SDLK_KP_ENTER, KeyCode::Return},
                                                                 {SDLK_AC_BACK, KeyCode::Escape}};
    // A key that isn't listed becomes None, which is still posted.
    const auto found = std::ranges::find(others, key, [](const auto &other) { return other.first; });
    return found == std::end(others) ? KeyCode::None : found->second;
}

void Window::Parts::Handle(const SDL_Event &event) {
    switch (event.type) {
    case SDL_QUIT:
        // While closing isn't allowed, the request is dropped and the stage doesn't hear of it.
        if (WindowClosing::IsAllowed())
            Stage::Current().AskToQuit();
        return;
    case SDL_WINDOWEVENT:
        return HandleWindow(event.window);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        return HandleButton(event.button);
    case SDL_MOUSEMOTION: {
        const Vector2 position = ToScreen(float(event.motion.x), float(event.motion.y));
        // With the left button held, the movement belongs to the touch that the press began, and
        // FingerNumber finds that touch's number again.
        if (event.motion.state & SDL_BUTTON_LMASK)
            return Input::PostTouch(TouchPhase::Moved, position, FingerNumber(mouse, false));
        return Input::PostPointer(position);
    }
    case SDL_MOUSEWHEEL:
        return Input::PostScroll({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return HandleFinger(event.tfinger);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // SDL repeats SDL_KEYDOWN while a key is held; Input drops these, since the key already
        // counts as held.
        return Input::PostKey(KeyCodeOf(event.key.keysym.sym), event.type == SDL_KEYDOWN);
    case SDL_TEXTINPUT:
        return Input::PostText(event.text.text);
    default:
        return;
    }
}

void Window::Parts::HandleWindow(const SDL_WindowEvent &event) const {
    Stage &stage = Stage::Current();
    switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
        return stage.SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
        return stage.SetPaused(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        return stage.SetFocused(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
        // Releases that happen while another window has the keyboard don't arrive here, so without
        // this a key could stay held.
        Input::PostRelease();
        return stage.SetFocused(false);
    default:
        return;
    }
}

void Window::Parts::HandleButton(const SDL_MouseButtonEvent &event) {
    const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
    // SDL counts left, middle, right from 1, so the middle button becomes Mouse2 and the right one
    // Mouse1. Further buttons are ignored.
    static constexpr KeyCode buttons[] = {KeyCode::Mouse0, KeyCode::Mouse2, KeyCode::Mouse1};
    if (event.button > std::size(buttons))
        return;
    // Posted before the touch: a touch that begins or ends makes a key change behind it wait, so
    // in the other order the button would show one frame later than the touch.
    Input::PostKey(buttons[event.button - 1], isDown);
    if (event.button == SDL_BUTTON_LEFT)
        Input::PostTouch(isDown ? TouchPhase::Began : TouchPhase::Ended, ToScreen(float(event.x), float(event.y)),
                         FingerNumber(mouse, !isDown));
}

void Window::Parts::HandleFinger(const SDL_TouchFingerEvent &event) {
    const TouchPhase phase = event.type == SDL_FINGERDOWN     ? TouchPhase::Began
                             : event.type == SDL_FINGERMOTION ? TouchPhase::Moved
                                                              : TouchPhase::Ended;
    // SDL gives fingers as fractions of the window from the upper left. With 1000 by 2000 pixels,
    // (0.25, 0.1) becomes (250, 1800), less the origin of the game's part.
    const Vector2 position = Vector2(event.x, 1 - event.y) * Vector2(PixelSize()) - Vector2(ScreenArea::Origin());
    Input::PostTouch(phase, position, FingerNumber(event.fingerId, phase == TouchPhase::Ended));
}

// A new finger gets the lowest free number.
int Window::Parts::FingerNumber(SDL_FingerID finger, bool ends) {
    // A finger that is down keeps its number until it is lifted. If A and B have 0 and 1 and A is
    // lifted, a new finger C gets 0 while B remains 1.
    auto place = std::ranges::find(fingers, Finger{finger, true});
    if (place == fingers.end())
        place = std::ranges::find(fingers, false, &Finger::isDown);
    // The list grows only when every number is in use, so it is never longer than the most fingers
    // that were down at once, or 1.
    if (place == fingers.end())
        place = fingers.emplace(fingers.end());
    *place = {finger, !ends};
    return int(place - fingers.begin());
}

}
