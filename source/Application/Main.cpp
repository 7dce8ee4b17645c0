#include "Application/ContentCheck/ContentCheck.h"
#include "Application/ContentFormat.h"
#include "Application/DiskNotice.h"
#include "Application/Options.h"
#include "Application/Servers.h"
#include "Application/Startup.h"
#include "Application/Tours/PlayTours.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Random.h"
#include "Game/Debug/DebugService.h"
#include "Game/Debug/ScriptErrorConsole.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/LiveEvents/SugarDrop/DropSet.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Powers/BlindPowers.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Drawing/Texture.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Frames/SteppedTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Sound/AudioOutput.h"
#include "Hostside/Window/Window.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"
#include "StandIns/Phone/GamePlatform.h"
#include "StandIns/Phone/NotificationShade.h"
#include "StandIns/Phone/OpenedLink.h"

#include <cstdio>
#include <malloc.h>

using namespace Tarrowby;

namespace {

// Returns the identifier of a level. Its name is its number, with or without leading zeros, or for an event's level the
// whole path.
std::string FindLevel(const std::string &name) {
    if (name.find('/') != std::string::npos && ContentLoader::Current().HasAsset(name))
        return name;
    const size_t missingZeros = 3 - std::min<size_t>(name.size(), 3);
    const std::string identifier = "levels/" + std::string(missingZeros, '0') + name;
    if (!ContentLoader::Current().HasAsset(identifier))
        throw ArgumentError("There is no level " + name);
    return identifier;
}

std::string StarsOf(const MatchGame::LevelGames &games, const LevelModel &level) {
    std::array<int32_t, 4> wins{};
    for (const auto &[movesLeft, score] : games.won)
        ++wins.at(size_t(level.GetStarsWithScore(score)));
    std::vector<std::string> shares;
    for (size_t stars = 0; stars < wins.size(); ++stars)
        shares.push_back(Format("{0} {1:0} %", stars, 100.0 * wins[stars] / games.wins));
    return "stars when won: " + Join(", ", shares);
}

void Simulate(const Options &options) {
    const MatchGame::BaseBoardServices services;
    const auto level = ContentLoader::Current().Load<MatchGame::AbstractLevelDefinition>(FindLevel(options.simulate));
    if (!level || !level->Check(ContentLoader::Current()))
        throw StartError("Level " + options.simulate + " has faults");
    std::optional<BlindPower> pet;
    if (!options.pet.empty())
        pet.emplace(FindPetSupply(options.pet), GamePowers());
    const auto player = options.isGreedy ? MatchGame::SimplePlayer::Greedy : MatchGame::SimplePlayer::Random;
    const MatchGame::LevelGames games = MatchGame::PlayGames(*level, player, options.games, options.seed, 0,
                                                             pet ? pet->Companions() : MatchGame::GameCompanions());
    std::fputs(games.ToString().c_str(), stdout);
    if (const auto *own = dynamic_cast<const LevelDefinition *>(level.Get()); own && games.wins > 0)
        std::puts(StarsOf(games, own->modelPrototype).c_str());
    if (pet)
        std::puts(Format("the pet helped {0:F1} times a game", float(pet->UseCount()) / float(options.games)).c_str());
}

// Simulates again how the disk falls on a board of pegs, and writes the falls into the file of its DropSet.
void BakeDrops(const Options &options) {
    const MatchGame::BaseBoardServices services;
    ContentLoader &content = ContentLoader::Current();
    const auto drops = content.Load<DropSet>(options.bake);
    if (!drops)
        throw StartError("There is no set of drops " + options.bake);
    SharedRandom().Seed(options.seed);
    bool isBaked = false;
    drops->Bake([&] { isBaked = true; });
    while (!isBaked)
        FrameLoop::Current().Step(TimeSpan::FromSeconds(1.0 / FrameTime::TargetFrameRate()));
    const std::filesystem::path path = content.Root() / (options.bake + ".json");
    const Dictionary file = Json::Parse(ReadFile(path)).AsDictionary();
    const List baked;
    for (const DropSet::Drop &drop : drops->Drops())
        baked.Add(Dictionary{{"originId", drop.originId},
                             {"prizeId", drop.prizeId},
                             {"initialXVelocity", drop.initialXVelocity},
                             {"duration", drop.duration}});
    file["drops"] = baked;
    WriteFile(path, ToContentText(file));
}

// Plays until the game is asked to quit, or for the number of frames in the options. With stepped time such a run is
// the same on every machine, however fast that is.
void PlayFrames(Window &window, const Options &options, std::optional<SteppedTime> &steppedTime) {
    for (int frame = 1; !Stage::Current().IsAskedToQuit(); ++frame) {
        window.PollEvents();
        if (steppedTime)
            steppedTime->Step();
        else
            FrameLoop::Current().Step(window.WaitForFrame());
        if (frame == options.frames)
            break;
        window.Present();
    }
    if (!options.screenshot.empty())
        WriteFile(options.screenshot, Window::TakePicture()->EncodeToPng());
}

void PlayByHand(const Options &options) {
    UseDataFolder(options);
    // `throwaway` and `lock` are static, since they are needed until the state is written for the last time, which is
    // after this function has returned.
    static std::optional<ThrowawayPlayer> throwaway;
    if (!options.level.empty())
        throwaway.emplace(Parse<int32_t>(options.level));
    static const DataFolderLock lock(SafeFolder(options));
    TellOfUnwritableDiskOnce();
    std::optional<SteppedTime> steppedTime;
    if (options.frames)
        steppedTime.emplace(DateTime::UtcNow(), TimeZone::OfMachine());
    else
        RequireDisplay();
    const Servers servers(options, Servers::UsualDatabaseFile(options));
    if (options.isDebugging) {
        // Shows on the screen how many problems the check reports.
        ScriptErrorDebugGUI::AttachLogListener();
        CheckContent();
        DebugService::ListedForThisRun().push_back(Device::UniqueId());
    } else {
        CheckChangedContent();
    }
    const bool isPlayer = !throwaway && !options.wantsEditor;
    StandIns::GamePlatform::Current().isPresent = isPlayer;
    StandIns::NotificationShade::Current().asksOwner = isPlayer;
    Window window({.size = options.WindowSize(), .fitsScreen = !options.size && !options.frames});
    const AudioOutput speakers;
    bool hasLaunchFailed = false;
    Norvex::RootProjectContext::OnLaunchFailed().Add([&] { hasLaunchFailed = true; });
    if (!options.link.empty())
        StandIns::OpenedLink::Open(options.link);
    options.wantsEditor ? LoadEditor() : LoadFirstScene(options.demo);
    PlayFrames(window, options, steppedTime);
    Stage::Current().Quit();
    if (hasLaunchFailed)
        throw StartError("The game could not start");
}

bool Run(const Options &options) {
    if (options.wantsHelp)
        return std::fputs(Options::Usage().c_str(), stdout) >= 0;
    if ((options.wantsEditor || options.wantsSteps || !options.demo.empty() || !options.tours.empty()) && !PlayTours)
        throw StartError("This program was built without the workbench, the tours and the demos; ./play has them");
    if (options.wantsSteps)
        return std::fputs(ListTourSteps().c_str(), stdout) >= 0;
    UseContent(options.content);
    if (options.wantsFormat)
        return FormatContent(options.files);
    // Throws for an unknown level before a window opens.
    if (!options.level.empty())
        FindLevel(options.level);
    if (!options.tours.empty())
        return PlayTours(options);
    if (options.serve)
        Serve(options);
    else if (!options.simulate.empty())
        Simulate(options);
    else if (!options.bake.empty())
        BakeDrops(options);
    else
        PlayByHand(options);
    return true;
}

}

int main(int count, char **arguments) {
    // Gives large blocks, such as pictures, memory of their own, which goes back to the system when they are freed.
    // Among small blocks they would leave holes that are never filled.
    mallopt(M_MMAP_THRESHOLD, 256 << 10);
    // Keeps free memory at the end of the heap, since it is soon needed again.
    mallopt(M_TOP_PAD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
    int result = 1;
    try {
        result = Run(Options::Parse({arguments + 1, arguments + count})) ? 0 : 1;
    } catch (const ArgumentError &error) {
        std::fprintf(stderr, "%s\n%s", error.what(), Options::Usage().c_str());
        result = 2;
    } catch (const StartError &error) {
        Console::ContentError(error.what());
    } catch (const WindowError &error) {
        Console::ContentError(error.what());
    } catch (...) {
        Console::ContentError(Describe(std::current_exception()));
    }
    ResetProcessState();
    return result;
}
