/*
 * Plays through purchases, rewards, adverts and loading, and compares what analytics report of
 * them. Follow subscribes to a type of event and writes a line into `told` for each one, with
 * field values read through the IDataSourceAggregator during the dispatch. It must therefore be
 * called before the action under test. Computed fields are also read straight from the aggregator,
 * with an event that was never dispatched.
 */
#include "Game/Events/AdEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/MeasurementEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StorePopupEvents.h"
#include "Game/Events/TaskEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Stats.h"
#include "Game/Store/PurchaseBoosterPopup.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Analytics/DataSourceAggregator.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Conversion.h"
#include "Foundation/Json.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

class EconomyReportsTest : public OffersTest {
protected:
    // Adds a line to `told` for each later Event: the id, and the values of these analytics fields.
    template <typename Event>
    void Follow(const std::string &id, const std::vector<std::string> &fields) {
        // The fields are read at once and kept as text, because values such as a balance belong to
        // the player and can change after the event.
        Services::Event()->AddEventHandler<Event>([this, id, fields](Event &event) {
            std::string line = id;
            for (const std::string &field : fields)
                line += " " + Convert<std::string>(ServiceRef<IDataSourceAggregator>()->GetData(field, &event));
            told.push_back(line);
        });
    }

    std::vector<std::string> told;
};

TEST_F(EconomyReportsTest, BoostersBoughtInALevelAreOnePurchaseAndOneBalance) {
    Play();
    Stock("Coins").SetQuantity(300);
    Stock("SpoonBooster").SetQuantity(0);
    Follow<TBGameItemBuyEvent>("GAME_ITEMBUY", {"item_id", "amount", "currency_cd", "item_qty", "item_bal", "source"});
    Follow<GameBalanceEvent>("GAME_BALANCE", {"hc_bal"});
    // Followed to show that it stays silent: bought boosters must not be reported as a bonus too.
    Follow<TBRewardReceivedEvent>("GAME_BONUS", {"item_id"});

    const auto visit = std::make_shared<StoreContext>();
    visit->SetEntryPoint("SpoonBooster");
    const auto config = std::make_shared<PurchaseBoosterPopupConfig>();
    config->SetContext(visit);
    Open(config);
    Click("Buy");
    // 300 coins less the price of 150 leave 150, and 0 boosters plus the 3 bought make 3.
    EXPECT_THAT(told, ElementsAre("GAME_ITEMBUY single_block_breaker 150 lollipops 3 3 ingame", "GAME_BALANCE 150"));
}

TEST_F(EconomyReportsTest, FreeTimeIsATaskAndABonusInSeconds) {
    Follow<TimeboxStartEvent>("TASK_START", {"event_id", "task_req_qty"});
    Follow<TimeboxUpdateEvent>("TASK_UPDATE", {"event_id", "task_current_qty", "comp_rate"});
    Follow<TBRewardReceivedEvent>("GAME_BONUS", {"item_id", "duration", "item_qty"});
    // The reward counts in minutes and the reports in seconds: 30 * 60 = 1800.
    ServiceRef<IRewardService>()->Apply("UnlimitedLives", 30, nullptr);
    // Emptying `told` here keeps the lines of the first reward out of the check on the second.
    EXPECT_THAT(std::exchange(told, {}), testing::UnorderedElementsAre("TASK_START timed_unlimited_live 1800",
                                                                       "GAME_BONUS timed_unlimited_live 1800 1"));
    ServiceRef<IRewardService>()->Apply("UnlimitedLives", 30, nullptr);
    // The time is still running, so the second reward updates the task instead of starting another
    // one.
    EXPECT_THAT(told, testing::UnorderedElementsAre("TASK_UPDATE timed_unlimited_live 0 0",
                                                    "GAME_BONUS timed_unlimited_live 1800 1"));

    const StoreItem bought("sku", StorekitProductType::Consumable, {{"UnlimitedLives", 30}});
    const auto details = ServiceRef<Norvex::IStoreItemProvider>()->GetProductDetails(bought);
    // The 30 minutes are a duration, not a number of items, so the quantity is "1".
    EXPECT_EQ(Json::Stringify(details->itemDetails.front().GetParams()),
              R"({"type":"timed_unlimited_live","quantity":"1"})");
}

// Reads fields that are computed, not just copied from their event.
TEST_F(EconomyReportsTest, FieldsAreReadOfTheirEventAndOfThePlayer) {
    const auto read = [](std::string_view field, const IGameEvent &event) {
        return Json::Stringify(ServiceRef<IDataSourceAggregator>()->GetData(field, &event));
    };
    TBAdRequestEvent advert;
    EXPECT_EQ(read("sequential_ad_number", advert), "null");
    // Steps are counted from 0 but told from 1, so index 1 becomes "2". Before an index is set the
    // field is null.
    advert.SequenceStepIndex = 1;
    advert.CurrentSequenceStepRewards = {{"Coins", 10}, {"Hearts", 1}, {"Coins", 20}, {"", 5}};
    EXPECT_EQ(read("sequential_ad_number", advert), "2");
    // Rewards of the same name are added up, 10 + 20 = 30 Coins, and the one without a name is
    // left out.
    EXPECT_EQ(read("sequential_ad_reward", advert), R"({"Coins":30,"Hearts":1})");
    const GameAdsEvent step;
    const ServiceRef<IDataSourceAggregator> fields;
    // Reading this field moves its counter on, so the test compares two readings instead of
    // expecting a fixed number.
    const int32_t order = fields->GetData<int32_t>("ad_events_order_num", &step);
    EXPECT_EQ(fields->GetData<int32_t>("ad_events_order_num", &step), order + 1);

    PopupDisplayedEvent popupShown;
    // The "(Clone)" at the end is cut off, so that instances are told by the name of their popup.
    popupShown.itemID = "StorePopup(Clone)";
    EXPECT_EQ(read("popup_cd", popupShown), R"("StorePopup")");

    ServiceRef<ILevelProgressionManager>()->SetCurrentLevel(19);
    EXPECT_EQ(read("item_id", UnlockEvent()), R"("3_5")");

    Stats &stats = *Player().GetComponent<Stats>();
    stats.SetTotalRoundsPlayed(0);
    stats.Purchase().SetTotalCoinsSpentInLevel(7);
    // No rounds yet: the result is 0.0 rather than a division by zero. With three rounds, 7 / 3 is
    // told as 2.33.
    EXPECT_EQ(read("curr_spent_per_rnd", GameBalanceEvent()), "0.0");
    stats.SetTotalRoundsPlayed(3);
    EXPECT_EQ(read("curr_spent_per_rnd", GameBalanceEvent()), "2.33");

    PurchaseSuccessEvent purchase;
    EXPECT_EQ(read("currency_cd", purchase), R"("")");
    const auto item = std::make_shared<StoreItem>("sku", StorekitProductType::Consumable,
                                                  RewardModels{{"SpoonBooster", 3}, {"Coins", 500}});
    // Before this the purchase has no item and its currency is empty. Now the amount is that of
    // the Coins, 500, not of the 3 boosters that come first.
    purchase.storeItem = item;
    EXPECT_EQ(read("bundle_id", purchase), R"("sku")");
    EXPECT_EQ(read("currency_cd", purchase), R"("lollipops")");
    EXPECT_EQ(read("amount", purchase), "500");

    // This value isn't part of the purchase: the same event reads "1" once a hard purchase has
    // started and "0" after the store popup has closed.
    Services::Event()->Dispatch<HardPurchaseStarted>();
    EXPECT_EQ(read("more_clicked", purchase), "1");
    Services::Event()->Dispatch<StorePopupClose>();
    EXPECT_EQ(read("more_clicked", purchase), "0");
}

TEST_F(EconomyReportsTest, ABeginningThatEndsAPairIsUsedUpByIt) {
    Follow<TimeSpanEvent>("APP_TIMESPAN", {"item_id"});
    const auto mark = [](const std::string &name, bool isEnd) {
        LoadingEvent event;
        event.LoadingEventName = name;
        event.IsEnd = isEnd;
        Services::Event()->Dispatch(event);
    };
    // GameScene has no beginning of its own and ends the one of PreLevelPopup_RoundStart, which
    // gives the joined name. That beginning is then gone, so the next end finds nothing and tells
    // nothing. Pets begins and ends under one name and is told by it alone.
    mark("PreLevelPopup_RoundStart", false);
    mark("GameScene", true);
    mark("PreLevelPopup_RoundStart", true);
    mark("Pets", false);
    mark("Pets", true);
    EXPECT_THAT(told, ElementsAre("APP_TIMESPAN PreLevelPopup_RoundStart_GameScene", "APP_TIMESPAN Pets"));
}

}
}
