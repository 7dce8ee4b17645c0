/*
 * Plays a race in which winning the newest level earns a crown and trophies, which depend on the
 * attempts it took. Win sets up the failures, sends the events of a level and reports what came of
 * it, while Ranking shows how the trophies moved the players. Crowns also fill personal goals that
 * have prizes of their own, and the final rank is paid after the end.
 */
#include "Game/EventKit/Pvp/CompetitionFixture.h"

#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/CrownRace/CrownRacePVPModel.h"
#include "Game/Player/Levels.h"

#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct CrownRaceTest : CompetitionTest<CrownRacePVPModel> {
    // Wins the newest level after that many failures. Returns the crown, trophies and rewards for it, such as "gold 5
    // Coins: 5".
    std::string Win(int32_t failures) {
        // The level and its failures must be in place before the events that make the model judge
        // the win. The winning attempt comes on top: 0 failures mean attempt 1, and 3 mean attempt
        // 4.
        ServiceRef<ILevelDataPayload>()->SetCurrentLevel(Get<ILevelProgressionManager>().UnlockedLevel());
        Get<ILevelProgressionManager>().Levels()[Get<ILevelProgressionManager>().CurrentLevel()].SetFailedAttemptsToWin(
            failures);
        Services::Event()->Dispatch<LevelLoadedPreAttemptIncrement>();
        Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
        Controller().UpdateScore();
        Step(30);
        return Format("{0} {1} {2}", Model()->LastCrownReceived(), Model()->LastTrophiesReceived(),
                      rewards->TakeGranted());
    }
    // The rows of the leaderboard, each as "name previousRank>currentRank score".
    std::string Ranking() {
        // Builds the rows anew, so that they include the latest wins.
        Model()->GenerateLeaderboardList();
        std::string text;
        for (const auto &row : Model()->GetLeaderboardList())
            text += Format("{0} {1}>{2} {3}, ", row.curData.isLocalPlayer ? "me" : row.curData.Name(),
                           row.prevData.rank, row.curData.rank, row.curData.progress);
        return text;
    }
};

TEST_F(CrownRaceTest, WinsEarnTrophiesThatRankThePlayerAndCrownsThatReachHisGoals) {
    Begin(R"({"length": 2, "rivalScore": 6, "competition": {"className": "CrownRacePVPModel", "groupSize": 3,
        "clientExpr": "pvp[\"{id}\"].trophies",
        "finalRewards": [{"from": 0, "to": 1, "rewards": [{"type": "Coins", "amount": 50}]}],
        "data": {"trophies": [{"attempt": 1, "trophies": 5, "crownType": "gold"},
                              {"attempt": 2, "trophies": 3, "crownType": "silver"}],
            "milestoneMode": "rankup", "personalGoalsCrownType": "silver",
            "personalRewards": [{"crowns": 1, "chestType": "small", "rewards": [{"type": "Coins", "amount": 5}]},
                                {"crowns": 2, "rewards": [{"type": "Coins", "amount": 7}]}]}}})");
    ASSERT_TRUE(Model());
    EXPECT_TRUE(Model()->DisplayActivationPopUp());
    clock.Advance(TimeSpan::FromHours(30));
    Wait();
    EXPECT_EQ(Win(0), "gold 5 Coins: 5") << "a better crown also counts for the goals";
    // Attempt 4 has no entry of its own, so that of attempt 2 applies. This is the second crown
    // that counts, which brings the 7 coins of the second goal.
    EXPECT_EQ(Win(3), "silver 3 Coins: 7") << "the last entry stays for all further attempts";
    // The two wins make 5 + 3 = 8 trophies, which puts the player ahead of Bo.
    EXPECT_THAT(Ranking(), testing::StartsWith("Bo 1>2 1, me 2>1 8"));
    EXPECT_TRUE(Model()->MilestoneReached());
    // Makes the current standing the previous one, so that the same rise isn't reported as a
    // milestone again.
    Model()->RefreshLastProgress();
    EXPECT_FALSE(Model()->MilestoneReached());
    EXPECT_THAT(Ranking(), testing::StartsWith("me 1>1 8, Bo 2>2 1"));

    ServiceRef<ILevelDataPayload>()->SetCurrentLevel(Get<ILevelProgressionManager>().UnlockedLevel() - 1);
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(Model()->LastTrophiesReceived(), 0) << "only the newest level counts";

    clock.Advance(TimeSpan::FromDays(2));
    Wait();
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50");
    EXPECT_EQ(endings, 1);
}

}
}
