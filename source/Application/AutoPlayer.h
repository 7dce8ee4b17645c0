#pragma once

#include "Foundation/Signal.h"
#include "MatchGame/Levels/LevelPlayer.h"

#include <deque>
#include <set>
#include <string>

namespace MatchGame {
class BoardController;
}

namespace Norvex {
class AbstractPopup;
}

namespace Tarrowby {

// Plays the level on the screen to its end with a finger, like a player who always finds the best move and uses each
// booster once. It takes pictures on the way: of the choice before the level, the start, a match, a cascade, a booster
// and the end.
class AutoPlayer final : public Target {
public:
    // The same seed gives the same game. Without a folder there are no pictures.
    AutoPlayer(std::string pictureFolder, int32_t seed);

    // After every frame; false when it has seen everything.
    bool Continue();
    // The next frame is one of its pictures.
    bool IsPictureDue() const;

private:
    // Goes into the level with one booster of each kind. What comes after it ends the game.
    bool Answer(Norvex::AbstractPopup &popup);
    void WatchLevel(MatchGame::BoardController &newBoard);
    // From cell to cell, or on a single one.
    void Touch(const Vector2Int &from, const Vector2Int &to);
    // Every few turns the next one that the level has.
    bool ArmBooster();
    // It takes a moment to arrive.
    void OnBoosterUse() { PlanPicture("booster", 20); }
    // Of each kind one, so many frames from now.
    void PlanPicture(const std::string &name, int inFrames);
    void TakePictures();

    const std::string pictureFolder;
    const int32_t seed;
    MatchGame::LevelPlayer player;
    MatchGame::BoardController *board = nullptr;
    std::optional<Vector2> fingerGoesTo;
    int turns = 0;
    std::set<std::string> armedBoosters;
    // Cells at which the armed one is still to be aimed.
    std::deque<Vector2Int> boosterTargets;
    std::set<std::string> taken;
    std::vector<std::pair<int, std::string>> planned;
    bool hasChosenBoosters = false;
    int framesAfterEnd = 0;
};

}
