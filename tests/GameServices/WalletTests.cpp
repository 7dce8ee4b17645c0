/*
 * Checks how a wallet spends and adds units and how it reads balances from the client's state.
 * StateClient holds that state as plain JSON and counts the calls of Update, so a test can compare
 * what the wallet wrote and how often it asked for an update. Currencies that the state lacks come
 * from the defaults given to the wallet.
 */
#include "Foundation/Json.h"
#include "GameServices/APIError.h"
#include "GameServices/Client.h"
#include "GameServices/currency/Wallet.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace gs::currency {

namespace {

struct StateClient : Client {
    Dictionary Config() const override { return nullptr; }
    Dictionary State() const override { return state; }
    void Update() override { ++updates; }
    currency::Wallet &Wallet() override { throw NotImplementedError("Wallet"); }
    persist::Persistence &Persistence() override { throw NotImplementedError("Persistence"); }
    void SetIdentifier(std::string_view, const Value &) override {}
    // The new state has to be in place before the event is raised, since listeners read it through
    // State().
    void ReplaceState(std::string_view json) {
        state = Json::Parse(json).AsDictionary();
        RaiseStateChange();
    }

    Dictionary state =
        Json::Parse(R"({"wallet": {"jam": {"legacy": 5, "hard": 20, "soft": 10, "m": true}}})").AsDictionary();
    int updates = 0;
};

std::vector<int32_t> BalancesOf(const Currency &currency) {
    return {currency.Balance("legacy"), currency.Balance("hard"), currency.Balance("soft")};
}

}

TEST(WalletTest, TakesUnitsInOrderAndKeepsThemInTheState) {
    StateClient client;
    StateWallet wallet(client, {{"jam", Dictionary{{"soft", 99}}}, {"tea", Dictionary{{"soft", 2}}}});
    Currency &jam = wallet.GetCurrency("jam");
    // Legacy units go first, then hard ones: 12 takes all 5 legacy and 7 of the 20 hard units,
    // which leaves 0, 13 and 10.
    EXPECT_TRUE(jam.Consume(12));
    EXPECT_THAT(BalancesOf(jam), testing::ElementsAre(0, 13, 10));
    // Only 23 units are left, so 24 is refused as a whole and nothing is taken. Neither refusal
    // calls Update.
    EXPECT_FALSE(jam.Consume(24));
    EXPECT_FALSE(jam.Consume(-1));
    EXPECT_EQ(client.updates, 1);
    jam.Add(4, "soft");
    EXPECT_EQ(Json::Stringify(client.state),
              R"({"wallet":{"jam":{"m":true,"d":null,"legacy":0,"hard":13,"soft":14}}})");

    for (const auto &[amount, source] : {std::pair(0, "soft"), {5, "legacy"}, {5, "found"}})
        EXPECT_THROW(jam.Add(amount, source), APIError) << source;
    EXPECT_EQ(jam.Balance(), 27);

    // Tea is missing in the state and gets its default of 2, while jam ignored its default of 99.
    EXPECT_EQ(wallet.GetCurrency("tea").Balance(), 2);
    EXPECT_EQ(wallet.GetCurrency("coins").Balance(), 0);
    EXPECT_THROW(wallet.GetCurrency("rum"), MissingKeyError);
}

TEST(WalletTest, FollowsTheStateWhenItIsReplaced) {
    StateClient client;
    StateWallet wallet(client, {{"tea", Dictionary{{"soft", 2}}}});
    client.ReplaceState(R"({"wallet": {"jam": {"soft": 1, "hard": "x"}}})");
    // A balance that is not a number, here the hard one, counts as zero.
    EXPECT_EQ(wallet.GetCurrency("jam").Balance(), 1);
    EXPECT_EQ(wallet.GetCurrency("tea").Balance(), 2);
}

}
