/*
 * Plays an event made of a row of tasks and checks the states it passes through, what it pays,
 * what it sends to the servers and when it goes away. Two flags in BakingEvent decide whether the
 * current task is won or lost, so one round is StartTask, a flag, then CompleteTask. Begin puts
 * the task settings and the player's data into the event's JSON, which is where a test chooses its
 * rules. The clock is moved by hand, since the end of an event and its reminders depend on it.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/EventKit/Gem/StandardizedTasksGemModel.h"
#include "Game/Player/Sessions/Sessions.h"

#include "Foundation/Describe.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using enum PlayerFacingStates;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// Its fixed event id is what the analytics test finds again at the start of "Baking_".
struct BakingTracking final : GemTrackingComponent {
    std::string GetEventId(IEventModel &) const override { return "Baking"; }
    std::optional<Details> GetData(IEventModel &) const override { return Details{{"oven", "hot"}}; }
    static void Describe(TypeDescription<BakingTracking> type) { type.Base<GemTrackingComponent>(); }
};
DESCRIBED_TYPE(BakingTracking, "Tarrowby.BakingTracking")

// An event whose tasks are won or lost when the test says so.
struct BakingEvent final : StandardizedTasksGemModel<> {
    void Initialize(UserEvent userEvent) override {
        // The base call takes the user event by move, so nothing after it may read the parameter.
        StandardizedTasksGemModel::Initialize(std::move(userEvent));
        TerminationChecker = std::make_unique<GemTerminationControl>(*this);
    }
    bool TaskWonInternal() const override { return isWon; }
    bool TaskLostInternal() const override { return isLost; }
    // A won task pays its "coins" and a lost one its "comfort": {coins: 7, comfort: 1} gives 7 or
    // 1. A missing value counts as 0 and gives an empty list, not a reward of 0 coins.
    RewardModels TaskRewards(int32_t task, bool won, bool) const override {
        const auto coins = TaskData<int32_t>(task, won ? "coins" : "comfort", 0);
        return coins ? RewardModels{{"Coins", coins}} : RewardModels();
    }
    void OnStartTask() override {}
    // Both flags are cleared between tasks. Otherwise the next task would count as won or lost as
    // soon as it started.
    void OnPrepareForNextTask(bool) override { isWon = isLost = false; }
    using StandardizedTasksGemModel::ResetStandardizedState;
    static void Describe(TypeDescription<BakingEvent> type) { type.Base<BaseStandardizedGemModel>(); }

    bool isWon = false, isLost = false;
};
DESCRIBED_TYPE(BakingEvent, "Tarrowby.BakingEvent")

struct StandardizedGemTest : GemModelsTest {
    // Starts an event that ends in an hour.
    BakingEvent &Begin(const std::string &settings, const std::string &data = "") {
        Add<BakingEvent>(true, {tracking.get()}).ManualRewarded = true;
        // The end is written in milliseconds: 3'600'000 of them are one hour.
        const std::string end = ToText(clock.UnixMilliseconds() + 3'600'000);
        Give("u", "InProgress", "className: \"BakingEvent\", " + settings,
             "rewards: {none: {}}, startedAt: 1, endsAt: " + end + ", data: {" + data + "},");
        StartEvents();
        return Model<BakingEvent>("u");
    }

    const Owned<BakingTracking> tracking = CreateAsset<BakingTracking>();
};

TEST_F(StandardizedGemTest, ARowOfTasksGoesOnWithItsLastOne) {
    TestRewards rewards;
    rewards.Add("Coins");
    BakingEvent &baking = Begin("tasks: [{coins: 5}, {coins: 7, comfort: 1}]");
    EXPECT_THAT(servers->TakeSent(), Contains(HasSubstr("u InProgress"))) << "the stub score";
    // There are two tasks but three rounds. Round 0 pays 5 for the first task, round 1 pays 7 for
    // the second, and round 2 repeats the second for another 7, so the last task is completed
    // twice.
    for (int round = 0; round < 3; ++round) {
        baking.StartTask();
        EXPECT_EQ(baking.CurrentState(), PROGRESS);
        baking.isWon = true;
        EXPECT_EQ(baking.CurrentState(), CLAIM);
        EXPECT_EQ(baking.CompleteTask()->Id(), round ? "pies_2" : "pies_1");
        EXPECT_EQ(baking.CurrentState(), START);
    }
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5, Coins: 7, Coins: 7");
    EXPECT_EQ(baking.FinalTaskCompletedCount(), 2);
    // An index past the end is held at the last task, which is 1 in a row of two.
    baking.SetTaskIndex(9);
    EXPECT_EQ(baking.TaskIndex(), 1);
    baking.ResetEvent();
    EXPECT_EQ(baking.FinalTaskCompletedCount() + baking.TaskIndex(), 0);
    Step();
    servers->TakeSent();
    // The state was already reset above, so a second reset must send nothing to the servers.
    baking.ResetStandardizedState();
    Step();
    EXPECT_THAT(servers->TakeSent(), ElementsAre()) << "nothing differed";

    const auto settings = baking.GetGemEventData<StandardizedTasksGemModelConfigData<>>();
    EXPECT_EQ(settings.Tasks->at(1).GetData<int32_t>("coins"), 7);
    // "tasks" is a list, so reading it as a number returns the given default, 3, and logs an error
    // instead of throwing.
    EXPECT_EQ(settings.GetData<int32_t>("tasks", 3), 3);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("has property/member with key tasks but it is not of type")));
}

TEST_F(StandardizedGemTest, ARowWithoutRepetitionIsRewardedAtItsEnd) {
    // With finalTaskRepeat off, completing the only task leads to END, not back to START. The next
    // step closes the event on the servers, and the fetch after that removes the model.
    BakingEvent &baking = Begin("finalTaskRepeat: false, tasks: [{}]");
    baking.StartTask();
    baking.isWon = true;
    EXPECT_EQ(baking.CompleteTask(), nullptr) << "it paid nothing";
    EXPECT_EQ(baking.CurrentState(), END);
    Step();
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
    Fetch();
    EXPECT_EQ(Models().GetById("u"), nullptr);
}

TEST_F(StandardizedGemTest, AnEndedEventStaysForTenMinutesOrTwoLevelsOfPlayButNotAsLongAsItHasToPay) {
    const struct {
        const char *name;
        int levels;
        int minutes;
        bool isClaimed;
        bool goes;
    } cases[] = {{"nine minutes", 0, 9, true, false},
                 {"ten minutes", 0, 10, true, true},
                 {"a level", 1, 1, true, false},
                 {"two levels", 2, 1, true, true},
                 {"not claimed", 5, 60, false, false}};
    // The event ends after an hour, and the player's session begins an hour later.
    BakingEvent &baking = Begin("tasks: [{comfort: 1}]", "eventWasStarted: true");
    clock.Advance(TimeSpan::FromHours(2));
    Input::PostPointer({1, 1});
    Step();
    // Either limit is enough: two levels close the event after one minute, and ten minutes close
    // it without a level. The last case passes both limits and still stays, because a reward is
    // unclaimed.
    for (const auto &[name, levels, minutes, isClaimed, goes] : cases) {
        baking.ResetEvent();
        baking.StartTask();
        // A lost task has its comfort coin to pay, which is what keeps the event in the "not
        // claimed" case.
        baking.isLost = !isClaimed;
        // The clock gives milliseconds and the session start is set in seconds. A fresh start in
        // each case keeps the minutes of earlier cases from counting.
        Player().Sessions().SetCurrentStartAt(clock.UnixMilliseconds() / 1000);
        Fetch();
        for (int i = 0; i < levels; ++i)
            Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
        clock.Advance(TimeSpan::FromMinutes(minutes));
        Step(2);
        EXPECT_EQ(baking.IsTerminated(), goes) << name;
        EXPECT_EQ(baking.IsActive(), !goes) << name;
    }
    baking.TerminateEvent();
    for (int i = 0; i < 2; ++i)
        Fetch();
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded) << "it is closed, though tasks were left";
}

TEST_F(StandardizedGemTest, ItRemindsOnceADayToBegin) {
    BakingEvent &baking = Begin("optInReminderEnabled: true, tasks: [{}]");
    // With the one hour that Begin gives, the event would be over before a day had passed.
    baking.GemUserEvent()->EndsAt = clock.UtcNow() + TimeSpan::FromHours(72);
    EXPECT_TRUE(baking.CanShowOptInReminder());
    baking.OptInShown();
    // This is two seconds short of a day (86'400), so the reminder is still held back until
    // StepSeconds(2) completes it.
    clock.Advance(TimeSpan::FromSeconds(86'398));
    Step();
    EXPECT_FALSE(baking.CanShowOptInReminder());
    StepSeconds(2);
    EXPECT_TRUE(baking.CanShowOptInReminder());
    // Once the player has begun, there is nothing left to remind of, even though the day has
    // passed.
    baking.StartTask();
    EXPECT_FALSE(baking.CanShowOptInReminder());
}

TEST_F(StandardizedGemTest, AnalyticsHearOfEachProgressOnce) {
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<GemUpdateEvent>(
        [&](GemUpdateEvent &event) { told.push_back(event.SubEventId + " until " + event.EndDate); });
    BakingEvent &baking = Begin("tasks: [{}]");
    baking.IncrementScore(1, "pies");
    // A second score in the same task sends no update. After StartTask the next score counts as
    // new progress, so three scores give two events.
    baking.IncrementScore(1, "pies");
    const std::string progress = "Baking_ until " + ToText(clock.UtcNow(), "yyyy-MM-dd");
    EXPECT_THAT(told, ElementsAre(progress));
    baking.StartTask();
    baking.IncrementScore(1, "pies");
    EXPECT_THAT(told, ElementsAre(progress, progress));
}

}
}
