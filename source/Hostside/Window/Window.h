#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Geometry.h"
#include "Foundation/Time.h"
#include "Hostside/Drawing/Texture.h"

#include <memory>
#include <string>

namespace Hostside {

class Graphics;

class WindowError : public Error {
    using Error::Error;
};

// The window on the desktop, with its graphics. There is one at most. Without it, everything else still runs, but draws
// nothing. Frames are played like this:
//
//     while (!Stage::Current().IsAskedToQuit()) {
//         window.PollEvents();
//         FrameLoop::Current().Step(window.WaitForFrame());
//         window.Present();
//     }
class Window {
public:
    struct Options {
        std::string title = "Tarrowby";
        Vector2Int size{540, 960};
        // Whether the window gets smaller than requested on a low screen.
        bool fitsScreen = false;
        // Shows the window nowhere, for tests and pictures. This works without a screen, as does
        // SDL_VIDEODRIVER=offscreen.
        bool isOffscreen = false;
    };

    // Throws a WindowError if there is no screen or no OpenGL 3.3.
    explicit Window(const Options &options);
    ~Window();
    Window(const Window &) = delete;
    Window &operator=(const Window &) = delete;

    // Passes the window's events on to Input, Screen and Stage. Waits while the window is hidden, so that the game
    // stands still, as on a phone.
    void PollEvents();
    // Sleeps until the next frame is due and returns how long the last one took.
    TimeSpan WaitForFrame();
    // Shows the finished frame.
    void Present();

    void SetSize(const Vector2Int &size);
    // A picture of the last frame: of the whole window, even if the game fills only a part of it.
    static Owned<Texture2D> TakePicture();

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}

using namespace Hostside;
