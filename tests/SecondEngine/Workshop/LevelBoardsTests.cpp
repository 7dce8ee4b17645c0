/*
 * Plays a level from the game's content for 5000 ticks with scripted swaps and writes down how it
 * ends. The same seed and swaps must give the same text at 60, 30 and 144 frames per second, and
 * once more when the recorder supplies the swaps.
 */
#include "SecondEngine/TestBoard.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "SecondEngine/Core/Clock.h"
#include "SecondEngine/Games/BlockGoals.h"
#include "SecondEngine/Presentation/InputDetectors.h"
#include "SecondEngine/Workshop/Recorder.h"

namespace PuzzleGame {

// The player swaps while pieces fall, so a difference of a single tick would soon change the whole game.
TEST_F(BoardTest, AGameIsTheSameAtAnyFrameRateAndSeenAgain) {
    constexpr int32_t Length = 5000;
    ContentLoader &loader = ContentLoader::Current();
    const Ref<Match3BoardState> state = loader.Load<Match3BoardState>("minigames/104");
    const Ref<PuzzleGame::Trait> color = loader.Load<PuzzleGame::Trait>("prototypes/traits/Color");
    BoardSimulator &board =
        *Instantiate(loader.Load<Template>("prototypes/Board")->Root())->GetComponent<BoardSimulator>();
    Clock &clock = *board.GetComponent<Clock>();
    auto &drags = *board.TryGetSimulatedComponent<BlockDragDetector>();
    auto &recorder = *board.TryGetSimulatedComponent<Recorder>();
    int32_t broken = 0;
    board.OnBlockBreakPassOut.Add([&](const Block &) { ++broken; });

    std::string end;
    clock.onTick.Action.Add([&](const PuzzleGame::Tick &now) {
        if (now.tickNumber == Length) {
            // The next random number belongs to the result too, so a game that drew more or fewer
            // numbers is noticed even if its blocks look the same.
            for (const Block &block : board.Blocks())
                end += ToText(block.Cell()) + block.Definition()->Name() + ToText(block.GetTraitValue(color)) + " ";
            end += ToText(broken) + " " + ToText(board.Randomizer().CreateFloat());
        } else if (recorder.CurrentState() == Recorder::State::Recording && now.tickNumber % 10 == 0) {
            // Swaps are made only while recording; in the replay they must come from the recorder.
            // At tick 250, for example, swap is 25 and the cell is (75 % 8, 3 % 9) = (3, 3).
            const int32_t swap = now.tickNumber / 10;
            const Vector3Int cell(swap * 3 % 8, swap / 8 % 9, 0);
            drags.Set({cell, cell + Vector3Int(1, 0, 0)});
        }
    });
    const auto play = [&](double framesPerSecond) {
        end.clear();
        broken = 0;
        // Each game starts from the same seed, and the clock is reset last, so that its ticks are
        // counted from the finished board.
        board.Initialize(7);
        state->DeserializeTo(board);
        board.FinalBoardSetup();
        clock.Reset();
        while (end.empty())
            StepSeconds(1 / framesPerSecond);
        return end;
    };
    recorder.Record();
    const std::string game = play(60);
    EXPECT_GT(broken, 30);
    for (const double framesPerSecond : {30, 144}) {
        recorder.Record();
        EXPECT_EQ(play(framesPerSecond), game) << framesPerSecond;
    }
    recorder.Stop();
    recorder.Play();
    EXPECT_EQ(play(60), game) << "seen again";
}

}
