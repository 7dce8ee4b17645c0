#pragma once

#include "Application/Tours/TourVocabulary.h"
#include "MatchGame/Levels/SimplePlayer.h"

namespace Tarrowby {

// Plays the current level, making its moves by simulated touches.
class AutoPlayer {
public:
    // Sets the seed of the next board. The same seed gives the same board, whenever the level begins.
    static void SeedNextBoard(int32_t seed);
    // Returns why the player can't make a move now; empty if he can.
    static Objection WhyNotReady();
    // How much of the goals is reached, from 0 to 1.
    static float Progress();
    static int32_t MovesLeft();
    static void SetMovesLeft(int32_t moves);

    AutoPlayer(Tour &tour, MatchGame::SimplePlayer::Kind kind);

    // Waits until a move can be made; false when the level is won or lost instead.
    bool AwaitTurn();
    // Makes a move, and returns when the board has begun to answer.
    void Move();
    void Swap(const Vector2Int &from, const Vector2Int &to);
    // Lets charged powers act, such as that of a pet.
    void UsePowers();
    // Plays until the level is over; true for a win. Calls beforeMove before each move.
    bool PlayToTheEnd(void (*beforeMove)() = nullptr);

private:
    // Taps through the chef's explanation of a new piece.
    void ReadOn();

    Tour &tour;
    MatchGame::SimplePlayer player;
    const bool wantsToWin;
};

}
