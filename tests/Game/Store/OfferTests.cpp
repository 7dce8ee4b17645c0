/*
 * Checks which offer the manager picks for a location, from requirements that the tests write into
 * OffersConfig. Requirements fills in a complete simple offer, SetOffers stores a set of them, and
 * Offered asks the manager and returns the winner's layout id. Asking can change the state: it can
 * begin an offer's pause or a starter pack's running time, so the order of the calls matters.
 * Purchases reach the manager as PurchaseSuccessEvent or through TrackOfferPurchaseStats, and the
 * tests read what was recorded from OfferData.
 */
#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/Stats.h"
#include "Game/Store/Offers/OccasionOffers.h"
#include "Game/Store/PurchaseNote.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::IsEmpty;

class OfferTest : public OffersTest {
protected:
    // The requirements of an offer, of the type SIMPLE unless `more` says otherwise.
    static Dictionary Requirements(std::string_view more) {
        const Dictionary all = Json::Parse(R"({"enabled": true, "offerType": "SIMPLE", "surfacingLocations": ["here"],
            "offersProductLayout": {"id": "layout", "itemID": "item", "type": "any", "offerId": "offer"}})")
                                   .AsDictionary();
        // A key in `more` replaces the whole value, without merging: an empty offersProductLayout
        // leaves no layout at all.
        for (const auto &[key, value] : Json::Parse(more).AsDictionary())
            all.Set(std::string(key), value);
        return all;
    }
    static void SetOffers(const std::vector<std::pair<std::string, std::string>> &offers) {
        const Dictionary all;
        for (const auto &[id, more] : offers)
            all.Set(id, Requirements(more));
        Services::Config()->Get<OffersConfig>()->FromObject(Dictionary{{"offerRequirements", all}});
    }
    // The layout of the offer that is made at the location; empty if there is none.
    std::string Offered(std::string_view location = "here") {
        const OfferRequirements *winner = offers.TryGetOfferReqsForLocation(location);
        return winner ? winner->offersProductLayout.productLayoutId : "";
    }

    IOffersManager &offers = *ServiceRef<IOffersManager>();
    const OfferData &state = *Player().GetComponent<OfferData>();
};

TEST_F(OfferTest, RequirementsSayWhereAndToWhomAnOfferIsMade) {
    // One coin below 500 shows that maxCoins is exclusive: 499 rules the offer out, 500 lets it
    // through.
    Stock("Coins").SetQuantity(499);
    // The duration counts from the start: with 100, a start 50 ago still has 50 to run, while one
    // 50 ahead has not begun.
    const int64_t now = DateTimeUtil::GetUnixTime();
    const struct {
        std::string more;
        bool isMade;
    } cases[] = {
        {"{}", true},
        {R"({"enabled": false})", false},
        {R"({"surfacingLocations": ["Here"]})", false},
        {R"({"minimumLevel": 2})", false},
        {R"({"maxCoins": 499})", false},
        {R"({"maxCoins": 500})", true},
        {Format(R"({{"startTime": {0}, "duration": 100}})", now + 50), false},
        {Format(R"({{"startTime": {0}, "duration": 100}})", now - 50), true},
        {R"({"offersProductLayout": {}})", false},
        {R"({"offerType": "TEAMS", "customData": {"teamReward": {"key": "Coins", "quantity": 5}}})", false},
    };
    for (const auto &[more, isMade] : cases) {
        SetOffers({{"offer", more}});
        EXPECT_EQ(!Offered().empty(), isMade) << more;
    }

    // A team in the player's own state isn't enough for a team offer: the service has to confirm it.
    Player().GetComponent<Teams>()->SetClubId("bakers");
    // Index 9 is the TEAMS row, the last of the table; a row put before it would shift it.
    SetOffers({{"offer", cases[9].more}});
    EXPECT_EQ(Offered(), "");

    // The most urgent offer wins: "b" and "c" are equally urgent, so it is the first of them. "b" can be bought only
    // once.
    SetOffers({{"a", R"({"offersProductLayout": {"id": "a", "itemID": "i", "type": "t", "offerId": "a"}})"},
               {"b", R"({"priority": 11, "maxPurchaseCount": 1,
                         "offersProductLayout": {"id": "b", "itemID": "i", "type": "t", "offerId": "b"}})"},
               {"c", R"({"priority": 11,
                         "offersProductLayout": {"id": "c", "itemID": "i", "type": "t", "offerId": "c"}})"}});
    EXPECT_EQ(Offered(), "b");
    offers.TrackOfferPurchaseStats("b");
    // "a" has no maxPurchaseCount, and its purchase is not counted: its entry stays at 0. "b" has
    // reached its limit of 1, which leaves "c".
    offers.TrackOfferPurchaseStats("a");
    EXPECT_EQ(Offered(), "c");
    EXPECT_EQ(state.GetPurchaseStatsEntry("a").PurchaseCount(), 0);
}

TEST_F(OfferTest, WhoHasPaidMoreIsOfferedAnotherBundle) {
    Play();
    const std::string custom = R"("customData": {"bundle_desperate_buy_1": {"id": "one"},
        "bundle_desperate_buy_2": {"id": "two"}, "bundle_desperate_buy_3": {"id": "three"})";
    const PurchaseStats stats = Player().GetComponent<Stats>()->Purchase();
    // Exactly 10 dollars still gets the second bundle and 10.01 the third. With the average
    // compared, 60 dollars over 4 purchases make 15, which is above the pivot of 12. In the last
    // row, an offer that waits for 2 attempts is not made yet.
    const struct {
        PayerType payer;
        float dollars;
        int64_t purchases;
        std::string more;
        std::string layout;
    } cases[] = {
        {PayerType::NonPayer, 0, 0, "", "one"},
        {PayerType::Active, 10, 1, "", "two"},
        {PayerType::Active, 10.01f, 1, "", "three"},
        {PayerType::Lapsed, 60, 4, R"(, "compareByAverageTransactionValue": true}, "pivotDollarsAmount2": 12)",
         "three"},
        {PayerType::NonPayer, 0, 0, R"(, "shownAfterAttemptsMade": 2)", ""},
    };
    for (const auto &each : cases) {
        stats.SetPayerType(each.payer);
        stats.SetLifetimeDollarsSpent(each.dollars);
        stats.SetLifetimeDollarPurchaseCount(each.purchases);
        // A row whose text holds a closing brace has ended customData itself, so one more brace
        // ends the object. The others are still inside customData and need two.
        const bool isClosed = each.more.find('}') != each.more.npos;
        SetOffers(
            {{"DesperateBuyOfferReqs", R"({"offerType": "DESP_BUY", "shownOfferDelay": 60, "purchaseCooldown": 600,
            )" + custom + each.more + (isClosed ? "}" : "}}")}});
        EXPECT_EQ(Offered(), each.layout) << int(each.payer) << each.more;
        // This kind of offer pauses after each showing.
        EXPECT_EQ(Offered(), "");
        // Ends the pause that the showing began, so that the next row starts without it.
        ServiceRef<ITimeboxService>()->RemoveEvent("DesperatBuyOffer");
    }
    SetOffers({{"DesperateBuyOfferReqs", R"({"offerType": "DESP_BUY", "purchaseCooldown": 600})"}});
    // The payment comes without a tap before it, so the note in its item is what ties it to the
    // offer. purchaseCooldown then has to hold the offer back.
    PurchaseSuccessEvent paidLate;
    paidLate.storeItem = PurchaseNote{.offer = "DesperateBuyOfferReqs"}.AddTo(HardStoreItem());
    Services::Event()->Dispatch(paidLate);
    EXPECT_EQ(Offered(), "");
}

TEST_F(OfferTest, StarterPacksFollowEachOtherUntilOneIsBought) {
    for (const char *name : {"one", "two"}) {
        HardStoreItem item;
        item.ProductId = item.storekitSku = name;
        Services::Config()->Get<StoreConfig>()->AddNewHardStoreItems({item});
    }
    const auto pack = [](int32_t level, std::string_view name) {
        return Requirements(Format(R"({{"offerType": "STARTER_PACK_OFFER", "minimumLevel": {0}, "duration": 100,
            "surfacingLocations": ["postGame", "store"],
            "offersProductLayout": {{"id": "{1}", "itemID": "{1}", "type": "any", "offerId": "offer"}} }})",
                                   level, name));
    };
    Services::Config()->Get<OffersConfig>()->FromObject(
        Dictionary{{"offerRequirements", Dictionary()},
                   {"starterPackRequirements", Dictionary{{"requirementsList", List{pack(15, "one"), pack(20, "two")}},
                                                          {"postGamePopupSurfacingDelay", 10}}}});
    const auto inStore = [&] { return offers.TryGetStoreOfferReqs().size(); };

    Player().SetUnlockedLevel(14);
    EXPECT_EQ(Offered("postGame"), "");
    Player().SetUnlockedLevel(30);
    // Level 30 is enough for both packs, yet neither is in the store until the first has been made
    // after a game.
    EXPECT_EQ(inStore(), 0u);
    EXPECT_EQ(Offered("postGame"), "one");
    EXPECT_EQ(inStore(), 1u);
    EXPECT_EQ(Offered("postGame"), "");
    // 11 seconds are past the delay of 10 but within the pack's 100. The next 100 bring the total
    // to 111 and end it.
    StepSeconds(11);
    EXPECT_EQ(Offered("postGame"), "one");
    StepSeconds(100);
    EXPECT_EQ(inStore(), 0u);
    EXPECT_EQ(Offered("postGame"), "") << "the clock may be wrong";
    // The second pack waits until a server's time has been heard.
    ServersTime::Hear(DateTime::UtcNow());
    EXPECT_EQ(Offered("postGame"), "two");

    // The payment for the pack "one" arrives only after its offer has ended.
    PurchaseSuccessEvent bought;
    // Another SKU must leave the mark unset, which the check at the start of the second round
    // shows.
    for (const char *sku : {"another", "one"}) {
        EXPECT_FALSE(state.GetStarterPackOfferData().Purchased());
        bought.storeItem = std::make_shared<StoreItem>(sku, StorekitProductType::Consumable);
        Services::Event()->Dispatch(bought);
    }
    EXPECT_TRUE(state.GetStarterPackOfferData().Purchased());
    // Past the delay of 10, so the missing offer is due to the purchase and not to the pause.
    StepSeconds(11);
    EXPECT_EQ(Offered("postGame"), "");
    EXPECT_EQ(inStore(), 0u);
}

}
}
