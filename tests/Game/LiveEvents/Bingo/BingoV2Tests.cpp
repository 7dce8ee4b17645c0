/*
 * Tests the bingo card by itself and then the model that plays it as an event. Spin takes numbers
 * from a sequence, marks those on the card and fills the wild meter with the misses; finished
 * lines become points and points become coins. Tests that write the model's state data call
 * Refresh afterwards so that the model takes it up. A full card completes the event and raises the
 * tier of the next one.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/EventKit/Coordinators/LevelResultProgressCoordinators.h"
#include "Game/LiveEvents/Bingo/BingoV2GemModel.h"
#include "Game/LiveEvents/Bingo/BingoV2Tracking.h"
#include "Game/Player/PersistentTiersManager.h"
#include "Game/Player/Stats.h"

#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using Card = BingoV2Card;
using Line = Card::BingoType;
using MarkResult = Card::MarkResult;

// The same seed gives the same card, so a failure can be repeated.
Card CardOf(int32_t seed, int32_t maxNumber = 75) {
    Card card;
    Randomizer random(seed);
    card.Initialize(random, maxNumber);
    return card;
}

TEST(BingoV2CardTest, AMarkCompletesAllLinesThroughItsSpace) {
    Card card = CardOf(1);
    // The centre and the row with index 1 stay unmarked.
    for (int32_t row = 0; row < 5; ++row)
        for (int32_t col = 0; col < 5; ++col)
            if (row != 1 && !(row == 2 && col == 2))
                card.MarkNumber(row, col);
    // Rows 0, 3 and 4 are complete. Row 2 lacks its centre, and the columns lack their spaces in
    // row 1. Column 2 and both diagonals lack the centre as well, so they have two open.
    EXPECT_EQ(card.NumBingos(), 3);
    EXPECT_EQ(card.TryGetAlmostBingo(Line::Row, 2)->Number(), card.TryGetNumber(2, 2));
    EXPECT_FALSE(card.TryGetAlmostBingo(Line::Row, 1));
    EXPECT_EQ(card.TryGetAlmostBingo(Line::Column, 4)->Row(), 1);
    EXPECT_FALSE(card.TryGetAlmostBingo(Line::DiagonalTopLeft, 0)) << "two are open";

    const int32_t centre = *card.TryGetNumber(2, 2);
    // Marking by number returns the result together with the count of new lines, while marking by
    // row and column returns the bare result. The centre finishes row 2, the fourth line.
    EXPECT_EQ(card.MarkNumber(centre).NumBingosCompleted, 1);
    EXPECT_EQ(card.MarkNumber(centre).Result, MarkResult::Invalid);
    EXPECT_EQ(card.MarkNumber(76).Result, MarkResult::Miss);
    EXPECT_EQ(card.MarkNumber(1, 1), MarkResult::CompletedBingo);
    EXPECT_EQ(card.TryGetNumberData(1, 1)->CompletedBingos(),
              (std::vector<Card::Line>{{Line::Column, 1}, {Line::DiagonalTopLeft, 0}}));
    // Six lines are done by now. These three spaces finish columns 0, 2 and 3 and the other
    // diagonal, which makes ten; the last one adds column 4 and row 1. Five rows, five columns and
    // two diagonals are 12.
    for (const int32_t col : {0, 2, 3})
        card.MarkNumber(1, col);
    const Card::Marking last = card.MarkNumber(*card.TryGetNumber(1, 4));
    EXPECT_EQ(last.Result, MarkResult::CompletedBlackout);
    EXPECT_EQ(last.NumBingosCompleted, 2);
    EXPECT_EQ(card.NumBingos(), 12);
}

TEST(BingoV2CardTest, ItIsWrittenInCellsOfOneWidth) {
    Card card = CardOf(3);
    card.MarkNumber(0, 0);
    for (int32_t col = 0; col < 5; ++col)
        card.MarkNumber(4, col);
    // A marked space is an X, and an O once its line is complete. Each cell takes three
    // characters, like the letters above it.
    const std::string text = card.ToString();
    EXPECT_TRUE(text.starts_with("<mspace=0.75em>  B  I  N  G  O\n  X  ")) << text;
    EXPECT_TRUE(text.ends_with("\n  O  O  O  O  O  </mspace>")) << text;
}

struct BingoV2ModelTest : GemModelsTest {
    BingoV2ModelTest() {
        rewards.Add("Coins");
        rewards.Add("Cream");
        wins = CreateAsset<BonusLevelWinProgressCoordinator>();
        treats = CreateAsset<WeightedPayoutTable>();
        // With a single payout in the table nothing is left to chance: a treat is two Cream.
        treats->SetPayouts({WeightedRewardModel(RewardModel("Cream", 2), 1)});
        Add<BingoV2GemModel>(true, {wins.get(), treats.get()}).ManualRewarded = true;
    }
    BingoV2GemModel &Begin(std::string_view settings = "", std::string_view uuid = "u") {
        // The settings go straight in front of className, so a text that isn't empty must end with
        // a comma.
        Give(uuid, "Ready", std::string(settings) + "className: \"BingoV2GemModel\"");
        StartEvents();
        Step();
        return Model<BingoV2GemModel>(uuid);
    }
    // Spins with new balls until the card is full.
    static void Fill(BingoV2GemModel &bingo) {
        while (!bingo.Card().BlackoutCompleted()) {
            // A spin uses up the balls, so without new ones the loop would never reach a full
            // card.
            bingo.SetSpins(10);
            bingo.Spin();
        }
    }

    TestRewards rewards;
    Owned<BonusLevelWinProgressCoordinator> wins;
    Owned<WeightedPayoutTable> treats;
};

TEST_F(BingoV2ModelTest, TheTierMakesTheCardLargerAndWorthMore) {
    BingoV2GemModel &bingo = Begin("numBingoBallsBase: 50, wildMeterReqQuotient: 7, pointsPerBingoBase: 100, "
                                   "pointsPerBingoMultiplier: 32.25, maxSpins: 25, ");
    EXPECT_EQ(bingo.Spins(), 10) << "for the guide";
    EXPECT_EQ(bingo.MaxSpins(), 10);
    bingo.SetStateData("tier", 2);
    bingo.Refresh();
    EXPECT_EQ(bingo.MaxBoardNumber(), 115);
    EXPECT_EQ(bingo.WildMeterMax(), 12);
    // Two tiers add 2 * 32.25 to the base of 100, and 164.5 is rounded to 165. The 12 lines of a
    // full card give 1980 points; at 100 points a coin that pays 19, and the remaining 80 points
    // are dropped.
    EXPECT_EQ(bingo.RewardPointsPerBingo(), 165);
    Fill(bingo);
    EXPECT_EQ(bingo.CoinPayout(), 19);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 19");
}

TEST_F(BingoV2ModelTest, ASpaceThatWasChosenCostsNoBall) {
    BingoV2GemModel &bingo = Begin();
    // Finds a position in the sequence where, of the next 11 numbers, the fifth and three others are on the card.
    int32_t position = 0;
    const auto isOnCard = [&](int32_t i) {
        return bingo.Card().TryGetNumberData(bingo.SpinSequence()[size_t(position + i)]).has_value();
    };
    const auto fits = [&] {
        int32_t hits = 0;
        for (int32_t i = 0; i < 11; ++i)
            hits += isOnCard(i);
        return hits == 4 && isOnCard(4);
    };
    while (!fits())
        ++position;
    const auto chosen = *bingo.Card().TryGetNumberData(bingo.SpinSequence()[size_t(position + 4)]);
    // Chosen spaces are bits numbered row by row: row 2, column 3 is bit 2 * 5 + 3 = 13.
    bingo.SetStateData("wildSpacesChosen", uint64_t(1) << (chosen.Row() * 5 + chosen.Col()));
    bingo.SetStateData("spinSeqPos", position);
    bingo.SetWildMeter(8);
    bingo.SetSpins(12);
    bingo.Refresh();
    const int32_t remaining = bingo.MaxSpinsRemaining();

    // Ten balls cover 11 numbers, because the chosen one is passed over free of charge. Of the
    // ten, three hit and seven miss, which lifts the meter from 8 to 15. A charge takes 10, so
    // using it below leaves 5.
    EXPECT_EQ(bingo.Spin().size(), 10u);
    EXPECT_EQ(bingo.SpinSequencePosition(), position + 11);
    EXPECT_EQ(bingo.Spins(), 2);
    EXPECT_EQ(bingo.MaxSpinsRemaining(), remaining - 10);
    EXPECT_EQ(bingo.WildMeter(), 15);
    EXPECT_EQ(bingo.NumWildMeterCharges(), 1);
    const std::string before = bingo.Card().ToString();
    // The marks must survive being restored from the state data.
    bingo.Refresh();
    EXPECT_EQ(bingo.Card().ToString(), before);

    int32_t open = 0;
    while (bingo.Card().TryGetNumberData(0, open)->IsMarked())
        ++open;
    EXPECT_TRUE(bingo.ApplyWildMeter(0, open).IsHit());
    EXPECT_EQ(bingo.WildMeter(), 5);
    EXPECT_FALSE(bingo.WildMeterReady());
}

TEST_F(BingoV2ModelTest, ABlackoutPaysOnceAndRaisesTheNextCard) {
    BingoV2GemModel &bingo = Begin("pointsPerBingoBase: 1000, bonusRewardPercentChance: 100, ");
    // At a chance of 100 each of the ten balls brings a treat.
    bingo.Spin();
    EXPECT_EQ(rewards.TakeGranted(), "Cream: 2, Cream: 2, Cream: 2, Cream: 2, Cream: 2, Cream: 2, Cream: 2, Cream: 2, "
                                     "Cream: 2, Cream: 2");
    EXPECT_EQ(bingo.NumRandomRewardsEarned(), 10);
    // A slow server holds its answer back until Answer is called, so the completion that the full
    // card began is still under way and a second attempt is refused. The treats won meanwhile are
    // taken out, which leaves the coins alone for the check: 12 lines * 1000 points / 100 = 120.
    servers->isSlow = true;
    Fill(bingo);
    rewards.TakeGranted();
    EXPECT_EQ(bingo.CurrentState(), PlayerFacingStates::END);
    EXPECT_FALSE(bingo.TryCompleteEvent()) << "it is under way";
    EXPECT_EQ(Player().GetComponent<Stats>()->BingoV2BingosCompleted(), 12);
    Step();
    servers->Answer();
    Step();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 120");

    // Once the guide counts as shown, a new card no longer starts with ten balls.
    BingoV2GemModel::SetFTUEShown(true);
    Give("next", "Ready", "className: \"BingoV2GemModel\"");
    Fetch();
    Step();
    EXPECT_EQ(rewards.TakeGranted(), "");
    BingoV2GemModel &next = Model<BingoV2GemModel>("next");
    EXPECT_EQ(next.Tier(), 1);
    EXPECT_EQ(next.Spins(), 0);
    // The default passed here is true, so a false answer must come from a stored value.
    EXPECT_FALSE(
        Player().GetComponent<PersistentTiersManager>()->GetCustomData<bool>("bingoV2", "lastCardCompleted", true));
}

TEST_F(BingoV2ModelTest, WhatIsLeftAfterTheTimeMayBePlayed) {
    BingoV2GemModel &bingo = Begin("pointsPerBingoBase: 1000, ");
    bingo.GemUserEvent()->State = Kelvane::GemSdk::GemUserEventState::Completed;
    EXPECT_EQ(bingo.CurrentState(), PlayerFacingStates::END);
    EXPECT_TRUE(bingo.CanShowLastChanceSlider());
    // Five marks complete row 0, worth 1000 points or 10 coins, so there is something to claim.
    for (int32_t col = 0; col < 5; ++col)
        bingo.ApplyWildMeter(0, col);
    EXPECT_EQ(bingo.CurrentState(), PlayerFacingStates::CLAIM);
    EXPECT_TRUE(bingo.TryCompleteEvent());
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 10");
    EXPECT_FALSE(bingo.TryCompleteEvent());
}

}
}
