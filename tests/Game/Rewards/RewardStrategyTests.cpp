/*
 * Applies rewards through the reward service of a test game and checks two outcomes of a grant:
 * what changes in the player's state and what a RewardGrantedEvent announces. The fixture listens
 * from its construction on and collects the announced rewards in order. The two outcomes are
 * separate: a grant can change the state silently, or be announced although nothing changed. The
 * last test needs no game, since it calls a static function.
 */
#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardsFixture.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/GameFixture.h"
#include "Game/Leagues/ILeagueFeatureModifiers.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/Player/Stats.h"
#include "Game/Profile/IPlayerIconServices.h"
#include "Game/RewardBoost/FakeBoost.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Rewards/Strategies/CosmeticRewards.h"
#include "Game/Store/IPurchaseContext.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

struct RewardStrategyTest : GameTest {
    RewardStrategyTest() {
        Services::Event()->AddEventHandler<RewardGrantedEvent>(
            [this](RewardGrantedEvent &event) { announced.push_back(*event.Reward); });
    }
    template <typename Strategy>
    Strategy &Add(const std::string &key) {
        // The returned reference is used after this local pointer is gone, so it relies on the
        // service holding its own share of the strategy.
        const std::shared_ptr<Strategy> strategy = CreateAsset<Strategy>();
        Instance::Of(*strategy).Set("key", key);
        rewards->Add(strategy);
        return *strategy;
    }
    ICurrency &Item(std::string_view key) { return *Player().GetComponent<Inventory>()->GetCurrency(key); }

    const ServiceRef<IRewardService> rewards{};
    RewardModels announced;
    TestSource source{"gift", "Free"};
};

TEST_F(RewardStrategyTest, WhatTheInventoryTakesIsAnnouncedAndCollected) {
    const int32_t coins = Item("Coins").Quantity(), spoons = Item("SpoonBooster").Quantity();
    // Having a strategy isn't enough: ForkBooster gets one here, yet its grant must end in an
    // error and no announcement, just like that of Nothing, which gets none.
    Add<BoosterReward>("ForkBooster");
    for (const char *key : {"Coins", "SpoonBooster", "ForkBooster", "GoldMedal", "PetRecharge", "Nothing"})
        rewards->Apply({key, 2, {{"note", 1}}}, &source);
    EXPECT_EQ(Item("Coins").Quantity(), coins + 2);
    EXPECT_EQ(Item("SpoonBooster").Quantity(), spoons + 2);
    ASSERT_EQ(TextOf(announced), "Coins: 2, SpoonBooster: 2, GoldMedal: 2, PetRecharge: 2");
    EXPECT_TRUE(announced[0].Data && !announced[1].Data);
    EXPECT_EQ(ServiceRef<IRewardFlowManager>()->GetRewards({&source}).size(), 4u);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("'ForkBooster'"), HasSubstr("'Nothing'")));
}

TEST_F(RewardStrategyTest, ABoosterThatIsFreeForNowAddsToTheStock) {
    Play();
    Item("SpoonBooster").SetQuantity(7);
    EnableUnlimitedBooster free;
    free.boosterName = "SpoonBooster";
    Services::Event()->Dispatch(free);
    ASSERT_EQ(Item("SpoonBooster").Quantity(), 1);
    rewards->Apply("SpoonBooster", 2, &source);
    Leave();
    // While the booster is free, its quantity reads 1 and hides the stock of 7. The grant goes to
    // that stock, 7 + 2 = 9, and not to the 1 that was shown.
    EXPECT_EQ(Item("SpoonBooster").Quantity(), 9);
}

TEST_F(RewardStrategyTest, OnlyTheBoostEventsModelAddsMoves) {
    struct Boost : TestSource, FakeBoost {
    } boost;
    Add<MovesReward>("Moves");
    Play();
    const int32_t moves = Moves().GetValue();
    // Just the last of these three grants has both a model and the boost as its source, so the
    // moves rise by 4, not by 7. The second passes a key and a quantity instead of a model.
    rewards->Apply({"Moves", 1}, &source);
    rewards->Apply("Moves", 2, &boost);
    rewards->Apply({"Moves", 4}, &boost);
    EXPECT_EQ(Moves().GetValue(), moves + 4);
    EXPECT_EQ(announced.size(), 3u);
}

TEST_F(RewardStrategyTest, AFrameIsPicturedAndUnlockedByItsId) {
    struct Frames : IPlayerFrameService {
        WeakReference GetSpriteReference(std::string_view id, bool) const override {
            return WeakReference(id == "gold" ? "frames/gold" : "");
        }
        bool UnlockFrame(const std::string &id) override {
            unlocked.push_back(id);
            return id == "gold";
        }
        std::vector<std::string> unlocked;
    };
    const auto frames = std::make_shared<Frames>();
    Services::Container().BindInstance<IPlayerFrameService>(frames);
    const auto &frame = Add<PlayerFrameReward>("Frame");
    // The number 7 is no text id, so it gives no picture and never reaches UnlockFrame. The id tin
    // does reach it, but the refusal there keeps the reward from being announced.
    const std::pair<Value, const char *> cases[] = {{"gold", "frames/gold"}, {7, ""}, {"tin", ""}};
    for (const auto &[id, picture] : cases) {
        const RewardModel model("Frame", 1, {{"id", id}});
        EXPECT_EQ(frame.GetAssetFromModel(&model, "icon").GUID(), picture);
        rewards->Apply(model, &source);
    }
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("PlayerFrame asset with key tin could not be found.")));
    EXPECT_THAT(frames->unlocked, ElementsAre("gold", "tin"));
    EXPECT_EQ(TextOf(announced), "Frame: 1") << "only what is new";
}

TEST_F(RewardStrategyTest, TimeIsGrantedAndAnnouncedWithTheLeaguesBonus) {
    struct League : ILeagueTimedRewardFeatureModifier {
        float Apply(float factor) const override { return factor * 1.5f; }
    };
    const auto secondsLeft = [] {
        return ServiceRef<ITimeboxService>()->GetEvent("UnlimitedLives")->EndTime() - TimeFormat::NowCached();
    };
    rewards->Apply({"UnlimitedLives", 30}, &source);
    EXPECT_EQ(secondsLeft(), 1800);
    // Bound after the first grant, so those 30 minutes stay as they are while the next grant is
    // raised: 15 * 1.5 = 22.5, cut to 22. The new minutes extend the running event.
    Services::Container().BindInstance<ILeagueTimedRewardFeatureModifier>(std::make_shared<League>());
    rewards->Apply("UnlimitedLives", 15, &source);
    EXPECT_EQ(secondsLeft(), (30 + 22) * 60);
    EXPECT_EQ(ServiceRef<ITimeboxService>()->GetEvent("UnlimitedLives")->Data()["history"], Value("gift"));
    EXPECT_EQ(TextOf(announced), "UnlimitedLives: 30, UnlimitedLives: 22");
    EXPECT_EQ(rewards->GetReward<TimedReward>("UnlimitedLives")->GetTimeFromQuantity({"", 15}), "22m");
}

TEST_F(RewardStrategyTest, WhatWasLostIsSetRight) {
    std::vector<int32_t> jumps;
    Services::Event()->AddEventHandler<RequestJumpToEpisode>(
        [&](RequestJumpToEpisode &event) { jumps.push_back(event.episodeId); });
    Player().SetUnlockedLevel(20);
    // A level below the unlocked one, 12 against 20, takes no progress back, while 21 raises it. A
    // jump to an episode is requested either way.
    for (const auto &[granted, unlocked] : {std::pair{12, 20}, {21, 21}}) {
        rewards->Apply({"RestoreProgress", granted}, &source);
        EXPECT_EQ(Player().UnlockedLevel(), unlocked);
    }
    EXPECT_EQ(jumps.size(), 2u);

    // The two grants for rare add up under RareV2, 2 + 2 = 4. The unknown rarity leaves no entry.
    for (const char *rarity : {"rare", "rare", "unheard of"})
        rewards->Apply({"PetTokenProgress", 2, {{"rarityId", rarity}}}, &source);
    EXPECT_EQ(Json::Stringify(Player().GetComponent<Stats>()->Board()["PetTokens"]), R"({"RareV2":4})");

    const auto &days = *Player().GetComponent<BiscaneCalendarUserData>();
    // The streak of 8 is longer than the 5 granted, so it stays, but the free continue is given
    // back all the same.
    days.SetConsecutiveRewardCount(8);
    days.SetHasFreeContinue(false);
    rewards->Apply({"DailyRewardSetStreak", 5}, &source);
    EXPECT_EQ(days.ConsecutiveRewardCount(), 8);
    EXPECT_TRUE(days.HasFreeContinue());
    EXPECT_TRUE(announced.empty());
}

TEST_F(RewardStrategyTest, HeartsAreGrantedUpToTheHardCap) {
    // Leaves 3 hearts. The first grant makes 4, and the grant of 4 more stops at 5 instead of 8,
    // though its announcement still carries the full 4.
    Item("Hearts").Consume(2);
    rewards->Apply("Hearts", 1, &source);
    EXPECT_EQ(Item("Hearts").Quantity(), 4);
    rewards->Apply("Hearts", 4, &source);
    EXPECT_EQ(Item("Hearts").Quantity(), 5);
    EXPECT_EQ(TextOf(announced), "Hearts: 1, Hearts: 4");
}

TEST(TimedReward, TheHistoryNamesWhereTheTimeCameFrom) {
    struct Bought : TestSource, IPurchaseContext {
        using TestSource::TestSource;
        std::string ProductId() const override { return "product"; }
    };
    const Bought bought("id", "Purchase"), gifted("id", "Gift"), free("id", "Free");
    const TestSource plain("id", "Purchase");
    // The product id counts only for the category Purchase: gifted has one too, but gives its
    // category. Free falls back to the source's own id, and a purchase without a purchase context
    // to its category.
    const std::pair<const IRewardSource *, const char *> cases[] = {
        {&bought, "product"}, {&gifted, "Gift"}, {&free, "id"}, {&plain, "Purchase"}, {nullptr, ""}};
    for (const auto &[source, history] : cases)
        EXPECT_EQ(TimedReward::GetHistory(source), history);
}

}
}
