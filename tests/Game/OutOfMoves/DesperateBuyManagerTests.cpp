/*
 * Checks what the offer for a player out of moves contains, what it costs and what happens to the
 * moves bought. The manager combines the current tier with extra moves that depend on the attempt,
 * and picks the full or the sale price by the player's coins. Tier, sale flag and purchased moves
 * are kept in the manager between calls, so each test builds up its state in order.
 */
#include "Game/OutOfMoves/DesperateBuyManager.h"

#include "Game/Events/MoveEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"

#include "Engine/Rewards/IRewardService.h"
#include "Foundation/Format.h"

namespace Tarrowby {

namespace {

struct DesperateBuyManagerTest : OffersTest {
    DesperateBuyManagerTest() {
        // Attempt 3 starts an offer of 3 extra moves, and the quantity of 0 at attempt 6 ends it.
        Configure<DesperateBuyConfig>(R"({"SaleThreshold": 16,
            "Tiers": {
                "0": {"cost": 900, "rewards": [{"key": "BombBreakerBooster", "quantity": 2},
                                               {"key": "PlusFiveMovesBooster", "quantity": 1}]},
                "1": {"cost": 1000, "rewards": [{"key": "PlusTenMovesBooster", "quantity": 2}]}},
            "attemptOffers": {
                "a": {"attemptNumber": 3, "reward": {"key": "DbPlusXMovesBooster", "quantity": 3}},
                "b": {"attemptNumber": 6, "reward": {"key": "DbPlusXMovesBooster", "quantity": 0}}}})");
    }
    // Lists the rewards in the order given, so comparing the text checks their order too.
    static std::string Told(const IDesperateBuyManager::RewardData &data) {
        std::string text = Format("{0} to {1}:", data.BonusMovesBase, data.BonusMovesTotal);
        for (const Norvex::RewardModel &reward : data.Rewards)
            text += Format(" {0} {1}", reward.Quantity, reward.Key);
        return text;
    }

    static constexpr auto moves = DesperateBuyBoosterHelper::PlusMovesAmount;
    IDesperateBuyManager &offers = *Norvex::ServiceRef<IDesperateBuyManager>();
};

TEST_F(DesperateBuyManagerTest, MovesAreThrownInFromTheLatestAttemptThatHasAnOffer) {
    const std::string plain = "5 to 5: 2 BombBreakerBooster 1 PlusFiveMovesBooster",
                      raised = "5 to 8: 8 DbPlusXMovesBooster 2 BombBreakerBooster";
    // From attempt 3 on, 5 + 3 moves become one reward of 8 that replaces the booster and comes
    // first. At 6 and 9 the latest offer is the empty one, and the search does not fall back to
    // the earlier one.
    for (const auto &[attempts, told] : {std::pair{2, plain}, {3, raised}, {5, raised}, {6, plain}, {9, plain}})
        EXPECT_EQ(Told(offers.GetRewardData(attempts, moves)), told) << attempts;
    // Two boosters of ten moves and the 3 extra make 23.
    EXPECT_EQ(Told(offers.GetRewardData(1, 3, moves)), "20 to 23: 23 DbPlusXMovesBooster");
}

TEST_F(DesperateBuyManagerTest, ATierThatBringsNoMovesCountsAsMissing) {
    // No rewards, a reward without moves, and a moves booster without a quantity.
    for (const char *rewards : {"", R"({"key": "Coins", "quantity": 5})", R"({"key": "DbPlusXMovesBooster"})"}) {
        Configure<DesperateBuyConfig>(Format(R"({{"Tiers": {{"0": {{"cost": 900, "rewards": [{0}]}}}}}})", rewards));
        EXPECT_EQ(offers.CurrentTier(), nullptr) << rewards;
        EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("lacks the tier")));
    }
}

TEST_F(DesperateBuyManagerTest, TheMovesOfAVideoBecomeOneReward) {
    // 2 * 3 and 1 * 1 make 7 moves. The booster with quantity 0 leaves no entry in the counts, and
    // other rewards follow behind the moves.
    const auto data = offers.GetAdRewardData(
        {{"Coins", 5}, {"PlusThreeMovesBooster", 2}, {"PlusOneMoveBooster", 0}, {"DbPlusXMovesBooster", 1}});
    EXPECT_EQ(Told(data), "7 to 7: 7 DbPlusXMovesBooster 5 Coins");
    EXPECT_THAT(data.BonusMoveCounts, testing::ElementsAre(6, 1));
}

TEST_F(DesperateBuyManagerTest, OnlyTheFirstTierIsOnSaleUnlessTheSaleIsForced) {
    const auto cost = [&](int32_t tier, int32_t coins) { return offers.GetDisplayData(tier, 1, moves, coins).Cost; };
    // SaleThreshold is both the limit and the price: 15 coins are below it and get the sale, 16
    // are not.
    EXPECT_EQ(cost(0, 15), 16);
    EXPECT_EQ(cost(0, 16), 900);
    EXPECT_EQ(cost(1, 15), 1000);
    offers.SetCanShowSaleFlag(true);
    EXPECT_EQ(cost(1, 5000), 16);
}

TEST_F(DesperateBuyManagerTest, ThePriceThatWasAskedIsSplitOverTheRewards) {
    using Costs = std::map<std::string, int32_t>;
    // The boosters take 2 and the moves get the remainder, 900 - 2 = 898.
    EXPECT_EQ(offers.CurrentTierCosts(1), (Costs{{"BombBreakerBooster", 2}, {"PlusFiveMovesBooster", 898}}));
    DesperateBuyCoinsAtStart opened;
    // Fewer than 16 coins at the opening bring the sale price, so 16 - 2 = 14 is left for the
    // moves. That share stands under both moves keys, so adding up the map would count it twice.
    opened.Coins = 3;
    Norvex::Services::Event()->Dispatch(opened);
    EXPECT_EQ(offers.CurrentTierCosts(3),
              (Costs{{"BombBreakerBooster", 2}, {"PlusFiveMovesBooster", 14}, {"DbPlusXMovesBooster", 14}}));
}

TEST_F(DesperateBuyManagerTest, TheLastTierRepeatsUntilTheNextLevel) {
    offers.IncrementTier();
    // There are only tiers 0 and 1, so the second call changes nothing.
    offers.IncrementTier();
    offers.SetBundledMovesPurchased(4);
    EXPECT_EQ(offers.CurrentTierIndex(), 1);
    EXPECT_EQ(Told(offers.GetBundleMovesRewardData()), "4 to 4: 4 DbPlusXMovesBooster");
    // Starting a level clears both the tier and the purchased moves.
    Play();
    EXPECT_EQ(offers.CurrentTierIndex(), 0);
    EXPECT_EQ(Told(offers.GetBundleMovesRewardData()), "0 to 0:");
}

TEST_F(DesperateBuyManagerTest, BoughtMovesThatNothingWaitsForBecomeBoostersThatKeep) {
    const int64_t before = Stock("PlusFiveMovesBooster").Quantity();
    // While a bundle is awaited the 10 moves add no boosters; otherwise they become 10 / 5 = 2.
    // The awaited case comes first and leaves the stock as it was, so one starting count serves
    // both.
    for (const auto &[isAwaited, boosters] : {std::pair(true, 0), {false, 2}}) {
        offers.SetAwaitsBundle(isAwaited);
        Norvex::ServiceRef<Norvex::IRewardService>()->Apply(Norvex::RewardModel("DbPlusXMovesBooster", 10), nullptr);
        EXPECT_EQ(Stock("PlusFiveMovesBooster").Quantity(), before + boosters) << isAwaited;
    }
}

}

}
