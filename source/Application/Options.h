#pragma once

#include "Foundation/Geometry.h"
#include "StandIns/Phone/SlowAnswers.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Tarrowby {

// What the program was started with.
struct Options {
    // Throws an ArgumentError that says what is wrong.
    static Options Parse(std::span<const char *const> arguments);
    static std::string Usage();

    bool wantsHelp = false;
    bool wantsSteps = false;
    // The number of frames after which the program ends; 0 plays on until the window is closed.
    int32_t frames = 0;
    // The window's size. The default is that of a phone, or for the workbench that of a desktop window.
    std::optional<Vector2Int> size;
    Vector2Int WindowSize() const { return size.value_or(wantsEditor ? deskSize : Vector2Int(540, 960)); }
    static constexpr Vector2Int deskSize{1280, 720};
    // The file that the last frame is written to, as a picture.
    std::string screenshot;
    // Keeps all saved files below this folder.
    std::string data;
    // The folder of the content, if that isn't beside the program.
    std::string content;
    // The address of the backend; empty for the built-in one.
    std::string backend;
    bool isOffline = false;
    // The port on which the built-in backend runs alone, without the game.
    int32_t serve = 0;
    // A link that the game is opened with.
    std::string link;
    // A scene that shows what the engine layer can do, in place of the game.
    std::string demo;
    // This device may use the developers' tools.
    bool isDebugging = false;
    // Opens the designers' workbench in place of the game.
    bool wantsEditor = false;
    // A level to go to at once.
    std::string level;
    // Scripts that play in place of a person, one after the other: unseen and as fast as the machine can, unless they
    // are watched.
    std::vector<std::string> tours;
    bool isWatched = false;
    // Where the tours' pictures are kept.
    std::string screenshots;
    // How many milliseconds of the tours' time each answer of the backend takes.
    int32_t delay = 500;
    // How long the phone's services, such as its store, take to answer during tours.
    StandIns::SlowAnswers phone;
    // Whether tours also try every other button wherever they tap.
    bool triesEveryButton = false;
    // The script that another device of the player runs, whenever a tour ends the game and starts it again.
    std::string otherDevice;
    // Whether tours check that a prize is shown at the next start if the game ended before showing it.
    bool checksPrizes = false;
    // A level to play `games` times without a window: with the best moves if isGreedy is set, else with random ones.
    std::string simulate;
    int32_t games = 1000;
    bool isGreedy = false;
    // The pet that helps in the simulated level, or in that of --autoplay.
    std::string pet;
    // The seed of the first simulated game, of the tour, or of the falls that `bake` records.
    int32_t seed = 1;
    // The name of a DropSet to record anew: the falls of a disk through a board of pegs.
    std::string bake;
    // Whether to rewrite content in its standard form: these files and folders, or everything if there are none.
    bool wantsFormat = false;
    std::vector<std::string> files;
};

}
