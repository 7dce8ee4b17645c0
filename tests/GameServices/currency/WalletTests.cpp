/*
 * Checks what wallets hand out and keep: balances by source, over restarts, after changes from the
 * service, after a switch of player and with the coins of an older client. The tests go through
 * the client's API and start from a state in which jam has 5 legacy, 20 hard and 10 soft units.
 */
#include "GameServices/Client.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/data/Data.h"
#include "GameServices/store/Store.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"

using testing::ElementsAre;

namespace gs::currency {

namespace {

struct WalletTest : GSClientTest {
    WalletTest() { descriptor.Set("state0", Tree("{wallet: {jam: {legacy: 5, hard: 20, soft: 10, m: true}}}")); }

    static Currency &Get(std::string_view type) { return GS::Api().Wallet().GetCurrency(type); }
    static std::vector<int32_t> BalancesOf(std::string_view type) {
        return {Get(type).Balance("legacy"), Get(type).Balance("hard"), Get(type).Balance("soft")};
    }
};

}

TEST_F(WalletTest, EveryKindTakesUnitsInOrderAndKeepsThemOverARestart) {
    for (const auto &[wallet, version] : {std::pair("StateWallet", 2), {"StateWallet", 1}, {"PersistableWallet", 2}}) {
        SCOPED_TRACE(wallet + ToText(version));
        Use("gs.currency.Wallet", std::string("gs.currency.") + wallet);
        descriptor.Set("version", version);
        ASSERT_TRUE(Start());

        // Takes the 5 legacy units first and then 7 of the 20 hard ones, leaving 0, 13 and 10. The
        // next call asks for 24 when 23 are left, and must take nothing.
        EXPECT_TRUE(Get("jam").Consume(12));
        EXPECT_FALSE(Get("jam").Consume(24));
        EXPECT_FALSE(Get("jam").Consume(-1));
        Get("jam").Add(4, "soft");
        for (const auto &[amount, source] : {std::pair(0, "soft"), {5, "legacy"}, {5, "found"}})
            EXPECT_THROW(Get("jam").Add(amount, source), APIError) << source;
        EXPECT_FALSE(Get("coins").Migrate(0));
        EXPECT_TRUE(Get("coins").Migrate(100));
        EXPECT_TRUE(Get("coins").Consume(100));

        ASSERT_TRUE(Restart());
        EXPECT_THAT(BalancesOf("jam"), ElementsAre(0, 13, 14));
        // Migration happens once, even if the migrated 100 are spent. The attempt with 0 did not
        // count as one.
        EXPECT_FALSE(Get("coins").Migrate(50));
        EXPECT_THROW(Get("rum"), MissingKeyError);
        Service<store::Store>().Clear();
        GS::Reset();
    }
}

TEST_F(WalletTest, FollowsWhatTheBackendChangesInTheState) {
    Use("gs.currency.Wallet", "gs.currency.StateWallet");
    ASSERT_TRUE(Start());
    int refreshes = 0;
    GS::Api().OnWalletRefresh.Add([&] { ++refreshes; });
    GS::Api().Update();
    Wait(2);
    // The new jam has no legacy entry and its hard one is text, so both count as 0.
    backend.Steer<StandIns::PlayerStates>()->Change(backend.Player(), "wallet.jam", Tree("{soft: 1, hard: 'x'}"));
    GS::Api().Update();
    Wait(1);
    EXPECT_THAT(BalancesOf("jam"), ElementsAre(0, 0, 1));
    // The first Update brought no change and must not raise the event.
    EXPECT_EQ(refreshes, 1);
}

TEST_F(WalletTest, ACurrencyThatAnotherPlayerNeverHadBeginsAnewForHim) {
    Use("gs.currency.Wallet", "gs.currency.StateWallet");
    ASSERT_TRUE(Start());
    Get("jam").Add(100, "soft");
    Get("coins").Add(9, "soft");
    Wait(2);
    backend.Steer<StandIns::PlayerStates>()->StoreSocial("fb2", Tree("{wallet: {tea: {soft: 1}}}"));
    GS::Api().SetSocialId("fb2");
    Wait(2);
    // Back to the 10 soft units of state0 and not 110, as the other player's state knows just tea.
    EXPECT_THAT(BalancesOf("jam"), ElementsAre(5, 20, 10));
    EXPECT_THAT(BalancesOf("coins"), ElementsAre(0, 0, 0));
}

TEST_F(WalletTest, TakesOverTheCoinsOfAnOlderClientOnce) {
    // Init is called directly, so that the old record can be put into the store before the wallet
    // is first read.
    GS::Init(descriptor, [] {});
    Service<store::Store>().SetValue("gs.currency.CoinsCurrency", Tree("{v: 0, d: {cl: 3, cf: 7, cp: 2}}"));
    Wait(0.1);
    EXPECT_THAT(BalancesOf("coins"), ElementsAre(3, 2, 7));
    Get("coins").Consume(4);
    ASSERT_TRUE(Restart());
    // The 4 took 3 legacy and 1 of 2 hard units. Reading the old record again would give 3, 2 and
    // 7.
    EXPECT_THAT(BalancesOf("coins"), ElementsAre(0, 1, 7));
}

}
