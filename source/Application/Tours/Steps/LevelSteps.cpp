/*
 * Gives tours the steps that enter a level, make moves in it and bring it to a win or a loss. The
 * table at the end ties phrases to functions, which get the running tour and the phrase's
 * arguments. Moves go through an AutoPlayer made for the step, while the count of moves left is
 * read and set through its static functions and so carries over from step to step. Steps that
 * touch the board directly first wait until AutoPlayer::WhyNotReady has no objection.
 */
#include "Application/Tours/AutoPlayer.h"
#include "Application/Tours/Sight.h"
#include "Application/Tours/Tour.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Foundation/Math.h"
#include "Game/Debug/LevelShortcut.h"
#include "Game/Flow/IGameController.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Powers/BlindPowers.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

namespace {

using MatchGame::SimplePlayer;

void GoToLevel(Tour &tour, const TourArguments &with) {
    // The lambda is asked again until it returns no objection, so the level is chosen only once
    // the controller waits for input.
    tour.WaitUntil([] {
        return Unless(Norvex::ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE),
                      "The map is not at rest");
    });
    ChooseAnyLevel(with.Number(0));
}

void BringPet(Tour &, const TourArguments &with) {
    // This leaves before the manager is looked up, so "none" works even where no pet can be
    // chosen.
    if (with[0] == "none")
        return;
    const Norvex::ServiceRef<IPetAvatarManager> pets;
    // A missing manager and a missing module both end as a null selection, and so in the same
    // failure.
    auto *selection = pets ? pets->GetModule<SelectionModule>() : nullptr;
    if (!selection)
        throw TourFailure("No pet can be chosen");
    selection->SelectAvatar(FindPetSupply(with[0]).avatar);
}

void MakeMoves(Tour &tour, int32_t count) {
    // One player serves all the moves; a count of 0 makes none.
    AutoPlayer player(tour, SimplePlayer::Greedy);
    for (int32_t move = 0; move < count; ++move)
        player.Move();
}

// Each "X,Y" is a single argument: with[0] is the first cell and with[1] the second. The pairs are
// rounded to whole cells.
void SwapCells(Tour &tour, const TourArguments &with) {
    tour.WaitUntil(AutoPlayer::WhyNotReady);
    AutoPlayer(tour, SimplePlayer::Greedy)
        .Swap(Math::RoundToInt(Sight::ReadPair(with[0])), Math::RoundToInt(Sight::ReadPair(with[1])));
}

void LeaveMoves(Tour &tour, int32_t moves) {
    tour.WaitUntil(AutoPlayer::WhyNotReady);
    AutoPlayer::SetMovesLeft(moves);
}

// Called before each move, so that the outcome doesn't depend on how the level is tuned: LendMove keeps the player from
// running out of moves, and StopHalfway leaves him only one after half of the level.
void LendMove() {
    // With 1 move left the count becomes 2, so a move that costs one leaves 1 again, and the next
    // call lends once more.
    if (AutoPlayer::MovesLeft() == 1)
        AutoPlayer::SetMovesLeft(2);
}

void StopHalfway() {
    // A progress of exactly 0.5 counts as half. The move about to be made is then the last one.
    if (AutoPlayer::Progress() >= 0.5f)
        AutoPlayer::SetMovesLeft(1);
}

void WinByPlaying(Tour &tour, const TourArguments &) {
    if (!AutoPlayer(tour, SimplePlayer::Greedy).PlayToTheEnd(LendMove))
        throw TourFailure("The level was lost");
}

void WinAtOnce(Tour &tour, const TourArguments &) {
    tour.LetAnswersCome();
    tour.WaitUntil(AutoPlayer::WhyNotReady);
    // The event is sent only once the board takes a move, and one frame runs before the next step.
    Norvex::Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
    tour.Frame();
}

void LoseByPlaying(Tour &tour, const TourArguments &) {
    if (AutoPlayer(tour, SimplePlayer::Hopeless).PlayToTheEnd(StopHalfway))
        throw TourFailure("The level was won, even with the worst moves");
}

// Leaves one move and also plays it, unlike "leave NUMBER moves". If that move wins the level,
// LoseByPlaying throws.
void LoseAtOnce(Tour &tour, const TourArguments &with) {
    tour.LetAnswersCome();
    LeaveMoves(tour, 1);
    LoseByPlaying(tour, with);
}

Objection HasMovesLeft(Tour &, const TourArguments &with) {
    return Unless(AutoPlayer::MovesLeft() == with.Number(0), Format("{0} moves are left", AutoPlayer::MovesLeft()));
}

const TourVocabulary levelWords(
    "Levels",
    {{"go to level NUMBER", "from the map, as if it had been chosen", GoToLevel},
     {"bring PET along", "into the level whose card is open; none leaves that to the game", BringPet},
     {"make a move", "the best one; the board is still moving afterwards",
      [](Tour &tour, const TourArguments &) { MakeMoves(tour, 1); }},
     {"make NUMBER moves", "", [](Tour &tour, const TourArguments &with) { MakeMoves(tour, with.Number(0)); }},
     {"swap X,Y with X,Y", "cells count from 0,0 at the bottom left", SwapCells},
     {"leave NUMBER moves", "sets the moves that are left",
      [](Tour &tour, const TourArguments &with) { LeaveMoves(tour, with.Number(0)); }},
     {"win", "plays the best moves, and is lent more if they run out", WinByPlaying},
     {"win at once", "without a move or a celebration", WinAtOnce},
     {"lose", "plays the worst moves; halfway to the goals, the next is the last", LoseByPlaying},
     {"lose at once", "the next move is the last", LoseAtOnce},
     {"play to the end", "the best moves, whatever comes of them",
      [](Tour &tour, const TourArguments &) { AutoPlayer(tour, SimplePlayer::Greedy).PlayToTheEnd(); }}},
    {{"the board", "it takes a move", [](Tour &, const TourArguments &) { return AutoPlayer::WhyNotReady(); }},
     {"NUMBER moves left", "", HasMovesLeft}});

}

}
