/*
 * Wins a level in the running game and follows the show that turns the moves left into specials.
 * The fixture notes when the show starts and counts how often the win is announced, and the tests
 * step frames of 10 ms against these two. They cover the full show, skipping it, unloading the
 * level during it, and a win without moves left.
 */
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/GameFixture.h"
#include "MatchGame/Commands/BlockCommands.h"

#include "Engine/UI/Binding/Observer.h"
#include "Foundation/Format.h"

using namespace Tarrowby;
using namespace MatchGame;
using Norvex::Services;
using testing::ElementsAre;

namespace {

struct PostWinTest : GameTest {
    PostWinTest() {
        // Both handlers are added before the game starts, so that no event is missed. A start of 0
        // means that the show hasn't begun, which the tests wait on.
        Services::Event()->AddEventHandler<PostWinLevelFlow>([this] { start = FrameTime::SinceStart(); });
        Services::Event()->AddEventHandler<LevelWinEvent>([this] { ++ends; });
        Play();
        Moves().SetValue(5);
    }

    // The time, rounded to a twentieth of a second.
    std::string Now() const { return ToText(std::round((FrameTime::SinceStart() - start) * 20) / 20, "0.00"); }
    // Steps until the show after the win has ended, but no longer than this many seconds.
    void StepUntilEnd(double most = 30) {
        for (double time = 0; time < most && ends == 0; time += 0.01)
            Step(1, TimeSpan::FromMilliseconds(10));
    }
    int32_t SpecialsLeft() {
        int32_t count = 0;
        Board().Board().ForEachBlock([&](const BlockModel &block) {
            const std::string &name = block.name.Text();
            count += name.starts_with("Line") || name == "Bomb" || name == "Rainbow";
        });
        return count;
    }

    double start = 0;
    int32_t ends = 0;
};

TEST_F(PostWinTest, EveryMoveLeftFliesToAPieceAndGoesOff) {
    const int32_t points = Score().GetValue();
    Services::Event()->Dispatch<WinLevel>();
    // The 1500 points come with the event itself, before a single frame has passed.
    EXPECT_EQ(Score().GetValue(), points + 1500);

    std::vector<std::string> departures, ticks, changes;
    const auto note = [this](std::vector<std::string> &times) { times.push_back(Now()); };
    Services::Event()->AddEventHandler<ConsumeMovesTriggered>([&] { note(departures); });
    Board().Commands().Subscribe<MorphBlock>([&](MorphBlock &) { note(changes); });
    int32_t shown = 5;
    while (ends == 0 && FrameTime::SinceStart() < 60) {
        Step(1, TimeSpan::FromMilliseconds(10));
        // Notes a time only when the displayed number changes, not at every frame.
        if (Moves().GetUIValue() == shown)
            continue;
        shown = Moves().GetUIValue();
        note(ticks);
    }
    // The moves fly off 0.15 s apart, without waiting for each other, and each flies for 0.4 s.
    EXPECT_THAT(departures, ElementsAre("0.00", "0.15", "0.30", "0.45", "0.60"));
    // Each tick follows its departure by 0.15 s, well before that move lands: the last leaves at
    // 0.60, is counted at 0.75 and changes its piece at 1.00.
    EXPECT_THAT(ticks, ElementsAre("0.15", "0.30", "0.45", "0.60", "0.75"));
    EXPECT_THAT(changes, ElementsAre("0.40", "0.55", "0.70", "0.85", "1.00"));
    EXPECT_EQ(SpecialsLeft(), 0);
    EXPECT_GT(Score().GetValue(), points + 1500) << "What the specials break counts too";
}

TEST_F(PostWinTest, SkippingEndsItAtOnceAndCostsNoPoints) {
    int32_t points = Score().GetValue();
    // Keeps a separate tally from before the win, which the score has to match after the skip.
    Board().GetSimulator().onScoreDelta.Add([&](int32_t given, Queue &) { points += given; });
    Services::Event()->Dispatch<WinLevel>();
    while (start == 0 && FrameTime::SinceStart() < 60)
        Step();
    // By the times in the test above, four of the five moves have left after half a second and
    // only the first has landed, so the skip cuts into moves in flight.
    StepUntilEnd(0.5);
    ASSERT_EQ(ends, 0);
    Services::Event()->Dispatch<SkipLevelWinFlow>();
    StepUntilEnd(0.1);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(Moves().GetUIValue(), 0);
    EXPECT_EQ(Score().GetValue(), points);
    // Gives anything still under way time to end the level twice or to add points late.
    Step(300);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(Score().GetValue(), points);

    Answer(CanvasViewType::WIN_LEVEL);
    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();
}

TEST_F(PostWinTest, ATapBeforeTheNextShowSpendsNothingOfOneThatWasCutShort) {
    Services::Event()->Dispatch<WinLevel>();
    while (start == 0 && FrameTime::SinceStart() < 60)
        Step();
    StepUntilEnd(0.5);
    ASSERT_EQ(ends, 0);
    // The level goes away in the middle of the show, with moves still unspent. The skip that
    // follows must leave the displayed number as it was.
    Services::Event()->Dispatch<LevelUnloadComplete>();
    const int32_t shown = Moves().GetUIValue();
    Services::Event()->Dispatch<SkipLevelWinFlow>();
    EXPECT_EQ(Moves().GetUIValue(), shown);
}

TEST_F(PostWinTest, WithoutMovesLeftTheBoardOnlyComesToRest) {
    // Replaces the five moves that the fixture has set.
    Moves().SetValue(0);
    Services::Event()->Dispatch<WinLevel>();
    StepUntilEnd(5);
    EXPECT_EQ(ends, 1);
}

}
