/*
 * Plays real levels with simulated touches and compares what the progress coordinators report with
 * the board's own statistics. A test subscribes to coordinator ids on the fixture's factory,
 * starts a level, makes moves by swapping cells, then forces a win. The score callbacks append
 * totals to a map keyed by id, so a test can check both how often a coordinator reported and with
 * what total. Subscriptions come before the win, since that is when the checked totals arrive.
 */
#include "Game/EventKit/Coordinators/InLevelProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorFactoryComponent.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/GameFixture.h"
#include "Game/Hud/ScoreCounterBoardEffect.h"
#include "MatchGame/Levels/SimplePlayer.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Tarrowby {

using Norvex::Services;

namespace {

// Tests the coordinators of the game's content in real levels. Their reports are recorded by coordinator id.
struct InLevelCoordinatorTest : GameTest {
    // The data context is set before the subscription for the same id. The callback holds its own
    // copy of the id and creates the entry in reports only when it runs, so an empty map means
    // that nothing has been reported.
    void Subscribe(const std::string &id, int32_t score = 0) {
        factory->SetProgressCoordinatorData(id, "", BaseProgressCoordinatorDataContext());
        factory->SubscribeToScoreUpdates(id, "", score, [this, id](int32_t total) { reports[id].push_back(total); });
    }
    void PlayLevel(int32_t level) {
        Player().SetUnlockedLevel(level);
        Play();
    }
    Vector2 PointOf(const Vector2Int &cell) {
        return Camera::Main()->WorldToScreenPoint(Board().View().GetWorldPosition({cell, 0})).XY();
    }
    // Steps a frame after each touch phase so that the game handles the phases one at a time and
    // sees a drag from one cell to the other.
    void Swap(const Vector2Int &from, const Vector2Int &to) {
        Hostside::Input::PostTouch(TouchPhase::Began, PointOf(from));
        Step();
        Hostside::Input::PostTouch(TouchPhase::Moved, PointOf(to));
        Step();
        Hostside::Input::PostTouch(TouchPhase::Ended, PointOf(to));
        Step();
    }
    void MakeMove() {
        const auto move =
            MatchGame::SimplePlayer(MatchGame::SimplePlayer::Greedy, 1).ChooseMove(Board().GetSimulator());
        // A failed assertion here leaves only MakeMove, not the test that called it.
        ASSERT_TRUE(move);
        Swap((*move)[0], (*move)[1]);
        StepUntilReady();
    }
    void Win() {
        Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
        Answer(CanvasViewType::WIN_LEVEL, false);
        StepToMap();
    }
    MatchGame::IBoardStatsCollector &Counts() { return *Norvex::ServiceRef<MatchGame::IBoardStatsCollector>(); }

    // A copy of the loaded asset, so the subscriptions of a test are made on the fixture's own
    // object.
    const Owned<ProgressCoordinatorFactoryComponent> factory =
        CopyOf(*ContentLoader::Current().Load<ProgressCoordinatorFactoryComponent>("events/shared/coordinators/All"));
    std::map<std::string, std::vector<int32_t>> reports;
};

TEST_F(InLevelCoordinatorTest, PiecesAndBlockersOfWonLevelsCount) {
    Subscribe("PieceStrawberry", 100);
    Subscribe("Crate");
    std::map<std::string, int32_t> counted;
    // Reads the statistics when the level is about to be won, as the expected totals. The starting
    // score of 100 is added by hand because the collector knows only this level.
    Services::Event()->AddEventHandler<MatchGame::LevelPreWinEvent>([&] {
        counted["PieceStrawberry"] = 100 + Counts().GetBlocksCollectedByName("Piece", "Strawberry");
        counted["Crate"] = Counts().GetDooberCollectedByName("Crate");
    });
    PlayLevel(5);
    // Stops at the first collected strawberry, or after 12 moves if none comes.
    for (int move = 0; move < 12 && Counts().GetBlocksCollectedByName("Piece", "Strawberry") == 0; ++move)
        MakeMove();
    EXPECT_THAT(reports, IsEmpty());
    // Subscribes again, as when the event has been fetched again.
    factory->UnsubscribeFromScoreUpdates();
    Subscribe("PieceStrawberry", 100);
    Subscribe("Crate");
    Win();
    EXPECT_GT(counted["PieceStrawberry"], 100);
    EXPECT_GT(counted["Crate"], 0);
    // Exactly one total is expected, so the dropped subscription must not report as well, and
    // pieces collected before the second subscription must still count.
    EXPECT_THAT(reports["PieceStrawberry"], ElementsAre(counted["PieceStrawberry"]));
    EXPECT_THAT(reports["Crate"], ElementsAre(counted["Crate"]));
}

TEST_F(InLevelCoordinatorTest, ARainbowScoresWhatItHits) {
    Subscribe("rainbowCakePower", 10);
    Subscribe("explosiveBlockLiveCollect");
    PlayLevel(7);
    AddBoosterToBoard rainbow;
    rainbow.BoosterName = "RainbowCakeBooster";
    Services::Event()->Dispatch(rainbow);
    Step(60);
    StepUntilReady();

    const MatchGame::BlockModel *cake = nullptr;
    Board().Board().ForEachBlock([&](const MatchGame::BlockModel &block) {
        if (block.name.Text() == "Rainbow")
            cake = &block;
    });
    ASSERT_TRUE(cake);
    const auto &coordinator = *factory->TryGetProgressCoordinatorComponent("rainbowCakePower", "");
    EXPECT_EQ(coordinator.PotentialScoreDelta(), 0);
    int32_t hits = 0;
    Services::Event()->AddEventHandler<MatchGame::BoardEffectorComplete>(
        [&](MatchGame::BoardEffectorComplete &event) { hits += int32_t(event.effectedBlocks.size()); });
    // The cell is copied before the swap, as the block that the pointer refers to may change with
    // the board.
    const Vector2Int cell = cake->cubeKey.XY();
    // Swaps with the left neighbour, or with the right one in column 0, where there is no left
    // one.
    Swap(cell, cell.x > 0 ? cell - Vector2Int(1, 0) : cell + Vector2Int(1, 0));
    std::vector<std::string> counters;
    // Looks for counters at each frame because they may be shown only briefly. The limit of 600
    // frames keeps the loop from running forever if the board never settles.
    for (int frame = 0; frame < 600 && State() != MatchGame::InputState::SWAP; ++frame) {
        Step();
        for (const auto *counter : Stage::Current().FindComponents<BaseScoreCounterBoardEffect>())
            counters.push_back(counter->GetComponentInChildren<Label>()->Text());
    }
    const int32_t potential = coordinator.PotentialScoreDelta();
    EXPECT_GT(potential, 3);
    EXPECT_LE(potential, hits + 1);
    EXPECT_THAT(counters, testing::Contains("+" + ToText(potential)));
    Win();
    // The reported total is the starting score plus the gain seen before the win, so a gain of 8
    // would give 18.
    EXPECT_THAT(reports["rainbowCakePower"], ElementsAre(10 + potential));
    EXPECT_GE(reports["explosiveBlockLiveCollect"].back(), potential) << "Every piece that a move breaks";
}

}

}
