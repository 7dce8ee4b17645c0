/*
 * Notes a debt of 30 coins for an event, kills the game before and after paying, and checks that
 * the coins arrive exactly once.
 */
#include "Game/Player/KilledGame.h"

#include "Engine/Rewards/RewardsFixture.h"

#include "Game/EventKit/Gem/OwedPrizes.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// The using line keeps the base's other Apply overloads visible, which the override would
// otherwise hide.
struct CoinReward final : RewardStrategy {
    using RewardStrategy::Apply;
    void Apply(int32_t count, IRewardSource *, RewardModels &) override {
        ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency("Coins")->Add(count);
    }
};

// Pay creates a new reward service each time, as after a start of the game.
struct OwedPrizesTest : KilledGameTest {
    static void Pay() {
        TestRewards rewards;
        rewards.Add<CoinReward>("Coins");
        OwedPrizes::Pay("bingo");
    }
};

TEST_F(OwedPrizesTest, ADebtOutlastsTheEndOfTheGameAndIsPaidOnce) {
    const SteppedTime time(clock.UtcNow());
    Restart();
    const int32_t before = Balance();
    EXPECT_TRUE(OwedPrizes::Note("bingo", {{"Bingo", {{"Coins", 30}}}}));
    Kill();
    EXPECT_EQ(OwedPrizes::Events().size(), 1);
    Pay();
    Kill();
    EXPECT_EQ(Balance(), before + 30);
    EXPECT_TRUE(OwedPrizes::Events().empty());
    // Note accepts the same debt after it was paid, but Pay adds nothing more, so the balance
    // stays at 30 above the start.
    EXPECT_TRUE(OwedPrizes::Note("bingo", {{"Bingo", {{"Coins", 30}}}}));
    Pay();
    EXPECT_EQ(Balance(), before + 30);
}

}
}
