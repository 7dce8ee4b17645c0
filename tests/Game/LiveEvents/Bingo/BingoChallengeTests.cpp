/*
 * Plays the bingo challenge through its quest models, its debug page and the piece that animates
 * one space. Balls move through three counts, earned, pending and on the card, and the last of
 * these completes the main quest and its lines. StartBingo has to come before a win counts, and
 * balls must be pending before PutBallOnBoard can place them. BingoChallengeTest writes small
 * quests of its own, while BiscuitBingoTest takes its event from the calendar.
 */
#include "Engine/UI/PieceFixture.h"
#include "Game/Debug/DebugPage.h"
#include "Game/EventKit/Quests/CalendarFixture.h"

#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/Bingo/BingoChallengeQuestModels.h"
#include "Game/LiveEvents/Bingo/BingoViews.h"

#include <set>

namespace Tarrowby {
namespace {

using namespace Norvex;

// Four balls at the start and three for a win; the third ball on the card makes a bingo.
struct BingoChallengeTest : QuestsTest {
    // The rewards and model classes are added first, since the JSON names them. The row has no
    // count of its own: it reads ballsOnBoard from the main quest, so 3 complete the row and 25
    // the card. A player's own time is 86400 seconds, one day, while expiresAt lies two days
    // ahead.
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
    // Two balls are pending, so 2 is returned, while the daub events add up to the 5 that were
    // asked for.
    EXPECT_EQ(Bingo().PutBallOnBoard(5), 2) << "as many as there are";
    EXPECT_EQ(marked, 5);
    EXPECT_EQ(bingos, 0);
    // Asking for 9 moves the 5 that are left.
    Bingo().AddBallToPending(9);
    Bingo().PutBallOnBoard(1);
    EXPECT_EQ(bingos, 1);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 20");
    // The balls so far, counting those on the card, are 7, below the ballsCap of 9, so this win
    // adds its 3 and makes 10. The inventory is then 3 earned and 4 pending. The next win finds
    // the cap passed and adds none.
    WinNewLevel();
    EXPECT_EQ(Bingo().BallsInventory(), 7) << "the win that passes the cap counts whole";
    WinNewLevel();
    EXPECT_EQ(Bingo().BallsInventory(), 7);
}

TEST_F(BingoChallengeTest, TestersGiveNoMoreBallsThanTheCap) {
    Bingo().SetBallsEarned(3);
    Bingo().SetBallsPending(2);
    Bingo().SetBallsOnBoard(2);
    const DebugPage page("SetBingoChallengeBalls");
    const Field &type = *Type::OfObject(*page.widget).FindField("ballsType");
    // The field belongs to the widget's runtime type, so its place is reckoned from the start of
    // the whole object, which the cast to a void pointer gives.
    type.type->Set(type.In(dynamic_cast<void *>(page.widget.get())), BingoBallType::BALLS_PENDING);
    page.widget->Rebuild();
    // With 3 earned and 2 on the card, 4 pending make 9, exactly the cap. 5 would make 10, so the
    // old 2 stays, as it does for a negative number.
    for (const auto &[typed, pending] : {std::pair("5", 2), {"-1", 2}, {"4", 4}, {"0", 0}}) {
        page.Type("ballsPending", typed);
        EXPECT_EQ(Bingo().BallsPending(), pending);
        EXPECT_EQ(page.ValueOf("ballsPending"), ToText(pending));
    }
}

TEST_F(BingoChallengeTest, ItsPopupComesByItselfNowAndThen) {
    EXPECT_TRUE(Bingo().CanShowProgress());
    EXPECT_FALSE(Bingo().CanShowProgress()) << "it rests for a while";
    Bingo().StartBingo();
    Step(1, TimeSpan::FromMinutes(4));
    EXPECT_TRUE(Bingo().CanShowProgress());
    // Now 23 hours and 34 minutes of the day are gone, and the 26 minutes left are within
    // optInTimeLeftLogicSwitch, 3600 seconds.
    Step(1, TimeSpan::FromHours(23.5));
    EXPECT_TRUE(Bingo().CanShowProgress());
    EXPECT_FALSE(Bingo().CanShowProgress()) << "once in the last hour";
}

struct BiscuitBingoTest : CalendarEventTest {
    BiscuitBingoTest() {
        Add<BingoChallengeQuestModel>("BiscuitBingo");
        Add<BingoChallengeSubQuestModel>("BiscuitBingoLine");
        rewards.AddNamed("Tarrowby.BingoMarkerReward", "BingoMarker");
        State().Set("unlockedLevel", 29);
        Begin("biscuitBingo");
    }
    BingoChallengeQuestModel &Bingo() { return Quest<BingoChallengeQuestModel>("biscuitBingo-1"); }
    std::string GiftOf(const std::string &line) const { return PromisedAt("biscuitBingo-1-" + line + ".rewards"); }
    void Unwrap(int32_t balls) {
        // Setting the pending balls directly goes round the stock, so a test can place more than
        // were earned.
        Bingo().SetBallsPending(balls);
        Bingo().PutBallOnBoard(balls);
    }
};

TEST_F(BiscuitBingoTest, EachLineBringsItsGiftAndTheWholeCardEndsIt) {
    Bingo().StartBingo();
    EXPECT_EQ(Bingo().BallsEarned(), 4);
    // The card holds 7, 8, 12, 16, 20, 24 and 25 balls after these steps; the one that makes 24
    // finishes no line.
    const std::pair<int32_t, std::string> steps[] = {{7, ""},         {1, "row"}, {4, "corners"}, {4, "column"},
                                                     {4, "diagonal"}, {4, ""},    {1, "card"}};
    for (const auto &[balls, line] : steps) {
        Unwrap(balls);
        EXPECT_EQ(rewards.TakeGranted(), line.empty() ? "" : GiftOf(line)) << Bingo().BallsOnBoard();
        // Neither a new configuration nor another check may grant a gift twice; a repeat would
        // show up in the next step.
        ConfigureAgain();
        Check();
    }
    EXPECT_TRUE(Bingo().IsEventOver());
}

TEST_F(BiscuitBingoTest, WhoJoinsLateHasHisDayAndALastChance) {
    Pass(47);
    Bingo().StartBingo();
    Pass(23);
    EXPECT_GT(Bingo().TimeLeft(), 0);
    // That makes 25 hours since joining: the day is over, but balls that aren't on the card yet
    // keep the event active.
    Pass(2);
    EXPECT_TRUE(Bingo().IsActive());
    EXPECT_EQ(Bingo().TimeLeft(), 0);
    Unwrap(8);
    EXPECT_EQ(rewards.TakeGranted(), GiftOf("row"));
    Pass(24);
    EXPECT_TRUE(Bingo().IsActive()) << "four sweets are still wrapped";
    Bingo().PutBallOnBoard(Bingo().AddBallToPending(4));
    Check();
    EXPECT_FALSE(Bingo().IsActive());
}

TEST_F(BiscuitBingoTest, WhoNeverJoinsIsLeftAlone) {
    Pass(49);
    EXPECT_FALSE(Bingo().IsActive());
}

TEST_F(PieceTest, ACellThatIsHiddenInTheMiddleOfItsClipStillReports) {
    auto &cell = Make<BingoBoardPieceBinder>(
        R"({"components": {"Image": {}, "ClipPlayer": {"playsAutomatically": false}, "BingoBoardPieceBinder":
            {"daub": "Heart", "background": ".", "animationComponent": ".", "daubAnimation": "#daub"}}, "children": [{"name": "Heart"}]})",
        R"("#daub": {"type": "AnimationClip", "length": 1, "calls": [{"at": 1, "call": "OnDaubComplete"}]})");
    int32_t reports = 0;
    for (const bool isHidden : {false, true}) {
        // The clip reports at its end, after 1 second, so halfway through the count is still what
        // the round began with: 0, then 1.
        cell.MarkDaubed(true, true, [&] { ++reports; });
        Pass(0.5);
        EXPECT_EQ(reports, isHidden);
        if (isHidden)
            cell.Unbind();
        // Unbind cut the second clip short, yet its report must still come, and just once, or the
        // caller would wait for it in vain.
        Pass(1);
        EXPECT_EQ(reports, 1 + isHidden);
    }
}

}
}
