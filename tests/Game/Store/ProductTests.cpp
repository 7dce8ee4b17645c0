/*
 * Puts product tiles on a bare canvas and checks what they show, when a tap reaches the till and
 * how a purchase ends. Make takes a tile through its steps: instantiate, Setup with a layout, then
 * ValidateAndBind. A tap through OnButton calls FakeTill, which here just notes the context, so
 * the purchase stays open until the test calls OnComplete on the tile or ends it in another way.
 * The block behind StoreProduct::IsInputBlocked is shared by the tiles, so one open purchase stops
 * taps on the others too.
 */
#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/Events/StoreEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Store/FakeHappyHour.h"
#include "Game/Store/FakeTill.h"
#include "Game/Store/Products/OfferBundles.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

class ProductTest : public OffersTest {
protected:
    // The catalogue has to hold these items before a tile is made, since a layout names its item
    // by id. "nothing" is a copy of the soft item without rewards.
    ProductTest() {
        HardStoreItem hard;
        hard.ProductId = "pack";
        hard.storekitSku = "sku";
        hard.price = 4.99f;
        hard.StorekitPrice = "$4.99";
        hard.Rewards = {{"Coins", 500}, {"SpoonBooster", 3}, {"BombBreakerBooster", 3}, {"RowBreakerBooster", 2}};
        SoftStoreItem soft;
        soft.ProductId = "spoons";
        soft.Currency = "Coins";
        soft.Cost = 150;
        soft.Rewards = {{"SpoonBooster", 3}};
        SoftStoreItem empty = soft;
        empty.ProductId = "nothing";
        empty.Rewards.clear();
        StoreConfig &catalogue = *Services::Config()->Get<StoreConfig>();
        catalogue.AddNewHardStoreItems({hard});
        catalogue.AddNewSoftStoreItems({soft, empty});
    }
    // "offer" as the offerId ties the tile to the requirements and purchase count that a test
    // stores under that name. T must sit on the root of the template.
    template <typename T>
    T &Make(const std::string &tile, const std::string &item, const std::string &type = "any") {
        auto layout = std::make_shared<OffersProductLayout>();
        layout->FromObject(Dictionary{{"id", "tile"}, {"itemID", item}, {"type", type}, {"offerId", "offer"}});
        ProductContentContext context;
        context.ProductLayout = layout;
        T &product =
            *Instantiate(ContentLoader::Current().Load<Template>("offers/tiles/" + tile)->Root(), shelf->GetTransform())
                 ->template GetComponent<T>();
        product.Setup(context);
        EXPECT_TRUE(product.ValidateAndBind());
        return product;
    }
    static std::string Text(const StoreProduct &product, std::string_view name) {
        for (const Label *label : product.GetComponentsInChildren<Label>(true)) {
            if (label->Name() == name)
                return label->Text();
        }
        return "none";
    }

    FakeTill &till = Provide<Tarrowby::IPurchaseService, FakeTill>();
    SceneObject *const shelf = [] {
        SceneObject *object = SceneObject::New<RectTransform>("Shelf");
        object->AddComponent<Canvas>();
        return object;
    }();
};

TEST_F(ProductTest, NoTileTakesATapUntilThePurchaseHasEnded) {
    auto &spoons = Make<ProductBundleBooster>("Booster", "spoons");
    auto &pack = Make<ProductBundleLarge>("Large", "pack");
    EXPECT_EQ(Text(spoons, "Caption"), " <sprite name=\"coin\">150");
    EXPECT_EQ(Text(pack, "Caption"), "$4.99");
    // Three taps, but just the first reaches the till: the second on the same tile and the one on
    // the other tile are dropped. A failed purchase has to free the input just like a successful
    // one.
    for (const bool success : {false, true}) {
        spoons.OnButton();
        spoons.OnButton();
        pack.OnButton();
        EXPECT_THAT(std::exchange(till.asked, {}), ElementsAre(static_cast<IPurchaseContext *>(&spoons)));
        static_cast<IPurchaseContext &>(spoons).OnComplete(success);
        EXPECT_FALSE(StoreProduct::IsInputBlocked());
    }
    // The input is also unblocked if the player is short of coins, or if the product is destroyed during its purchase.
    spoons.OnButton();
    Services::Event()->Dispatch<InsufficientFundsEvent>();
    // This tap reaches the till because the event has freed the input; it brings the count to 2
    // and blocks the input again.
    pack.OnButton();
    EXPECT_EQ(till.asked.size(), 2u);
    // The step gives the destruction time to take effect; OnComplete is not called for this
    // purchase.
    Destroy(pack.Host());
    Step();
    EXPECT_FALSE(StoreProduct::IsInputBlocked());
}

TEST_F(ProductTest, ATapBuysNothingForCoinsThatTheShelvesHaveNoMore) {
    auto &sale = Provide<IHappyHourHelper, FakeHappyHour>();
    auto &spoons = Make<ProductBundleBooster>("Booster", "spoons", "StoreHappyHour");
    // The sale ends between binding and tap, so OnButton has to check it again. It hides the
    // tile's content instead of buying.
    sale.isActive = false;
    spoons.OnButton();
    EXPECT_TRUE(till.asked.empty());
    EXPECT_FALSE(spoons.ContentRoot()->IsActiveSelf());
    EXPECT_FALSE(StoreProduct::IsInputBlocked());
}

TEST_F(ProductTest, TheFirstRewardStandsOutAndTheOthersShareRowsByTheirKind) {
    const auto &pack = Make<ProductBundleLarge>("Large", "pack");
    Step(2);
    const auto rows = pack.GetComponentsInChildren<RewardItemContainer>();
    ASSERT_EQ(rows.size(), 2u);
    std::vector<std::string> shown;
    for (const RewardItem *reward : pack.GetComponentsInChildren<RewardItem>())
        shown.push_back(reward->Key());
    // The coins come first, as in the catalogue. The other three change their order, because the
    // two breakers share a row and the spoons come in the other one.
    EXPECT_THAT(shown, ElementsAre("Coins", "BombBreakerBooster", "RowBreakerBooster", "SpoonBooster"));
    auto &controller = *pack.GetComponentInChildren<RewardItemContainersController>();
    const auto rowOf = [&](const Value &named) {
        return controller.TryParseRewardDataContainer({"Coins", 1, Dictionary{{"Container", named}}}, "Container");
    };
    // Row numbers are limited to 0 through 2, whether given as text or as a number: "7" becomes 2
    // and -3 becomes 0. Text that is not a number names no row.
    EXPECT_EQ(rowOf("7"), 2);
    EXPECT_EQ(rowOf(-3), 0);
    EXPECT_EQ(rowOf("abc"), std::nullopt);
    controller.Initialize({{"AirshipChallenge", 1, Dictionary{{"id", "airship_moon"}, {"container", 0}}}});
    const auto &airship = rows[0]->GetComponentInChildren<RewardItem>()->RewardData();
    ASSERT_TRUE(airship && airship->FindData("id")) << "Its picture depends on it";
    EXPECT_EQ(*airship->FindData("id"), "airship_moon");
    controller.Initialize({});
    EXPECT_FALSE(rows[0]->Host()->IsActiveSelf()) << "The rewards of the product before it";

    EXPECT_FALSE(Make<ProductBundleBooster>("Booster", "nothing").GetComponentInChildren<RewardItem>());
}

TEST_F(ProductTest, AnOfferSaysHowOftenAndHowLongItCanBeBought) {
    ServersTime::Hear(DateTime::UtcNow());
    const int64_t now = DateTimeUtil::GetUnixTime();
    const auto offer = [&](int32_t count, int64_t start, int32_t duration) {
        Services::Config()->Get<OffersConfig>()->FromObject(
            Dictionary{{"offerRequirements", Dictionary{{"offer", Dictionary{{"enabled", true},
                                                                             {"offerType", "SIMPLE"},
                                                                             {"surfacingLocations", List{"store"}},
                                                                             {"maxPurchaseCount", count},
                                                                             {"startTime", start},
                                                                             {"duration", duration}}}}}});
    };
    // Setting the count on this entry changes the player's record, which the tile reads when it is
    // bound.
    const auto entry = Player().GetComponent<OfferData>()->GetPurchaseStatsEntry("offer");
    const auto isOnSale = [](const StoreProduct &product) {
        return product.ScalingBuyButton()->BuyButton().IsInteractable();
    };
    // Began 10 seconds ago and lasts 100, so 90 are left. With 1 of 3 bought, the label says 2/3.
    offer(3, now - 10, 100);
    entry.SetPurchaseCount(1);
    auto &product = Make<ProductBundleLargeOffer>("LargeOffer", "pack");
    EXPECT_EQ(Text(product, "Left"), "2/3 left");
    EXPECT_TRUE(isOnSale(product));

    // Only a success event for the offer's own SKU counts as a purchase, and only once.
    PurchaseSuccessEvent bought;
    product.OnButton();
    for (const char *sku : {"another", "sku", "sku"}) {
        bought.storeItem = std::make_shared<StoreItem>(sku, StorekitProductType::Consumable);
        Services::Event()->Dispatch(bought);
    }
    // Completion adds no purchase of its own: the count stays at the 2 that the event led to.
    static_cast<IPurchaseContext &>(product).OnComplete(true);
    EXPECT_EQ(entry.PurchaseCount(), 2);
    EXPECT_EQ(Text(product, "Left"), "1/3 left");

    // 10 and 92 make 102, past the duration of 100.
    StepSeconds(92);
    EXPECT_FALSE(isOnSale(product));
    offer(1, now + 1000, 100);
    entry.SetPurchaseCount(0);
    // The tile is bound again to pick up the changed requirements and count.
    product.Bind();
    EXPECT_EQ(Text(product, "Left"), "Only one!");
    EXPECT_FALSE(product.GetComponentInChildren<ClipPlayer>());
}

}
}
