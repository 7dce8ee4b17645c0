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
    // Ends after so many frames; 0 plays on until the window is closed.
    int32_t frames = 0;
    // Of the window. Without one it is that of a phone, or of a desk for the workbench.
    std::optional<Vector2Int> size;
    Vector2Int WindowSize() const { return size.value_or(wantsEditor ? deskSize : Vector2Int(540, 960)); }
    static constexpr Vector2Int deskSize{1280, 720};
    // Where the last frame is written.
    std::string screenshot;
    // Keeps all saved files below this folder.
    std::string data;
    // Where the content is, if not with the program.
    std::string content;
    // The address of another backend than the built-in one, or that there is to be none.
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
    // The designers' workbench, in place of the game.
    bool wantsEditor = false;
    // A level to go to at once.
    std::string level;
    // Scripts that play in place of a person, one after the other: unseen and as fast as the machine can, unless they
    // are watched.
    std::vector<std::string> tours;
    bool isWatched = false;
    // Where their pictures are kept.
    std::string screenshots;
    // How many milliseconds of their time each answer of the backend takes.
    int32_t delay = 500;
    // How long their phone takes.
    StandIns::SlowAnswers phone;
    // Wherever they tap, each other button is tried, too.
    bool triesEveryButton = false;
    // What the player does on another device, wherever they end the game and start it again; a script of theirs.
    std::string otherDevice;
    // They look for prizes that are never told if the game ends too soon.
    bool checksPrizes = false;
    // A level to play without a window, how often, and whether by a player who looks ahead.
    std::string simulate;
    int32_t games = 1000;
    bool isGreedy = false;
    // A pet that comes along there, or into the level of an automated player.
    std::string pet;
    // Of the first of these games, of the tour or of what is baked.
    int32_t seed = 1;
    // The asset with the recorded falls of a drop board, which are recorded anew.
    std::string bake;
    // Content files to rewrite in their form, or folders of them; all if there are none.
    bool wantsFormat = false;
    std::vector<std::string> files;
};

}
