/*
 * Tests a shop where tickets won in levels buy prizes, and a bundle quest that counts how often
 * offers were seen. The shop takes its season from a fake theme service and its purchases from a
 * fake till, both bound before the quest starts. A purchase goes from the shop to the till, which
 * consumes the tickets, notes the rewards in sold and reports success to the context. The season's
 * start and the test clock together choose the set on sale, so tests move one or the other.
 */
#include "Game/EventKit/Quests/QuestFixture.h"
#include "Game/Store/FakeTill.h"

#include "Game/Events/QuestTrackingEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/LiveEvents/PicnicBasket/BuildABundleQuestModel.h"
#include "Game/LiveEvents/VillageFair/LevelButtonPrizeShopTicket.h"
#include "Game/LiveEvents/VillageFair/PrizeShopPurchaseContext.h"
#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"
#include "Game/Player/ICurrency.h"
#include "Game/Themes/ThemeService.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

// A theme of seven days whose start and activity the tests can change while the shop holds on to
// the same service. Start is in seconds, unlike the clock, which counts milliseconds.
struct Autumn final : IThemeService {
    explicit Autumn(int64_t start) : start(start) {}
    bool IsThemeActive() const override { return isActive; }
    bool IsThemeDataReady() const override { return true; }
    bool ThemeDataMappingExists(const std::string &) const override { return true; }
    void UpdateTheme() override {}
    int32_t ThemeStartTime() const override { return int32_t(start); }
    int32_t ThemeEndTime() const override { return int32_t(start) + 7 * 86400; }
    std::string ThemeName() const override { return "default"; }
    const std::map<std::string, bool> &CurrentThemeBundleStatus() const override { return bundles; }
    void LoadContainer(const Type &, const ContainerCallback &, Priority) override {}
    int64_t start;
    bool isActive = true;
    const std::map<std::string, bool> bundles;
};

// Three sets of prizes, each sold for a day.
struct PrizeShopTest : QuestsTest {
    PrizeShopTest() {
        // The season began six hours ago, so the first set has 18 hours left and the season 162.
        Services::Container().BindInstance<IThemeService>(
            autumn = std::make_shared<Autumn>(clock.UnixMilliseconds() / 1000 - 6 * 3600));
        // Each grant adds 10 tickets to the inventory, whatever amount the reward names.
        rewards.Add("PrizeShopTickets").afterApply = [this] { Tickets().Add(10); };
        // The store completes each purchase at once, with the price and the rewards from its context.
        till->answer = [this](IPurchaseContext &context) {
            // The cast to a reference throws for any other kind of purchase, so a wrong context
            // can't pass unnoticed.
            auto &prize = dynamic_cast<PrizeShopPurchaseContext &>(context);
            Tickets().Consume(prize.Cost);
            sold.push_back(TextOf(prize.Rewards));
            // Called last, so that the tickets are already gone when the shop hears of its
            // success.
            prize.OnComplete(true);
        };
        Services::Container().BindInstance<Tarrowby::IPurchaseService>(till);
        Add<PrizeShopQuestModel>();
        // The completion evaluates to 0 with a target of 1 and is never reached, so the quest
        // can't finish by itself during a test.
        StartQuests(R"({shop: {className: "PrizeShopQuestModel", unlock: {eval: "1 == 1"},
            completion: {never: {eval: "0", target: 1}}, data: {ticketRewards: [10, 6, 3],
                levelButtonTicketConfig: {interval: 2, numToShow: 3}, prizeInventory: [
                [{price: 8, stock: 2, rewards: [{type: "Coins", amount: 1}]}],
                [{price: 9, stock: 1, rewards: [{type: "Coins", amount: 2}]}],
                [{price: 5, stock: 3, rewards: [{type: "Coins", amount: 3}]}]]}}})");
    }
    PrizeShopQuestModel &Shop() { return Quest<PrizeShopQuestModel>("shop"); }
    ICurrency &Tickets() { return *Player().GetComponent<Inventory>()->GetCurrency("PrizeShopTickets"); }

    TestRewards rewards;
    const std::shared_ptr<FakeTill> till = std::make_shared<FakeTill>();
    std::vector<std::string> sold;
    std::shared_ptr<Autumn> autumn;
};

TEST_F(PrizeShopTest, TicketsBuyPrizesUntilTheyAreSoldOut) {
    WinNewLevel();
    WinNewLevel();
    EXPECT_EQ(rewards.TakeGranted(), "PrizeShopTickets: 10") << "every second level brings some";
    WinNewLevel();
    std::vector<std::string> told;
    // Added after the wins, so it hears of updates from the purchases on.
    Services::Event()->AddEventHandler<QuestUpdateEvent>([&](QuestUpdateEvent &event) {
        told.push_back(event.SubEventId + " " + ToText(event.CompletionRate.value_or(-1)));
    });
    Shop().PurchasePrize(0, "");
    Shop().PurchasePrize(0, "");
    // The first and the third win brought 10 tickets each, and two prizes at 8 leave 20 - 16 = 4.
    EXPECT_EQ(Shop().TicketQuantity(), 4);
    EXPECT_THAT(sold, ElementsAre("Coins: 1", "Coins: 1"));
    // One of two sold makes 50 percent, and the second makes 100. As this is the set's only prize,
    // the whole shop is bought out as well.
    EXPECT_THAT(told, ElementsAre("pps_slot0_0_st1 50", "pps_slot0_0_st0 100", "pps_storebuyout 100"));
    Shop().PurchasePrize(0, "");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Out of Stock")));
    // A prize that is merely sold out logs an error, but a slot that the set doesn't have throws.
    EXPECT_THROW(Shop().PurchasePrize(1, ""), ArgumentError);
}

TEST_F(PrizeShopTest, TheSetFollowsTheTimeAlsoAfterALongSleep) {
    Tickets().Add(8);
    Shop().PurchasePrize(0, "");
    // From 6 hours into the season this leads to hour 66. That is in the third day, hence index 2,
    // and the next change at hour 72 is 6 hours away.
    Step(1, TimeSpan::FromHours(60));
    Step(2);
    EXPECT_EQ(Shop().PrizeInventoryIndex(), 2);
    EXPECT_EQ(Shop().GetPrizeInfo(0).InitialStock, 3);
    // The purchase from the first set must not count against the stock of the third.
    EXPECT_FALSE(Shop().IsAnySoldOut());
    EXPECT_EQ(Shop().NextRestockTime(clock.UnixMilliseconds() / 1000) - clock.UnixMilliseconds() / 1000, 6 * 3600);
}

TEST_F(PrizeShopTest, ItHasNoEndIfItsSeasonHasNone) {
    EXPECT_EQ(Shop().TimeLeft(), (7 * 24 - 6) * 3'600'000);
    // The marker for an endless season must not be calculated with like a real time, but give the
    // matching constant for the time left.
    Shop().SetEventEndTime(ThemeService::NoEnd);
    EXPECT_EQ(Shop().TimeLeft(), millisecondsWithoutEnd);
}

TEST_F(PrizeShopTest, TheNextLevelsWithTicketsAreMarkedOnTheMap) {
    const auto marked = [] {
        std::vector<int32_t> levels;
        // The range has to reach the newest level plus 6, the last one expected after the win
        // below.
        for (int32_t level = 1; level < 20; ++level)
            if (LevelButtonPrizeShopTicket::IsMarked(level))
                levels.push_back(level);
        return levels;
    };
    const int32_t newest = Get<ILevelProgressionManager>().UnlockedLevel();
    // With an interval of 2 and three to show, the marks begin at the level to be played next.
    // Once it is won, they begin two levels further on.
    EXPECT_THAT(marked(), ElementsAre(newest, newest + 2, newest + 4));
    WinNewLevel();
    EXPECT_THAT(marked(), ElementsAre(newest + 2, newest + 4, newest + 6));
}

TEST_F(PrizeShopTest, WhoWasAwaySinceTheLastFairBeginsAnew) {
    WinNewLevel();
    Shop().GrantFreeTickets(true);
    // Activating again within the same season must keep the tickets and the free grant.
    Shop().QAActivate();
    EXPECT_TRUE(Shop().TicketQuantity() > 0 && Shop().GrantedFreeTickets()) << "the theme still is the same";
    // Eight weeks later it is another season, so the next activation clears the tickets, the last
    // level with a reward and the free grant.
    autumn->start += 56 * 86400;
    Shop().QAActivate();
    EXPECT_EQ(std::pair(Shop().TicketQuantity(), Shop().LastTicketRewardLevel()), std::pair(0, 0));
    EXPECT_FALSE(Shop().GrantedFreeTickets());

    // Without an active theme, the fair's own start and end count.
    Shop().GrantFreeTickets(true);
    autumn->isActive = false;
    // These are in milliseconds, while the theme gives its times in seconds. The new start clears
    // the free grant once more, and the time left follows expiresAt.
    Shop().SetVarsData("startTime", clock.UnixMilliseconds());
    Shop().SetVarsData("expiresAt", clock.UnixMilliseconds() + 4 * 86'400'000);
    Shop().QAActivate();
    EXPECT_FALSE(Shop().GrantedFreeTickets());
    EXPECT_EQ(Shop().TimeLeft(), 4 * 86'400'000);
}

TEST_F(QuestsTest, ABundleIsOfferedToWhoOnlyLooks) {
    Add<BuildABundleQuestModel>();
    StartQuests(
        R"({bundle: {className: "BuildABundleQuestModel", unlock: {eval: "1 == 1"}, data: {StoreItemID: "basket",
        ShelfRewards: [{key: "Coins", quantity: 5}], DisplayedCostPercentValues: [50, 100]}}})");
    auto &bundle = Quest<BuildABundleQuestModel>("bundle");
    for (int i = 0; i < 2; ++i)
        Services::Event()->Dispatch<PurchasableUiSeenEvent>();
    // Each sight of an offer counts one, and a successful purchase sets the count back to zero.
    EXPECT_EQ(bundle.ThresholdCount(), 2);
    Services::Event()->Dispatch<PurchaseSuccessEvent>();
    EXPECT_EQ(bundle.ThresholdCount(), 0);
    EXPECT_EQ(TextOf(bundle.GetSelectableRewards()), "Coins: 5");
    EXPECT_THAT(bundle.DisplayedCostPercentValues(), ElementsAre(50, 100));
}

}
}
