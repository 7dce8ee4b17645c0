#pragma once

#include "Application/Tours/TourVocabulary.h"
#include "MatchGame/Levels/SimplePlayer.h"

namespace Tarrowby {

// Plays the level on the screen with a finger.
class AutoPlayer {
public:
    // The same seed gives the same board, whenever the level begins.
    static void SeedNextBoard(int32_t seed);
    // Why the player can't make a move now.
    static Objection WhyNotReady();
    // How much of the goals is reached, from 0 to 1.
    static float Progress();
    static int32_t MovesLeft();
    static void SetMovesLeft(int32_t moves);

    AutoPlayer(Tour &tour, MatchGame::SimplePlayer::Kind kind);

    // Until a move can be made; false when the level is won or lost instead.
    bool AwaitTurn();
    // It is over when the board has begun to answer.
    void Move();
    void Swap(const Vector2Int &from, const Vector2Int &to);
    // Has the powers act that are charged, such as that of a pet.
    void UsePowers();
    // True for a win. The action comes before each move.
    bool PlayToTheEnd(void (*beforeMove)() = nullptr);

private:
    // What the chef tells of a piece that is new.
    void ReadOn();

    Tour &tour;
    MatchGame::SimplePlayer player;
    const bool wantsToWin;
};

}
