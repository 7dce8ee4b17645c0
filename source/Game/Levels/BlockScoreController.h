#pragma once

#include "Foundation/Signal.h"

#include <cstdint>

namespace MatchGame {
class AddBlockScore;
class BoardController;
class BreakBlock;
class MatchedBlocks;
class Queue;
class ResolveEnd;
}

namespace Tarrowby {

// Sends all score events of a level. Points are added when the player sees what they are for. The rest is added at the
// end of the turn, so that the score is then complete.
class BlockScoreController final : public Target {
public:
    // Create this before others listen to the end of turns, so that they find the whole score then.
    explicit BlockScoreController(MatchGame::BoardController &board);
    ~BlockScoreController() override { EndLife(); }

    // Adds the points that the rules have given, but that the board hasn't shown yet.
    void CountRest();

private:
    void IncrementScore(int32_t points);
    void OnPointsGiven(int32_t points, MatchGame::Queue &queue);
    void OnPointsShown(int32_t points);
    void OnBreak(MatchGame::BreakBlock &command);
    void OnMatch(MatchGame::MatchedBlocks &command);
    void OnBlockScore(MatchGame::AddBlockScore &command);
    void OnResolveEnd(MatchGame::ResolveEnd &command);
    void OnSkip();

    MatchGame::BoardController &board;
    int32_t uncounted = 0;
    // Whether the player has skipped the rest of the win's animations. From then on, points count as soon as they are
    // given.
    bool isSkipped = false;
};

}
