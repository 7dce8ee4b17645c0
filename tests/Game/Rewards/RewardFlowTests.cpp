/*
 * Checks the way of a granted reward from its event to a popup. The flow manager hears of grants,
 * keeps them together with what it needs to know of their source, and hands the rewards of a
 * source to the popup that shows them. Popups wait for their turn and report their end through a
 * callback. Further tests cover the list of unclaimed rewards, the merging done for display, and
 * reward data that is read from JSON and written back.
 */
#include "Engine/Rewards/RewardsFixture.h"
#include "Engine/Services/EngineEvents.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankPurchaseContext.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/Rewards/RewardFlowManager.h"
#include "Game/Rewards/RewardModelExposedData.h"
#include "Game/Rewards/RewardSources.h"
#include "Game/Rewards/ShownRewards.h"
#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/UI/PopupsFixture.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

std::string TextOfEntries(const IRewardFlowManager::RewardList &entries) {
    RewardModels rewards;
    for (const auto &entry : entries)
        rewards.push_back(*entry->Reward);
    return TextOf(rewards);
}

struct RewardFlowTest : PopupsTest {
    // The source needs to live only while the event is dispatched. Some tests pass one that is
    // gone right afterwards, and the flow must then go by what it noted.
    static void Announce(RewardModel reward, IRewardSource *source) {
        RewardGrantedEvent event;
        event.Reward = reward.Clone();
        event.Source = source;
        Services::Event()->Dispatch(event);
    }
    std::shared_ptr<MajorRewardFlowPopupConfig> Show(IRewardSource &source, int32_t type, const std::string &name) {
        const auto config = std::make_shared<MajorRewardFlowPopupConfig>();
        config->type = type;
        config->AnalyticsName = name;
        flow.ShowPopup({&source},
                       {.configOverride = config, .onComplete = [this, name] { completed.push_back(name); }});
        return config;
    }

    RewardFlowManager flow{*Services::Event()};
    std::vector<std::string> completed;
};

TEST_F(RewardFlowTest, RewardsAreFoundByTheIdOfTheirSourceOrByTheSourceItself) {
    TestSource nameless, other;
    Announce({"Coins", 5}, std::make_unique<DefaultRewardSource>("purchase").get());
    Announce({"Coins", 0}, &nameless);
    Announce({"Spoon", -1}, &nameless);
    Announce({"Bomb", 1}, nullptr);
    // The source of the Coins ended with its line, so they are found by its id. The quantity 0 was
    // not kept, but -1 was, and a source that is asked for twice answers twice.
    EXPECT_EQ(TextOfEntries(flow.GetRewards({&nameless, &RewardSources::Get().Purchase, &nameless})),
              "Coins: 5, Spoon: -1, Spoon: -1");
    EXPECT_FALSE(flow.HasRewards({&other, nullptr}));
    flow.RemoveRewards(nameless);
    EXPECT_EQ(TextOfEntries(flow.Rewards()), "Coins: 5, Bomb: 1");
    Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
    EXPECT_TRUE(flow.Rewards().empty());
}

TEST_F(RewardFlowTest, AShowingWaitsItsTurnEvenIfItsSourceEnds) {
    struct Chest : TestSource, IRewardSetDataOverrider {
        bool ShouldOverrideRewardSetData() const override { return true; }
        std::shared_ptr<RewardSetData> OverrideRewardSetData() const override {
            return std::make_shared<RewardSetData>();
        }
    };
    TestSource first, empty, unshown;
    auto second = std::make_unique<Chest>();
    second->displayName = "chest_title";
    Announce({"Coins", 5}, &first);
    Announce({"Spoon", 1}, second.get());
    Announce({"Bomb", 1}, &unshown);
    Show(first, Gift, "first");
    Show(first, Gift, "again");
    const auto config = Show(*second, Gift, "second");
    // The source ends while its popup still waits, so the rewards, the title and the set data must
    // have been taken from it before.
    second.reset();
    Show(empty, Gift, "empty");
    EXPECT_THAT(CloseAll(), ElementsAre("first", "second"));
    // "empty" has nothing to show and completes at once. "first" takes the rewards of its source,
    // so "again" finds none left and completes in its turn without a popup.
    EXPECT_THAT(completed, ElementsAre("empty", "first", "again", "second"));
    EXPECT_EQ(TextOfEntries(config->Rewards()), "Spoon: 1");
    EXPECT_EQ(config->title, "chest_title");
    EXPECT_TRUE(config->RewardSetData());
    EXPECT_EQ(TextOfEntries(flow.Rewards()), "Bomb: 1");
}

TEST_F(RewardFlowTest, CoinsBoughtFromTheBankAreShownInItsWay) {
    const auto look = std::make_shared<RewardSetData>();
    PiggyBankPurchaseContext purchase("bank", nullptr, "coins_100", 100, look);
    Announce({"Coins", 100}, &purchase);
    EXPECT_EQ(Show(purchase, Gift, "bank")->RewardSetData(), look);
}

TEST_F(RewardFlowTest, AShowingThatIsSkippedCallsBackAndKeepsItsRewards) {
    TestSource source;
    Announce({"Coins", 5}, &source);
    Show(source, Missing, "override");
    // Each skipped popup overwrites this, so in the end it belongs to the call without an
    // override.
    std::shared_ptr<UnifiedRewardPopupConfig> usual;
    Services::Event()->AddEventHandler<PopupSkippedEvent>([&](PopupSkippedEvent &event) {
        usual = std::dynamic_pointer_cast<UnifiedRewardPopupConfig>(event.PopupConfig);
    });
    flow.ShowPopup({&source}, {.onComplete = [this] { completed.push_back("default"); }, .title = "thanks"});
    Step(4);
    TakeErrors();
    EXPECT_THAT(completed, ElementsAre("override", "default"));
    EXPECT_TRUE(flow.HasRewards({&source}));
    ASSERT_TRUE(usual);
    // The cast above would also accept a derived config, so the exact class is compared.
    EXPECT_EQ(&Type::OfObject(*usual), &Type::Of<UnifiedRewardPopupConfig>());
    EXPECT_EQ(usual->title + " " + usual->subTitle, "thanks sweet_rewards");
}

TEST_F(RewardFlowTest, UnclaimedRewardsAreThoseOfExactlyTheListedClasses) {
    struct Derived : DefaultRewardSource {
        using DefaultRewardSource::DefaultRewardSource;
    };
    Announce({"Coins", 5}, std::make_unique<DefaultRewardSource>("ended").get());
    Announce({"Spoon", 1}, std::make_unique<Derived>("derived").get());
    Announce({"Bomb", 1}, nullptr);
    const Type *const listed = &Type::Of<DefaultRewardSource>();
    const UnclaimedRewardsService unclaimed({{listed, nullptr, listed}}, flow);
    // Derived is not listed itself, so Spoon is left out, and naming a class twice does not double
    // the Coins. The classes must have been noted at the grant, as the sources are gone.
    EXPECT_EQ(TextOfEntries(unclaimed.GetRewards()), "Coins: 5");
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Missing reward source")).Times(3));
}

TEST_F(RewardFlowTest, PopupsShowMergedCopies) {
    const RewardModels granted = {{"UnlimitedLives", 15},
                                  {"Secret", 1, {{"showRewards", "false"}}},
                                  {"SpoonBooster", 1, {{"showRewards", "perhaps"}}},
                                  {"Coins", 5},
                                  {"UnlimitedLives", 30}};
    EXPECT_EQ(TextOf(RewardModelUtil::MergeSameKey(granted)),
              "Coins: 5, SpoonBooster: 1, UnlimitedLives: 45, Secret: 1");
    for (const RewardModel &reward : granted)
        Announce(reward, nullptr);
    // Merged entries keep the place of their first occurrence here, with 15 + 30 = 45 for the
    // lives. The text "false" hides Secret, while "perhaps" hides nothing.
    EXPECT_EQ(TextOfEntries(RewardFlowDataUtil::GetShowableRewards(RewardFlowDataUtil::MergeSameKey(flow.Rewards()))),
              "UnlimitedLives: 45, SpoonBooster: 1, Coins: 5");
    // Merging must add up copies: the flow still holds the entries of 15 and 30 apart.
    EXPECT_EQ(TextOfEntries(flow.Rewards()), TextOf(granted));
}

TEST(RewardModelExposedData, APairWhoseKeyIsTakenGetsAnother) {
    const auto model = RewardModelExposedData::FromValue(Json::Parse(R"({"key": "Frame", "quantity": 1,
        "pairs": [{"key": "id", "value": "a"}, {"key": "id", "value": "b"}]})"));
    // The raw string needs the x in its delimiter, since the text itself contains a closing
    // parenthesis followed by a quote.
    EXPECT_EQ(Json::Stringify(model.Data), R"x({"id":"a","id(1)":"b"})x");
    EXPECT_EQ(Value(RewardModelExposedData::FromValue(model.ToValue()).Data), Value(model.Data));
    EXPECT_FALSE(RewardModelExposedData::FromValue(Dictionary()).Data);
}

}
}
