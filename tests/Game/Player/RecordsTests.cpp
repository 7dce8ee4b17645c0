/*
 * Checks the records kept in the player's state: purchases, payer type, pending purchases,
 * inboxes, offers of moves and competitions. A test gets a component with The, or puts JSON under
 * its key with Replaced, then acts on it and compares either its getters or the JSON that Stored
 * returns. Replaced binds the existing component again, so references taken earlier have to follow
 * the new data. Several cases feed in malformed entries to fix what is dropped, kept or reported.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/GameFixture.h"
#include "Game/Launch/SoftReset.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Player/Records/Inbox.h"
#include "Game/Player/Records/InboxV3Data.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Player/Records/PVPData.h"
#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/Stats.h"
#include "Game/Store/IHardPurchasableItem.h"

#include "Engine/Services/EventService.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Store/IPendingPurchases.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {

namespace {

// Adds to GameTest a purchasable item with a chosen price, access to components and their stored
// JSON, and an age gate that can be closed.
struct RecordsTest : GameTest {
    struct Item : IHardPurchasableItem {
        Item(std::string sku, float price) : sku(std::move(sku)), price(price) {}
        std::string StorekitSku() const override { return sku; }
        float Price() const override { return price; }
        std::string sku;
        float price;
    };

    template <typename T>
    T &The() {
        return *Player().GetComponent<T>();
    }
    // Replaces a component's data, as a state from the backend does.
    template <typename T>
    T &Replaced(std::string_view key, const std::string &json) {
        // The data has to be in the state before Bind, which reads from there. The update comes
        // last, so that Stored shows what the component made of the data.
        Player().StateData().Set(key, Json::Parse(json));
        The<T>().Bind(Player().StateData());
        The<T>().UpdateStateDictionary(Player().StateData());
        return The<T>();
    }
    std::string Stored(std::string_view key) { return Json::Stringify(Player().StateData()[key]); }
    static void BeUnderAge() {
        struct Gate : IAgeGateService {
            bool UnderAge() const override { return true; }
            bool UnderAgePermission(AgePermission) const override { return false; }
        };
        // Binds a gate that reports a minor and refuses every permission. Tests call it midway, to
        // compare the results before and after.
        Norvex::Services::Container().BindInstance<IAgeGateService>(std::make_shared<Gate>());
    }
};

}

TEST_F(RecordsTest, TheHistoryKeepsTheLatestPurchasesAndAveragesThem) {
    PurchaseHistory &history = The<PurchaseHistory>();
    // An empty history averages to 0 and doesn't divide by its size.
    EXPECT_EQ(history.CalculateAveragePurchasePriceCents({}, {}, 0), 0);
    for (int dollars = 1; dollars <= 20; dollars++)
        history.TrackPurchase(Item("coins" + ToText(dollars), float(dollars)), nullptr);
    history.TrackPurchase(Item("com.pelloq.tarrowby.piggy7", 40), nullptr);
    ASSERT_EQ(history.History().size(), 20u);
    // The newest purchase comes first and 20 are kept. With 21 tracked, coins1 has dropped out and
    // coins2 is the oldest left.
    EXPECT_EQ(history.History().back().Sku(), "coins2");
    // Leaves out coins20 and averages the two newest of the rest: (40 + 19) / 2 = 29.5.
    EXPECT_EQ(history.CalculateAveragePurchasePriceUsd({"coins20"}, {}, 2), 29.5f);
    // The piggy purchase is left out. 1550 cents is the average of coins11 to coins20, the ten
    // newest others.
    EXPECT_EQ(Norvex::ServiceRef<StateSegmentationManager>()->AverageCentSpentNoPiggy.Value(), 1550);

    BeUnderAge();
    history.TrackPurchase(Item("coins1", 1), nullptr);
    // For a minor the new purchase isn't recorded, and the earlier ones are gone as well.
    EXPECT_EQ(Stored("purchaseHistory"), R"({"history":[]})");
}

TEST_F(RecordsTest, APayerLapsesAfterFourteenDays) {
    const PurchaseStats purchases = The<Stats>().Purchase();
    const int64_t twoWeeksAgo = Norvex::DateTimeUtil::GetUnixTime() - 14 * 86400;
    // Time 0 means never paid. A payment exactly 14 days old still counts as active, and one
    // second more makes the payer lapsed.
    for (const auto &[time, type] : {std::pair<int64_t, PayerType>(0, PayerType::NonPayer),
                                     {twoWeeksAgo, PayerType::Active},
                                     {twoWeeksAgo - 1, PayerType::Lapsed}}) {
        Player().SetHasPaid(time);
        EXPECT_EQ(purchases.PayerType(), type);
        EXPECT_EQ(purchases.Get<int32_t>("payerType", -1), int32_t(type));
        // The comparison yields 0 or 1, so having paid is worth 1 cent here although no purchase
        // was tracked.
        EXPECT_EQ(Norvex::ServiceRef<StateSegmentationManager>()->LTVCents.Value(), time != 0);
    }
    BeUnderAge();
    EXPECT_EQ(purchases.AdsPayerType(), PayerType::Neutral);
    // The last payment is 14 days and a second old, so a limit of 15 days still gives Active. For
    // ads, a minor is Neutral whatever was paid.
    EXPECT_EQ(purchases.GetPayerTypeWithLapsedDays(15), PayerType::Active);
}

TEST_F(RecordsTest, SpentCoinsCountOnceHoweverOftenTheStateWasReplaced) {
    // Binds the statistics three more times before any coins move. If a bind left an earlier
    // listener in place, the 30 coins would be counted more than once.
    for (int change = 0; change < 3; change++)
        Replaced<Stats>("stats", "{}");
    ICurrency &coins = *The<Inventory>().GetCurrency("Coins");
    coins.Add(100);
    coins.Consume(30);
    // Only what is consumed counts; the 100 coins added don't.
    EXPECT_EQ(The<Stats>().Purchase().LifetimeCoinsSpent(), 30);
}

TEST_F(RecordsTest, PricePointsCountThirtyDays) {
    const int64_t oldest = PricePointHistory::OldestTimestamp();
    // Doubled braces are literal ones in Format. The list for 199 holds a timestamp just inside
    // the limit, a text and one a second too old.
    auto &points = Replaced<PricePointHistory>(
        "pricePointHistory", Format(R"({{"199":[{0},"x",{1}],"abc":[],"500":"text"}})", oldest, oldest - 1));
    // Only the first timestamp survives, and the key that is no number goes. The text under 500
    // stays, but adds nothing to the total below.
    EXPECT_EQ(Stored("pricePointHistory"), Format(R"({{"199":[{0}],"500":"text"}})", oldest));
    points.TrackPurchase(4.99f);
    EXPECT_EQ(points.TotalCentValue(), 199 + 499);
    EXPECT_EQ(points.TotalLast30DayCentValue(), 199);
    // 12.5 cents come out as 12, not 13.
    EXPECT_EQ(points.PriceToCentValue(0.125f), 12);
}

TEST_F(RecordsTest, APendingPurchaseOutlivesARestartAndIsNotBoughtTwice) {
    const Norvex::ServiceRef<Norvex::IPendingPurchases> pending;
    const auto pack = [](int32_t coins) {
        return std::make_shared<Norvex::StoreItem>("coins", Norvex::StorekitProductType::Consumable,
                                                   Norvex::RewardModels{{"Coins", coins}});
    };
    // The second Add under the same id is refused with an error and the first pack stays, which is
    // why the quantity is 1 after the reset.
    pending->Add("coins", pack(1));
    pending->Add("coins", pack(2), {{"order", 7}});
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("already saved")));
    AppUpdate::SoftReset::PerformSoftReset();
    // Gives the reset frames to finish. The launch logs its line as an error, so it is taken here
    // and must be the only one.
    Step(70);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("LastLaunchWasSoftReset: False"));
    ASSERT_EQ(pending->Items().size(), 1u);
    EXPECT_EQ(pending->Get("coins")->StoreItem->Rewards.at(0).Quantity, 1);
    EXPECT_FALSE(pending->HasConsumed("coins"));

    pending->Consume("coins", "receipt");
    EXPECT_TRUE(pending->HasConsumed("coins"));
    // Once consumed, the id is free again: this Add is accepted and its extra data is stored.
    pending->Add("coins", pack(2), {{"order", 7}});
    EXPECT_EQ(Json::Stringify(pending->Get("coins")->WebBlob), R"({"order":7})");
    pending->Remove("coins");
    EXPECT_FALSE(pending->Contains("coins"));
}

TEST_F(RecordsTest, WhatAnotherDeviceHasAskedForIsHandedOverHereButNotForSale) {
    const Norvex::ServiceRef<Norvex::IPendingPurchases> pending;
    // The purchase is JSON inside a JSON string, hence the escaped quotes.
    Player().StateData().Set("askedForPurchases", Json::Parse(R"({"pack": "{\"storeItem\": {\"sku\": \"pack\"}}"})"));
    std::shared_ptr<Norvex::StoreItem> sold;
    // The store doesn't offer the pack, though the pending purchases find it under the same id.
    EXPECT_FALSE(Norvex::ServiceRef<Norvex::IStoreItemProvider>()->TryGetItem("pack", sold));
    ASSERT_TRUE(pending->Get("pack"));

    pending->Consume("pack", "receipt");
    // Sent after Consume, because reading the state again must not turn the purchase back into an
    // unconsumed one.
    Norvex::Services::Event()->Dispatch<Norvex::FinishUserStateChangeEvent>();
    EXPECT_TRUE(pending->HasConsumed("pack"));
    // The key stays in the state after the purchase is consumed.
    EXPECT_EQ(Stored("askedForPurchases"), R"({"pack":""})") << "for the other device";
}

TEST_F(RecordsTest, TheInboxKeepsReadMarksAndDropsWhatIsNoMessage) {
    // Entry 2 is no object and is dropped. Entry 3 has a list for its timestamp, which is
    // reported, but the message stays until it is removed below.
    Inbox &inbox =
        Replaced<Inbox>("inbox", R"({"1":{"id":1,"isRead":true,"own":1},"2":5,"3":{"id":3,"timestamp":[]}})");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("found a list")));
    inbox.Remove("3");
    // Has the id of a stored message and is merged into it: isRead and the unknown field own
    // survive, while type and data are taken over. The next message has no id and is ignored.
    inbox.AddMessageFromServer(Json::Parse(R"({"id":"1","type":"life","data":{"quantity":2}})"));
    inbox.AddMessageFromServer(Json::Parse(R"({"type":"life"})"));
    ASSERT_EQ(inbox.GetMessages().size(), 1u);
    EXPECT_EQ(inbox.GetMessages()[0].data->quantity, 2);
    EXPECT_EQ(Stored("inbox"), R"({"1":{"id":"1","isRead":true,"own":1,"type":"life","fromId":"","subject":"",)"
                               R"("timestamp":0,"data":{"quantity":2}}})");
}

TEST_F(RecordsTest, TheMessageBoxesKeepEveryMessageApart) {
    const InboxV3MessageBox received = The<InboxV3Data>().ReceivedMessages();
    received.DebugStoreFakeMessages(3);
    received.StoreMessages({{.Id = "real", .DataType = "request_life_v3"}});
    // Marking an id that isn't there adds no message, as the count below shows.
    received.MarkMessageAsRead("missing");
    received.MarkMessageAsRead("real");
    EXPECT_EQ(received.DebugGetAllFakeMessageData().size(), 3u);
    // Deletes the 3 fake messages only; the real one keeps its read mark.
    received.DebugDeleteAllFakeMessageData();
    ASSERT_EQ(received.Count(), 1u);
    EXPECT_TRUE(received.TryGetMessageData("real")->IsRead());

    const InboxV3SentMessageBox sent = The<InboxV3Data>().SentMessages();
    // Messages sent within one millisecond need keys of their own, or Bo's would replace Ada's.
    // They come back in the order of sending.
    for (const char *recipient : {"Ada", "Bo"})
        sent.StoreOutgoingMessage(recipient, "send_life_v3");
    ASSERT_EQ(sent.Count(), 2u) << "Both were sent in one millisecond";
    EXPECT_EQ(sent.GetAllMessageData()[0].Recipient(), "Ada");
}

TEST_F(RecordsTest, EndingTheGameOverTheOfferOfMovesIgnoresIt) {
    The<DesperateBuyStats>().SetIncrementIgnoresScheduled(true);
    // A count of -1 is treated as 0, so the scheduled ignore brings it to 1.
    The<DesperateBuyStats>().SetLifetimeDBIgnores(-1);
    for (int start = 0; start < 2; start++)
        EXPECT_EQ(DesperateBuyStats().LifetimeDBIgnores(), 1);
}

TEST_F(RecordsTest, TheGuideOfTheProfileFindsItsRecord) {
    // Fetched before the record is replaced, so the service has to read the new one.
    const Norvex::ServiceRef<IUserIcon> profile;
    ASSERT_TRUE(profile);
    Replaced<UserIcon>("userIcon", R"({"hasSeenFTUE":true})");
    EXPECT_TRUE(profile->HasSeenFTUE());
}

TEST_F(RecordsTest, ACompetitionsStateFollowsAReplacedOne) {
    // A minimal competition: an empty leaderboard, a fixed id and the type of state to create.
    struct Chase : FakeEventModel, IBasicPVPModel {
        const std::vector<ItemData> &GetLeaderboardList() override { return rows; }
        std::string Id() const override { return "chase"; }
        std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const override {
            return std::make_unique<AirshipChasePvpState>(pvp, Id());
        }
        std::vector<ItemData> rows;
    } model;
    EXPECT_FALSE(NoModelPvpStateAccessor::IsTerminated("chase"));
    // Without a model nothing is created, so the lookup finds no state. The next call passes the
    // model, whose CreatePVPState supplies one.
    EXPECT_FALSE(The<PVPData>().GetEventData("chase"));
    auto &state = dynamic_cast<AirshipChasePvpState &>(*The<PVPData>().GetEventData(&model));

    Replaced<PVPData>("pvp", R"({"chase":{"goldCrowns":1,"isTerminated":true}})");
    EXPECT_TRUE(NoModelPvpStateAccessor::IsTerminated("chase"));
    for (const char *crown : {"silver", "silver", "tin"})
        state.IncrementCrown(crown);
    // The 2 is part of the key, numPurchasedOffer2, and the count stored under it is 1.
    state.IncrementNumPurchasedOffer(2);
    EXPECT_EQ(Stored("pvp"),
              R"({"chase":{"goldCrowns":1,"isTerminated":true,"silverCrowns":2,"numPurchasedOffer2":1}})");
    // Higher crowns count towards a lower goal: with 1 gold, 2 silver and no bronze stored, bronze
    // gives 3.
    for (const auto &[crown, count] : {std::pair("gold", 1), {"bronze", 3}, {"tin", 0}})
        EXPECT_EQ(state.GetPersonalGoalsCrownCount(crown), count) << crown;
}

}
