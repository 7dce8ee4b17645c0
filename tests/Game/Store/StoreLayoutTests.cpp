/*
 * Checks which shelves a store is built from and which of them a player gets to see. The layout
 * tests write JSON into the config, build a store and compare the ids in the order they come out,
 * so a refused entry shows by its absence. The condition tests extend the same fixture but run a
 * single validator on a hand-made context, and they change the player's stats, his stock or the
 * store context between calls. The steps of a test share that state, so each one starts from what
 * the step before it left.
 */
#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Campaigns/IStorefrontCampaigns.h"
#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Player/Stats.h"
#include "Game/Store/StoreContent.h"
#include "Game/Store/StoreContext.h"
#include "Game/Store/StoreLayoutConfigs.h"

#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using enum StoreLayoutDataSource;

struct StoreLayoutTest : OffersTest {
    // Flattens the store into layout ids. A section contributes its own id ahead of its products,
    // so one list shows both the selection and the order.
    std::vector<std::string> Build(const std::string &id, StoreLayoutDataSource source) {
        const auto store = layouts->ConstructStoreFromDefinition({.layoutId = id, .source = source, .context = "Test"});
        std::vector<std::string> ids;
        for (const StoreProductLayoutPtr &layout : store->Value())
            ids.push_back(layout->productLayoutId);
        return ids;
    }
    const Norvex::ServiceRef<IStoreLayoutProvider> layouts{};
};

TEST_F(StoreLayoutTest, ALayoutThatCannotBeReadTakesNoOtherAlong) {
    // The priority of corner is text where a number is needed. That costs corner alone: stall
    // comes later in the same config and is still built.
    Configure<StoreLayoutConfig>(R"({
        "a": {"layoutType": "storeDefinition", "storeName": "corner", "content": {"coins_1": {"priority": "high"}}},
        "b": {"layoutType": "storeDefinition", "storeName": "stall", "content": {"coins_1": {}}}})");
    EXPECT_THAT(Build("stall", STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG), ElementsAre("coins_1"));
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("corner")));
    // With the number 1 as priority the same store name builds, so an earlier refusal does not
    // stick once the config is replaced.
    Configure<StoreLayoutConfig>(R"({
        "a": {"layoutType": "storeDefinition", "storeName": "corner", "content": {"coins_2": {"priority": 1}}}})");
    EXPECT_THAT(Build("corner", STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG), ElementsAre("coins_2"));
}

TEST_F(StoreLayoutTest, SectionsAndProductsStandByPriorityWithoutWhatIsRefused) {
    // Lower priorities come first: snacks (1) before coins_3 (5), and inside snacks coins_4 (1)
    // before coins_2 (2). coins_1 is switched off, and unknown_item is refused both in the store
    // and inside bare. That leaves bare without a product, so its heading goes too, although -1
    // would have put it first.
    Configure<StoreLayoutConfig>(R"({
        "a": {"layoutType": "storeDefinition", "storeName": "corner", "content": {
            "coins_3": {"priority": 5}, "snacks": {"priority": 1}, "coins_1": {"enabled": false},
            "bare": {"priority": -1}, "unknown_item": {"priority": 9}}},
        "b": {"layoutType": "storeSectionLayout", "id": "snacks", "type": "SECTION_DEFAULT", "data": {"title": "t"},
            "content": {"coins_2": {"priority": 2}, "coins_4": {"priority": 1}}},
        "c": {"layoutType": "storeSectionLayout", "id": "bare", "type": "SECTION_DEFAULT",
            "content": {"unknown_item": {}}},
        "d": {"layoutType": "storeProductLayout", "id": "unknown_item", "itemID": "nothing", "type": "StoreCoinPack"}})");
    EXPECT_THAT(Build("corner", STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG),
                ElementsAre("snacks", "coins_4", "coins_2", "coins_3"));
    const StoreLayoutAttributes corner{"corner", STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG, "Test", nullptr};
    EXPECT_TRUE(layouts->IsStoreDefinitionIdValid(corner));
    EXPECT_EQ(layouts->GetDefaultStoreDefinitionId(corner), "main_store");
    // The JSON above lists coins_2 without defining it, so its product id has to come from a
    // layout outside that config.
    const auto single =
        layouts->GetStoreProductLayout({"coins_2", STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG, "Test", nullptr});
    EXPECT_EQ(single->Value()->storeProductId, "com.pelloq.tarrowby.currencytier2");
}

// Plays the campaign service and answers inside the call, so the storefront is there when Build
// reads the result without stepping a frame.
struct OneStorefront final : ICRMv3Manager, IStorefrontCampaigns {
    void CheckTrigger(const std::string &, Action onCheckComplete) override { onCheckComplete(); }
    std::shared_ptr<ITemplateSaleAction> CurrentTemplateSale() const override { return nullptr; }
    void FindStorefront(Delegate<void(const Value &)> callback) override { callback(definition); }
    // Default-constructed until a test assigns it, which counts as having no campaign storefront
    // and lets the fallback through.
    Value definition;
};

TEST_F(StoreLayoutTest, ACampaignsStorefrontTakesThePlaceOfTheFallback) {
    OneStorefront &campaigns = Provide<ICRMv3Manager, OneStorefront>();
    // Entries without priorities keep the order in which they are written, so b stays before a.
    // The entry with nothing but an id and the one with a null id are dropped, and together they
    // leave a single error.
    Configure<DynamicStorefrontConfig>(R"({"fallbackStoreDefinition": [
        {"id": "b", "itemID": "com.pelloq.tarrowby.currencytier1", "type": "StoreCoinPack"},
        {"id": "broken"}, {"id": null}, {"id": "a", "itemID": "com.pelloq.tarrowby.currencytier2", "type": "StoreCoinPack"}]})");
    EXPECT_THAT(Build("dynamic_storefront", DYNAMIC_STOREFRONT_AND_CRM), ElementsAre("b", "a"));
    EXPECT_EQ(TakeErrors().size(), 1u);
    // The definition is changed between two builds, so the second one has to ask the campaigns
    // again. The sale replaces the fallback entirely instead of being added to it.
    campaigns.definition =
        Json::Parse(R"([{"id": "sale", "itemID": "com.pelloq.tarrowby.currencytier1", "type": "StoreCoinPack"}])");
    EXPECT_THAT(Build("dynamic_storefront", DYNAMIC_STOREFRONT_AND_CRM), ElementsAre("sale"));
}

// --- Conditions in layouts ---

struct StoreValidatorTest : StoreLayoutTest {
    // Loads a validator of the given type from a mounted JSON file and runs it on a fresh context.
    // The data is pasted in unquoted and must itself be valid JSON, while itemId is put between
    // quotes.
    bool Passes(const std::string &type, const std::string &data, const std::string &itemId = {}) {
        // A new name for each call (check1, check2 and so on) keeps a load from finding the file
        // of an earlier call.
        const std::string name = "check" + ToText(++files);
        ContentLoader::Current().Mount(name, {{"Check.json", R"({"type": ")" + type + "\"}"}});
        const auto layout = std::make_shared<StoreProductLayout>();
        layout->FromObject(
            Json::Parse(R"({"id": "x", "itemID": ")" + itemId + R"(", "type": "t", "data": )" + data + "}"));
        ProductContentContext context;
        context.StoreContext = store;
        context.ProductLayout = layout;
        std::shared_ptr<HardStoreItem> hard;
        std::shared_ptr<SoftStoreItem> soft;
        // Hard items are tried before soft ones. An id that neither lookup knows leaves
        // context.Item unset, which is how the validators are tried without an item.
        if (Norvex::Services::Config()->Get<StoreConfig>()->TryGetItem(itemId, hard))
            context.Item = hard;
        else if (Norvex::Services::Config()->Get<StoreConfig>()->TryGetItem(itemId, soft))
            context.Item = soft;
        return ContentLoader::Current().Load<AbstractStoreProductValidator>(name + "/Check")->IsDataValid(&context);
    }
    const std::shared_ptr<StoreContext> store = std::make_shared<StoreContext>();
    int files = 0;
};

TEST_F(StoreValidatorTest, WhatThePlayerHasSpentDecidesWhatHeSees) {
    // Returned by value, yet nothing writes it back, so its setters have to reach the player's own
    // stats.
    const PurchaseStats purchases = Player().GetComponent<Stats>()->Purchase();
    // The dollar range includes its lower end and excludes its upper one: with 5 to 10, a player
    // at 5 passes and one at 10 fails, unless the range is negated. A limit that is not a number,
    // such as much, restricts nothing, whereas a quest model that does not exist fails the check.
    const struct {
        PayerType payer;
        float spent;
        std::string data;
        bool passes;
    } cases[] = {{PayerType::NonPayer, 0, R"({"payerRestriction": "nonPayer"})", true},
                 {PayerType::Active, 5, R"({"payerRestriction": "nonPayer"})", false},
                 {PayerType::Active, 5, R"({"payerRestriction": "payer"})", true},
                 {PayerType::Active, 5, R"({"minDollarsSpent": "5", "maxDollarsSpent": "10"})", true},
                 {PayerType::Active, 10, R"({"minDollarsSpent": "5", "maxDollarsSpent": "10"})", false},
                 {PayerType::Active, 10,
                  R"({"minDollarsSpent": "5", "maxDollarsSpent": "10", "negateMinMaxDollarsSpent": "True"})", true},
                 {PayerType::Active, 5, R"({"minDollarsSpent": "much"})", true},
                 {PayerType::Active, 5, R"({"platformRestriction": "ios"})", false},
                 {PayerType::Active, 5, R"({"platformRestriction": "mobile"})", true},
                 {PayerType::Active, 5, R"({"questActive": "NoSuchQuestModel"})", false}};
    for (const auto &[payer, spent, data, passes] : cases) {
        purchases.SetPayerType(payer);
        purchases.SetLastPurchaseDollarSpent(spent);
        EXPECT_EQ(Passes("StoreEntryValidator", data), passes) << data << " " << spent;
    }
}

TEST_F(StoreValidatorTest, APlayerWhoIsShortSeesWhatHelps) {
    const std::string small = "com.pelloq.tarrowby.currencytier1", any = R"({"title": "t"})";
    // With 300 coins and a target of 500 the player is 200 short, which the small pack still
    // covers. A target of 501 leaves him 201 short, and the pack is refused.
    Stock("Coins").SetQuantity(300);
    store->SetTargetReward(std::make_shared<Norvex::RewardModel>("Coins", 500));
    EXPECT_TRUE(Passes("StoreEntryValidator", any, small));
    store->SetTargetReward(std::make_shared<Norvex::RewardModel>("Coins", 501));
    EXPECT_FALSE(Passes("StoreEntryValidator", any, small));
    // The target of 501 still stands, but naming the currency that ran out lets the pack through
    // again.
    store->SetInsufficientFundsTargetName("Coins");
    EXPECT_TRUE(Passes("StoreEntryValidator", any, small));

    EXPECT_FALSE(Passes("BundleLivesValidator", any, "lives_5"));
    // An empty stock lets the bundle through, and a single heart is enough to hide it again.
    Stock("Hearts").SetQuantity(0);
    EXPECT_TRUE(Passes("BundleLivesValidator", any, "lives_5"));
    Stock("Hearts").SetQuantity(1);
    EXPECT_FALSE(Passes("BundleLivesValidator", any, "lives_5"));
    EXPECT_FALSE(Passes("StoreSkuValidator", any, "nothing"));
    EXPECT_FALSE(Passes("BundlePetsValidator", any, small));
}

TEST(StoreContextTest, ReadingFillsInAndANewWishBeginsAnew) {
    StoreContext context;
    EXPECT_EQ(context.EntryPoint(), "");
    // The getter has stored its default under the key, so reading an entry point changes the data
    // of the context.
    EXPECT_TRUE(context.Data().Has("ENTRY_POINT_KEY"));
    // Both flags are raised first, because the setters that follow have to lower them again. The
    // reward must survive the later choice of a section.
    context.SetTargetRewardBought(true);
    context.SetShowMoreButton(true);
    context.SetInsufficientFundsTargetName("Coins");
    context.SetTargetReward(std::make_shared<Norvex::RewardModel>("Coins", 5));
    context.SetTargetSectionToShow("coins");
    EXPECT_FALSE(context.TargetRewardBought() || context.ShowMoreButton());
    EXPECT_EQ(context.TargetReward()->Quantity, 5);
    // Reset drops the wanted reward but keeps the name of the currency that ran out, so code that
    // reuses a context must not expect an empty one.
    context.Reset();
    EXPECT_FALSE(context.TargetReward());
    EXPECT_EQ(context.InsufficientFundsTargetName(), "Coins");
}

}
}
