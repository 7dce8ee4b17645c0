/*
 * Checks how rows of a spreadsheet become the JSON and the report rows of the economy tools. Many
 * tests go through Fill, which hands a template function the rows, extra JSON data and a text with
 * placeholders, and returns that text as the function has changed it. Cells that can't be read
 * throw, whereas several kinds of missing or contradictory entries are logged and left out. A
 * reward cell holds a quantity, or a quantity and a weight in braces.
 */
#include "CommonSdk/LoggedLines.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/LiveEvents/Lemonade/RiraQuestModel.h"
#include "LevelEditor/Economy/EconomyAssetSyncSettings.h"
#include "LevelEditor/Economy/PexlarProjectHelpers_Tavro.h"

namespace LevelEditor {
namespace {

using Helpers = PexlarProjectHelpers_Tavro;
using Kelvane::CommonSdk::LoggedLines;
using testing::ElementsAre;
using testing::HasSubstr;
using Rows = std::vector<Dictionary>;

// Returns the template as the function has filled it in.
template <typename Function>
std::string Fill(Function function, Rows rows, std::string text, std::string jsonData = "",
                 PexlarTavroGSheetSyncSettings *settings = nullptr, std::vector<std::string> *lines = nullptr) {
    const auto info = std::make_shared<PexlarTavroGSheetSyncSettings::ActionSyncInfo>();
    // These two names turn up in logged messages as Action: Sale (offers), and the first also
    // fills %event_id.
    info->tavroResourceName = "Sale";
    info->templateProcessorType = "offers";
    info->rowData = std::move(rows);
    info->jsonData = std::move(jsonData);
    // The function changes this string in place, so a template it gives up on comes back
    // unaltered.
    const auto json = std::make_shared<std::string>(std::move(text));
    function(info, json, settings, [lines](std::string_view line, const auto &) {
        if (lines)
            lines->emplace_back(line);
    });
    return *json;
}

TEST(EconomyColumns, SheetsAreAskedForThemAndRowsFillThem) {
    EconomyRewardHelper helper;
    std::vector<std::string> names;
    // The second call must add nothing: the count stays 26 and doesn't become 52.
    for (int times = 0; times < 2; ++times)
        helper.SetupColumnHeaderNames({}, names);
    ASSERT_EQ(names.size(), 26u);
    EXPECT_EQ(Join(",", std::vector(names.begin(), names.begin() + 5)), "action_name,sub_type,SKU,IAP Cost,Coins");
    EXPECT_EQ(names.back(), "Buzz Token");
    EXPECT_EQ(helper.physicalColumnNameToLogicalKeyMap().size(), 24u);
    EXPECT_EQ(helper.physicalColumnNameToLogicalKeyMap().at("Bomb"), "BombBreakerBooster");
}

TEST(EconomyColumns, CellsOfRewardsHaveAQuantityAndMaybeAWeight) {
    const auto rewards = [](const char *column, const char *cell) {
        return ToJson(Helpers::ProcessGSheetRewardRow({{"SKU", "a.b"}, {column, cell}}));
    };
    EXPECT_EQ(rewards("Coins", "500"), R"([{"key":"Coins","quantity":500}])");
    EXPECT_EQ(rewards("Bomb", " {5, 2} "), R"([{"key":"BombBreakerBooster","quantity":5,"weight":2}])");
    EXPECT_EQ(rewards("BombBreakerBooster", "1"), R"([{"key":"BombBreakerBooster","quantity":1}])");
    // A quantity below 1 gives no reward, and is no error.
    for (const char *nothing : {"", "0", "-3"})
        EXPECT_EQ(rewards("Coins", nothing), "[]") << nothing;
    // 1,500 isn't taken for 1500, a weight of 0 is refused, and braces must hold exactly two
    // numbers.
    for (const char *wrong : {"1,500", "{5,0}", "{5}", "{5,2,1}", "many"})
        EXPECT_THROW(rewards("Coins", wrong), FormatError) << wrong;
}

TEST(EconomyColumns, EachOfferIsARowOfAReport) {
    using Formatter = EconomyRewardHelper::RewardFormatter;
    // Pads a row with tabs to the full 25. The count is the number of tabs already in the cells
    // and has to be exact.
    const auto row = [](const std::string &cells, size_t count) { return cells + std::string(25 - count, '\t'); };
    Tarrowby::HardStoreItem item;
    item.storekitSku = "A";
    item.ProductId = "B";
    item.price = 4.99f;
    item.Rewards = {{"Coins", 500}, {"X", 1}};
    TavroAction action;
    action.Name = "Sale";
    std::vector<std::string> lines;
    const auto log = [&](std::string_view line, auto) { lines.emplace_back(line); };
    Formatter::SkuValues values;
    EXPECT_EQ(Formatter::GetRewardRow(&item, &values, action, log, {0}), row("\tA\tB\t4.99\t500", 4));
    EXPECT_THAT(lines, ElementsAre("Reward column 'X' not found in rewardColumnData."));
    EXPECT_EQ(values["Sale$*$*A$*$*(0)"]["Coins"], "500");
    // The key is made of the action's name, the SKU and the number passed in, so the same offer
    // with the same number a second time is a duplicate.
    EXPECT_THROW(Formatter::GetRewardRow(&item, &values, action, log, {0}), DuplicateKeyError);

    Tarrowby::RiraConfigBuyOneOffer one;
    // The price comes from the last part of the SKU, 9_99 giving 9.99. The SKU of the next offer,
    // all, holds no price and gets -1.00.
    one.sku = "x.y.bundle.9_99";
    EXPECT_EQ(Formatter::GetRewardRow(&one, nullptr, action, nullptr, {2}),
              row("\tx.y.bundle.9_99\tBuyOneOffer_2\t9.99", 3));
    Tarrowby::RiraConfigBuyAllOffer all;
    all.sku = "all";
    EXPECT_EQ(Formatter::GetRewardRow(&all, &values, action, nullptr, {Value::Box(Norvex::RewardModels{{"Coins", 7}})}),
              row("\tall\tBuyAllOffer\t-1.00\t7", 4));
    EXPECT_TRUE(values.contains("Sale$*$*all"));
    EXPECT_EQ(Formatter::GetRewardRow({}, nullptr, action), row("", 0));
    EXPECT_TRUE(Formatter::GetHeader().starts_with("SKU\tOther SKU Info\tIAP Cost\tCoins\t"));
}

TEST(EconomyTemplates, DecimalsKeepTheDigitsOfTheirCells) {
    // Trailing zeros survive, as in 0.50, while signs and leading zeros are made regular: +007.
    // becomes 7.0.
    for (const auto &[cell, number] : {std::pair("0.50", "0.50"), {"1", "1.0"}, {" -.5", "-0.5"}, {"+007.", "7.0"}})
        EXPECT_EQ(ToJson(Decimal::Parse(cell)), number);
    for (const char *wrong : {"", ".", "1,5", "1e5", "half"})
        EXPECT_THROW(Decimal::Parse(wrong), FormatError) << wrong;
}

TEST(EconomyTemplates, AVideoAdvertGivesRewardsAtOnceAndStepByStep) {
    Helpers::SequenceRewards steps;
    bool isEnabled = true;
    // The number outside the brackets is given at once, and without braces its weight is -1. Each
    // bracket names a step and its reward, and the steps needn't be in order. The star switches
    // the sequence off.
    EXPECT_EQ(Helpers::ProcessVideoAdsRewards("100,[2,{80,10}],[1,50,*]", "Coins", steps, isEnabled),
              std::pair(100, -1));
    EXPECT_FALSE(isEnabled);
    EXPECT_EQ(ToJson(steps[1]), R"([{"key":"Coins","quantity":50}])");
    EXPECT_EQ(ToJson(steps[2]), R"([{"key":"Coins","quantity":80,"weight":10}])");
    // The flag is still false from the call above, so this also shows that a cell without a star
    // sets it to true.
    EXPECT_EQ(Helpers::ProcessVideoAdsRewards("{100,30}", "Coins", steps, isEnabled), std::pair(100, 30));
    EXPECT_TRUE(isEnabled);
    for (const char *wrong : {"[1]", "[one,5]", "{5}", "many", "1,500", "[1,1,500]"})
        EXPECT_THROW(Helpers::ProcessVideoAdsRewards(wrong, "Coins", steps, isEnabled), FormatError) << wrong;
}

TEST(EconomyTemplates, RowsBecomePlacementsOfVideoAdverts) {
    const auto deltas = [](Rows rows) {
        return Fill(&Helpers::ProcessVideoAdsTemplate, std::move(rows), "%configBlob");
    };
    const auto root = [](const std::string &entries) { return "{\"deltas\":[" + entries + "]}"; };
    // Map has a row with variation A and gets an entry for it; the row without a sub_type adds
    // none for B. Shop is active through TRUE, and Club, which says nothing about it, is set to
    // false.
    EXPECT_EQ(deltas({{{"sub_type", "Map"}, {"variation", "A"}, {"order", "3"}},
                      {{"sub_type", ""}, {"placementActive", "FALSE"}, {"variation", "B"}},
                      {{"sub_type", "Shop"}, {"placementActive", "TRUE"}},
                      {{"sub_type", "Club"}}}),
              root(R"(["videoAdsV2.placements.Map.variations.A",)"
                   R"({"order":3,"targeting":{},"properties":{"data":{}}}],)"
                   R"(["videoAdsV2.placements.Map.active",false],["videoAdsV2.placements.Shop.active",true],)"
                   R"(["videoAdsV2.placements.Club.active",false])"));
    const auto rewarded = [&](const char *placement) {
        return deltas({{{"sub_type", placement},
                        {"variation", "A"},
                        {"active", "true"},
                        {"minAge", "13"},
                        {"probability", "0.50"},
                        {"Coins", "100,[3,5],[1,{6,7}]"},
                        {"Bomb", "2"}}});
    };
    // Without an order cell the order is -1. Steps are sorted by their numbers, and the unused
    // number 2 leaves no gap: step 1 gives 6 coins with weight 7, then step 3 gives 5. The
    // probability keeps its last zero.
    EXPECT_THAT(
        rewarded("Map"),
        HasSubstr(R"({"order":-1,"targeting":{"minAge":13},"properties":{"data":{"rewards":[)"
                  R"({"key":"Coins","quantity":100},{"key":"BombBreakerBooster","quantity":2}],)"
                  R"("sequence":{"enabled":true,"steps":[{"rewards":[{"key":"Coins","quantity":6,"weight":7}]},)"
                  R"({"rewards":[{"key":"Coins","quantity":5}]}]}},"active":true,"probability":0.50}})"));
    // This placement takes a single reward object in place of a list, so the Bomb cell doesn't
    // appear beside Coins.
    EXPECT_THAT(rewarded("OOM"), HasSubstr(R"({"data":{"reward":{"key":"Coins","quantity":100},"sequence")"));

    LoggedLines log;
    // Here the problems are logged and the placeholder stays as it was; an order that is no number
    // throws instead.
    EXPECT_EQ(deltas({{{"sub_type", ""}, {"variation", "A"}}}), "%configBlob");
    EXPECT_EQ(deltas({{{"sub_type", "Map"}, {"active", "TRUE"}}}), "%configBlob");
    EXPECT_THAT(log.Take(), ElementsAre("Error: Missing sub_type in action Action: Sale (offers)",
                                        "Error: Missing active variation in action Action: Sale (offers)"));
    EXPECT_THROW(deltas({{{"sub_type", "Map"}, {"variation", "A"}, {"order", "first"}}}), FormatError);
}

TEST(EconomyTemplates, CentralRewardsAreTablesThatMayNameEachOther) {
    const auto settings = CreateAsset<CentralizedRewardsSyncSettings>();
    settings->rewardTableAssetInfos = {{"chest", {{"icon", WeakReference("rewards/chest", "gold")}}}};
    std::vector<std::string> lines;
    const auto fill = [&](Rows rows) {
        lines.clear();
        return Fill(&Helpers::ProcessCentralRewards, std::move(rows), "%configBlob", "", settings.get(), &lines);
    };
    const auto table = [](const char *name, const char *type, const char *references, const char *weights,
                          const char *coins, const char *asset = "") {
        return Dictionary{{"table_name", name}, {"table_type", type}, {"table_references", references},
                          {"weights", weights}, {"Coins", coins},     {"asset_key", asset}};
    };
    // The two tables refer to each other, chest naming gold before the row of gold. List tables
    // get the prefix PLT_ and weighted ones PWT_. References come before rewards in the payouts,
    // and weights appear in the weighted table alone. The second row named gold is passed over
    // without a line in the log.
    EXPECT_EQ(fill({table("chest", "List", "gold", "", "5", "chest"),
                    table("gold", "Weighted", "chest", "4", "{50,20}"), table("gold", "List", "", "", "1")}),
              R"({"deltas":[["centralizedRewards",{"fallbacks":[],"payoutListTables":[{"payouts":[)"
              R"({"key":"PWT_gold","quantity":1,"data":null},{"key":"Coins","quantity":5,"data":null}],)"
              R"("Assets":[{"Key":"icon","Value":{"guid":"rewards/chest","subAssetName":"gold"}}],)"
              R"("Key":"PLT_chest","allowDuplicates":true,"applyQuantityToItem":false}],"payoutTables":[{"payouts":[)"
              R"({"key":"PLT_chest","quantity":1,"data":null,"weight":4,"repeatable":true},)"
              R"({"key":"Coins","quantity":50,"data":null,"weight":20,"repeatable":true}],)"
              R"("Assets":[],"Key":"PWT_gold","allowDuplicates":true,"applyQuantityToItem":false}]}]]})");
    EXPECT_THAT(lines, testing::IsEmpty());

    // The type of b is reported first though a comes before it, so types are checked ahead of the
    // contents. With b refused, c can't refer to it. Table a loses its references and its reward,
    // which has no weight, but is still written.
    EXPECT_THAT(fill({table("a", "Weighted", "a, b", "5", "500", "none"), table("b", "list", "", "", "1"),
                      table("c", "List", "b", "", "")}),
                HasSubstr(R"({"payouts":[],"Assets":[],"Key":"PWT_a")"));
    EXPECT_THAT(lines, ElementsAre("Missing or invalid table_type for table b in action Action: Sale (offers)",
                                   "Table a has 2 references, but 1 weights; its references are left out",
                                   "Invalid weight in table a for reward Coins",
                                   "Asset key none not found in settings for action with table a",
                                   "Invalid table reference b in table c"));
    // Central rewards need the settings, even when there are no rows.
    EXPECT_THROW(Fill(&Helpers::ProcessCentralRewards, {}, "%configBlob"), ArgumentError);
}

TEST(EconomyTemplates, OffersFillTheirPlaceholders) {
    const Dictionary store{{"SKU", "s"}, {"IAP Cost", "$4.99"}, {"Coins", "500"}, {"Bomb", "2"}};
    // One row fills the placeholders of r1, r2 and r3 alike, and the price loses its dollar sign.
    EXPECT_EQ(Fill(&Helpers::ProcessDBRewardsTemplate, {store}, "%r1_sku %r3_price %r2_rewards"),
              R"(s 4.99 [{"key":"Coins","data":{"mainReward":true},"quantity":500},)"
              R"({"key":"BombBreakerBooster","data":{"Container":2},"quantity":2}])");
    EXPECT_THAT(Fill(&Helpers::ProcessDifficultyRewardsTemplate, {store}, "%r1_rewards"),
                HasSubstr(R"({"key":"Coins","data":{"Container":2},"quantity":500})"));
    EXPECT_THROW(Fill(&Helpers::ProcessDBRewardsTemplate, {{{"Coins", "{5,2}"}}}, ""), FormatError);

    const auto offer = [](const char *name, const char *sku) {
        return Dictionary{{"offernum", name}, {"SKU", sku}, {"Coins", "5"}};
    };
    // Rows are matched by their offernum, and the one with an empty name is left unused.
    // Placeholders such as %duration are filled from the JSON data.
    EXPECT_EQ(Fill(&Helpers::ProcessDualRewardsTemplate, {offer("left", "l"), offer("right", "r"), offer("", "x")},
                   "%event_id %showAreYouSure %duration %left_sku %left_value_times %right_value_times %right_rewards",
                   R"({"value_times_left": "2x", "value_times_right": "3x", "showAreYouSure": true, "duration": 60})"),
              R"(Sale true 60 l 2x 3x [{"key":"Coins","quantity":5}])");
    // The offernum becomes part of the placeholder, 1 giving %sku1_buyOneOffers, while Buy All
    // fills that of the buyAllOffer.
    EXPECT_EQ(Fill(&Helpers::ProcessRiraRewardsTemplate, {offer("1", "a"), offer("2", "b"), offer("Buy All", "all")},
                   "%questId %sku1_buyOneOffers %sku2_buyOneOffers %rewards2_buyOneOffers %sku_buyAllOffer",
                   R"({"id": "q"})"),
              R"(q a b [{"key":"Coins","quantity":5}] all)");
    EXPECT_THROW(Fill(&Helpers::ProcessRiraRewardsTemplate, {store}, "", "{}"), MissingKeyError);
    EXPECT_THROW(Fill(&Helpers::ProcessDualRewardsTemplate, {offer("left", "l")}, ""), JsonError);

    const Dictionary bundle{{"SKU", "s"}, {"Coins", "1"}, {"DailySpins", "2"}, {"Bomb", "3"}, {"Row Breaker", "4"}};
    // The reward named by StaticRewardKey is taken off the shelf. There, the one missing from
    // reward_order comes first and the listed ones follow from last to first: DailySpins, Bomb,
    // Coins. If %starttime were filled in before %starttime_unix, it would match the beginning of
    // the longer name and leave noon_unix.
    EXPECT_EQ(
        Fill(&Helpers::ProcessBuildABundleTemplate, {bundle},
             "%id %duration %starttime_unix %starttime %shelfRewards %staticRewards",
             R"({"id": "b", "StaticRewardKey": "RowBreakerBooster", "duration": 7, "starttime_unix": 1790000000000,
                       "starttime": "noon", "reward_order": ["Coins", "Bomb"]})"),
        R"(b 7 1790000000000 noon [{"key":"DailySpins","quantity":2},{"key":"BombBreakerBooster","quantity":3},)"
        R"({"key":"Coins","quantity":1}] [{"key":"RowBreakerBooster","quantity":4}])");
}

}
}
