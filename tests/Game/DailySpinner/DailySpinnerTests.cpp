/*
 * Checks how far the wheel turns to a prize and how the two daily wheels hand out spins. The newer
 * wheel draws a prize, saves it and pays it only when it is granted, with a respin for an advert
 * in between. The older one has a free spin that returns with a timer, spins from the stock and a
 * limit for purchases. The fixtures share one base, which bypasses the clock and connection checks
 * and counts the consumed spins of either wheel.
 */
#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/DailySpinner/DailySpinnerManager.h"
#include "Game/DailySpinner/DailySpinnerV2Manager.h"
#include "Game/DailySpinner/WheelAngle.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Events/TaskEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Player/Records/DailyRecords.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The way is the difference of the angles, brought into 0 to 360, plus 360 for each extra turn.
// From 300 to 135 that is 195 + 720 = 915, and from 350 to 10 with one turn 20 + 360 = 380. Equal
// angles add only the extra turns.
TEST(WheelWay, TurnsForwardsToThePrizeAfterTheExtraTurns) {
    const struct {
        float from, to;
        int32_t extraTurns;
        float way;
    } cases[] = {{300, 135, 2, 915}, {90, 90, 2, 720}, {90, 45, 2, 1035}, {350, 10, 1, 380}, {0, 315, 0, 315}};
    for (const auto &turn : cases)
        EXPECT_EQ(WheelWay(turn.from, turn.to, turn.extraTurns), turn.way) << turn.from << " to " << turn.to;
}

class DailySpinnerTest : public OffersTest {
protected:
    DailySpinnerTest() {
        // With these checks on, the wheel would not be valid here, since there is no connection to
        // judge the clock by.
        Daily().BypassClockValidation = Daily().BypassConnectionValidation = true;
        Norvex::Services::Event()->AddEventHandler<DailySpinnerConsumeSpin>([this] { ++spins; });
    }
    static DailyRewardConfig &Daily() { return *Norvex::Services::Config()->Get<DailyRewardConfig>(); }
    int32_t spins = 0;
};

// --- The daily wheel ---

class DailySpinnerV2Test : public DailySpinnerTest {
protected:
    DailySpinnerV2Test() {
        Player().SetUnlockedLevel(17);
        // A weight of 0 is never drawn, so the boosters are the only possible prize and the tests
        // don't depend on chance.
        Configure<DailySpinnerV2Config>(R"({"unlockLevel": 17, "respinLimit": 1, "rewardPayoutTable": {"payouts": [
            {"key": "Coins", "quantity": 7, "weight": 0}, {"key": "SpoonBooster", "quantity": 2, "weight": 5}]}})");
    }
    Norvex::ServiceRef<DailySpinnerV2Manager> wheel;
    // Spin fills this with the prize it has drawn.
    DailySpinnerV2Manager::Reward reward;
};

TEST_F(DailySpinnerV2Test, APrizeWaitsUntilItIsKeptAndIsPaidOnce) {
    // Collects the number of the spin, its type and the quantity won, for example "1 free 2".
    std::vector<std::string> told;
    Norvex::Services::Event()->AddEventHandler<GenericTaskUpdateEvent>([&](GenericTaskUpdateEvent &event) {
        told.push_back(event.SubEventId + " " + event.data->at("spin_type") + " " + event.data->at("reward_qty"));
    });
    // Adverts end when the test says so, either watched to the end or not.
    ScriptedAds &adverts = Provide<IVideoAdService, ScriptedAds>();
    const int32_t spoons = Stock("SpoonBooster").Quantity(), coins = Stock("Coins").Quantity();
    EXPECT_TRUE(wheel->FreeSpinAvailable());
    EXPECT_EQ(wheel->Spin(true, reward), 0) << "what cannot be drawn is no wedge";
    EXPECT_EQ(reward->Key, "SpoonBooster");
    // The free spin starts a wait of a whole day. The prize is only saved so far, so the stock is
    // unchanged.
    EXPECT_EQ(wheel->SecondsUntilNextFreeSpin(), 86400);
    EXPECT_EQ(Stock("SpoonBooster").Quantity(), spoons);

    // The player may spin again once, for an advert. At first no advert is available.
    const auto ignore = [](bool, int32_t, const DailySpinnerV2Manager::Reward &) {};
    EXPECT_FALSE(wheel->TryRespin(ignore));
    adverts.available = {"EXS2"};
    EXPECT_TRUE(wheel->EligibleForRespin());
    EXPECT_TRUE(wheel->TryRespin(ignore));
    // An advert that wasn't watched to the end doesn't use up the respin, so the player may try
    // again. Only the one that ends with true brings a spin and reaches the limit of 1.
    adverts.End(false);
    EXPECT_FALSE(wheel->RespinLimitHit());
    EXPECT_TRUE(wheel->TryRespin(ignore));
    adverts.End(true);
    EXPECT_FALSE(wheel->EligibleForRespin());

    // Two spins have each drawn 2 boosters, but only 2 are paid: the prize of the respin took the
    // place of the saved one. Granting clears it, so a second call gives nothing.
    const auto source = wheel->GrantSavedReward(false);
    ASSERT_TRUE(source);
    EXPECT_TRUE(Norvex::ServiceRef<Norvex::IRewardFlowManager>()->HasRewards({source.get()}));
    EXPECT_EQ(Stock("SpoonBooster").Quantity(), spoons + 2);
    EXPECT_FALSE(wheel->GrantSavedReward(false));

    // A new spin costs coins, and allows another respin.
    wheel->Spin(false, reward);
    EXPECT_EQ(Stock("Coins").Quantity(), coins - 15);
    EXPECT_FALSE(wheel->RespinLimitHit());
    // The respin has the number of the free spin it belongs to, and the paid spin begins number 2.
    // The advert that was broken off shows up neither here nor among the three consumed spins.
    EXPECT_THAT(told, ElementsAre("1 free 2", "1 ad 2", "2 coin 2"));
    EXPECT_EQ(spins, 3);
}

TEST_F(DailySpinnerV2Test, OddSpinsKeepNobodyFromPlaying) {
    int32_t coinsNeeded = 0;
    // A spin costs 15, so 5 coins are missing.
    Stock("Coins").SetQuantity(10);
    EXPECT_FALSE(wheel->CanAffordSpin(coinsNeeded));
    EXPECT_EQ(coinsNeeded, 5);

    // Nothing can be drawn.
    Configure<DailySpinnerV2Config>(R"({"rewardPayoutTable": {"payouts": []}})");
    // -1 means that there is no wedge to stop at, but the player still gets a prize.
    EXPECT_EQ(wheel->Spin(true, reward), -1);
    EXPECT_EQ(reward->Key, "Coins") << "the default payout";

    // What was saved can't be read.
    wheel->State().SetSavedReward("{broken");
    // The saved text is left as it was and one error is logged, so nothing is lost or paid.
    EXPECT_FALSE(wheel->GrantSavedReward(false));
    EXPECT_EQ(wheel->State().SavedReward(), "{broken");
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(DailySpinnerV2Test, ItIsThereForWhoWasIntroducedAndHasAConnection) {
    Player().SetUnlockedLevel(17);
    wheel->SetFTUECompleted(false);
    EXPECT_TRUE(wheel->CanShowFTUE());
    EXPECT_FALSE(wheel->Enabled());
    wheel->SetFTUECompleted(true);
    EXPECT_FALSE(wheel->CanShowFTUE());
    // The wheel may need some frames before it is enabled. The limit of 60 keeps a failure from
    // running forever.
    for (int frame = 0; frame < 60 && !wheel->Enabled(); ++frame)
        Step();
    EXPECT_TRUE(wheel->Enabled());
    bool isClockIssue = false;
    Daily().BypassClockValidation = false;
    EXPECT_FALSE(wheel->IsValid(isClockIssue));
    EXPECT_FALSE(isClockIssue) << "without a connection nobody can judge the clock";
    EXPECT_FALSE(wheel->Enabled());
}

// If two wedges had the same prize, the older wheel would only ever stop at one of them.
TEST_F(DailySpinnerTest, EveryWedgeOfBothWheelsHasAPrizeOfItsOwn) {
    // No payout table is replaced in this test, so it looks at the ones the fixture has loaded.
    const Norvex::ServiceRef<DailySpinnerV2Manager> wheel;
    const Norvex::WeightedPayoutTable *older = Norvex::ServiceRef<IDailySpinnerManager>()->PayoutTable();
    ASSERT_TRUE(older);
    for (const auto &prizes : {wheel->PayoutTable().Payouts(), older->Payouts()}) {
        // The key and the quantity together make a prize, so two wedges with the same key in
        // different quantities are allowed.
        std::set<std::pair<std::string, int32_t>> different;
        for (const Norvex::WeightedRewardModel &prize : prizes) {
            // A prize without weight could never be drawn, though it would be counted among the
            // eight.
            EXPECT_GE(prize.weight, 1) << prize.Key;
            different.emplace(prize.Key, prize.Quantity);
        }
        EXPECT_EQ(prizes.size(), 8);
        EXPECT_EQ(different.size(), 8);
    }
}

// --- The older wheel ---

class OlderDailySpinnerTest : public DailySpinnerTest {
protected:
    OlderDailySpinnerTest() {
        Configure<DailySpinnerConfig>(R"({"enabled": true, "cooldownTime": 86400, "maxNumPurchases": 3,
            "payoutTableId": "DailySpinnerPayoutTable"})");
        Player().Tutorials().MarkCompleted("dailySpinner");
    }
    // A spin must have started the timer before this is called, since the event of the timer is
    // used directly.
    static int64_t SecondsLeft() {
        return Norvex::ServiceRef<Norvex::ITimeboxService>()
                   ->GetEvent(TimeboxEventType::DAILY_SPINNER_COOLDOWN)
                   ->EndTime() -
               Norvex::DateTimeUtil::GetUnixTime();
    }
    Norvex::ServiceRef<IDailySpinnerManager> wheel;
};

TEST_F(OlderDailySpinnerTest, TheFreeSpinComesBackWithTheTimerAndOthersAreUsedUp) {
    EXPECT_TRUE(wheel->CanSpin());
    EXPECT_EQ(wheel->DailySpins(), 1);
    wheel->ConsumeSpin();
    EXPECT_EQ(SecondsLeft(), 86400);
    EXPECT_FALSE(wheel->CanSpin());

    // A spin from the stock can be used while the timer is still running.
    Stock("DailySpins").Add(1);
    wheel->SetExtraSpinsPurchased(2);
    EXPECT_TRUE(wheel->CanSpin());
    wheel->ConsumeSpin();
    EXPECT_EQ(wheel->DailySpins(), 0);
    EXPECT_EQ(wheel->ExtraSpinsPurchased(), 2);
    // Without spins left, a spin only restarts the timer. The purchased spins are counted until the timer ends.
    wheel->ConsumeSpin();
    EXPECT_EQ(wheel->ExtraSpinsPurchased(), 2);
    EXPECT_EQ(spins, 3);
    // The end of the timer gives back the free spin and sets the count of purchases to 0.
    Norvex::ServiceRef<Norvex::ITimeboxService>()->RemoveEvent(TimeboxEventType::DAILY_SPINNER_COOLDOWN);
    EXPECT_EQ(wheel->ExtraSpinsPurchased(), 0);
    EXPECT_TRUE(wheel->CanSpin());

    // The timer never runs past the daily reset.
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    // Puts the reset one hour from now, as seconds of the day. The remainder covers the last hour:
    // at 23:30 it is (84600 + 3600) % 86400 = 1800, which is 00:30 of the next day. The wait is
    // then 3600 seconds and not a full day.
    Configure<DailySpinnerConfig>(Format(R"({{"dailyCooldownResetOffsetSec": {0}}})", (now + 3600) % 86400));
    wheel->ConsumeSpin();
    EXPECT_EQ(SecondsLeft(), 3600);
}

TEST_F(OlderDailySpinnerTest, FurtherSpinsCostWhatTheListSays) {
    Configure<DailySpinnerConfig>(R"({"storeItemIds": []})");
    EXPECT_FALSE(wheel->StoreItem());
    EXPECT_FALSE(wheel->CanBuyExtraSpin());
    // The number of purchases chooses the entry. With none, the unknown first id gives no item, so
    // nothing can be bought. With two, the list of two ids still gives its last one.
    Configure<DailySpinnerConfig>(R"({"storeItemIds": ["unknown", "item_daily_spin_15"]})");
    EXPECT_FALSE(wheel->StoreItem());
    wheel->SetExtraSpinsPurchased(2);
    EXPECT_TRUE(wheel->CanBuyExtraSpin());
    EXPECT_EQ(Require(wheel->StoreItem().get(), "item").Cost, 50);
    // Three purchases reach the maxNumPurchases of the fixture.
    wheel->SetExtraSpinsPurchased(3);
    EXPECT_FALSE(wheel->CanBuyExtraSpin());
}

TEST_F(OlderDailySpinnerTest, WhatReplacesAPrizeIsPaidAndThePrizeIsShown) {
    IDailySpinnerManager::FallbackMap replaced;
    // Every prize of the table is replaced by the same 4 boosters, so the stock grows by 4
    // whichever is drawn.
    for (const Norvex::WeightedRewardModel &prize : wheel->PayoutTable()->Payouts())
        replaced[prize.Key] = std::make_shared<Norvex::RewardModel>("SpoonBooster", 4);
    const int32_t spoons = Stock("SpoonBooster").Quantity();
    EXPECT_TRUE(wheel->GrantReward(replaced));
    EXPECT_EQ(Stock("SpoonBooster").Quantity(), spoons + 4);
    // Without a table there is nothing to draw, so the grant fails and logs one error.
    Configure<DailySpinnerConfig>(R"({"payoutTableId": "unknown"})");
    EXPECT_FALSE(wheel->GrantReward({}));
    EXPECT_EQ(TakeErrors().size(), 1);
}

}
}
