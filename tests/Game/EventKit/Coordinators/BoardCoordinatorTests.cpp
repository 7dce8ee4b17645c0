/*
 * Checks progress coordinators that draw their points from a board: from breaker hits, explosive
 * pieces, broken kinds, pet powers and boosters. The fixture binds new services and fakes for the
 * level manager, the counts and the powers, and then lays out a board. A test subscribes
 * coordinators, dispatches the events of a level in the order of a real one, and reads the
 * reported totals. Most of the numbers come from the fakes and from hand-made events, so a total
 * can be traced without playing a match.
 */
#include "Game/EventKit/Coordinators/BreakerEffectProgressCoordinator.h"
#include "Game/EventKit/Coordinators/InLevelProgressCoordinators.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Levels/GivenLevel.h"
#include "Game/Powers/FakePowers.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/PresentedBoard.h"

#include "CommonSdk/LoggedLines.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Foundation/Describe.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

namespace {

// Tests coordinators that count events on a board. The events of a level are dispatched by the test.
struct BoardCoordinatorTest : PresentedBoardTest {
    BoardCoordinatorTest() {
        Services &services = Services::Container();
        services.BindInstance(std::make_shared<Norvex::LoggingService>());
        services.BindInstance(std::make_shared<Norvex::EventService>());
        services.BindInstance<ILevelManager>(manager);
        services.BindInstance<IBoardStatsCollector>(counts);
        const auto powers = std::make_shared<FakePowers>();
        powers->powersUsed = 3;
        services.BindInstance<IPowerManagerService>(powers);
        test.DefineBlock('X', "Rocket").baseView = pieceView;
        test.DefineBlock('W', "Wall").baseView = pieceView;
        // Rows are listed from the top down: the Rockets lie in row 1 above the pieces in row 0.
        Start({"XXXX", "RGBW"});
        manager->board = board.get();
    }

    // Loads the coordinator under a new name each time, so that no test gets an object loaded
    // earlier. The score of 100 that the subscription starts from makes totals (103) easy to tell
    // from bare points (3).
    template <typename T>
    T &Subscribe(const std::string &text, Dictionary settings = {}) {
        T &coordinator = *Load<T>("Coordinator" + ToText(++coordinators), text);
        coordinator.SetData(BaseProgressCoordinatorDataContext(settings));
        coordinator.SubscribeToScoreUpdates(100, [this](int32_t total) { reports.push_back(total); });
        return coordinator;
    }
    // Empties the list as it hands it over, so each expectation sees just the reports since the
    // last one.
    std::vector<int32_t> Reports() { return std::exchange(reports, {}); }

    template <typename Event>
    static void Tell() {
        Services::Event()->Dispatch<Event>();
    }
    void Play(bool isWon) {
        Tell<LevelLoadComplete>();
        isWon ? Tell<LevelPreWinEvent>() : Tell<LevelLoseEvent>();
        Tell<LevelUnloadComplete>();
    }
    // The count must be set before the update is announced, because listeners read it from the
    // shared collector. ResolveEnd then closes the move.
    void EndMove(int32_t explosiveness) {
        counts->explosiveness = explosiveness;
        Tell<BoardStatsUpdated>();
        board->ExecuteCommand<ResolveEnd>({}, true, 0u);
    }
    // Reports that the breaker in this column has hit these pieces of the lower row.
    void Fire(int column, std::initializer_list<int> targets, const BlockModel *instigator = nullptr) {
        BreakContext context;
        if (instigator)
            context.instigator.Set(instigator);
        BoardEffectorComplete event;
        event.blockModel = test.At(column, 1);
        // The event merely points to the local context, which is enough because it is dispatched
        // before the function returns.
        event.breakContext = &context;
        for (const int target : targets)
            event.effectedBlocks.emplace(test.At(target, 0)->key, test.At(target, 0));
        Services::Event()->Dispatch(event);
    }

    const std::shared_ptr<OneBoardManager> manager = std::make_shared<OneBoardManager>();
    const std::shared_ptr<GivenCounts> counts = std::make_shared<GivenCounts>();
    std::vector<int32_t> reports;
    int coordinators = 0;
};

TEST_F(BoardCoordinatorTest, BreakersScoreWhatTheyHit) {
    auto &all = Subscribe<BreakerEffectProgressCoordinator>(
        R"({"type": "BreakerEffectProgressCoordinator", "id": "all", "breakerBlockNames": ["Rocket"]})",
        Dictionary{{"doubleBreakerMinScore", 10}, {"unusedBreakerScore", 5}});
    auto &walls = Subscribe<BreakerEffectProgressCoordinator>(
        R"({"type": "BreakerEffectProgressCoordinator", "id": "walls", "breakerBlockNames": ["Rocket"],
            "targetBlockNamesWhiteList": ["Wall"]})");
    const auto points = [&] { return std::pair(all.PotentialScoreDelta(), walls.PotentialScoreDelta()); };

    Tell<LevelLoadComplete>();
    // The hit covers R, G and the Wall. That is three points without a whitelist, but one for the
    // coordinator that accepts only Walls.
    Fire(0, {0, 1, 3});
    EXPECT_EQ(points(), std::pair(3, 1));
    // Two targets and the instigator in column 2 add three points. The instigator is no Wall, so
    // the second coordinator stays at 1.
    Fire(0, {0, 1}, test.At(2, 0));
    EXPECT_EQ(points(), std::pair(6, 1)) << "The piece that set it off counts, too";
    // Here the instigator is also the target, and the two count as one piece.
    Fire(0, {2}, test.At(2, 0));
    EXPECT_EQ(points(), std::pair(7, 1)) << "But once";
    // A breaker that was set off by another one brings at least ten points. It gets them at once, so its next three
    // hits add nothing.
    Fire(1, {0, 1, 2, 3}, test.At(0, 1));
    EXPECT_EQ(points(), std::pair(17, 2));
    Fire(1, {0, 1, 2});
    EXPECT_EQ(points(), std::pair(17, 2));

    Tell<LevelPreWinEvent>();
    EXPECT_THAT(Reports(), ElementsAre(117, 102)) << "The game may end before the celebration has";
    Tell<PostWinLevelFlow>();
    // After the win a piece counts once for a breaker: the first call brings 17 + 2 = 19, and the
    // repeated one nothing.
    Fire(2, {0, 1});
    Fire(2, {0, 1});
    EXPECT_EQ(points(), std::pair(19, 2)) << "Each only once by now";
    EXPECT_THAT(Reports(), IsEmpty());
    // Only the first coordinator reports again. The other one's total hasn't changed since 102,
    // and it has no score for unused breakers.
    Tell<LevelWinEvent>();
    // Besides the 19 points, each of the three breakers that haven't fired since the win brings five.
    EXPECT_THAT(Reports(), ElementsAre(100 + 19 + 15));
    Tell<LevelUnloadComplete>();

    // A lost level brings no points. A coordinator that is unsubscribed during a level reports nothing after the
    // level's end.
    Tell<LevelLoadComplete>();
    Fire(0, {0});
    Tell<LevelLoseEvent>();
    Tell<LevelUnloadComplete>();
    Tell<LevelLoadComplete>();
    all.UnsubscribeFromScoreUpdates();
    Tell<LevelUnloadComplete>();
    Tell<LevelLoadComplete>();
    Fire(0, {0, 3});
    // The first coordinator no longer follows the board, but the second still counts the Wall.
    // This level hasn't ended, so nothing is reported.
    EXPECT_EQ(points(), std::pair(0, 1));
    EXPECT_THAT(Reports(), IsEmpty());
}

TEST_F(BoardCoordinatorTest, HitsThatAreNeverSeenAreLogged) {
    Subscribe<BreakerEffectProgressCoordinator>(
        R"({"type": "BreakerEffectProgressCoordinator", "breakerBlockNames": ["Rocket"]})");
    Kelvane::CommonSdk::LoggedLines log;
    // The warning is the subject of this test, so the logger has to let that level through.
    Norvex::ServiceRef<Norvex::LoggingService>()->SetLevel(
        Services::GetLogger<BreakerEffectProgressCoordinator>().Name(), Norvex::LogLevel::Warn);
    Tell<LevelLoadComplete>();
    Fire(0, {0, 3});
    // Two pieces were announced as hit, but only the one in column 0 really breaks. The Wall is
    // therefore left over when the level is unloaded.
    board->ExecuteCommand<BreakBlock>({}, *test.At(0, 0), BreakContext(), 0u, true);
    Tell<LevelUnloadComplete>();
    EXPECT_THAT(log.Take(), ElementsAre("Warn: Did not receive board effect callbacks for Wall, "));
}

// Unlike the other coordinators, this one reports what each move added and leaves out the starting
// score.
TEST_F(BoardCoordinatorTest, ExplosivePiecesAreToldMoveByMove) {
    auto &coordinator = Subscribe<ExplosiveBlockLiveCollectProgressCoordinator>(
        R"({"type": "ExplosiveBlockLiveCollectProgressCoordinator"})");
    std::vector<int32_t> soFar;
    coordinator.SubscribeToTempScoreUpdates([&](int32_t count) { soFar.push_back(count); });
    Tell<LevelLoadComplete>();
    EndMove(4);
    EndMove(4);
    // Subscribes again, as when the event has been fetched again.
    coordinator.UnsubscribeFromScoreUpdates();
    coordinator.SubscribeToScoreUpdates(0, [this](int32_t count) { reports.push_back(count); });
    EndMove(11);
    // The collector's count goes 4, 4, 11, which makes gains of 4, 0 and 7. The last gain is 7
    // rather than 11 because the count survives the new subscription.
    EXPECT_THAT(Reports(), ElementsAre(4, 0, 7));
    Tell<LevelUnloadComplete>();

    counts->explosiveness = 0;
    Tell<LevelLoadComplete>();
    EndMove(5);
    EXPECT_THAT(Reports(), ElementsAre(5));
    // Live listeners aren't told of the move that gained nothing. Their subscription is separate
    // and outlasts the one for scores.
    EXPECT_THAT(soFar, ElementsAre(4, 7, 5));
    coordinator.UnsubscribeFromTempScoreUpdates();
    Tell<LevelUnloadComplete>();
    Tell<LevelLoadComplete>();
    EndMove(6);
    EXPECT_EQ(soFar.size(), 3u);
}

TEST_F(BoardCoordinatorTest, KindsOfPiecesAreAddedUp) {
    counts->broken = {{"RainbowBreaker/AnyVariant", 3},
                      {"SuperRainbowBreaker/AnyVariant", 2},
                      {"Chocolate/AnyVariant", 1},
                      {"ChocolatePuddle/ChocolatePuddleVariant", 10},
                      {"ChocolateFountain/ChocolateFountainVariant", 20}};
    // A single "RainbowBreaker" also takes in its super form, 100 + 3 + 2, and "Chocolate" the
    // puddle and the fountain, 100 + 1 + 10 + 20. The multi-block coordinator takes only the names
    // it lists: 100 + 1, or 100 + 1 + 3 with a Wall that has no count. Pet powers use the 3 from
    // the fake.
    const std::pair<std::string, int32_t> cases[] = {
        {R"("BlockCollectProgressCoordinator", "blockName": "RainbowBreaker")", 105},
        {R"("BlockCollectProgressCoordinator", "blockName": "Chocolate")", 131},
        {R"("MultiBlockCollectProgressCoordinator", "blockName": "Chocolate")", 101},
        {R"("MultiBlockCollectProgressCoordinator", "blockName": "Chocolate",
            "additionalBlocks": [{"blockName": "RainbowBreaker"}, {"blockName": "Wall"}])",
         104},
        {R"("PetPowerUsageProgressCoordinator")", 103}};
    for (const auto &[asset, expected] : cases) {
        auto &coordinator = Subscribe<BaseProgressCoordinatorComponent>(R"({"type": )" + asset + "}");
        // The lost level must neither report nor add its counts to the win that follows, although
        // the collector gives the same numbers for both.
        Play(false);
        Play(true);
        EXPECT_THAT(Reports(), ElementsAre(expected)) << asset;
        // Otherwise this coordinator would also report during the following cases.
        coordinator.UnsubscribeFromScoreUpdates();
    }
}

TEST_F(BoardCoordinatorTest, BoostersOfALostLevelAreToldWithTheNextWin) {
    Subscribe<BoosterUseProgressCoordinator>(R"({"type": "BoosterUseProgressCoordinator", "boosterId": "Spoon"})",
                                             Dictionary{{"default", 2}});
    Tell<LevelLoadComplete>();
    // Two of the three uses are of the right booster and bring two points each, which makes 104.
    // The loss holds them back but doesn't discard them.
    for (const char *booster : {"Spoon", "Mitt", "Spoon"}) {
        BoosterUseCompletedEvent used;
        used.BoosterId = booster;
        Services::Event()->Dispatch(used);
    }
    Tell<LevelLoseEvent>();
    Tell<LevelUnloadComplete>();
    EXPECT_THAT(Reports(), IsEmpty());
    Play(true);
    EXPECT_THAT(Reports(), ElementsAre(104));
}

}

}
