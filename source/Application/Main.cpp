#include "Application/Demo/CanvasDemo.h"
#include "Application/Demo/DrawingDemo.h"
#include "Application/Options.h"
#include "Foundation/Files.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Drawing/Texture.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/Window.h"

#include <cstdio>

using namespace Tarrowby;

namespace {

void BuildDemo(const std::string &name) {
    if (name != "hostside")
        throw ArgumentError("There is no demo " + name);
    BuildDrawingDemo();
    BuildCanvasDemo();
}

// The first scene launches everything else. The game comes back to it when it restarts.
void LaunchGame() {
    Stage::Current().SetSceneOrder({"Start"});
    Stage::Current().LoadScene(0);
}

// A run of a given number of frames is the same on every machine, however fast that is.
void PlayFrames(Window &window, const Options &options) {
    constexpr auto frameLength = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 60);
    for (int frame = 1; !Stage::Current().IsAskedToQuit(); ++frame) {
        window.PollEvents();
        FrameLoop::Current().Step(options.frames ? frameLength : window.WaitForFrame());
        if (frame == options.frames)
            break;
        window.Present();
    }
    if (!options.screenshot.empty())
        WriteFile(options.screenshot, Texture2D::OfScreen()->EncodeToPng());
}

void Run(const Options &options) {
    if (!options.data.empty())
        Folders::SetRoot(options.data);
    Window window({.size = options.size});
    if (options.demo.empty())
        LaunchGame();
    else
        BuildDemo(options.demo);
    PlayFrames(window, options);
    Stage::Current().Quit();
}

}

int main(int count, char **arguments) {
    int result = 0;
    try {
        const Options options = Options::Parse({arguments + 1, arguments + count});
        if (options.wantsHelp)
            std::fputs(Options::Usage().c_str(), stdout);
        else
            Run(options);
    } catch (const ArgumentError &error) {
        std::fprintf(stderr, "%s\n%s", error.what(), Options::Usage().c_str());
        result = 2;
    } catch (...) {
        std::fprintf(stderr, "%s\n", Describe(std::current_exception()).c_str());
        result = 1;
    }
    ResetProcessState();
    return result;
}
