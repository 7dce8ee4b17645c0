/*
 * Checks when points that the rules have already given are added to the score the player sees.
 * Give raises the score in the simulator without showing anything, while Break and the other
 * commands play what the player would watch. The controller under test sends its score events in
 * answer, and the fixture collects their values until TakePoints fetches them.
 */
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Levels/BlockScoreController.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/PresentedBoard.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"

using namespace Tarrowby;
using namespace MatchGame;
using Norvex::Services;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct BlockScoreTest : PresentedBoardTest {
    BlockScoreTest() {
        // The services come first because the handlers below are added through the event service.
        // The controller is built from the board, so it has to wait for Start, which is why score
        // is an optional.
        Services::Container().BindInstance(std::make_shared<Norvex::LoggingService>());
        Services::Container().BindInstance(std::make_shared<Norvex::EventService>());
        Start({"RG"});
        score.emplace(*board);
        Services::Event()->AddEventHandler<IncrementScoreEvent>(
            [this](IncrementScoreEvent &event) { points.push_back(event.Value); });
        Services::Event()->AddEventHandler<IncrementScoreUIEvent>(
            [this](IncrementScoreUIEvent &event) { shownPoints.push_back(event.Value); });
    }

    void Give(int32_t amount) { test.simulator->IncrementScore(amount, test.simulator->CountingQueue()); }
    void Break(BreakContext::Type type, int32_t amount) {
        BreakContext context;
        context.type = type;
        context.score = amount;
        board->ExecuteCommand<BreakBlock>({}, *test.At(0, 0), context, 0u, false);
    }
    void EndTurn() { board->ExecuteCommand<ResolveEnd>({}, true, 0u); }
    // Both kinds of event must have brought the same values in the same order. Both lists are
    // emptied, so a call returns only what came since the last one.
    std::vector<int32_t> TakePoints() {
        EXPECT_EQ(points, shownPoints);
        shownPoints.clear();
        return std::exchange(points, {});
    }

    std::optional<BlockScoreController> score;
    std::vector<int32_t> points;
    std::vector<int32_t> shownPoints;
};

TEST_F(BlockScoreTest, PointsCountWhenTheyAreShown) {
    Give(60);
    Give(40);
    EXPECT_THAT(TakePoints(), IsEmpty());

    board->ExecuteCommand<MatchedBlocks>({}, MatchBlockData{.score = 60}, nullptr, 0u);
    // These three breaks of 20 belong to the match whose 60 points were just counted, so they add
    // nothing. The special break brings the other 40 of the 100 given, and the end of the turn
    // finds nothing left over.
    for (int i = 0; i < 3; ++i)
        Break(BreakContext::Type::Match, 20);
    Break(BreakContext::Type::Special, 40);
    board->ExecuteCommand<AddBlockScore>({}, *test.At(0, 0), 25, true, 0u);
    EXPECT_THAT(TakePoints(), ElementsAre(60, 40, 25));
    EndTurn();
    EXPECT_THAT(TakePoints(), IsEmpty());
}

TEST_F(BlockScoreTest, WhatNobodySeesCountsAtTheEndOfTheTurn) {
    Give(50);
    Give(30);
    Break(BreakContext::Type::Normal, 50);
    EXPECT_THAT(TakePoints(), ElementsAre(50));
    // 80 were given and 50 shown, so the turn ends by adding the remaining 30.
    EndTurn();
    EXPECT_THAT(TakePoints(), ElementsAre(30));
}

TEST_F(BlockScoreTest, WhoSkipsTheShowLosesNothing) {
    Give(50);
    Give(30);
    Services::Event()->Dispatch<SkipLevelWinFlow>();
    EXPECT_THAT(TakePoints(), ElementsAre(80));
    // These 50 were part of the 80 counted at the skip. Showing them late must not count them
    // twice.
    Break(BreakContext::Type::Special, 50);
    EndTurn();
    EXPECT_THAT(TakePoints(), IsEmpty());

    Give(20);
    EXPECT_THAT(TakePoints(), ElementsAre(20)) << "A turn may go on while it is being shown";
}

}
