/*
 * Plays a competition in which a team of three gathers pieces, by reporting won levels to the
 * model. Find puts the pieces of one level into the shared counts, announces the saved win,
 * updates the score and waits for the answer. Filling the team's goal pays the team prize and ends
 * the event early, while a player who has given enough is paid from the final rewards once the
 * time is over.
 */
#include "Game/EventKit/Pvp/CompetitionFixture.h"
#include "Game/Levels/GivenLevel.h"

#include "Game/Events/ScoreEvents.h"
#include "Game/LiveEvents/CommonTreasure/TeamworkTreasurePVPModel.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct TreasureTest : CompetitionTest<TeamworkTreasurePVPModel> {
    TreasureTest() {
        // With a rivalScore of 0, the other members of the player's team find no pieces.
        Begin(R"({"length": 2, "rivalScore": 0, "competition": {"className": "TeamworkTreasurePVPModel",
            "groupSize": 3, "clientExpr": "pvp[\"{id}\"].score",
            "finalRewards": [{"from": 0, "to": 3, "rewards": [{"type": "Coins", "amount": 5}]}],
            "data": {"objectType": "Piece", "variant": "Lemon", "amountPerUser": 10, "rewardEligibleAmount": 8,
                "teamRewards": {"rewards": [{"type": "Coins", "amount": 50}]}}}})");
        Services::Container().BindInstance<MatchGame::IBoardStatsCollector>(counts);
        ServiceRef<ILevelDataPayload>()->SetCurrentLevel(Get<ILevelProgressionManager>().UnlockedLevel());
    }
    void Find(int32_t lemons) {
        // The key joins objectType and variant from the event's data. The number replaces that of
        // the level before, so 20 and then 10 make 30 for the event.
        counts->broken["Piece/Lemon"] = lemons;
        BoardStatsSaved saved;
        saved.wonLevel = true;
        Services::Event()->Dispatch(saved);
        Controller().UpdateScore();
        Wait();
    }

    const std::shared_ptr<GivenCounts> counts = std::make_shared<GivenCounts>();
};

TEST_F(TreasureTest, TheTeamsPrizeComesAtOnceAndOnlyOnce) {
    Find(20);
    EXPECT_EQ(std::pair(Model()->EventProgress(), Model()->EventProgressTotal()), std::pair(20, 30));
    EXPECT_EQ(rewards->TakeGranted(), "");
    Find(10);
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50");
    EXPECT_EQ(endings, 1);
    EXPECT_FALSE(Model() && Model()->IsActive());
    clock.Advance(TimeSpan::FromDays(2));
    EXPECT_FALSE(Model() && Model()->AwaitsResult()) << "its badge doesn't come back";
    Wait();
    EXPECT_EQ(rewards->TakeGranted(), "");
}

TEST_F(TreasureTest, WhoHasGivenEnoughIsPaidAtTheEndWhateverTheTeamHas) {
    // Eight pieces just reach rewardEligibleAmount, though the team then has 8 of the 30 it needs.
    Find(8);
    clock.Advance(TimeSpan::FromDays(2));
    Wait();
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 5");
}

}
}
