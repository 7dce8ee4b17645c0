#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/Bingo/BingoChallengeQuestModels.h"

#include <set>

namespace Tarrowby {
namespace {

using namespace Norvex;

// Four balls at the start, three for a win, and a bingo with the third on the card.
struct BingoChallengeTest : QuestsTest {
    BingoChallengeTest() {
        rewards.AddNamed("Tarrowby.BingoMarkerReward", "BingoMarker");
        rewards.Add("Coins");
        Add<BingoChallengeQuestModel>();
        Add<BingoChallengeSubQuestModel>();
        StartQuests(R"({bingo: {className: "BingoChallengeQuestModel", subquests: ["row"], unlock: {eval: "1 == 1"},
            vars: {expiresAt: {value: "ts + 172800000"}},
            completion: {full: {eval: "0 + quests.bingo.data.ballsOnBoard", target: 25}}, data: {ballsEarnedOnStart: 4, ballsEarnedOnWin: 3,
                activeDuration: 86400, optInTimeLeftLogicSwitch: 3600, inventoryCapBeforeSwitch: 2, ballsCap: 9}},
            row: {className: "BingoChallengeSubQuestModel", mainQuest: "bingo", unlock: {eval: "1 == 1"}, data: {amount: 3},
                completion: {all: {eval: "0 + quests.bingo.data.ballsOnBoard", target: 3}},
                rewards: {r: {type: "Coins", amount: 20}}}})");
    }
    BingoChallengeQuestModel &Bingo() { return Quest<BingoChallengeQuestModel>("bingo"); }
    void WinNewLevel() {
        const int32_t newest = Get<ILevelProgressionManager>().UnlockedLevel();
        ServiceRef<ILevelDataPayload>()->SetCurrentLevel(newest);
        Win(newest, 1, 100);
    }

    TestRewards rewards;
};

TEST_F(BingoChallengeTest, BallsGoFromTheStockOntoTheCard) {
    const std::vector<int32_t> board = Bingo().Board();
    EXPECT_EQ(std::set(board.begin(), board.end()).size(), 25u);
    WinNewLevel();
    EXPECT_EQ(Bingo().BallsInventory(), 0) << "he hasn't joined";
    Bingo().StartBingo();
    WinNewLevel();
    EXPECT_EQ(Bingo().BallsEarned(), 7);
    EXPECT_TRUE(Bingo().HasProgressed());

    int32_t marked = 0, bingos = 0;
    Services::Event()->AddEventHandler<BingoDaubEvent>([&](BingoDaubEvent &event) { marked += event.Amount; });
    Services::Event()->AddEventHandler<BingoSubQuestCompleteEvent>([&] { ++bingos; });
    EXPECT_EQ(Bingo().AddBallToPending(2), 2);
    EXPECT_EQ(Bingo().PutBallOnBoard(5), 2) << "as many as there are";
    EXPECT_EQ(marked, 5);
    EXPECT_EQ(bingos, 0);
    Bingo().AddBallToPending(9);
    Bingo().PutBallOnBoard(1);
    EXPECT_EQ(bingos, 1);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 20");
    WinNewLevel();
    EXPECT_EQ(Bingo().BallsInventory(), 7) << "the win that passes the cap counts whole";
    WinNewLevel();
    EXPECT_EQ(Bingo().BallsInventory(), 7);
}

TEST_F(BingoChallengeTest, ItsPopupComesByItselfNowAndThen) {
    EXPECT_TRUE(Bingo().CanShowProgress());
    EXPECT_FALSE(Bingo().CanShowProgress()) << "it rests for a while";
    Bingo().StartBingo();
    Step(1, TimeSpan::FromMinutes(4));
    EXPECT_TRUE(Bingo().CanShowProgress());
    Step(1, TimeSpan::FromHours(23.5));
    EXPECT_TRUE(Bingo().CanShowProgress());
    EXPECT_FALSE(Bingo().CanShowProgress()) << "once in the last hour";
}

}
}
