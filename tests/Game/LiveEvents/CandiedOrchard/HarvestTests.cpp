/*
 * Grows a tree through its two tasks and checks planting, ripening, picking, the end of the event
 * and the guide. A finished level plants, time on the test clock ripens, and
 * GetOrGeneratePopupData picks what is ripe and moves the tree to its next state. CanShowProgress
 * and HasNews are the questions asked in between, so a test has to fetch the popup data after each
 * step before the tree goes on.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestApples.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestSeasonMainQuestModel.h"

#include "Foundation/SetField.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using Harvest = HarvestSeasonMainQuestModel;

// Two tasks, of two and three harvests with five fruit each. Fruit is ripe after an hour, and the first crop that is
// planted has a golden one.
struct HarvestTest : QuestsTest {
    HarvestTest() {
        rewards.Add("Coins");
        rewards.Add("Spoon");
        // The quest gets a plain pointer while the fixture owns the guide. Member initializers run
        // before this body, so the guide exists by now.
        Add<Harvest>({}, {guide.get()});
        // The event lasts one day and may be reset after two. It is complete when currentTaskIndex
        // reaches 2, that is, past the last of the two tasks.
        StartQuests(
            R"({tree: {className: "HarvestSeasonMainQuestModel", unlock: {eval: "1 == 1"}, resettable: true, resettableAfter: 172800000,
            vars: {expiresAt: {value: "ts + 86400000"}}, expiration: {eval: "ts >= expiresAt"},
            completion: {all: {eval: "0 + quests.tree.data.currentTaskIndex", target: 2}},
            data: {growTimeSeconds: 3600, ftueSnoozeTimeSeconds: 3600, ftueMaxSnoozeCount: 2, tasks: [
                {percentage: 0.25, itemsPerHarvest: 5, rewards: {r: {key: "Coins", quantity: 10}},
                    bonusReward: {count: 1, percentage: 1, rewards: {r: {key: "Spoon", quantity: 1}}}},
                {percentage: 0.5, itemsPerHarvest: 5, rewards: {r: {key: "Coins", quantity: 20}}}]}}})");
    }
    Harvest &Tree() { return Quest<Harvest>("tree"); }

    TestRewards rewards;
    const Owned<DataAsset> guide = CreateAsset<SnoozableQuestFtue>();
};

TEST_F(HarvestTest, LevelsPlantAndTimeRipens) {
    using enum Harvest::TaskState;
    EXPECT_EQ(Tree().CurrentTaskState(), CanHarvest) << "the first one is free";
    Harvest::HarvestFestivalPopupData data = Tree().GetOrGeneratePopupData();
    EXPECT_FALSE(data.FtueComplete);
    // One harvest of five fruit. The call that reports it has also picked it, so the state is
    // PlayLevel right after.
    EXPECT_EQ(data.CurrentProgress, 5);
    EXPECT_EQ(Tree().CurrentTaskState(), PlayLevel);
    PlayNewLevels("l");
    EXPECT_EQ(Tree().CurrentTaskState(), Ripening) << "a lost level plants, too";
    EXPECT_TRUE(Tree().GetOrGeneratePopupData().LevelCompleted);

    Step(1, TimeSpan::FromHours(1.1));
    // Asked twice, since a question that picked the fruit would change the second answer or pay a
    // reward.
    EXPECT_TRUE(Tree().CanShowProgress() && Tree().CanShowProgress());
    EXPECT_EQ(rewards.TakeGranted(), "") << "asking picks nothing";
    // The second harvest brings 5 + 5 = 10 fruit, which fills the first task. The next one needs 3
    // * 5 = 15.
    data = Tree().GetOrGeneratePopupData();
    EXPECT_TRUE(data.TaskComplete && !data.FinalHarvest);
    EXPECT_EQ(data.BonusReward ? data.BonusReward->Key : "", "Spoon");
    EXPECT_EQ(data.NextTaskProgressNeeded, 15);
    EXPECT_EQ(rewards.TakeGranted(), "Spoon: 1, Coins: 10");
    // In each round, the first call takes note of the won level and the second one picks the fruit
    // that has ripened since. The third round fills the last task.
    for (int i = 0; i < 3; ++i) {
        WinNewLevel();
        Tree().GetOrGeneratePopupData();
        Step(1, TimeSpan::FromHours(1.1));
        data = Tree().GetOrGeneratePopupData();
    }
    EXPECT_TRUE(data.FinalHarvest);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 20");
}

TEST_F(HarvestTest, WhatWasRipeAtTheEndIsPickedAndTheNextHarvestBeginsAnew) {
    Tree().GetOrGeneratePopupData();
    WinNewLevel();
    Tree().GetOrGeneratePopupData();
    // 25 hours are past the end of the event and past the hour of ripening, but short of the two
    // days until a reset.
    Step(1, TimeSpan::FromHours(25));
    EXPECT_TRUE(Tree().CanShowProgress());
    const Harvest::HarvestFestivalPopupData data = Tree().GetOrGeneratePopupData();
    EXPECT_TRUE(data.TaskComplete && data.CanGiveRewardsAfterQuestEnd);
    EXPECT_FALSE(Tree().CanShowProgress());

    Client().ResetQuest("tree");
    Check();
    EXPECT_EQ(Tree().CurrentTaskIndex(), 0);
    EXPECT_EQ(Tree().TotalHarvestedItems(), 0);
    EXPECT_EQ(Tree().CurrentTaskState(), Harvest::TaskState::CanHarvest);
}

TEST_F(HarvestTest, FruitThatWasPlantedByAWrongClockRipensInItsTime) {
    const auto now = int32_t(clock.UtcNow().UnixSeconds());
    // 31 days ahead is far more than the hour that fruit can take. Initialize cuts it down to now
    // + 3600, and Tree() sees that, since both models work on the same quest.
    Tree().SetNextHarvestTime(now + 31 * 86400);
    Harvest nextRun;
    nextRun.Initialize("tree", Client(), *ServiceRef<QuestModelManager>());
    EXPECT_EQ(Tree().NextHarvestTime(), now + 3600);
}

// The guide comes back an hour after the player has put it off, but only once. From then on, only the tree's progress
// is shown.
TEST_F(HarvestTest, TheGuideCanBePutOff) {
    EXPECT_TRUE(Tree().HasNews());
    Tree().OpeningPopupData();
    Tree().Snooze();
    EXPECT_FALSE(Tree().CanShowProgress());
    Step(1, TimeSpan::FromHours(1.1));
    EXPECT_TRUE(Tree().CanShowProgress() && !Tree().HasNews());
    // The second time uses up ftueMaxSnoozeCount, so the guide stays away even after the hour is
    // over.
    Tree().Snooze();
    Step(1, TimeSpan::FromHours(1.1));
    EXPECT_FALSE(Tree().CanShowProgress());
    Tree().GetOrGeneratePopupData();
    WinNewLevel();
    EXPECT_TRUE(Tree().CanShowProgress() && !Tree().HasNews()) << "a watered tree";
    Tree().GetOrGeneratePopupData();
    Step(1, TimeSpan::FromHours(1.1));
    EXPECT_TRUE(Tree().HasNews());
}

// A golden fruit has a place to itself, and the others hang on the other places.
TEST_F(HarvestTest, TheFruitIsSpreadOverTheTree) {
    const auto popup = ContentLoader::Current().Load<SceneObject>("events/candied-orchard/Main");
    const auto tree = Instantiate(popup->GetComponentInChildren<CTRL_HF_Apples>(true));
    struct Case {
        int32_t fruit;
        bool hasGold;
        const char *slots;
    };
    // Ten places share the fruit, with the surplus on the first ones: 45 make 5 * 5 + 5 * 4. With
    // gold, 23 hang on nine places as 4 + 4 + 3 + 6 * 2.
    for (const auto &[fruit, hasGold, slots] : {Case{7, false, "1111111000"}, Case{7, true, "1111111G10"},
                                                Case{23, true, "443G222222"}, Case{45, false, "5555544444"}}) {
        // One tree serves every case, so filling it has to replace what the case before has left.
        tree->populateApples(fruit, hasGold);
        std::string shown;
        for (const auto &apple : FieldOf<std::vector<CTRL_HF_Apples::Apple>>(tree, "apples"))
            shown += apple.isGold ? "G" : ToText(apple.numApples);
        EXPECT_EQ(shown, slots);
    }
}

}
}
