#include "Application/AutoPlayer.h"
#include "Application/Options.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Files.h"
#include "Foundation/ProcessState.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Drawing/Texture.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Sound/AudioOutput.h"
#include "Hostside/Window/Window.h"
#include "MatchGame/Levels/LevelGames.h"

#include <cstdio>

using namespace Tarrowby;

namespace {

// A demo is a scene of its own.
void LoadDemo(const std::string &name) {
    const std::string scene = "demos/" + name;
    if (!ContentLoader::Current().HasAsset("scenes/" + scene))
        throw ArgumentError("There is no demo " + name);
    Stage::Current().LoadScene(scene);
}

// The first scene launches everything else. The game comes back to it when it restarts.
void LaunchGame() {
    Stage::Current().SetSceneOrder({"Start"});
    Stage::Current().LoadScene(0);
}

// Past the title, as soon as that can be used.
void GoToLevel(int32_t level) {
    PlayLevel event;
    event.Level = level;
    Norvex::RootProjectContext::OnAppInitialized().Add(
        [event]() mutable { Norvex::Services::Event()->Dispatch(event); });
}

// A run of a given number of frames is the same on every machine, however fast that is.
void PlayFrames(Window &window, const Options &options) {
    // Rounded up: then 60 of them are a second.
    constexpr auto frameLength = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 60 + 1);
    std::optional<AutoPlayer> player;
    if (options.isAutoplay)
        player.emplace(options.screenshots, options.seed);
    for (int frame = 1; !Stage::Current().IsAskedToQuit(); ++frame) {
        window.PollEvents();
        // Nobody sees the window of an autoplay: only its pictures are drawn.
        Painter::Current().isOn = !player || player->IsPictureDue() || !options.screenshot.empty();
        FrameLoop::Current().Step(options.frames || player ? frameLength : window.WaitForFrame());
        if (frame == options.frames || (player && !player->Continue()))
            break;
        if (!player)
            window.Present();
    }
    if (!options.screenshot.empty())
        WriteFile(options.screenshot, Texture2D::OfScreen()->EncodeToPng());
}

// Levels are named by their file, numbers may come without zeros.
Ref<MatchGame::AbstractLevelDefinition> FindLevel(const std::string &name) {
    const size_t missingZeros = 3 - std::min<size_t>(name.size(), 3);
    const std::string identifier = "levels/" + std::string(missingZeros, '0') + name;
    const auto level = ContentLoader::Current().Load<MatchGame::AbstractLevelDefinition>(identifier);
    if (!level)
        throw ArgumentError("There is no level " + name);
    return level;
}

void Simulate(const Options &options) {
    const auto level = FindLevel(options.simulate);
    const auto player = options.isGreedy ? MatchGame::LevelPlayer::Greedy : MatchGame::LevelPlayer::Random;
    std::fputs(MatchGame::PlayGames(*level, player, options.games, options.seed).ToString().c_str(), stdout);
}

void Run(const Options &options) {
    if (!options.data.empty())
        Folders::SetRoot(options.data);
    // Before anything opens, so that a wrong one is only told.
    const std::string level = options.level.empty() && options.isAutoplay ? "1" : options.level;
    if (!level.empty())
        FindLevel(level);
    Window window({.size = options.size, .isOffscreen = options.isAutoplay});
    std::optional<AudioOutput> speakers;
    if (!options.isAutoplay)
        speakers.emplace();
    bool hasLaunchFailed = false;
    Norvex::RootProjectContext::OnLaunchFailed().Add([&] { hasLaunchFailed = true; });
    if (!level.empty())
        GoToLevel(Parse<int32_t>(level));
    if (options.demo.empty())
        LaunchGame();
    else
        LoadDemo(options.demo);
    PlayFrames(window, options);
    Stage::Current().Quit();
    if (hasLaunchFailed)
        throw Error("The game could not start");
}

}

int main(int count, char **arguments) {
    int result = 0;
    try {
        const Options options = Options::Parse({arguments + 1, arguments + count});
        if (options.wantsHelp)
            std::fputs(Options::Usage().c_str(), stdout);
        else if (!options.simulate.empty())
            Simulate(options);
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
