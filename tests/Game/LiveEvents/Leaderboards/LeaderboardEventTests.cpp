/*
 * Runs a ranking against two scripted rivals, from its announcement to its end. Wins first count
 * towards a prerequisite and, once that is met, as score on the board, each through a selector
 * with a win coordinator of its own. The server's copy of the event holds state, scores and
 * rewards, and the tests change it or move the clock to see what the event layer and the model
 * make of it.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/Accounts/IPlayerInfo.h"
#include "Game/EventKit/Coordinators/LeaderboardProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/LiveEvents/Leaderboards/BasicGemPvpLeaderboardComponent.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventComponents.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpModel.h"

#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using enum PlayerFacingStates;

// A ranking that opens after two wins, and pays the first place and the next two.
struct LeaderboardEventTest : GemModelsTest {
    using Selector = ProgressCoordinatorSelectorComponent;

    LeaderboardEventTest() {
        struct Account : IPlayerInfo {
            // Has to be the key of the player's own entry among the users of the group below.
            std::string PlayerId() const override { return "me"; }
            bool HasConnectedWithFacebook() const override { return false; }
            bool HasConnectedWithAnyProvider() const override { return false; }
        };
        Services::Container().BindInstance<IPlayerInfo>(std::make_shared<Account>());
        // Lets a selector use just this one coordinator. The fields are set by name, and a wrong
        // name or type here would not be noticed by the compiler.
        const auto fill = [](const Owned<DataAsset> &selector, const Owned<DataAsset> &wins) {
            auto *coordinator = &static_cast<BaseProgressCoordinatorComponent &>(*wins);
            FieldOf<bool>(coordinator, "latestDefaultProgressionOnly") = false;
            FieldOf<std::vector<Ref<BaseProgressCoordinatorComponent>>>(
                &static_cast<Selector &>(*selector), "baseProgressCoordinatorComponents") = {coordinator};
        };
        rewards.Add("Coins");
        fill(selector, wins);
        fill(firstSelector, firstWins);
        // The prerequisite gets its own selector, so that the opening wins are counted apart from
        // the score.
        FieldOf<Ref<Selector>>(&static_cast<LeaderboardEventGemPvpPrerequisiteComponent &>(*first),
                               "prerequisiteProgressCoordinatorSelector") = &static_cast<Selector &>(*firstSelector);
        Add<LeaderboardEventGemPvpModel>(false, {layer.get(), first.get(), board.get(), selector.get(), start.get()})
            .ManualRewarded = true;
        // The rivals have 5 and 7 points and the player none. Positions count from 1: the first
        // earns 50 Coins, the second and third 9 each. The event lasts 7,200,000 milliseconds, two
        // hours from now.
        servers->Add(Format(R"({{eventId: "board", eventUUID: "u", state: "Ready", endsAt: {0}, scores: {{levelWin: 0}},
            pvp: {{groupId: "g", groups: {{g: {{users: {{me: {{}}, a: {{scores: {{levelWin: 5}}}},
                b: {{scores: {{levelWin: 7}}}}}}}}}}}},
            event: {{eventId: "board", eventCategory: "Offline", timing: {{duration: 7200000}},
                rewards: {{first: {{type: "Final", atScores: {{minPosition: 1, maxPosition: 1}}, items: {{Coins: 50}}}},
                           next: {{type: "Final", atScores: {{minPosition: 2, maxPosition: 3}}, items: {{Coins: 9}}}}}},
                data: {{className: "LeaderboardEventGemPvpModel", autoPopOnActivate: true, prerequisiteScoreReq: 2}}}}}})",
                            clock.UnixMilliseconds() + 7'200'000));
    }
    TestRewards rewards;
    static LeaderboardEventGemPvpModel &Board() { return Model<LeaderboardEventGemPvpModel>("u"); }
    // The loop covers only the dispatch; a single Step() afterwards lets the model deal with all
    // the wins.
    void WinLevels(int count) {
        while (count-- > 0)
            Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
        Step();
    }

    const Owned<DataAsset> layer = CreateAsset<LeaderboardEventGemPvpStandardizedEventLayer>();
    const Owned<DataAsset> first = CreateAsset<LeaderboardEventGemPvpPrerequisiteComponent>();
    const Owned<DataAsset> board = CreateAsset<BasicGemPvpLeaderboardComponent>();
    const Owned<DataAsset> selector = CreateAsset<Selector>();
    const Owned<DataAsset> firstSelector = CreateAsset<Selector>();
    const Owned<DataAsset> wins = CreateAsset<LeaderboardSimpleLevelWinProgressCoordinator>();
    const Owned<DataAsset> firstWins = CreateAsset<LeaderboardSimpleLevelWinProgressCoordinator>();
    const Owned<DataAsset> start = CreateAsset<ScriptableStartLeaderboardEventGemPvpValidator>();
};

// The servers announce the ranking before it can open.
TEST_F(LeaderboardEventTest, NothingCountsAndNobodyIsInvitedTooEarly) {
    servers->Event("u").State = GemUserEventState::Upcoming;
    StartEvents();
    const auto invites = [] { return IStandardizedEventLayer::GetLayerFromModel(&Board())->MustPopOnActivate(); };
    // Made while the event is still Upcoming, so it must not count towards the two that are
    // needed.
    WinLevels(1);
    EXPECT_FALSE(invites());
    servers->Event("u").State = GemUserEventState::Ready;
    Fetch();
    // Asking twice shows that the question itself doesn't use up the invitation; only the popup
    // being seen does.
    EXPECT_TRUE(invites() && invites()) << "until it was seen";
    Board().SetStartPopupSeen(true);
    EXPECT_FALSE(invites());
    WinLevels(1);
    // Only the second win counted, which makes one of two. Had the early one counted as well, the
    // prerequisite would be complete.
    EXPECT_FALSE(Board().PrerequisiteScoreComplete());
}

TEST_F(LeaderboardEventTest, TheWinsThatOpenItAreTheFirstScore) {
    StartEvents();
    const auto state = [] { return IStandardizedEventLayer::GetLayerFromModel(&Board())->CurrentState(); };
    WinLevels(1);
    Fetch();
    EXPECT_EQ(state(), LOCKED);
    WinLevels(1);
    Fetch();
    EXPECT_EQ(state(), PROGRESS);
    // The two opening wins are carried over as score. With 2 points against 5 and 7 the player is
    // third, and six more wins make 8 and the first place.
    EXPECT_EQ(Board().GetCurrentScore(), 2);
    EXPECT_EQ(Board().Leaderboard()->GetLocalUserWrapperData()->CurrentWrapper.Rank, 3);
    WinLevels(6);
    EXPECT_EQ(Board().GetCurrentScore(), 8);
    EXPECT_EQ(Board().Leaderboard()->GetLocalUserWrapperData()->CurrentWrapper.Rank, 1);

    // Only the reward of the first place is for the podium. Place 3 has a reward without being on
    // it, and place 4 has none.
    EXPECT_TRUE(Board().TryGetPotentialRewardWrapper(1).IsPodiumReward);
    EXPECT_FALSE(Board().TryGetPotentialRewardWrapper(3).IsPodiumReward);
    EXPECT_FALSE(Board().TryGetPotentialRewardWrapper(4).IsValid());
    // Exactly the two hours of the event, so the end itself already counts as over.
    clock.Advance(TimeSpan::FromSeconds(7200));
    EXPECT_EQ(state(), END);
    WinLevels(1);
    EXPECT_EQ(Board().GetCurrentScore(), 8) << "too late";
}

TEST_F(LeaderboardEventTest, OnlyWhoHasPointsOrAPrizeIsToldHowItHasEnded) {
    StartEvents();
    EXPECT_TRUE(Board().IsActive());
    clock.Advance(TimeSpan::FromSeconds(7200));
    EXPECT_FALSE(Board().IsActive());
    // The reference points into the model's own scores, so writing to it below changes what
    // IsActive() sees. It holds as long as nothing replaces that map, and no fetch happens here.
    int32_t &score = (*Board().GemUserEvent()->Scores)["levelWin"];
    score = 1;
    EXPECT_TRUE(Board().IsActive());
    // Without points again, it is now the awarded prize alone that keeps the event active.
    score = 0;
    (*Board().GemUserEvent()->Rewards)["next"].AwardedAt = clock.UtcNow();
    EXPECT_TRUE(Board().IsActive());
}

}
}
