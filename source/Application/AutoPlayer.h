#pragma once

#include "Foundation/Signal.h"
#include "MatchGame/Levels/LevelPlayer.h"

#include <set>
#include <string>

namespace MatchGame {
class BoardController;
}

namespace Tarrowby {

// Plays the level on the screen to its end with a finger, like a player who always finds the best move, and takes
// pictures on the way: of the start, a match, a cascade and the end.
class AutoPlayer final : public Target {
public:
    // Without a folder there are no pictures.
    AutoPlayer(std::string pictureFolder, int32_t seed);

    // After every frame; false when it has seen everything.
    bool Continue();

private:
    void WatchLevel(MatchGame::BoardController &newBoard);
    void Swap(const MatchGame::MatchMaker::Move &move);
    // Of each kind one, so many frames from now.
    void PlanPicture(const std::string &name, int inFrames);
    void TakePictures();

    const std::string pictureFolder;
    MatchGame::LevelPlayer player;
    MatchGame::BoardController *board = nullptr;
    std::optional<Vector2> fingerGoesTo;
    std::set<std::string> taken;
    std::vector<std::pair<int, std::string>> planned;
    int framesAfterEnd = 0;
};

}
