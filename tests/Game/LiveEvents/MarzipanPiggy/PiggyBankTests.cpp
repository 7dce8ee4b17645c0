/*
 * Checks a bank that gathers coins as levels are won and can be bought once it holds enough of
 * them. The fixture binds a fake store and a fake till, then registers the quest model with its
 * offer generator and tracking; Begin starts the single quest from JSON. From there the tests
 * drive the bank with level results, the clock and payment events, and read coins, offer and state
 * back from the model.
 */
#include "Game/EventKit/Quests/QuestFixture.h"
#include "Game/Store/FakeStoreItems.h"
#include "Game/Store/FakeTill.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankQuestModel.h"
#include "Game/Player/Stats.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

// The piggy bank is offered for three days. On the third, the player is told that it is the last chance.
struct PiggyBankTest : QuestsTest {
    PiggyBankTest() {
        const auto store = std::make_shared<FakeStoreItems>();
        float price = 0.99f;
        // std::exchange hands out the old price and stores one that is a dollar higher, so the
        // products cost 0.99, 1.99, 2.99 and so on, in the order of the list.
        for (const std::string_view sku : PiggyBankOfferGenerator::PiggyBankSkus())
            store->Sell(std::string(sku), std::exchange(price, price + 1));
        Services::Container().BindInstance<Tarrowby::IStoreItemProvider>(store);
        Services::Container().BindInstance<Tarrowby::IPurchaseService>(till);
        Add<PiggyBankQuestModel>({}, {generator.get(), tracking.get()});
    }
    PiggyBankQuestModel &Begin() {
        // Times are in milliseconds after the start: 172800000 is two days, when the last chance
        // begins, and 259200000 is three days, when the offer expires. The completion value 0
        // never reaches its target 1, so this condition can't complete the quest, and a test that
        // sees it completed knows that a payment did it.
        StartQuests(
            R"({bank: {className: "PiggyBankQuestModel", unlock: {eval: "1 == 1"}, expiration: {eval: "ts >= expiresAt"},
            completion: {never: {eval: "0", target: 1}},
            vars: {startTime: {value: "0 + ts"}, lastChanceStartAt: {value: "ts + 172800000"},
                expiresAt: {value: "ts + 259200000"}},
            data: {firstAttemptMultiplier: 2, lastChancePopupCount: 1, lastChancePopupCooldown: 1000,
                coinsPerDollarCalculation: {priceMultiplier: 100, priceExponent: 1.1},
                valueMultiplierCalculation: {avgPurchasePrice: [{max: 1, daysSincePurchase: [{max: -1, mult: 5}]},
                    {max: -1, daysSincePurchase: [{max: 1, mult: 4}, {max: -1, mult: 2}]}]}}}})");
        return Bank();
    }
    PiggyBankQuestModel &Bank() { return Quest<PiggyBankQuestModel>("bank"); }
    // Announces a successful payment straight to the event service. Neither Purchase nor the till
    // takes part, so a test can pay for a product that the bank never asked for.
    static void Pay(const std::string &product) {
        PurchaseSuccessEvent event;
        const auto item = std::make_shared<StoreItem>();
        item->ProductId = product;
        event.storeItem = item;
        Services::Event()->Dispatch(event);
    }

    // These initialisers run before the body of the constructor, which already binds the till and
    // passes on both assets.
    const std::shared_ptr<FakeTill> till = std::make_shared<FakeTill>();
    const Owned<DataAsset> generator = CreateAsset<PiggyBankOfferGenerator>();
    const Owned<DataAsset> tracking = CreateAsset<PiggyBankQuestTracking>();
};

TEST_F(PiggyBankTest, TheOfferFollowsWhatThePlayerPaysUsually) {
    PiggyBankQuestModel &bank = Begin();
    bank.DebugGenerateFakeOffer(4.99f, 3);
    EXPECT_TRUE(bank.Sku().ends_with(".piggy9"));
    // With 280 coins for a win, the bank can be bought after six wins (1680) and is full after
    // eight (2240).
    EXPECT_EQ((std::vector{bank.MaxCoins(), bank.MinCoins(), bank.CoinsPerWinBase()}), (std::vector{2240, 1680, 280}));
    // Both discounts fit a price of 8.99: 1 - 8.99 / 12.99 is about 31 percent, and 1 - 8.99 /
    // 16.99 about 47 percent. More coins raise the price before the discount, and so the discount
    // too.
    for (const auto &[coins, price, percent] : {std::tuple(1680, 12.99f, 31), std::tuple(2240, 16.99f, 47)}) {
        bank.SetCurrentCoins(coins);
        EXPECT_FLOAT_EQ(bank.PreDiscountPrice(), price);
        EXPECT_EQ(bank.CurrentPriceDiscount(), percent);
    }
    const auto &generator = *bank.GetComponent<PiggyBankOfferGenerator>();
    // The first argument is the average price, the second the days since the purchase. A price of
    // 1 still belongs to the tier with max 1, whose only entry has no upper bound (-1) and gives 5
    // even after 9 days. A price of 2 falls into the open tier, where one day gives 4.
    EXPECT_EQ(generator.CalculateFullValueMultiplier(1, 9), 5) << "bounds belong to their tier";
    EXPECT_EQ(generator.CalculateFullValueMultiplier(2, 1), 4);
    EXPECT_FALSE(generator.GenerateOffer(900, 900)->SKU.empty()) << "both inputs have a cap";
}

TEST_F(PiggyBankTest, WinsFillItUntilTheLastChance) {
    PiggyBankQuestModel &bank = Begin();
    const int32_t perWin = bank.CoinsPerWinBase();
    ASSERT_GT(perWin, 0);
    std::vector<std::string> told;
    // Added after Begin, so the updates gathered here come from the levels played since then.
    Services::Event()->AddEventHandler<QuestUpdateEvent>(
        [&](QuestUpdateEvent &event) { told.push_back(event.Data["sub_action"]); });
    WinNewLevel();
    EXPECT_EQ(bank.CurrentCoins(), 2 * perWin) << "at the first attempt";
    // The loss comes first so that the next win is no first attempt and isn't doubled: 2 + 1 = 3
    // wins' worth of coins.
    Lose(ChooseNewLevel());
    WinNewLevel();
    EXPECT_EQ(bank.CurrentCoins(), 3 * perWin);
    EXPECT_THAT(told, ElementsAre("PiggyBank_Start", testing::_));

    Load(ChooseNewLevel());
    // Day 2.1 is past the start of the last chance but before the expiry on day 3. The level has
    // to be loaded before the clock moves, because it is what keeps the bank active here.
    Step(1, TimeSpan::FromDays(2.1));
    EXPECT_TRUE(bank.IsActive()) << "a level that can still fill it is being played";
    // The coins arrive with this event already, before the level is reported as won. Wins after
    // that add nothing in the last chance.
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_GT(bank.CurrentCoins(), 3 * perWin);
    const int32_t coins = bank.CurrentCoins();
    WinNewLevel();
    EXPECT_EQ(bank.CurrentCoins(), coins);
    // In the last chance a bank that is one coin short is inactive, while one with exactly the
    // minimum is offered.
    bank.SetCurrentCoins(bank.MinCoins() - 1);
    EXPECT_FALSE(bank.IsActive());
    bank.SetCurrentCoins(bank.MinCoins());
    EXPECT_TRUE(bank.CanSurfaceOnMapEntry());
    // The configuration has lastChancePopupCount 1, so a single showing uses it up.
    bank.MarkMainPopupSeen(false);
    EXPECT_FALSE(bank.CanSurfaceOnMapEntry()) << "once is enough";
}

TEST_F(PiggyBankTest, OnlyItsOwnProductEmptiesIt) {
    PiggyBankQuestModel &bank = Begin();
    int refused = 0;
    // One coin below the minimum is the closest case that Purchase still refuses: it logs an error
    // and calls the callback once.
    bank.SetCurrentCoins(bank.MinCoins() - 1);
    bank.Purchase(nullptr, [&refused] { ++refused; });
    EXPECT_EQ(refused, 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Tried to purchase invalid PiggyBank.")));

    Pay(bank.Sku());
    EXPECT_EQ(bank.State(), QuestModelState::InProgress) << "an older bank was paid late";
    bank.SetCurrentCoins(bank.MinCoins());
    bank.Purchase(nullptr, [&refused] { ++refused; });
    // The till records what it was asked for and, in this test, the payment is sent separately.
    // The cast to a reference throws if the context carries no item, which fails the test.
    ASSERT_EQ(till->asked.size(), 1u);
    EXPECT_EQ(TextOf(dynamic_cast<IPurchaseContextWithItem &>(*till->asked[0]).Item()->Rewards),
              "Coins: " + ToText(bank.MinCoins()));
    Pay("com.pelloq.tarrowby.currencytier1");
    EXPECT_EQ(bank.State(), QuestModelState::InProgress);
    // The payment arrives only after a restart, when no code waits for it any more.
    const auto paid = std::make_shared<StoreItem>();
    paid->ProductId = bank.Sku();
    UnawaitedItemGranted late;
    late.Item = paid;
    Services::Event()->Dispatch(late);
    // The late grant alone completes the bank, because it names the bank's own product. The count
    // of refusals stays at 1, so the second purchase never called its callback.
    EXPECT_GE(bank.State(), QuestModelState::Completed);
    EXPECT_EQ(refused, 1);
}

}
}
