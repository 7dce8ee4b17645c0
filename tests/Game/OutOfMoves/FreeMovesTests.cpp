/*
 * Drives the model of the free first moves through the game's events, without any popup. An offer
 * that is seen, taken, lost or won moves the model from step to step until a gift is due, and
 * taking the gift completes it. The steps are kept with the player's state, so a model made anew
 * from the same data goes on where the former one stopped.
 */
#include "Game/Achievements/MakeAchievement.h"
#include "Game/Events/MoveEvents.h"
#include "Game/OutOfMoves/DesperateBuyFtueModel.h"
#include "Game/Player/KilledGame.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Rewards/Strategies/CurrencyRewards.h"

#include "Engine/Rewards/RewardsFixture.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {
namespace {

using FreeMoves = DesperateBuyFtueModel;
using Step = FreeMoves::Step;

struct FreeMovesTest : KilledGameTest {
    void Ignore(int32_t offers) { Get<DesperateBuyStats>().SetLifetimeDBIgnores(offers); }
    // Runs out of moves in the level, so that the offer of more moves appears.
    void SeeOffer(int32_t level, bool takesMoves) {
        Load(level);
        RunOut(takesMoves);
    }
    // Sends the events in the order of a level that runs out: about to lose, offer displayed and,
    // if wanted, moves taken. The level stays undecided until LoseAtLast or WinAtLast.
    static void RunOut(bool takesMoves) {
        Norvex::Services::Event()->Dispatch<MatchGame::LevelPreLoseEvent>();
        Norvex::Services::Event()->Dispatch<DesperateBuyPopupDisplayed>();
        if (takesMoves)
            Norvex::Services::Event()->Dispatch<DesperateBuyMovesPurchased>();
    }
    void LoseAtLast() { Norvex::Services::Event()->Dispatch<MatchGame::LevelLoseEvent>(); }
    void WinAtLast() { Norvex::Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>(); }
    // Announces the gift as granted, with the model's own source, but pays nothing. The model must
    // have a reward, as it is dereferenced.
    static void TakeGift(FreeMoves &moves) {
        Norvex::RewardGrantedEvent granted;
        granted.Reward = std::make_shared<Norvex::RewardModel>(*moves.Reward());
        granted.Source = moves.RewardSource();
        Norvex::Services::Event()->Dispatch(granted);
    }
};

TEST_F(FreeMovesTest, AreForWhoClosesTheOfferAgainAndAgain) {
    const struct {
        int32_t level, ignored;
        // Both level limits are inclusive: 12 and 20 pass, 11 and 21 don't. The data sets no
        // number of ignored offers, and 10 is enough where 9 is not. A purchase rules the moves
        // out whatever the count.
        bool hasBought, areFree;
    } cases[] = {{11, 50, false, false}, {12, 10, false, true}, {12, 9, false, false},
                 {12, 10, true, false},  {20, 10, false, true}, {21, 10, false, false}};
    const auto moves = MakeAchievement<FreeMoves>(R"({"minLevel": 12, "maxLevel": 20})");
    for (const auto &[level, ignored, hasBought, areFree] : cases) {
        State().Set("unlockedLevel", level);
        Ignore(ignored);
        Get<DesperateBuyStats>().SetHasPurchasedDB(hasBought);
        EXPECT_EQ(moves->FreeMovesAvailable(), areFree) << level << " " << ignored << hasBought;
    }
}

TEST_F(FreeMovesTest, AreOfferedUntilTheyBringAWinAndThenAGift) {
    const std::string data = R"({"minLevel": 1, "minLifetimeDBIgnores": 5, "reward": {"key": "Coins", "quantity": 1}})";
    const auto moves = MakeAchievement<FreeMoves>(data);
    Ignore(5);
    SeeOffer(1, true);
    EXPECT_EQ(moves->CurrentStep(), Step::FREE_MOVES_ACCEPTED);
    EXPECT_TRUE(moves->FreeMovesAvailable()) << "They are being given";
    for (int32_t more = 0; more < 2; ++more) {
        // The level is still the same one, in which the free moves have been used.
        RunOut(true);
        EXPECT_FALSE(moves->FreeMovesAvailable()) << "Further ones have their price";
    }
    // The loss makes the accepted moves void, so the next level offers them again instead of a
    // gift.
    LoseAtLast();
    Load(1);
    EXPECT_EQ(moves->CurrentStep(), Step::FREE_MOVES_SHOWN);
    EXPECT_TRUE(moves->FreeMovesAvailable());
    SeeOffer(1, true);
    WinAtLast();
    EXPECT_FALSE(moves->FreeMovesAvailable());
    ASSERT_TRUE(moves->RewardAvailable());
    TakeGift(*moves);
    EXPECT_FALSE(moves->RewardAvailable() || moves->FreeMovesAvailable());
    EXPECT_EQ(moves->CurrentStep(), Step::COMPLETE);

    const auto without = MakeAchievement<FreeMoves>(R"({"minLevel": 1})", "without a gift");
    // With no reward in the data there is nothing to hand out, so the step goes straight on to
    // COMPLETE.
    without->DebugUpdateCurrentStep(Step::REWARD_AVAILABLE);
    EXPECT_FALSE(without->RewardAvailable());
    EXPECT_EQ(without->CurrentStep(), Step::COMPLETE);
}

TEST_F(FreeMovesTest, TheirGiftComesOnceThoughTheGameIsKilled) {
    const std::string data = R"({"reward": {"key": "Purse", "quantity": 5}})";
    MakeAchievement<FreeMoves>(data)->SetCurrentStep(Step::REWARD_AVAILABLE);
    // The block may run more than once, so it builds its model afresh and grants only while the
    // gift is still due. That check is what keeps the payment at 5.
    ExpectOnePayment(5, [&] {
        Norvex::TestRewards().Add<CoinsReward>("Purse");
        const auto moves = MakeAchievement<FreeMoves>(data);
        if (moves->RewardAvailable())
            moves->GrantReward(*moves->Reward());
    });
}

TEST_F(FreeMovesTest, MayComeAgainAfterATimeOrAfterRounds) {
    const std::string data = R"({"minLevel": 1, "minLifetimeDBIgnores": 5, "allowReset": true, "cooldownRound": 2,
        "reward": {"key": "Coins", "quantity": 1}, "subsequentReward": {"key": "Coins", "quantity": 2}})";
    const auto moves = MakeAchievement<FreeMoves>(data);
    Ignore(7);
    // The order of the passes matters: the first gift is the reward of 1 and the later one the
    // subsequentReward of 2.
    for (const bool byRounds : {true, false}) {
        moves->SetCurrentStep(Step::REWARD_AVAILABLE);
        EXPECT_EQ(moves->Reward()->Quantity, byRounds ? 1 : 2);
        TakeGift(*moves);
        EXPECT_EQ(moves->CurrentStep(), Step::COMPLETE);
        if (byRounds) {
            SeeOffer(1, false);
            LoseAtLast();
            // This repeated loss has no offer before it and adds no round. The pause of two rounds
            // is therefore still on, and ends with the win.
            LoseAtLast();
            EXPECT_EQ(moves->CurrentStep(), Step::COMPLETE) << "Only a lost level with an offer is a round";
            WinAtLast();
        } else {
            clock.Advance(TimeSpan::FromDays(1));
            // The time is remembered between calls, so it has to be cleared before the advanced
            // clock is seen.
            Norvex::TimeFormat::ClearNow();
        }
        EXPECT_EQ(moves->CurrentStep(), Step::NONE);
        // Seven ignored offers exceed the 5 required, but those before the gift no longer count.
        // Five more are needed, which makes 12.
        EXPECT_FALSE(moves->FreeMovesAvailable());
    }
    Ignore(12);
    EXPECT_TRUE(moves->FreeMovesAvailable());
    moves->SetCurrentStep(Step::COMPLETE);
    EXPECT_EQ(moves->CurrentStep(), Step::COMPLETE) << "A pause is no shorter for the one before it";
}

}
}
