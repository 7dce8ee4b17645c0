/*
 * Checks an event of two daily tasks in which won chips are dropped for prizes. Begin starts four
 * linked quests from JSON: the event, the day, a step that brings chips and a step that pays for
 * each dropped chip. The tests move them on through the attempts of the day and the clock, calling
 * Check so that conditions are evaluated again, and read the granted rewards, drop rates and
 * tables back.
 */
#include "Foundation/SetField.h"
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"
#include "Game/LiveEvents/Pegfall/PegfallQuestModels.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

struct PegfallTest : QuestsTest {
    PegfallTest() {
        rewards.Add("Coins");
        // "Prize" is the reward type that the chip quest names in its JSON.
        rewards.AddNamed("Tarrowby.RewardTableLookUpReward", "Prize");
        event = &Add<PegfallEventQuestModel>();
        Add<PegfallTaskQuestModel>();
        Add<RecurringTaskAttemptQuestModel>();
        Add<RecurringTaskCurrencyQuestModel>();
    }

    // Two days, and a step that pays for each chip.
    void Begin(std::string_view dropRates = "[60, 40]") {
        // The chip quest unlocks while the day has more attempts won than used, and completes once
        // totalAttempts exceeds the value noted at its start. The day unlocks again as long as the
        // event runs and its task index is below 2. Task times are in seconds and expiresAt is in
        // milliseconds, so 86400 and 86400000 both mean a day. The second task names table 2,
        // which rewardTables doesn't have.
        StartQuests(R"({
            drop: { className: "PegfallEventQuestModel", subquests: ["day"], unlock: { eval: "1 == 1" },
                vars: { startAt: { value: "0 + ts" }, taskCount: { value: "0" } },
                completion: { over: { eval: "quests.drop.data.currentTaskIndex >= 2" } },
                data: { taskQuestId: "day", dropRates: )" +
                    std::string(dropRates) + R"(,
                    tasks: [{ startTime: 0, endTime: 86400, rewardTableId: "first" },
                            { startTime: 86400, endTime: 172800, rewardTableId: 2 }],
                    rewardTables: { first: { rewards: [{ key: "Coins", quantity: 5 }, { key: "Coins", quantity: 9 }],
                                             flare_indices: [1] } } } },
            day: { className: "PegfallTaskQuestModel", mainQuest: "drop", subquests: ["win", "chip"], resettable: true,
                unlock: { eval: "quests.drop.state == 2 && 0 + quests.drop.data.currentTaskIndex < 2" },
                vars: { expiresAt: { value: "0 + ts + 86400000" } }, completion: { over: { eval: "ts >= expiresAt" } },
                data: { actionQuestId: "chip" } },
            win: { className: "RecurringTaskCurrencyQuestModel", mainQuest: "day", unlock: { eval: "1 == 1" },
                completion: { never: { eval: "1 > 2" } }, rewards: { chips: { type: "TaskAttempt", amount: 2 } } },
            chip: { className: "RecurringTaskAttemptQuestModel", mainQuest: "day", resettable: true,
                unlock: { eval: "0 + quests.day.data.TaskAttempt > 0 + quests.day.data.totalAttempts" },
                vars: { start: { value: "0 + quests.day.data.totalAttempts" }, expiresAt: { value: "0" },
                        rewardWon: { value: "0" } },
                completion: { dropped: { eval: "0 + quests.day.data.totalAttempts > start" } },
                rewards: { prize: { type: "Prize", amount: 1, data: { targetQuestId: "day" } } } }
        })");
        Check();
    }
    PegfallEventQuestModel &Event() { return Quest<PegfallEventQuestModel>("drop"); }
    PegfallTaskQuestModel &Day() { return Quest<PegfallTaskQuestModel>("day"); }
    // The order matters. The first Check lets the chip quest start, and the prize must be written
    // before the attempts go up, because the higher count completes the quest and the last Check
    // pays what rewardWon says.
    void Drop(int32_t prize) {
        Check();
        Quest<RecurringTaskAttemptQuestModel>("chip").SetVarsData("rewardWon", prize);
        Day().SetTotalAttempts(Day().totalAttempts() + 1);
        Check();
    }

    TestRewards rewards;
    // The model as registered, kept so that a test can set its fields before Begin starts the
    // quests.
    PegfallEventQuestModel *event;
};

TEST_F(PegfallTest, EachChipPaysThePrizeThatItHasWon) {
    Begin();
    // The JSON starts taskCount at 0, and the model replaces it by the number of its tasks.
    EXPECT_EQ(Event().GetVarsData<int32_t>("taskCount", 0), 2);
    EXPECT_EQ(Day().CoinWinCount(), 2) << "what the next win brings";
    Day().SetTaskAttempts(4);
    EXPECT_EQ(Day().CoinWinCount(), 4) << "what waits";
    std::vector<std::string> paid;
    // The prize is an index into the day's table: 0 pays 5 coins and 1 pays 9. The table has no
    // index 2, so that chip pays nothing but is used up all the same. Four drops use the four
    // attempts.
    for (const int32_t prize : {1, 0, 2, 1}) {
        Drop(prize);
        paid.push_back(rewards.TakeGranted());
    }
    EXPECT_THAT(paid, ElementsAre("Coins: 9", "Coins: 5", "", "Coins: 9"));
    EXPECT_FALSE(Day().HasProgressed());
}

TEST_F(PegfallTest, PrizesAreDrawnAsOftenAsTheirRatesSay) {
    Begin("[25, 30, 20]");
    // The rates are summed as they are read: 25, 25 + 30 = 55, 55 + 20 = 75.
    EXPECT_THAT(Event().DropRates(), ElementsAre(25, 55, 75));
    std::array<int32_t, 3> drawn{};
    for (int i = 0; i < 2000; ++i)
        ++drawn.at(size_t(Event().GetNextChipTarget()));
    // The expected shares divide by 99, not by the sum of 75. The last prize takes all from 55 on,
    // 99 - 55 = 44 parts instead of its own 20. Chance moves each count by about 22 at most as a
    // standard deviation, so 100 leaves ample room.
    EXPECT_NEAR(drawn[0], 2000 * 25 / 99, 100);
    EXPECT_NEAR(drawn[1], 2000 * 30 / 99, 100);
    EXPECT_NEAR(drawn[2], 2000 * 44 / 99, 100) << "what lies beyond the last rate is the last prize";
}

TEST_F(PegfallTest, EachDayHasItsTable) {
    Begin();
    ASSERT_TRUE(Event().BoardRewards());
    EXPECT_EQ(Event().BoardRewards()->at(1).Quantity, 9);
    EXPECT_THAT(*Event().FlareIndices(), ElementsAre(1));
    // The second day has no table, and must give nothing rather than keep the table of the first.
    Event().SetCurrentTaskIndex(1);
    EXPECT_FALSE(Event().BoardRewards());
    EXPECT_FALSE(Event().FlareIndices());
}

TEST_F(PegfallTest, TheFreeChipStaysUntilItIsDropped) {
    const Owned<QuestFtue> guide = CreateAsset<QuestFtue>();
    // Set on the registered model, and before Begin, so that the quest starts with its guide in
    // place.
    FieldOf<Ref<QuestFtue>>(event, "freeCoinFTUE") = guide.get();
    Begin();
    Day().SetTaskAttempts(2);
    EXPECT_FALSE(Event().FreeCoinGranted());
    Day().IncrementFreeChip();
    EXPECT_EQ(Day().TaskAttempts(), 3) << "those that were won before stay";
    EXPECT_TRUE(Event().FreeCoinGranted());

    // A day later the task index moves on and the day quest starts afresh. Of the three chips, the
    // two that were won are gone and only the free one is carried over.
    clock.Advance(TimeSpan::FromDays(1));
    Step();
    Check();
    Check();
    EXPECT_EQ(Event().currentTaskIndex(), 1);
    EXPECT_EQ(Day().TaskAttempts(), 1);
    // Once this is called, the free chip counts as consumed.
    Event().IncrementFreeCoin();
    EXPECT_TRUE(Event().FreeCoinConsumed());
}

}
}
