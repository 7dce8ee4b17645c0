/*
 * Checks that a replay of the demo ends in the same board at any of three frame rates.
 * CompareReplays writes the shown board down as text, starts the replay with a tap, and takes the
 * text again when the board's clock has passed the same tick. The board and its clock are looked
 * up once and serve all three replays.
 */
#include "Application/Tours/Finger.h"
#include "Application/Tours/Tour.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Stage.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Core/Clock.h"

namespace Tarrowby {

namespace {

using PuzzleGame::BoardSimulator;

BoardSimulator &ShownBoard() {
    // Boards that are inactive or disabled are passed over; the first of the others is taken.
    for (BoardSimulator *board : Stage::Current().FindComponents<BoardSimulator>()) {
        if (board->IsActiveAndEnabled())
            return *board;
    }
    throw TourFailure("There is no board that plays on");
}

// Describes all blocks with their traits, and the next random number of the board.
std::string TextOf(const BoardSimulator &board) {
    std::string text;
    for (const PuzzleGame::Block &block : board.Blocks()) {
        text += Format("{0} at {1}:", block.Definition()->Name(), PuzzleGame::ToText(block.Cell()));
        for (const auto &[trait, value] : block.TraitSet())
            text += Format(" {0} {1}", trait->Name(), value);
        text += '\n';
    }
    // The number is drawn from a copy, so that describing the board doesn't change what it does
    // next. Boards that look alike but have drawn differently still give different texts.
    Norvex::Randomizer chance = const_cast<BoardSimulator &>(board).Randomizer();
    return text + ToText(chance.CreateInt(0, 1'000'000));
}

void CompareReplays(Tour &tour, const TourArguments &) {
    BoardSimulator &board = ShownBoard();
    auto &clock = *board.GetComponent<PuzzleGame::Clock>();
    // If the clock stands at 500 now, each replay is written down when tick 501 is announced.
    const int32_t end = clock.CurrentTick().tickNumber;
    const std::string played = TextOf(board);
    for (const int rate : {30, 60, 144}) {
        std::string replayed;
        // The text is never empty, since it ends with a number, so an empty one means that the
        // tick hasn't come yet.
        const Connection connection = clock.onTick.Action.Add([&](const PuzzleGame::Tick &tick) {
            if (tick.tickNumber == end + 1 && replayed.empty())
                replayed = TextOf(board);
        });
        Finger finger(tour);
        finger.Tap(finger.Reach("Replay"));
        // The rate sets the length of a frame, 1/30 of a second at 30, and so how the ticks fall
        // into frames.
        while (replayed.empty())
            tour.Frame(TimeSpan::FromSeconds(1.0 / rate));
        // The handler refers to variables of this round, so it must be gone before the next one
        // begins.
        clock.onTick.Action.Remove(connection);
        if (replayed != played)
            throw TourFailure(Format("At {0} frames a second the same input gives another board:\n{1}\n\nIt was:\n{2}",
                                     rate, replayed, played));
    }
}

const TourVocabulary puzzleDemoWords("The demo of boards that play on",
                                     {{"compare replays of the demo",
                                       "at 30, 60 and 144 frames a second, with the game "
                                       "until now",
                                       CompareReplays}},
                                     {});

}

}
