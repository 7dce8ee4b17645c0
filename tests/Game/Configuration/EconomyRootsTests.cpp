/*
 * Feeds JSON to the economy's configuration roots and checks what they keep, replace or refuse
 * when they are read again. Live applies a text to the root that the running game uses, so a
 * reference taken before a reading shows the values after it, and the order of the readings within
 * a test matters. Complaints of a reading are collected with TakeErrors. Some tests follow the
 * values further, into the player's records, the store's prices or the reward service.
 */
#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Configuration/Economy/PaymentLinkConfig.h"
#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/FomoBox/FomoBoxConfig.h"
#include "Game/GameFixture.h"
#include "Game/OutOfMoves/DesperateBuyConfig.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/FomoBoxData.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Rewards/Roots/CentralRewardsConfig.h"
#include "Game/Rewards/Tables/PayoutTables.h"
#include "Game/Store/OutOfCoinsConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Store/NullStoreService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Json.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

struct EconomyRootsTest : GameTest {
    // Knows a price for the sku "known" and answers with an empty string for others, so both the
    // device's price and the fallback to the configured one can be tested.
    struct DeviceStore : NullStoreService {
        bool Initialized() const override { return true; }
        std::string GetLocalizedPriceStringForSKU(const std::string &sku) const override {
            return sku == "known" ? "2 EUR" : "";
        }
    };

    // Without a text the root is returned as it stands. Passing "{}" is different: it is a reading
    // that contains nothing, and it may reset values.
    template <typename Root>
    Root &Live(std::string_view text = {}) {
        Root &root = *Services::Config()->Get<Root>();
        if (!text.empty())
            root.FromObject(Json::Parse(text));
        return root;
    }
    // Returns a copy, or a default item when the id is unknown, so a comparison fails plainly
    // instead of following a null pointer.
    template <typename Item>
    static Item ItemOf(const StoreConfig &store, std::string_view id) {
        std::shared_ptr<Item> item;
        return store.TryGetItem(id, item) ? *item : Item();
    }
    int32_t Balance(const char *key) { return Player().GetComponent<Inventory>()->DebugSnapshot().at(key); }
};

TEST_F(EconomyRootsTest, ItemsAreOverriddenFromTheirDefinitionsAndNeverMade) {
    StoreConfig &store = Live<StoreConfig>();
    const auto refill = [&] { return ItemOf<SoftStoreItem>(store, "lives_5"); };
    EXPECT_EQ(refill().Cost, 120);
    // Four entries, one complaint: "a" overrides the cost even though it is written as a string,
    // "b" has no definition and makes no item, "c" has no id and is reported, and "d" is no object
    // and is passed over quietly.
    Live<StoreConfig>(R"({"a": {"itemID": "lives_5", "cost": "90", "rewards": []}, "b": {"itemID": "new"},
                          "c": {"cost": 1}, "d": 7})");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("does not have sku nor itemID!")));
    EXPECT_FALSE(store.softStoreItemsDictionary.contains("new"));
    // An override outlives a reading that doesn't mention it, so the cost stays at 90.
    Live<StoreConfig>("{}");
    EXPECT_EQ(refill().Cost, 90);
    // 20.5 is no whole number. The cost returns to 120 from the definition and not to the 90 of
    // the earlier override, because an override starts from the definition again.
    Live<StoreConfig>(R"({"a": {"itemID": "lives_5", "cost": 20.5}})");
    EXPECT_EQ(refill().Cost, 120);
    EXPECT_EQ(refill().Rewards.at(0).ToString(), "Hearts: 5");

    // Both items carry an id that the store already has. One equals the stored item and one
    // differs in its cost, and a single complaint is expected for the two.
    SoftStoreItem again = refill(), other = refill();
    other.Cost = 1;
    store.AddNewSoftStoreItems({again, other});
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cannot add")));
}

TEST_F(EconomyRootsTest, TheLastConfigurationWaitsForTheItemsAndPricesForTheDevicesStore) {
    const auto asset = CreateAsset<ScriptableHardStoreItem>("pile");
    asset->TypedData.FromObject(Json::Parse(R"({"sku": "pile", "storekitSku": "known", "price": 1.99})"));
    StoreConfig store;
    // Both readings come before there are any items, so they have to wait. The later one replaces
    // the earlier one as a whole: the price becomes 3 and the discount of 0.5 is forgotten.
    store.FromObject(Json::Parse(R"({"a": {"sku": "pile", "discount": 0.5}})"));
    store.FromObject(Json::Parse(R"({"a": {"sku": "pile", "price": 3}})"));
    // The same asset is given twice to provoke the complaint about a duplicate; the item itself is
    // still made.
    store.PopulateStoreItems({asset.get(), asset.get()});
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("pile already exists in hard item dictionary")));
    EXPECT_EQ(ItemOf<HardStoreItem>(store, "pile").StorekitPrice, "$3.00");
    EXPECT_EQ(ItemOf<HardStoreItem>(store, "pile").Discount, 0);

    HardStoreItem bag;
    bag.ProductId = "bag";
    StoreConfig &live = Live<StoreConfig>();
    // The store has to be bound before the items are added, as their prices are filled in then.
    // "pile" gets the device's "2 EUR"; "bag" has no price there and falls back to its own, which
    // is zero.
    Services::Container().BindInstance<IStoreService>(std::make_shared<DeviceStore>());
    live.AddNewHardStoreItems({asset->TypedData, bag});
    EXPECT_EQ(ItemOf<HardStoreItem>(live, "pile").StorekitPrice, "2 EUR");
    EXPECT_EQ(ItemOf<HardStoreItem>(live, "bag").StorekitPrice, "$0.00");
}

TEST_F(EconomyRootsTest, ReadingTheOffersForgetsPurchasesThatHaveExpired) {
    // The server's time is made known first, so that the expirations below are compared with a
    // settled clock.
    ServersTime::Hear(clock.UtcNow());
    const OfferData &data = *Player().GetComponent<OfferData>();
    const int64_t now = DateTimeUtil::GetUnixTime();
    // The three ends mark the limits: an end equal to now has expired, one second later is still
    // running, and 0 stands for no end at all.
    for (const auto &[id, end] : {std::pair("ended", now), {"running", now + 1}, {"endless", 0}})
        data.GetPurchaseStatsEntry(id).SetExpiration(end);
    auto &offers = Live<OffersConfig>(R"({"offerRequirements": {"a": {"enabled": true, "offerType": "SIMPLE",
        "surfacingLocations": ["store"], "offersProductLayout": {"id": "l", "itemID": "i", "type": "t", "offerId": "a"}}}})");
    // Nothing but the reading of the offers has happened since the entries were made, so it is the
    // reading that removes "ended".
    EXPECT_THAT(StoredKeysOf(data.GetSubDictionary("purchaseStatsData", false)),
                testing::UnorderedElementsAre("running", "endless"));

    OfferRequirements &offer = *offers.TryGetOfferRequirements("a");
    // Each of these values has the wrong type or an unknown name. The offer keeps its earlier type
    // and stays valid instead of being half overwritten.
    offer.FromObject(Json::Parse(R"({"offerType": "teams", "offersProductLayout": 1, "surfacingLocations": {}})"));
    EXPECT_TRUE(offer.IsValid() && offer.offerType == OfferType::SIMPLE);
    offer.duration = 10;
    // The window includes its start and excludes its end. With a duration of 10 an offer is open
    // at ages 0 to 9, and closed one second before its start and at age 10.
    for (const auto &[age, isOpen] : {std::pair(-1, false), {0, true}, {9, true}, {10, false}}) {
        offer.startTime = now - age;
        EXPECT_EQ(offer.HasTimeRemaining(), isOpen) << age;
    }
}

TEST_F(EconomyRootsTest, PaymentLinksCanBeSwitchedOnAndTheirDefaultCountsOnce) {
    PaymentLinkData &choice = *Player().GetComponent<PaymentLinkData>();
    // An empty dictionary means that no choice has been stored yet, which is what lets the
    // configured default take effect.
    choice.Bind(Dictionary());
    EXPECT_TRUE(Live<PaymentLinkConfig>(R"({"enable": true, "toggleDefault": true})").IsAvailableOnThisDevice());
    EXPECT_TRUE(choice.UsePaymentLinks());
    // This text leaves the default out, yet the player's choice stays on: it was settled by the
    // first reading and later ones don't touch it.
    EXPECT_FALSE(Live<PaymentLinkConfig>(R"({"enable": true, "onlyWithApplePay": true})").IsAvailableOnThisDevice());
    EXPECT_TRUE(choice.UsePaymentLinks());
}

TEST_F(EconomyRootsTest, MoreMovesHaveTheirPricesAndReminders) {
    const DesperateBuyConfig &buy = Live<DesperateBuyConfig>();
    EXPECT_EQ(buy.Tiers.Find("2")->Cost, 200);
    // "x" and "z" both claim attempt 3; the first is kept and the second reported, while "y" has
    // no reward and is left out. The tiers checked above are gone because this text doesn't
    // mention them.
    Live<DesperateBuyConfig>(R"({"SaleThreshold": 20.5, "lossAversion": {"priority": ["a", 5, "", "b", "c", "b"]},
        "attemptOffers": {"x": {"attemptNumber": 3, "reward": {"quantity": 1}}, "y": {"attemptNumber": 4},
                          "z": {"attemptNumber": 3, "reward": {"quantity": 2}}}})");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Attempt number 3 already exists")));
    EXPECT_THAT(buy.AttemptOffersDict, ElementsAre(testing::Pair(3, testing::Field(&RewardModel::Quantity, 1))));
    EXPECT_TRUE(buy.Tiers.empty());
    // 20.5 can't be a whole number of the threshold, so 80 takes its place, whereas 20.0 below is
    // accepted as 20.
    EXPECT_EQ(buy.SaleThreshold, 80);
    EXPECT_EQ(Live<DesperateBuyConfig>(R"({"SaleThreshold": 20.0})").SaleThreshold, 20);
    // "b" is listed both before and after "c" and ends up below it, 2 against 3, so the later
    // mention counts. The empty id has no priority and gives -1.
    for (const auto &[id, priority] : {std::pair("a", 5), {"c", 3}, {"b", 2}, {"", -1}})
        EXPECT_EQ(buy.LossAversionConfig.GetPriority(id), priority) << id;
}

TEST_F(EconomyRootsTest, AnchorBundlesKeepTheirOrderAndOutliveAReadingThatLeavesThemOut) {
    // The keys are written as "z" before "a" to show that the bundles keep the order of the text
    // and are not sorted. The cooldown is larger than 32 bits can hold.
    const OutOfCoinsConfig &config = Live<OutOfCoinsConfig>(R"({"enabled": true, "anchorBundleContainer":
        {"z": {"storekitSku": "first", "bonusReward": {}}, "a": {"storekitSku": "second"}},
        "forcePopupContainer": {"desperateBuy": {"cooldownX": 5000000000}}})");
    EXPECT_EQ(config.MainForcePopupContainer.value().forcePopupDict.Find("desperateBuy")->CooldownX, 5000000000);

    // The parts of this root behave differently when they are left out: the switch goes back to
    // false and the popup entries are replaced by the empty container, but the anchor bundles
    // stay.
    Live<OutOfCoinsConfig>(R"({"forcePopupContainer": {}})");
    EXPECT_FALSE(config.Enabled);
    EXPECT_FALSE(config.MainForcePopupContainer.value().TryGetForcePopupEntry("desperateBuy"));
    const auto &anchors = config.MainAnchorBundleContainer.value().AnchorBundleEntries;
    const auto sells = [](const char *sku) { return testing::Field(&AnchorBundleEntry::StorekitSku, sku); };
    ASSERT_THAT(anchors, ElementsAre(sells("first"), sells("second")));
    EXPECT_EQ(anchors[0].BonusReward.value().Behavior, -1);
}

TEST_F(EconomyRootsTest, TheCalendarIsSortedAndItsResetNeedsTheDoubles) {
    // "2" and "02" are the same day, so the second is reported and dropped. Day 2 then has the
    // default cost of 7 and comes before day 10 with its cost of 1, because days are sorted as
    // numbers. The doubles are sorted too, which puts day 3 first.
    const DailyRewardConfig &daily = Live<DailyRewardConfig>(R"({"defaultKeepStreakCost": 7, "resetTimeUTC": "23:59",
        "dailyRewardSequence": {"rewardsByDay": {"10": {"continueStreakCost": 1}, "2": {}, "02": {"continueStreakCost": 2}}},
        "dailyDoubleRewardInfo": {"5": {}, "x": {}, "3": {"purchaseType": "softstoreitem"}}})");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("duplicated indexes"), HasSubstr("could not parse x")));
    const auto costs = [](int32_t cost) { return testing::Field(&DailyRewardRewardInfo::ContinueStreakCost, cost); };
    EXPECT_THAT(daily.DailyRewardSequence->DailyRewardInfo, ElementsAre(costs(7), costs(1)));
    EXPECT_EQ(daily.DailyDoubleRewardList.at(0).PurchaseType, EventPurchaseType::SoftStoreItem);

    Live<DailyRewardConfig>(R"({"resetTimeUTC": "01:00", "dailyRewardSequence": {"rewardsByDay": {}}})");
    EXPECT_FALSE(daily.DailyDoubleEnabled());
    // 23:59 is 23 * 3600 + 59 * 60 = 86340 seconds. The new time of 01:00 is not taken over, as
    // this reading brings no doubles.
    EXPECT_EQ(daily.ResetTimeOfDayUtcSeconds, 86340);
    // Hours past 23, negative times and plain words all give 0, with one complaint each.
    for (const char *time : {"24:00", "-01:00", "noon"})
        EXPECT_EQ(DailyRewardConfig::ParseResetTimeUtcSeconds(time), 0);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(3));
}

TEST_F(EconomyRootsTest, ABoxIsStoredWithItsTablesAndADamagedOneKeepsItsPlace) {
    // Maximum values are exclusive when a box is opened: coins from 10 to 11 give 10, and boosters
    // from 2 to 3 give two.
    auto &config = Live<FomoBoxConfig>(R"({"boxPayoutTable": {"payouts": [{"weight": 1, "tierId": "gold",
        "minCoins": 10, "maxCoins": 11, "minTimedBoosters": 2, "maxTimedBoosters": 3, "timedBoosterRewardsPayoutTable":
        {"payouts": [{"key": "T", "quantity": 30, "weight": 1, "repeatable": false},
                     {"key": "T", "quantity": 15, "weight": 1, "repeatable": false}]}}]}})");
    FomoBoxData &data = *Player().GetComponent<FomoBoxData>();
    // The list changed in memory is handed back through SetOwnedBoxes, and the box is then fetched
    // again, so the checks run on what the record holds.
    data.OwnedBoxes().push_back(*config.BoxPayoutTable.GetNextPayout(true));
    data.SetOwnedBoxes(data.OwnedBoxes());
    FomoBox &box = data.OwnedBoxes().at(0);
    EXPECT_TRUE(box.TierId == "gold" && !box.InstanceId && box.DurationSeconds == 3600);
    // The limits combine the number of boosters with the shortest and longest time: 2 * 15 = 30
    // and 3 * 30 = 90 minutes.
    EXPECT_EQ(std::pair(box.MinTimedBoosterMinutes(), box.MaxTimedBoosterMinutes()), std::pair(30, 90));
    const RewardModels held = box.Open();
    ASSERT_EQ(held.size(), 2);
    // The two payouts can't repeat, so both are drawn once, and their equal keys are merged into
    // 30 + 15 = 45.
    EXPECT_EQ(held[0].ToString() + ", " + held[1].ToString(), "Coins: 10, T: 45");

    // Of the two bad entries one still takes up index 0, so "last" is found at index 1, and a
    // single error is logged for both.
    Player().StateData().Set("fomoBox", Json::Parse(R"({"ownedBoxes": [null,
        {"boosterRewardsPayoutTable": {"payouts": [{"quantity": []}]}}, {"tierId": "last"}]})"));
    data.UpdateStateDictionary(Player().StateData());
    EXPECT_EQ(data.OwnedBoxes().at(1).TierId, "last");
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
}

TEST_F(EconomyRootsTest, ConfiguredTablesAndFallbacksWaitForTheServiceAndAFailedReadingBringsNone) {
    IRewardService &rewards = *ServiceRef<IRewardService>();
    // This root has no service yet. Its tables stay with it until UpdateRewardService hands them
    // over, so the service still has its own SmallChest at first.
    CentralRewardsConfig central;
    central.FromObject(Json::Parse(R"({"payoutListTables": [7, {"Key": "SmallChest", "Value": "v",
        "payouts": [{"key": "Coins", "quantity": 7}]}]})"));
    EXPECT_FALSE(dynamic_cast<ListPayoutTableWithValue *>(rewards.GetReward("SmallChest")));
    central.RewardService = &rewards;
    central.UpdateRewardService();
    // Both texts begin with a usable SmallChest and fail later, on a table without a key or on the
    // same key in the second list. The update that follows must not bring in what was read before
    // the failure.
    for (const char *broken :
         {R"({"payoutTables": [{"Key": "SmallChest"}, {}]})",
          R"({"payoutTables": [{"Key": "SmallChest"}], "payoutListTables": [{"Key": "SmallChest"}]})"})
        EXPECT_THROW(central.FromObject(Json::Parse(broken)), Error);
    central.UpdateRewardService();
    rewards.Apply("SmallChest", 1, nullptr);
    // The chest still pays the 7 coins of the good reading, on top of a balance of 300.
    EXPECT_EQ(Balance("Coins"), 307);

    // Fails its validation at all times, which sends the service to a fallback. The using
    // declaration keeps the base class's other Apply overloads visible, which the override would
    // otherwise hide.
    struct Ended : RewardStrategy, IValidateable {
        Ended() { key = "Token"; }
        bool Validate(const std::string &) override { return false; }
        using RewardStrategy::Apply;
        void Apply(int32_t count, IRewardSource *, RewardModels &handedBack) override {
            handedBack.emplace_back(key, count);
        }
    };
    rewards.Add(std::shared_ptr<Ended>(CreateAsset<Ended>()));
    // Two tokens at a ratio of 10 become 20 coins, from 307 to 327. Both entries name the context
    // Gift for the same token, and the first one wins, so the result is SpoonBooster and not
    // Hearts.
    central.FromObject(Json::Parse(R"({"fallbacks": [
        {"fKey": "Token", "toInfo": [{"tKey": "Hearts", "ratio": 0}, {"tKey": "Coins", "ratio": 10}],
         "ctx": {"ctxType": "Gift", "toInfo": [{"tKey": "SpoonBooster"}]}},
        {"fKey": "Token", "ctx": {"ctxType": "Gift", "toInfo": [{"tKey": "Hearts"}]}}]})"));
    rewards.Apply("Token", 2, nullptr);
    EXPECT_EQ(Balance("Coins"), 327);
    EXPECT_EQ(rewards.GetReward("Token", true, "Gift")->Key(), "SpoonBooster");
}

}
}
