/*
 * Tests the player's hearts, coins and boosters: refilling, caps, offers, payments, timeboxes and
 * what a change reports. WalletTest gives short access to the hearts and their settings and can
 * restart the game at a chosen time. Settings and services are swapped while the game runs, and
 * later calls are expected to follow them. Several tests subscribe to events first and compare the
 * collected texts at the end, so the order of calls is part of the expected result.
 */
#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/Boosters/ISuggestedBoosterManager.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Leagues/ILeagueFeatureModifiers.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/Wallet/TimedModifier.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/Powers/CurrencySupplies.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;
using testing::ElementsAre;

struct WalletTest : PlayerTest {
    WalletTest() { Step(2); }

    Tarrowby::Hearts &Hearts() { return Get<WendalInventory>().hearts; }
    std::optional<SmallFeatureConfig::HeartConfig> &Settings() {
        return Services::Config()->Get<SmallFeatureConfig>()->heartConfig;
    }
    void SetHearts(int32_t quantity, int32_t secondsSinceAward) {
        Hearts().SetQuantity(quantity);
        Hearts().SetLastTimeHeartAwarded(Now() - secondsSinceAward);
    }
    // Moves the clock while no game runs, so that the next start has to work out the whole absence
    // at once.
    void StartAt(int64_t time) {
        Step();
        End();
        clock.SetUtcNow(Norvex::DateTimeUtil::GetDateTimeOf(time));
        Start();
    }
    static int64_t Now() { return Norvex::DateTimeUtil::GetUnixTime(); }
};

TEST_F(WalletTest, HeartsComeBackWhileTheGameIsClosedAndOnlyOnce) {
    // The wait for a heart counts from this first loss; the three later ones don't restart it. At
    // 4000 seconds two waits of 1800 are over, so 1 becomes 3.
    const int64_t firstMove = Now();
    for (int lost = 0; lost < 4; ++lost) {
        Hearts().Consume(1);
        StepSeconds(150);
    }
    EXPECT_EQ(Hearts().Quantity(), 1);
    StartAt(firstMove + 4000);
    EXPECT_EQ(Hearts().Quantity(), 3);
    StartAt(firstMove + 4060);
    EXPECT_EQ(Hearts().Quantity(), 3);
    // The last award is dated to the start at 4000, so 60 seconds later 1740 remain, and the
    // second missing heart adds 1800 to make 3540.
    EXPECT_EQ(Hearts().SecondsUntilNextHeart(), 1740);
    EXPECT_EQ(Hearts().SecondsUntilFullHearts(), 3540);

    StepSeconds(1739);
    EXPECT_EQ(Hearts().Quantity(), 3);
    StepSeconds(1.1);
    EXPECT_EQ(Hearts().Quantity(), 4);
    // A start before the last award gives no heart and begins a full wait of 1800.
    StartAt(firstMove);
    EXPECT_EQ(Hearts().Quantity(), 4) << "the clock was set back";
    EXPECT_EQ(Hearts().SecondsUntilNextHeart(), 1800);
    // More than 55 waits fit in this time, but the refill stops at 5, and -1 says that nothing is
    // missing.
    StartAt(firstMove + 100'000);
    EXPECT_EQ(Hearts().Quantity(), 5);
    EXPECT_EQ(Hearts().SecondsUntilFullHearts(), -1);

    SetHearts(1, 0);
    // The computer sleeps.
    clock.Advance(TimeSpan::FromMinutes(61));
    // 61 minutes are 3660 seconds, two waits of 1800, and here the running game has to notice
    // them.
    StepSeconds(1.1);
    EXPECT_EQ(Hearts().Quantity(), 3);
}

TEST_F(WalletTest, HeartsStayWithinTheirCaps) {
    Settings()->maxHearts = 10;
    std::vector<std::string> changes;
    Services::Event()->AddEventHandler<HeartsChangedEvent>(
        [&](HeartsChangedEvent &event) { changes.push_back(Format("{0}>{1}", event.previous, event.current)); });
    // From 5 the first 3 gives 8 and the second stops at the cap of 10. Amounts of 0 or less add
    // nothing, and INT32_MAX on top of 10 must not overflow. A call that changes nothing sends no
    // event.
    for (const int32_t amount : {3, 3, -1, 0, INT32_MAX, 2})
        Hearts().Add(amount);
    // Consume takes a negative amount by its size, so -2 takes 2. INT32_MIN has no positive
    // int32_t counterpart and still has to end at 0.
    for (const int32_t amount : {-2, 0, INT32_MIN, 1})
        Hearts().Consume(amount);
    EXPECT_THAT(changes, ElementsAre("5>8", "8>10", "10>8", "8>0"));
    EXPECT_EQ(Hearts().Quantity(), 0);
}

TEST_F(WalletTest, HeartsAreOfferedUpToACap) {
    struct Case {
        bool pastSoftCap;
        int32_t balance, offer;
        bool isValid;
    };
    // Without pastSoftCap an offer may fill up to 5, as 2 + 3 does. With it 7 + 3 and 5 + 5 may
    // reach 10, but 2 + 5 is refused although 7 is below 10.
    for (const Case &row : {Case{false, 2, 3, true},
                            {true, 2, 5, false},
                            {false, 7, 3, false},
                            {true, 7, 3, true},
                            {true, 7, 5, false},
                            {true, 5, 5, true}}) {
        Settings() = {1800, 10, 5, row.pastSoftCap};
        Hearts().SetQuantity(row.balance);
        EXPECT_EQ(Hearts().ValidPurchaseOffer(row.offer), row.isValid) << row.balance << " and " << row.offer;
    }
    // The last row was valid, so the running timebox alone makes the same offer invalid.
    ServiceRef<Norvex::ITimeboxService>()->AddEvent({"UnlimitedLives", 60});
    EXPECT_FALSE(Hearts().ValidPurchaseOffer(5));
}

TEST_F(WalletTest, HeartsFollowTheirSettingsAndTheLeague) {
    const auto rules = [&] {
        return std::tuple(Hearts().SecondsPerHeart(), Hearts().MaxRegen(), Hearts().MaxHearts());
    };
    Settings().reset();
    EXPECT_EQ(rules(), std::tuple(1800, 5, INT32_MAX));
    Settings() = SmallFeatureConfig::HeartConfig();
    SetHearts(0, 4000);
    Hearts().Replenish();
    EXPECT_EQ(Hearts().Quantity(), 0);

    struct Faster : ILeagueTierHeartsFeatureModifier {
        int32_t Apply(int32_t seconds) const override { return seconds / 2; }
    };
    struct More : ILeagueTierMaxHeartsFeatureModifier {
        int32_t Apply(int32_t bonus) const override { return bonus + 2; }
    };
    Services::Container().BindInstance<ILeagueTierHeartsFeatureModifier>(std::make_shared<Faster>());
    Services::Container().BindInstance<ILeagueTierMaxHeartsFeatureModifier>(std::make_shared<More>());
    Settings() = {1800, 10, 5};
    // 1800 / 2 = 900 seconds, a refill up to 5 + 2 = 7 and a cap of 10 + 2 = 12.
    EXPECT_EQ(rules(), std::tuple(900, 7, 12));
    // Hearts refill only up to what the player can hold, 4 and the league's 2, though the settings allow 9.
    Settings() = {1800, 4, 9};
    EXPECT_EQ(rules(), std::tuple(900, 6, 6));
}

TEST_F(WalletTest, ARefusedPaymentIsNeitherAnnouncedNorReported) {
    struct CrossPlay : ICrossPlayManager {
        void SendLife() override {}
        void TransitionToRainbowRun() override {}
        void UseCoins(int32_t amount) override { spent += amount; }
        void ChangeAirships() override {}
        int32_t spent = 0;
    };
    const auto crossPlay = std::make_shared<CrossPlay>();
    Coins &coins = Get<WendalInventory>().coins;
    coins.SetQuantity(100);
    Services::Container().BindInstance<ICrossPlayManager>(crossPlay);
    std::vector<std::string> changes;
    Services::Event()->AddEventHandler<CoinBalanceChanged>([&](CoinBalanceChanged &event) {
        changes.push_back(Format("{0}>{1}", event.PreviousBalance, event.CurrentBalance));
    });
    // 500 is more than the 100 at hand: nothing is taken, announced or reported to the cross play.
    // Adding 0 is still announced, as 70>70, unlike with hearts.
    coins.Consume(500);
    coins.Consume(30);
    coins.Add(0);
    EXPECT_THAT(changes, ElementsAre("100>70", "70>70"));
    EXPECT_EQ(crossPlay->spent, 30);
    EXPECT_EQ(Get<Inventory>().DebugSnapshot().at("Coins"), 70);
}

TEST_F(WalletTest, ATimeboxMakesItsBoosterFreeAndTicks) {
    IBooster &bomb = Booster("BombBreakerBooster"), &moves = Booster("PlusThreeMovesBooster");
    int32_t notices = 0;
    moves.AddListener([&](Norvex::Observable &) { ++notices; });
    const ServiceRef<Norvex::ITimeboxService> timeboxes;
    timeboxes->AddEvent({"UnlimitedBomb", 90});
    EXPECT_TRUE(bomb.IsTimeModifierActive());
    EXPECT_EQ(bomb.Quantity(), 3);
    EXPECT_EQ(moves.Quantity(), 0);

    timeboxes->AddEvent({"UnlimitedPlus3Moves", 2});
    timeboxes->AddEvent({"UnlimitedPlus3Moves", 3, {{"history", "chest"}}});
    // The two timeboxes of 2 and 3 seconds add up to 5. While they run the stock of 0 reads 1, and
    // consuming leaves it so.
    moves.Consume(1);
    EXPECT_EQ(moves.Quantity(), 1);
    EXPECT_EQ(moves.TimedModifierActivationHistory(), "chest");
    notices = 0;
    Step(10, TimeSpan::FromSeconds(1));
    EXPECT_EQ(notices, 5) << "four seconds and the end";
    EXPECT_EQ(moves.Quantity(), 0);

    Restart();
    const IBooster &sameBomb = Booster("BombBreakerBooster");
    // Ten of the 90 seconds have passed, and the timebox goes on after the restart.
    EXPECT_EQ(sameBomb.ModifierTimeLeft(), 80);

    // A level still has what ends while it is loaded and explained.
    Services::Event()->Dispatch<LoadLevel>();
    Step(10, TimeSpan::FromSeconds(9));
    EXPECT_FALSE(sameBomb.IsTimeModifierActive());
    EXPECT_TRUE(DefaultTimedModifier::CountsForNewLevel(sameBomb));
    // Loading a level notes anew what is running. By now the 90 seconds stepped have used up the
    // 80 that were left.
    Services::Event()->Dispatch<LoadLevel>();
    EXPECT_FALSE(DefaultTimedModifier::CountsForNewLevel(sameBomb));
}

TEST_F(WalletTest, EachUseOfABoosterIsReportedInItsWay) {
    struct Suggestions : ISuggestedBoosterManager {
        std::string GetSuggestedBooster(std::string_view, const Parameters &) override { return "BeeBooster"; }
        void ClearSuggestedBoosters() override {}
        const Counts &BoostersSuggested() const override { return none; }
        const Counts &BoostersUsed() const override { return none; }
        Counts none;
    };
    Services::Container().BindInstance<ISuggestedBoosterManager>(std::make_shared<Suggestions>());
    std::string told;
    const auto events = Services::Event();
    events->AddEventHandler<PreGameBoosterUseStartEvent>([&] { told += "suggested; "; });
    events->AddEventHandler<PowerUpEvent>([&](PowerUpEvent &event) {
        told += Format("used {0} {1}", event.ItemQuantity, event.LegacyItemID.value_or("-"));
    });
    events->AddEventHandler<TBRewardReceivedEvent>([&](TBRewardReceivedEvent &event) {
        told += Format("got {0} {1}/{2}/{3} from {4}", event.ItemQuantity, event.Prefix, event.ItemID,
                       event.LegacyItemID.value_or("-"), event.Source);
    });
    struct Case {
        const char *booster, *context;
        int32_t amount;
        bool timed, immediate;
        const char *told;
    };
    // The timed and the immediate uses tell what was got, the others what was used, except that a
    // plain postgame use tells nothing. The bee is the suggested booster, which is announced
    // before its use. The amount reported can differ from the one passed: 0 becomes 3 for the
    // timed booster, and 2 becomes 1 for OOMPlacementHandler.
    const Case cases[] = {
        {"PlusFiveMovesBooster", "pregame", 2, false, false, "used 2 pre_extra_moves"},
        {"SuperRainbowCakeBooster", "pregame", 1, false, false, "used 1 -"},
        {"BeeBooster", "pregame", 1, false, false, "suggested; used 1 generic_bee"},
        {"BeeBooster", "postgame", 1, false, false, ""},
        {"PlusThreeMovesBooster", "pregame", 0, true, false, "got 3 timed/kp_DbPlusXMovesBooster/- from pregame"},
        {"DbPlusXMovesBooster", "postgame", 7, false, true, "got 7 /kp_DbPlusXMovesBooster/- from Desperate Buys"},
        {"RainbowCakeBooster", "OOMPlacementHandler", 2, false, true, "got 1 /RainbowCakeBooster/rainbow from OOM"}};
    for (const Case &use : cases) {
        Booster(use.booster)
            .CreateTrackableBooster(use.context, use.amount, use.timed, false)
            .Use(false, use.immediate);
        EXPECT_EQ(std::exchange(told, {}), use.told) << use.booster;
    }
}

TEST_F(WalletTest, ABoostersSupplyIsItsStock) {
    const auto key = CreateAsset<Norvex::DataId>();
    key->SetName("RainbowCakeBooster");
    const auto definition = CreateAsset<BoosterSupplyDefinition>();
    // The key's name picks the booster whose stock the supply works on, and it is also the entry
    // point when a resupply opens the store.
    definition->currency = key.get();
    const auto supply = definition->CreateSupply();
    supply->Add(2);
    supply->Remove(6);
    supply->Remove(1);
    EXPECT_EQ(supply->Balance(), 4);
    EXPECT_EQ(Booster("RainbowCakeBooster").Quantity(), 4);

    std::string entryPoint;
    Services::Event()->AddEventHandler<RequestStoreOpen>(
        [&](RequestStoreOpen &event) { entryPoint = event.EntryPoint; });
    supply->RequestResupply();
    EXPECT_EQ(entryPoint, "RainbowCakeBooster");
}

}
}
