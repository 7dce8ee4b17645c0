/*
 * Plays a three-day battle against scripted leaderboards and a scripted server. Begin() lists the
 * run on both and starts its model; then Win() scores, Place() sets the rank on the board, Pass()
 * moves the time and Fetch() lets the model catch up. From that the tests check who is eliminated,
 * which rewards can be claimed, and when the event counts as rewarded. Others break the connection
 * or shift the clock, to see that scores made meanwhile still arrive.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"
#include "Game/EventKit/Leaderboards/ScriptedBoards.h"

#include "Game/Accounts/ServerTimeService.h"
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/Events/PvpTrackingEvents.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemEliminationComponent.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemModel.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemOrchestratorComponent.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemPlayerComponents.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemRewardsComponent.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemTracking.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using namespace Kelvane::LeaderboardsSdk;
using enum PlayerFacingStates;

// In milliseconds, like the times of the boards and the server.
constexpr int64_t day = 24 * 3600 * 1000;

// Three days with a step each: 30 players go on from the first, 10 from the second.
struct BattleLeaderboardTest : GemModelsTest {
    using Model = BattleLeaderboardGemModel;

    BattleLeaderboardTest() {
        ScriptedBoards::Install(boards);
        Services::Container().Bind<LeaderboardsServiceWrapper>();
        // NonLazy makes ResolveRoots() below create this service at once instead of at its first
        // use.
        Services::Container().Bind<ServerTimeService>().NonLazy();
        Services::Container().ResolveRoots();
        rewards.Add("Coins");
        rewards.Add("Spoon");
        for (const auto &component : components)
            if (auto *coordinator = dynamic_cast<BaseProgressCoordinatorComponent *>(component.get()))
                FieldOf<bool>(coordinator, "latestDefaultProgressionOnly") = false;
    }

    // Ranks count from 0 and the threshold itself still survives, so 29 keeps ranks 0 to 29 and 9
    // keeps ranks 0 to 9.
    Model &Begin(std::string_view thresholds = "[29, 9]") {
        const int64_t now = clock.UnixMilliseconds();
        boards->events = {{.Id = "lastBaker", .EventId = "lastBaker-1", .StartDate = now, .EndDate = now + 3 * day}};
        boards->events[0].State = LeaderboardState::InProgress;
        // A win brings 3 points by the streak config, so one win earns the Spoon of the first step
        // and misses the range that begins at 5. The second step pays by rank, as does the final.
        // Braces of the JSON are doubled because Format fills in {0} to {3}.
        servers->Add(Format(
            R"({{eventId: "lastBaker", eventUUID: "u", state: "Ready", endsAt: {0}, event: {{eventId: "lastBaker",
            eventCategory: "Offline", timing: {{duration: {1}}}, data: {{className: "BattleLeaderboardGemModel",
            eliminationStepDurationMs: {2}, eliminationRankThresholds: {3},
            eliminationRewardSteps: [
                {{scoreTable: [{{min: 0, max: 9, rewards: [{{key: "Spoon", quantity: 1}}]}},
                               {{min: 5, max: -1, rewards: [{{key: "Coins", quantity: 10}}]}}]}},
                {{rankTable: [{{min: 0, max: 20, rewards: [{{key: "Coins", quantity: 5}}]}}]}}],
            finalRankRewards: [{{min: 0, max: 2, rewards: [{{key: "Coins", quantity: 100}}]}}],
            progressCoordinatorConfig: {{multiplierWinStreakConfig: {{"1": 3}}}}}}}}}})",
            now + 3 * day, 3 * day, day, thresholds));
        std::vector<DataAsset *> parts;
        for (const auto &component : components)
            parts.push_back(component.get());
        Add<Model>(false, parts).ManualRewarded = true;
        StartEvents();
        return GemModelsTest::Model<Model>("u");
    }

    // Calls add up, so 2.2 and then 1 make 3.2 days. The board is marked as finished only once its
    // end is reached, and nothing is fetched here.
    void Pass(double days) {
        clock.Advance(TimeSpan::FromMilliseconds(days * day));
        if (clock.UnixMilliseconds() >= boards->events[0].EndDate)
            boards->events[0].State = LeaderboardState::Finished;
    }
    // Changes the board alone; a model that has already read it needs another Fetch() to notice.
    void Place(int32_t rank) { boards->own.Rank = rank; }
    static void Win() { Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>(); }
    // Claims all rewards, and returns them.
    std::string Claim(Model &model) {
        model.Orchestrator()->ClaimAllClaimableRewardRecords();
        return rewards.TakeGranted();
    }

    TestRewards rewards;
    const std::shared_ptr<ScriptedBoards> boards = std::make_shared<ScriptedBoards>(*servers->executor);
    // The fixture owns these parts, and Begin() passes plain pointers to them.
    const std::vector<Owned<DataAsset>> components =
        MakeAssets<BattleLeaderboardGemOrchestratorComponent, BattleLeaderboardGemEliminationComponent,
                   BattleLeaderboardGemScoreComponent, BattleLeaderboardGemPlayerComponent,
                   BattleLeaderboardGemRewardsComponent, BattleLeaderboardGemPlayerFacingStateComponent,
                   BattleLeaderboardGemTracking, MultiplierWinStreakProgressCoordinator>();

private:
    // The fold over the comma runs from left to right, so the parts keep the order of the type
    // list.
    template <typename... T>
    static std::vector<Owned<DataAsset>> MakeAssets() {
        std::vector<Owned<DataAsset>> assets;
        (assets.push_back(CreateAsset<T>()), ...);
        return assets;
    }
};

TEST_F(BattleLeaderboardTest, WhoWasAwayIsJudgedByWhereHeStandsNow) {
    Model &model = Begin();
    EXPECT_EQ(model.CachedPlayerFacingState(), START);
    Win();
    Place(15);
    Fetch();
    EXPECT_EQ(model.CachedPlayerFacingState(), PROGRESS);
    // The three steps are numbered 0 to 2. The last one ends in the final ranking, so the last
    // that can eliminate is 1.
    EXPECT_EQ(std::tuple(model.CurrentStep(), model.LastStep(), model.LastEliminationStep()), std::tuple(0, 2, 1));
    EXPECT_LE(model.ShownTimeLeft(), day);
    const LeaderboardEvent run = model.LeaderboardEvent();
    // With the run taken away the model falls back to the end of the whole event, and the run is
    // put back for the rest of the test.
    model.SetLeaderboardEvent({});
    EXPECT_GT(model.ShownTimeLeft(), 2 * day) << "without a connection the steps aren't known";
    model.SetLeaderboardEvent(run);

    // Two steps end without a fetch between them, so both are judged by the same rank: 15 is
    // within 29 but beyond 9.
    Pass(2.2);
    Fetch();
    EXPECT_TRUE(model.Eliminated()) << "he survives the first step, not the second";
    EXPECT_EQ(model.LastEvaluatedEliminationStep(), 1);
    EXPECT_FALSE(model.EliminatedAcknowledged());
    EXPECT_EQ(model.CachedPlayerFacingState(), CLAIM);
    // Being out in the second step doesn't cost its reward: 3 points give the Spoon, and rank 15
    // lies within 0 to 20 for the 5 Coins.
    EXPECT_EQ(Claim(model), "Spoon: 1, Coins: 5") << "the first range that fits, of both steps";
    EXPECT_EQ(Claim(model), "");
    EXPECT_EQ(model.CachedPlayerFacingState(), END);
    Pass(1);
    Fetch();
    EXPECT_EQ(Claim(model), "") << "nothing for the last place";
}

TEST_F(BattleLeaderboardTest, AFinalistIsNeverOutByAStepThatHeSurvived) {
    Model &model = Begin();
    Win();
    // Rank 9 is the very edge of the second threshold and survives.
    Place(9);
    Pass(2.1);
    Fetch();
    EXPECT_FALSE(model.Eliminated());
    // Both eliminating steps are already judged by now, so falling to 29 later changes nothing.
    Place(29);
    Pass(1);
    Fetch();
    EXPECT_FALSE(model.Eliminated());
    // Rank 2 is the last that the final pays. Nothing was claimed before, so the rewards of all
    // three stages come at once.
    Place(2);
    Fetch();
    EXPECT_EQ(Claim(model), "Spoon: 1, Coins: 5, Coins: 100");
    model.TryAcknowledgeFinalPresentation();
    model.HandleRewarded(false);
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
}

TEST_F(BattleLeaderboardTest, ItStaysUntilTheServersHaveToldHowItEnded) {
    Model &model = Begin();
    Win();
    Place(2);
    Fetch();
    Pass(3.1);
    boards->isUnreadable = true;
    Fetch();
    // The time is up but the final rank can't be read, so the event must not be closed yet, or the
    // 100 Coins would be lost.
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Completed);
    boards->isUnreadable = false;
    Fetch();
    EXPECT_EQ(Claim(model), "Spoon: 1, Coins: 5, Coins: 100");
    // Once the board no longer lists the run there is nothing left to wait for, and the event is
    // closed.
    boards->events.clear();
    Fetch();
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
}

TEST_F(BattleLeaderboardTest, EachWinCountsOnceWhateverCouldBeRead) {
    Model &model = Begin();
    boards->own = {.Id = "me", .Score = 10};
    Fetch();
    boards->isUnreadable = true;
    Win();
    boards->isUnreadable = false;
    Fetch();
    Win();
    // 10 points and two wins of 3, one of them made while the board was unreadable. The two wins
    // below are held back likewise and bring 22.
    EXPECT_EQ(boards->own.Score, 16);
    EXPECT_EQ(model.LastObservedScore(), 16);
    boards->isUnreadable = true;
    Win();
    Win();
    boards->isUnreadable = false;
    Fetch();
    EXPECT_EQ(boards->own.Score, 22);
    EXPECT_EQ(TakeErrors().size(), 3u) << "of the readings that failed";
}

TEST_F(BattleLeaderboardTest, PointsWonWithoutALineCountWhateverAnotherDeviceScoresMeanwhile) {
    Model &model = Begin();
    Win();
    // isSent tells whether the board can be reached during the win, isTaken whether it adds the
    // points, and others what another device scores meanwhile. The board confirms nothing in any
    // row, so the model can't tell these cases apart by an answer.
    const struct {
        bool isSent, isTaken;
        int64_t others, expected;
    } cases[] = {{false, false, 0, 3}, {false, false, 3, 6}, {true, false, 0, 3},
                 {true, false, 3, 6},  {true, true, 0, 3},   {true, true, 3, 9}};
    for (const auto &[isSent, isTaken, others, expected] : cases) {
        // The rows share one run and build on each other's score, so only the increase is
        // compared.
        const int64_t before = boards->own.Score;
        boards->isUnreadable = !isSent;
        boards->takesScores = isTaken;
        boards->confirmsScores = false;
        Win();
        boards->own.Score += others;
        if (others > 0)
            model.SetLastObservedScore(boards->own.Score);
        boards->isUnreadable = false;
        boards->takesScores = boards->confirmsScores = true;
        Fetch();
        EXPECT_EQ(boards->own.Score - before, expected) << isSent << isTaken << others;
        EXPECT_EQ(model.LastObservedScore(), boards->own.Score);
    }
    EXPECT_EQ(TakeErrors().size(), std::size(cases)) << "of the readings that failed";
}

TEST_F(BattleLeaderboardTest, ADeviceWhoseClockIsOffMissesNothing) {
    Model &model = Begin();
    Place(15);
    // By this clock the three-day run is long over, yet the win must count and rank 15 must not be
    // judged by the thresholds.
    clock.SetUtcNow(clock.UtcNow().AddDays(31));
    Win();
    EXPECT_EQ(model.LastObservedScore(), 3);
    EXPECT_FALSE(model.Eliminated());
}

TEST_F(BattleLeaderboardTest, TheEndOfAStepIsJudgedWithoutAFetch) {
    Model &model = Begin();
    Win();
    Place(40);
    Fetch();
    int32_t updates = 0;
    model.Orchestrator()->RefreshTimerUpdated.Add([&updates] { ++updates; });
    // Rank 40 is beyond 29, but it may only be judged once the first step is over. The test
    // doesn't fetch again, so the orchestrator's timer has to bring the verdict, and it must
    // report just once.
    Pass(1.001);
    StepSeconds(day / 1000 + 2);
    EXPECT_TRUE(model.Eliminated());
    EXPECT_EQ(updates, 1);
}

TEST_F(BattleLeaderboardTest, ItNeedsAThresholdForEachStepButTheLast) {
    // Three steps need two thresholds. With one, the event is refused with an error and stays
    // Ready on the server.
    Begin("[29]");
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Ready);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("invalid EliminationRankThresholds count!")));
}

}
}
