/*
 * Plays levels by touch up to the point where moves run out or the player leaves, then checks
 * prices, coins, hearts and the events sent. RunOut leaves one move and spends it, and AwaitOffer
 * stores the popup that follows, so the two are called in that order before a button is pressed.
 * Prices come from tiers that a test writes into the configuration, and each purchase within a
 * level moves on to the next tier.
 */
#include "Game/OutOfMoves/OffersFixture.h"

#include "Game/Events/MoveEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/OutOfMoves/DesperateBuyConfig.h"
#include "Game/Store/OutOfCoins/OutOfCoinsPopup.h"
#include "MatchGame/Levels/LevelGames.h"
#include "MatchGame/Levels/LevelSimulator.h"

#include "Hostside/Window/Input.h"

// What it costs to play on after the last move, to leave a level or to lose it. The whole game runs in these tests.
namespace Tarrowby {

namespace {

using testing::ElementsAre;

struct EndOfLevelTest : OffersTest {
    // Level 4 can't be won in a few moves.
    EndOfLevelTest() { Player().SetUnlockedLevel(4); }
    void RunOut() {
        Moves().SetValue(1);
        MakeMove();
    }
    void AwaitOffer() {
        popup = Await(CanvasViewType::DESPERATE_BUY_V2);
        Step(30);
    }
    void MakeMove() {
        const auto move =
            MatchGame::SimplePlayer(MatchGame::SimplePlayer::Random, 1).ChooseMove(Board().GetSimulator());
        // A swipe begins on the first cell of the move and goes to the second, which the index
        // picks as 0 for Began and 1 for the other phases. Each phase gets a frame of its own.
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended}) {
            const Vector3 cell = Board().View().GetWorldPosition({move.value()[phase != TouchPhase::Began], 0});
            Hostside::Input::PostTouch(phase, Camera::Main()->WorldToScreenPoint(cell).XY());
            Step();
        }
    }
};

TEST_F(EndOfLevelTest, TheSaleFollowsTheCoinsAtTheOpeningAndTheLastTierRepeats) {
    Configure<DesperateBuyConfig>(R"({"SaleThreshold": 16, "Tiers": {
        "0": {"cost": 20, "rewards": [{"key": "PlusFiveMovesBooster", "quantity": 1}]},
        "1": {"cost": 30, "rewards": [{"key": "DbPlusXMovesBooster", "quantity": 5}]},
        "2": {"cost": 40, "rewards": [{"key": "DbPlusXMovesBooster", "quantity": 5}]}}})");
    std::vector<int32_t> asked, left;
    int completions = 0;
    Norvex::Services::Event()->AddEventHandler<DesperateBuyPurchaseFlowCompleteEvent>([&] { ++completions; });
    Norvex::Services::Event()->AddEventHandler<DesperateBuyRequestStoreOpen>(
        [&](DesperateBuyRequestStoreOpen &request) { asked.push_back(request.TargetReward->Quantity); });
    Stock("Coins").SetQuantity(15);
    const int32_t boosters = Stock("PlusFiveMovesBooster").Quantity();
    Play();
    RunOut();
    AwaitOffer();
    EXPECT_EQ(TextOf("Sale"), "16");
    Click("PlayOn");
    // The sale price was fixed at 16 when the popup opened with 15 coins. The 115 coins held now
    // would cover the full 20, but the price stays.
    Stock("Coins").Add(100);
    static_cast<OutOfCoinsPopup *>(Await(CanvasViewType::OUT_OF_COINS_POPUP))->OnExitButton();
    Step(60);
    for (int purchase = 0; purchase < 3; ++purchase) {
        // Reset in each pass, since a purchase has to complete once and not merely at least once.
        completions = 0;
        Click("PlayOn");
        StepUntilReady();
        EXPECT_EQ(Moves().GetValue(), 5);
        left.push_back(Stock("Coins").Quantity());
        EXPECT_EQ(completions, 1) << "Events count them";
        RunOut();
        AwaitOffer();
    }
    Click("PlayOn");
    // 115 less 16 is 99, less 30 is 69, less 40 is 29. The fourth offer asks for 40 again, as no
    // tier follows "2", and 29 coins don't cover it, so the store is asked for.
    EXPECT_THAT(left, ElementsAre(99, 69, 29));
    EXPECT_THAT(asked, ElementsAre(16, 40));
    // Tier 0 pays in this booster, but it is spent on moves at once and the player's own stock
    // stays as it was.
    EXPECT_EQ(Stock("PlusFiveMovesBooster").Quantity(), boosters);
}

TEST_F(EndOfLevelTest, WithoutItsTierTheLevelIsLostAndTheLogSaysWhy) {
    Configure<DesperateBuyConfig>(R"({"Tiers": {"1": {"cost": 30}}})");
    Play();
    RunOut();
    Await(CanvasViewType::LOSE_LEVEL);
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr(R"(desperateBuy.Tiers lacks the tier "0")")));
}

TEST_F(EndOfLevelTest, LeavingIsALossOnlyAfterAMoveAndAWinGivesTheHeartBack) {
    std::vector<std::string> told;
    const auto events = Norvex::Services::Event();
    events->AddEventHandler<MatchGame::LevelQuitEvent>([&] { told.push_back("quit"); });
    events->AddEventHandler<MatchGame::LevelLoseEvent>([&] { told.push_back("lose"); });
    events->AddEventHandler<RoundEndEvent>(
        [&](RoundEndEvent &end) { told.push_back(end.ResultType == LevelEndType::Quit ? "round quit" : "round"); });
    Play();
    MakeMove();
    StepUntilReady();
    // The first move takes the heart, from 5 to 4, and not the start of the level.
    EXPECT_EQ(Stock("Hearts").Quantity(), 4);
    events->Dispatch<MatchGame::QuickWinLevel>();
    Answer(CanvasViewType::WIN_LEVEL, false);
    EXPECT_EQ(Stock("Hearts").Quantity(), 5);

    told.clear();
    Play();
    Leave();
    EXPECT_EQ(Stock("Hearts").Quantity(), 5);
    Play();
    MakeMove();
    StepUntilReady();
    Leave();
    EXPECT_EQ(Stock("Hearts").Quantity(), 4);
    // Before a move, leaving is told as a quit; after one, as a loss. The round ends with the Quit
    // result in both cases.
    EXPECT_THAT(told, ElementsAre("quit", "round quit", "lose", "round quit"));
}

}

}
