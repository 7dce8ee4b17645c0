/*
 * Checks how rewards are granted, substituted and reported when something fails. The fixture
 * registers rewards that record what they are asked to grant; a test calls the service through
 * rewards-> and compares the text of TakeGranted(), which also empties the record. The source
 * carries the context and the notes about substitutes from one grant to the next. The RewardModels
 * tests need no service and cover the data classes alone.
 */
#include "Engine/EngineFixture.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Rewards/RewardInfo.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Rewards/RewardsFixture.h"

namespace Norvex {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

struct RewardServiceTest : EngineTest {
    TestReward &AddUnavailable(const std::string &key) {
        TestReward &reward = rewards.Add(key);
        reward.isAvailable = false;
        return reward;
    }
    WeightedPayoutTable &AddBoosters() {
        return rewards.AddTable<WeightedPayoutTable>("Boosters", R"({"payouts": [
            {"key": "spoon", "quantity": 1, "weight": 5}, {"key": "bomb", "quantity": 1, "weight": 3},
            {"key": "rainbow", "quantity": 1, "weight": 2}]})");
    }
    // Equal states before and after a grant mean that it used up no shared random numbers, or put
    // them back.
    static RandomState Draws() { return RewardService::Randomizer().State(); }

    TestRewards rewards;
    TestSource source;
    TestReward &coins = rewards.Add("Coins");
};

TEST_F(RewardServiceTest, ASeedPaysTheSameEveryTimeAndLeavesOtherDrawsAlone) {
    WeightedPayoutTable &table = AddBoosters();
    // Code that handles a grant may use random numbers with another seed.
    rewards->GetReward<TestReward>("bomb")->afterApply = [&] {
        // This nested seed must change neither what the outer grant pays nor the state that is
        // restored after it.
        const RewardService::SeedScope preview(8);
        table.Generate(2);
    };
    const RandomState before = Draws();
    for (IRewardSource *giver : std::initializer_list<IRewardSource *>{&source, nullptr}) {
        rewards->Apply("Boosters", 4, giver, 3);
        EXPECT_EQ(rewards.TakeGranted(), "bomb: 1, rainbow: 1, spoon: 1, spoon: 1");
        EXPECT_EQ(Draws(), before);
    }
    rewards->Apply("Boosters", 1, &source);
    EXPECT_NE(Draws(), before);
}

// An entry without a weight is not drawn, so bb takes both draws of the first table. In the
// second, aa is paid once and the other draw gets the default payout. Apply() pays aa again after
// Generate() did, so the limit holds for one call.
TEST_F(RewardServiceTest, WhatCannotBeDrawnYieldsTheDefaultPayout) {
    const std::pair<const char *, const char *> cases[] = {
        {R"({"payouts": [{"key": "aa", "quantity": 1}, {"key": "bb", "quantity": 2, "weight": 1}]})", "bb: 2, bb: 2"},
        {R"({"payouts": [{"key": "aa", "quantity": 1, "weight": 9, "repeatable": false}],
             "defaultPayout": {"key": "Coins", "quantity": 5}})",
         "aa: 1, Coins: 5"},
        {R"({"payouts": [{"key": "aa", "quantity": 1}]})", ""}};
    for (const auto &[json, paid] : cases) {
        EXPECT_EQ(TextOf(rewards.AddTable<WeightedPayoutTable>("T", json).Generate(2)->Payouts), paid);
        rewards->Apply({"T", 2}, &source);
        EXPECT_EQ(rewards.TakeGranted(), paid);
    }
}

// AddTable() sets the capitalized Key, and the small one in the JSON does not change it. The
// second FromObject() brings a picture without a key, which is skipped and leaves the icon in
// place.
TEST_F(RewardServiceTest, AConfiguredTableTakesOnlyUsablePictures) {
    auto &table = rewards.AddTable<WeightedPayoutTable>("T", R"({"key": "small", "Assets": [{"Key": "bare"},
        {"Key": "icon", "Value": {"guid": "chest", "subAssetName": "open"}}]})");
    table.FromObject(Json::Parse(R"({"Assets": [{"Value": {"guid": "other"}}]})"));
    EXPECT_EQ(table.Key(), "T");
    EXPECT_EQ(table.GetAsset("icon").Identifier(), "chest#open");
    EXPECT_TRUE(table.GetAsset("bare").IsEmpty());
    EXPECT_THAT(TakeErrors(), ElementsAre("No asset exists with key bare!"));
}

// The second value of a fallback multiplies the count, rounded up: 31 * 0.1 = 3.1 gives 4 Coins. A
// count of 0 still pays 1, and a factor of 0 keeps the count, so 5 Token become 5 Spoon. Free has
// no list and Purchase only the unavailable Ended, so both use the default list.
TEST_F(RewardServiceTest, TheSubstituteIsTheFirstAvailableOfTheContextOrElseOfTheDefault) {
    AddUnavailable("Token");
    TestReward &ended = AddUnavailable("Ended"), &spoon = rewards.Add("Spoon");
    rewards->ReplaceFallback("Token", {{&ended}, {&coins, 0.1f}});
    rewards->ReplaceFallback("Token", {{&spoon, 0}}, "Gift");
    rewards->ReplaceFallback("Token", {{&ended}}, "Purchase");
    const std::tuple<const char *, int32_t, const char *> cases[] = {
        {"", 30, "Coins: 3"}, {"Free", 31, "Coins: 4"}, {"Purchase", 0, "Coins: 1"}, {"Gift", 5, "Spoon: 5"}};
    for (const auto &[context, count, paid] : cases) {
        source.SourceData().context = context;
        rewards->Apply("Token", count, &source);
        EXPECT_EQ(rewards.TakeGranted(), paid);
        EXPECT_EQ(rewards->Generate("Token", count, true, context)->ToString(), paid);
    }
    EXPECT_EQ(rewards->GetReward("Token", true, "Gift"), &spoon);
    EXPECT_FALSE(rewards->Generate("Ended", 1, true));

    // The source noted what Coins stood in for, here 3 + 4 + 1 = 8; the Token paid as Spoon is not
    // included. The flow data must be built before Reset() clears these notes.
    const RewardFlowData shown(coins.Generate(8, false), &source);
    source.SourceData().Reset(true);
    EXPECT_EQ(TextOf(*shown.originalRewards), "Token: 30, Token: 31, Token: 0");
    EXPECT_FALSE(source.SourceData().GetFallbacks("Coins"));
}

// The fallback refers to the first table object, yet the one registered later under the same key
// pays.
TEST_F(RewardServiceTest, ASubstituteThatHasBeenReplacedPaysAsItsSuccessor) {
    AddUnavailable("Token");
    rewards->ReplaceFallback("Token", {{&AddBoosters()}});
    rewards.AddTable<WeightedPayoutTable>("Boosters", R"({"payouts": [{"key": "Coins", "quantity": 7, "weight": 1}]})");
    rewards->Apply("Token", 1, nullptr);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 7");
}

// First hands over to T, which draws First again; this is stopped with one error instead of
// endless recursion.
TEST_F(RewardServiceTest, WhatLeadsBackToItselfIsStopped) {
    TestReward &first = AddUnavailable("First");
    rewards->ReplaceFallback("First", {{&rewards.AddTable<WeightedPayoutTable>("T", R"({"payouts": [
        {"key": "First", "quantity": 1, "weight": 1}]})")}});
    rewards->Apply(&first, 1, &source);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("'First' leads back")));

    // AddTable() registers no plain reward for a one-letter key, so the entry L means the table
    // itself.
    auto &loop =
        rewards.AddTable<WeightedPayoutTable>("L", R"({"payouts": [{"key": "L", "quantity": 2, "weight": 1}]})");
    rewards->Apply("L", 1, nullptr);
    EXPECT_EQ(TextOf(loop.GetAllPossiblePayouts(true, true)), "");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("'L' leads back"), HasSubstr("'L' leads back")));
}

// With seed 3 bomb is drawn, puts itself on the fallback list and throws. Its message shows that
// the source named the table during the grant. If the list outlived the exception, the spoon would
// bring Coins along.
TEST_F(RewardServiceTest, AStrategyThatThrowsLeavesNothingToTheNextGrant) {
    AddBoosters();
    rewards->ReplaceFallback("bomb", {{&coins}});
    auto &bomb = *rewards->GetReward<TestReward>("bomb");
    bomb.isAvailable = false;
    bomb.afterApply = [&] { throw Error(source.SourceData().CurrentPayoutKey()->PayoutTableKey); };
    const RandomState before = Draws();
    EXPECT_THAT([&] { rewards->Apply("Boosters", 1, &source, 3); }, testing::ThrowsMessage<Error>("Boosters"));
    EXPECT_EQ(Draws(), before);
    EXPECT_FALSE(source.SourceData().CurrentPayoutKey());
    rewards->Apply("spoon", 1, &source);
    EXPECT_EQ(rewards.TakeGranted(), "spoon: 1");
}

// Unlike Apply(), ApplyAll() logs the exception and goes on. Bad records itself before it throws,
// so the granted text is searched for the other two instead of compared whole.
TEST_F(RewardServiceTest, OneThatThrowsTakesNothingOfTheOthersAlong) {
    rewards.Add("Bad").afterApply = [] { throw Error("It has no picture"); };
    rewards.Add("Spoon");
    const RewardModels all{{"Coins", 5}, {"Bad", 1}, {"Spoon", 2}};
    rewards->ApplyAll(all, &source, 3);
    EXPECT_THAT(rewards.TakeGranted(), testing::AllOf(HasSubstr("Coins: 5"), HasSubstr("Spoon: 2")));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("It has no picture")));
}

// The first argument opens nested tables. 2 Token count as 2 * 10 = 20 Coins, and entries are
// listed even without a weight.
TEST_F(RewardServiceTest, PossiblePayoutsLookThroughTablesAndSubstitutes) {
    AddBoosters();
    AddUnavailable("Token");
    rewards->ReplaceFallback("Token", {{&coins, 10}});
    auto &table = rewards.AddTable<WeightedPayoutTable>(
        "T", R"({"payouts": [{"key": "Token", "quantity": 2}, {"key": "Boosters", "quantity": 1}]})");
    EXPECT_EQ(TextOf(table.GetAllPossiblePayouts(false, true)), "Coins: 20, Boosters: 1");
    EXPECT_EQ(TextOf(table.GetAllPossiblePayouts(true, true)), "Coins: 20, spoon: 1, bomb: 1, rainbow: 1");
}

// Gold becomes a second key for the Coins strategy, so the search finds that strategy twice. The
// fixture's service has no last resort, hence two errors for the unknown reward.
TEST_F(RewardServiceTest, KeysThatAreTakenEmptyOrUnknownAreReported) {
    AddBoosters();
    rewards->Add("Gold", "Coins");
    rewards->Add("Coins", "spoon");
    rewards->Add("", "spoon");
    rewards->Apply("Nothing", 1, &source);
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("'Coins' because the key is already in use!"), HasSubstr("without a key"),
                            HasSubstr("'Nothing' because it does not exist!"), HasSubstr("Fallback strategy is null")));
    EXPECT_THAT(rewards->GetRewards<TestReward>([](TestReward &reward) { return reward.Key() == "Coins"; }),
                ElementsAre(&coins, &coins));
    EXPECT_THROW(rewards->GetReward<TestReward>("Boosters"), CastError);
}

// The constructor checks the fallbacks: the first entry has no lists, the default list of the
// second ends with the unavailable Token, and its Gift list holds a null. Coins is the last resort
// and takes over the count unchanged.
TEST_F(RewardServiceTest, TheDesignersFallbacksAreCheckedAndTheLastResortFillsIn) {
    TestReward &token = AddUnavailable("Token");
    // The fixture's service owns these strategies, so the deleter does nothing.
    const auto borrowed = [](IRewardStrategy &strategy) { return IRewardService::Strategy(&strategy, [](auto) {}); };
    RewardService::Config config{borrowed(coins), {borrowed(token)}};
    config.fallbacks = {{&token, {}, {}}, {&token, {{"Gift", {{}}}}, {{&token}}}};
    RewardService service(Services::GetLogger<RewardService>(), config);
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("Invalid fallback info!"), HasSubstr("last reward in Default is invalid!"),
                            HasSubstr("Gift contains a null reward!")));
    EXPECT_EQ(service.Generate("Token", 4, true)->ToString(), "Coins: 4");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("'Default'; using system fallback")));
    service.Apply({"Nothing", 2}, &source);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 2");
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("does not exist!")));
}

// The weight in the clone's text shows that the derived class was kept. Reading converts values:
// 2.5 becomes 2, and the number 7 a text key.
TEST(RewardModels, ACloneKeepsItsClassAndHasItsOwnData) {
    WeightedRewardModel model;
    model.FromObject(Json::Parse(R"({"key": 7, "quantity": 2.5, "weight": "3", "data": {"id": "gold"}})"));
    const auto clone = model.Clone();
    model.Data.Clear();
    EXPECT_EQ(clone->ToString(), "7: 2; WT: 3; RP: True");
    EXPECT_TRUE(clone->FindData("id"));
}

// Entries of a dictionary keep their written order, so z comes before a, and amount wins over
// value.
TEST(RewardModels, TheBackendsRewardsAreAListOrADictionary) {
    RewardInfo info;
    const auto read = [&](std::string_view json) {
        info.FromObject(Json::Parse(json));
        return TextOf({info.Rewards().begin(), info.Rewards().end()});
    };
    EXPECT_EQ(read(R"({"rewards": {"z": {"type": "b", "value": 5}, "a": {"type": "a", "amount": 7, "value": 5}}})"),
              "b: 5, a: 7");
    EXPECT_EQ(read(R"({"rewards": [{"type": "Coins", "amount": 70000}]})"), "Coins: 70000");
    // A value that is neither list nor dictionary leaves the rewards of the previous read in
    // place.
    EXPECT_EQ(read(R"({"rewards": 3})"), "Coins: 70000");
    // Mixed key names are accepted too.
    for (const char *mixed : {R"({"key": "Coins", "amount": 7})", R"({"type": "Coins", "quantity": 7})"}) {
        EXPECT_EQ(read(Format(R"({{"rewards": [{0}]}})", mixed)), "Coins: 7");
        RewardModel model;
        model.FromObject(Json::Parse(mixed));
        EXPECT_EQ(model.ToString(), "Coins: 7");
    }
}

// Copying resets autoOpen, so whoever needs it must set it on the copy.
TEST(RewardModels, ACopyOfASetDoesNotOpenByItself) {
    RewardSetData design;
    design.autoOpen = design.alwaysUseContainer = true;
    const RewardSetData copy(design);
    EXPECT_TRUE(copy.alwaysUseContainer);
    EXPECT_FALSE(copy.autoOpen);
}

}
}
