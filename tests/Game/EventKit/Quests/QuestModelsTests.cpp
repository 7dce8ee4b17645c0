/*
 * Tests three kinds of quest model on the started quest services: one whose percentage goes to
 * analytics, one that draws levels from pools, and one that plays a row of tasks. Two small models
 * let a test set the progress or the result of a task by hand, so no levels have to be played. The
 * tests run as stories, where later expectations depend on the calls before them.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Quests/LevelPoolQuestModels.h"
#include "Game/EventKit/Quests/StandardizedTasksQuestModel.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

#include <cmath>
#include <set>

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

// A quest whose tasks are won or lost when the test says so.
struct RowOfTasks final : StandardizedTasksQuestModel {
    bool TaskWonInternal() const override { return isWon; }
    bool TaskLostInternal() const override { return isLost; }
    // A won task pays its "coins" and a lost one its "comfort". A missing or zero amount gives an
    // empty list, and with nothing to claim a lost task leads to END rather than CLAIM.
    RewardModels TaskRewards(int32_t task, bool won, bool) const override {
        const auto coins = TaskData<int32_t>(task, won ? "coins" : "comfort", 0);
        return coins ? RewardModels{{"Coins", coins}} : RewardModels();
    }
    void OnStartTask() override {}
    // Both results are cleared, or the next task would be decided before it is played.
    void OnPrepareForNextTask(bool) override { isWon = isLost = false; }
    static void Describe(TypeDescription<RowOfTasks> type) { type.Base<StandardizedTasksQuestModel>(); }

    bool isWon = false, isLost = false;
};
DESCRIBED_TYPE(RowOfTasks, "Tarrowby.RowOfTasks")

// A quest whose progress is set by the test.
struct PieQuest final : BaseTBQuestModel {
    float Progress() const override { return progress; }
    static void Describe(TypeDescription<PieQuest> type) { type.Base<BaseTBQuestModel>(); }

    float progress = 0;
};
DESCRIBED_TYPE(PieQuest, "Tarrowby.PieQuest")

using QuestModelsTest = QuestsTest;

TEST_F(QuestModelsTest, AnalyticsHearOfEachPercentageOnce) {
    Add<PieQuest>();
    StartQuests(R"({pies: {className: "PieQuest", unlock: {eval: "1 == 1"}}})");
    auto &quest = Quest<PieQuest>("pies");
    const Owned<QuestTracking> tracking = CreateAsset<QuestTracking>();
    std::vector<int32_t> told;
    Services::Event()->AddEventHandler<QuestUpdateEvent>([&](QuestUpdateEvent &event) {
        EXPECT_EQ(event.EventId + "/" + event.SubEventId + "/" + event.State, "PieQuest/pies/not_standardized");
        told.push_back(event.CompletionRate.value_or(-1));
    });
    // Halves are rounded to even: 12.5 gives 12 and 37.5 gives 38. 150 is told as 100 but
    // remembered as 150, while the zero, the repeats and the NaN tell nothing.
    for (const float progress : {0.0f, 0.125f, 0.125f, 0.375f, 1.5f, 1.5f, std::nanf("")}) {
        quest.progress = progress;
        tracking->Progress(quest);
    }
    EXPECT_THAT(told, ElementsAre(12, 38, 100));
    EXPECT_EQ(quest.LastCompletionTracked(), 150);
}

TEST_F(QuestModelsTest, APoolIsPlayedThroughBeforeALevelComesAgain) {
    Add<BaseRandomLevelPoolQuestModel>();
    StartQuests(R"({walk: {className: "BaseRandomLevelPoolQuestModel", unlock: {eval: "1 == 1"},
        data: {levelPool1: ["a", "b", "b", "c"], levelPool2: ["x"], levelPool3: [""]}}})");
    auto &walk = Quest<BaseRandomLevelPoolQuestModel>("walk");
    std::set<std::string> drawn;
    // A level is drawn anew when the tier changes, so asking for tier 2 at the end of each pass
    // lets tier 1 draw again. The pool names b twice, but three draws still give a, b and c.
    for (int i = 0; i < 3; ++i) {
        drawn.insert(walk.GetLevelBundleName(1));
        EXPECT_EQ(walk.GetLevelBundleName(1), walk.CurrentRandomLevel()) << "it stays with the tier";
        EXPECT_EQ(walk.GetLevelBundleName(2), "x");
    }
    EXPECT_THAT(drawn, ElementsAre("a", "b", "c"));
    EXPECT_EQ(walk.LevelsUsedLevelPool1().Count(), 3);
    // All three levels are used by now, so this draw starts the list over and enters just its own
    // level.
    walk.GetLevelBundleName(1);
    EXPECT_EQ(walk.LevelsUsedLevelPool1().Count(), 1) << "it has begun anew";
    // A tier outside the five falls back to the first pool.
    EXPECT_EQ(Value(walk.GetLevelPool(9)), Value(walk.LevelPool1()));

    EXPECT_EQ(walk.GetLevelBundleName(3), "bw1_1");
    EXPECT_EQ(walk.GetLevelBundleName(5), "bw1_1");
    EXPECT_EQ(TakeErrors().size(), 2);
    EXPECT_EQ(walk.CurrentTier(), 1);
    walk.IncreaseCompletionCount();
    EXPECT_EQ(walk.CompletionCount(), 1);
    walk.GetLevelBundleName(9);
    EXPECT_EQ(walk.LevelsUsedLevelPool1().Count(), 1) << "only the five tiers keep books";
}

TEST_F(QuestModelsTest, ARowOfTasksIsPlayedPaidAndOver) {
    Add<RowOfTasks>();
    TestRewards rewards;
    rewards.Add("Coins");
    StartQuests(R"({row: {className: "RowOfTasks", unlock: {eval: "1 == 1"}, vars: {expiresAt: {value: "ts + 5000000"}},
        data: {tasks: [{coins: 5, comfort: 1}, {coins: 7}]}}})");
    auto &row = Quest<RowOfTasks>("row");
    int changes = 0, ends = 0;
    row.StateChanged.Add([&] { ++changes; });
    row.Terminated.Add([&] { ++ends; });
    EXPECT_EQ(row.CurrentState(), PlayerFacingStates::START);
    row.StartTask();
    EXPECT_EQ(row.CurrentState(), PlayerFacingStates::PROGRESS);
    // No result is in yet, so completing does nothing, and the one change counted is the start.
    EXPECT_EQ(row.CompleteTask(), nullptr);
    EXPECT_EQ(changes, 1);

    row.isLost = true;
    EXPECT_EQ(row.CurrentState(), PlayerFacingStates::CLAIM);
    EXPECT_TRUE(row.HasTerminationBlockers());
    EXPECT_EQ(row.CompleteTask()->Id(), "row_1");
    // A lost task isn't passed: the index stays, and the same task is started again and won.
    EXPECT_EQ(row.TaskIndex(), 0);
    row.StartTask();
    row.isWon = true;
    row.CompleteTask();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 1, Coins: 5");

    row.StartTask();
    row.isLost = true;
    EXPECT_EQ(row.CurrentState(), PlayerFacingStates::END) << "the second task has no consolation";
    // CompleteTask wasn't called after this loss, so nothing has reset the flag and the test does
    // it by hand.
    row.isLost = false;
    row.isWon = true;
    row.CompleteTask();
    EXPECT_EQ(row.CurrentState(), PlayerFacingStates::END);
    EXPECT_TRUE(row.EventComplete() && !row.PendingAutoPopOnEndState() && row.EventCompletionTimestamp() > 0);
    row.TerminateEvent();
    row.TerminateEvent();
    EXPECT_EQ(ends, 1);
    row.ResetEvent();
    EXPECT_EQ(row.CurrentState(), PlayerFacingStates::START);
}

}
}
