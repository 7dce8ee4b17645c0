/*
 * Checks how payout tables draw their entries and how NestedPayoutUtil turns tables within tables
 * into plain rewards. Tables are written in a short notation, become JSON, and are registered
 * under a key by which other tables can name them. Expand shows the payouts as text without
 * granting them, while Apply grants them, and both should agree. The last two tests draw from
 * weighted tables directly and follow the index and the odds that come back.
 */
#include "Engine/EngineFixture.h"
#include "Engine/Rewards/RewardsFixture.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Game/Configuration/Economy/GenericWeightedPayoutTable.h"
#include "Game/Rewards/Strategies/IdleRewards.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"
#include "Game/Rewards/Tables/PayoutTables.h"
#include "Game/Rewards/Tables/SimpleWeightedPayoutTable.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

// Answers a dynamic reward in three ways: with rewards, with an exception, and with a number,
// which is no list of rewards.
struct RewardCalculator {
    RewardModels Tip(int32_t count) { return {{"Coins", 10 * count}, {"Spoon", 1}}; }
    RewardModels Fail(int32_t) { throw Error("no tip"); }
    int32_t Count(int32_t count) { return count; }
    static void Describe(TypeDescription<RewardCalculator> type) {
        type.Methods<&RewardCalculator::Tip, &RewardCalculator::Fail, &RewardCalculator::Count>();
    }
};
DESCRIBED_TYPE(RewardCalculator, "Tests.RewardCalculator")

struct PayoutTableTest : EngineTest {
    // Returns a table with these entries, such as "Coins 5, P 2", each with a weight of 1.
    static std::string Table(std::string_view entries, std::string_view more = {}) {
        std::string payouts;
        for (const auto &entry : Split(entries, ',')) {
            const auto words = Split(Trim(entry), ' ');
            // Doubled braces stand for single ones in the result: "Coins 5" becomes {"key":
            // "Coins", "quantity": 5, "weight": 1}. A comma goes before all entries but the first.
            payouts += Format(R"({0}{{"key": "{1}", "quantity": {2}, "weight": 1}})", payouts.empty() ? "" : ",",
                              words[0], words[1]);
        }
        return Format(R"({{"payouts": [{0}] {1}{2} }})", payouts, more.empty() ? "" : ",", more);
    }
    std::string Expand(const std::string &key, int32_t count, const NestedPayoutUtil::Options &options = {}) {
        return TextOf(NestedPayoutUtil::Generate(*rewards->GetReward(key), count, options).Payouts);
    }

    TestRewards rewards;
};

TEST_F(PayoutTableTest, AListPaysWhatItsExpansionShows) {
    rewards.AddTable<DefaultPayoutTable>("P",
                                         Table("Coins 100", R"("defaultPayout": {"key": "Spoon", "quantity": 1})"));
    rewards.AddTable<DefaultPayoutTable>("Q", Table("P 3", R"("applyQuantityToItem": true)"));
    // The count is 2, so Spoon pays (2 + 1) * 2 = 6. An entry of 0 ends the list: the Coins after
    // Bomb 0 are not paid. "P 2" gives 2 * 2 * 100 Coins. After "Coins 1" the Coins of P are a
    // duplicate, and its default, Spoon, is paid instead. With applyQuantityToItem the quantity
    // replaces that of the drawn item: 4 Coins, not 400.
    const std::pair<std::string, const char *> cases[] = {{Table("Spoon 2, Bomb 1, Spoon 1"), "Spoon: 6, Bomb: 2"},
                                                          {Table("Spoon 2, Bomb 0, Coins 1"), "Spoon: 4"},
                                                          {Table("P 2"), "Coins: 400"},
                                                          {Table("Coins 1, P 1"), "Coins: 2, Spoon: 2"},
                                                          {Table("P 2", R"("applyQuantityToItem": true)"), "Coins: 4"},
                                                          {Table("Q 1"), "Coins: 3, Spoon: 3"}};
    for (const auto &[json, paid] : cases) {
        rewards.AddTable<ListPayoutTable>("L", json);
        EXPECT_EQ(Expand("L", 2), paid) << json;
        rewards->Apply("L", 2, nullptr);
        EXPECT_EQ(rewards.TakeGranted(), paid) << json;
    }
}

TEST_F(PayoutTableTest, OnlyAConfiguredTableForbidsDuplicatesByDefault) {
    EXPECT_TRUE(CreateAsset<DefaultPayoutTable>()->allowDuplicates);
    EXPECT_FALSE(rewards.AddTable<DefaultPayoutTable>("P", R"({"allowDuplicates": "maybe"})").allowDuplicates);
    auto &list = rewards.AddTable<ListPayoutTableWithValue>("L", Table("aa 1, bb 2", R"("Value": 5)"));
    EXPECT_EQ(list.Value(), "5");
    // Called directly, a list takes the count as the number of entries, and 0 as all of them.
    // NestedPayoutUtil multiplies the quantities instead.
    EXPECT_EQ(TextOf(list.Generate(1)->Payouts), "aa: 1");
    EXPECT_EQ(TextOf(list.Generate(0)->Payouts), "aa: 1, bb: 2");
}

TEST_F(PayoutTableTest, DeniedKeysAreNotPaidAndUnavailableOnesAreReplacedOnRequest) {
    rewards.AddTable<ListPayoutTable>("L", Table("aa 1, bb 1, cc 1, cc 2", R"("allowDuplicates": true)"));
    NestedPayoutUtil::RewardBlacklist() = {"aa"};
    EXPECT_EQ(Expand("L", 1, {.rewardBlacklist = {"bb"}, .doMerge = false}), "cc: 1, cc: 2");
    rewards->GetReward<TestReward>("bb")->isAvailable = false;
    rewards->ReplaceFallback("bb", {{&rewards.Add("Coins"), 10}}, "Gift");
    // The shared list still denies aa. The unavailable bb gives way to its fallback for "Gift",
    // and cc merges to 1 + 2 = 3.
    EXPECT_EQ(Expand("L", 1, {.doValidation = true, .context = "Gift"}), "Coins: 10, cc: 3");
}

TEST_F(PayoutTableTest, EveryRewardIsExpandedFromTheSameSeed) {
    rewards.AddTable<DefaultPayoutTable>("P", Table("aa 1, bb 1, cc 1, dd 1, ee 1"));
    const RandomState before = RewardService::Randomizer().State();
    std::set<std::string> keys;
    for (int32_t seed = 0; seed < 20; ++seed) {
        const RewardModels drawn = NestedPayoutUtil::ExpandRewards({{"P", 1}, {"P", 1}}, seed);
        // Both P rewards draw the same key from the same seed and merge into one with quantity 2.
        // Independent draws would often leave two elements.
        ASSERT_THAT(drawn, ElementsAre(testing::Field(&RewardModel::Quantity, 2)));
        keys.insert(drawn[0].Key);
    }
    EXPECT_GT(keys.size(), 2u);
    EXPECT_EQ(RewardService::Randomizer().State(), before);
}

TEST_F(PayoutTableTest, AnExpandedRewardKeepsItsData) {
    rewards.Add("aa");
    const RewardModels expanded = NestedPayoutUtil::ExpandRewards({{"aa", 1, {{"id", "owl"}}}}, 1);
    ASSERT_EQ(expanded.size(), 1u);
    ASSERT_TRUE(expanded[0].FindData("id"));
    EXPECT_EQ(*expanded[0].FindData("id"), Value("owl"));
}

TEST_F(PayoutTableTest, TablesThatNameEachOtherAreStopped) {
    rewards.AddTable<ListPayoutTable>("L", Table("P 1, Coins 5"));
    rewards.AddTable<DefaultPayoutTable>("P", Table("L 1"));
    rewards->Apply("L", 1, nullptr);
    // L leads to P and P back to L. The inner L is dropped with one error, and the Coins of the
    // outer one are still paid.
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("'L' leads back")));
}

TEST_F(PayoutTableTest, ADynamicRewardIsWhatItsMethodAnswers) {
    const Instance dynamic = Instance::Of(rewards.Add<DynamicReward>("D"));
    dynamic.Set("typeNamespace", "Tests");
    dynamic.Set("serviceType", "RewardCalculator");
    rewards.AddTable<ListPayoutTable>("L", Table("D 3"));
    const std::pair<const char *, const char *> cases[] = {
        {"Tip", "Coins: 30, Spoon: 1"}, {"Count", ""}, {"Missing", ""}, {"Fail", ""}};
    // The method gets the entry's quantity, 3, so Tip gives 10 * 3 Coins. The other three pay
    // nothing, and only the exception leaves an error.
    for (const auto &[method, paid] : cases) {
        dynamic.Set("funcName", method);
        EXPECT_EQ(Expand("L", 1), paid) << method;
    }
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no tip")));
}

TEST_F(PayoutTableTest, AWheelCountsOnlyWeightedEntriesAndGroupsItsOdds) {
    rewards.Add("Coins");
    rewards.Add("Token").isAvailable = false;
    // The entry with weight 0 gets no index, so the second "Coins 5" has index 1 and Token index
    // 2.
    SimpleWeightedPayoutTable wheel(RewardModel("Coins", 1),
                                    {{{"Coins", 5}, 1}, {{"Coins", 9}, 0}, {{"Coins", 5}, 3}, {{"Token", 1}, 4}});
    std::set<std::string> drawn;
    int32_t index = 0;
    SharedRandom().Seed(1);
    for (int i = 0; i < 100; ++i) {
        const std::string key = wheel.GetNextPayout(index, true)->Key;
        drawn.insert(key + ToText(index));
    }
    EXPECT_THAT(drawn, ElementsAre("Coins0", "Coins1", "Token2"));

    ASSERT_EQ(wheel.PayoutsWithPercentages().size(), 1u) << "nobody sees what cannot be won";
    wheel.FromObject(Json::Parse(R"({"payouts": []})"));
    // Both entries of 5 Coins share one chance, (1 + 3) / 8 = 0.5, in which the hidden Token still
    // counts with its 4. The odds outlast the emptying of the table until
    // CachePayoutsWithPercentages works them out again.
    EXPECT_EQ(wheel.PayoutsWithPercentages()[0].Chance, 0.5);
    EXPECT_TRUE(wheel.CachePayoutsWithPercentages(true, true).empty());
    EXPECT_EQ(wheel.GetNextPayout(index, false)->ToString(), "Coins: 1");
    EXPECT_EQ(index, -1);
}

TEST_F(PayoutTableTest, AnEntryThatIsNotRepeatableStaysOutUntilTheTableIsRestored) {
    GenericWeightedPayoutTable<WeightedRewardModel> table;
    table.FromObject(Json::Parse(R"({"defaultPayout": {"key": "default"},
        "payouts": [{"key": "never"}, {"key": "once", "weight": 3, "repeatable": false}]})"));
    ASSERT_EQ(table.PayoutCount(), 1);
    // A percentage here, whereas the wheel above gives a fraction.
    EXPECT_EQ(table.PayoutsWithPercentages()[0].Chance, 100);
    std::string drawn;
    for (const bool restores : {true, false, true, false}) {
        int32_t index = 0;
        const std::string key = table.GetNextPayout(index, restores)->Key;
        drawn += key + ToText(index) + " ";
    }
    // The entry is restored after a draw, not before it. The second draw leaves it out, so the
    // third still gets the default with index -1, and the fourth finds the entry again.
    EXPECT_EQ(drawn, "once0 once0 default-1 once0 ");

    const auto counts = [&](int32_t least, int32_t most) {
        std::set<size_t> found;
        for (int i = 0; i < 60; ++i)
            found.insert(table.GetRandomAmountOfPayouts(least, most, true).size());
        return found;
    };
    // The upper bound is excluded, so 1 to 3 gives one or two payouts.
    EXPECT_THAT(counts(1, 3), ElementsAre(1, 2));
    EXPECT_THAT(counts(-2, -1), ElementsAre(0));
    EXPECT_THAT(counts(3, 1), ElementsAre(1));
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Invalid payout min count 3. Using max count of 1")));
}

}
}
