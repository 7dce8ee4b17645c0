/*
 * Checks two helpers for quests: a number kept as the difference of two growing counters, and the
 * periods of a recurring quest. StoringQuest stands in for the quest, with a map that takes the
 * state the helper writes and a config that the test fills in. The period test moves the fixture's
 * clock, as the periods depend on the current time.
 */
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/EventKit/Utilities/AlwaysIncreasingIntStateHelper.h"
#include "Game/EventKit/Utilities/EventModelPriorityComparer.h"
#include "Game/EventKit/Utilities/WendalQuestUtil.h"

#include "Hostside/StageFixture.h"

namespace Tarrowby {
namespace {

struct StoringQuest : FakeEventModel, IBaseQuestModel, Norvex::IQuestModel {
    Value GetStateData(std::string_view key, const Value &defaultValue) const override {
        const auto found = stored.find(std::string(key));
        return found != stored.end() ? found->second : defaultValue;
    }
    void SetStateData(std::string_view key, const Value &value) override {
        stored[std::string(key)] = Convert<int64_t>(value);
    }
    Dictionary Config() const override { return config; }
    Dictionary ConfigTree() const override { return {}; }
    Dictionary StateObject() const override { return {}; }
    FAKE_PROPERTY(std::vector<std::string>, SubQuestIds)
    FAKE_PROPERTY(Norvex::QuestModelState, State)
    FAKE_PROPERTY(float, Progress)
    FAKE_PROPERTY(bool, PreviouslyCompleted)
    FAKE_PROPERTY(bool, PreviouslyExpired)

    std::map<std::string, int64_t> stored;
    Dictionary config;
};

using QuestUtilitiesTest = StageTest;

TEST_F(QuestUtilitiesTest, ANumberGoesUpAndDownWhileItsTwoEndsOnlyGrow) {
    using Number = AlwaysIncreasingIntStateHelper;
    StoringQuest quest;
    const auto ends = [&] { return std::pair<int, int>(quest.stored["nStart"], quest.stored["nEnd"]); };
    // Nothing is stored yet, so the last argument comes back.
    EXPECT_EQ(Number::Get(&quest, "n", 0, -1), -1);
    quest.stored = {{"nStart", 10}, {"nEnd", 15}};
    // The value is the end minus the start, here 15 - 10 = 5. Going down to 3 raises the start to
    // 12, and going up to 8 then raises the end to 20.
    Number::Set(&quest, "n", 3);
    EXPECT_EQ(ends(), std::pair(12, 15));
    Number::Set(&quest, "n", 8);
    Number::SetFixedRange(&quest, "n", 8, -1, 9);
    EXPECT_EQ(ends(), std::pair(12, 20));
    Number::SetFixedRange(&quest, "n", -1, -1, 9);
    // 29 - 30 gives the wanted -1. Raising the start alone would have led to 21 and 20; with the
    // fixed range both ends lie 9 higher.
    EXPECT_EQ(ends(), std::pair(30, 29));
}

TEST_F(QuestUtilitiesTest, TheCurrentAndTheNextPeriodOfARecurringQuest) {
    StoringQuest quest;
    EXPECT_FALSE(WendalQuestUtil::DebugGetNextRecurrencePeriodStartTime(quest));
    quest.config.Set(
        "recurrence",
        Dictionary{{"start", "2000/01/01 09:00:00"}, {"freq", "DAILY"}, {"count", -1}, {"duration", "2:0:0"}});
    // Tomorrow's period is used so that the clock moves forward at whatever hour the test runs. It
    // then stands at 10:00 UTC, in the middle of the two hours.
    const DateTime start = DateTime::UtcNow().Date().AddDays(1).AddHours(9);
    clock.Advance(start.AddHours(1) - DateTime::UtcNow());
    EXPECT_EQ(WendalQuestUtil::DebugGetCurrentRecurrencePeriodStartTime(quest), start.ToLocal());
    EXPECT_EQ(WendalQuestUtil::DebugGetCurrentRecurrencePeriodEndTime(quest), start.AddHours(2).ToLocal());
    EXPECT_EQ(WendalQuestUtil::DebugGetNextRecurrencePeriodStartTime(quest), start.AddDays(1).ToLocal());
    // Two hours later it is 12:00, an hour after the period's end, so there is no current one.
    clock.Advance(TimeSpan::FromSeconds(7200));
    EXPECT_FALSE(WendalQuestUtil::DebugGetCurrentRecurrencePeriodEndTime(quest));
}

}
}
