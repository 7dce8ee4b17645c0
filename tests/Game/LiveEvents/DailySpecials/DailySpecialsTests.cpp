/*
 * Runs the daily tasks event from the server's answer to the last claim. Give puts an event on the
 * fake server, built from the texts of Kind and Bucket, and Begin adds the model with its
 * components, starts the live events and returns the model. The tasks component picks a bucket and
 * draws tasks from it unless the event's data already holds some, and the layer turns their
 * progress and claims into the state shown to the player. Give must come before Begin, as the
 * model exists only after a fetch.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/EventKit/Gem/GrantedPrizes.h"
#include "Game/Events/GemTrackingEvents.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemStandardizedEventLayer.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemTracking.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialTasksComponent.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"

#include "Foundation/Text.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using enum PlayerFacingStates;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// The score asked for is min or max, here equal, times 5, times the scale of the difficulty. The
// text has bare braces, so Kind fills it by plain replacement and not with Format.
constexpr std::string_view prototype =
    R"({scoreType: "{0}", min: {1}, max: {1}, requiredScoreMultiple: 5, descriptionKey: "bake" {2}})";

struct DailySpecialsTest : GemModelsTest {
    DailySpecialsTest() { rewards.Add("Coins"); }

    static std::string Kind(std::string_view score, int factor = 2, std::string_view rest = "") {
        std::string text(prototype);
        // The inner loop is needed because {1} occurs twice. It searches from the start each time,
        // so a value must not contain its own placeholder, or the loop would never end.
        for (const auto &[place, value] : {std::pair<std::string, std::string>{"{0}", std::string(score)},
                                           {"{1}", ToText(factor)},
                                           {"{2}", std::string(rest)}})
            for (size_t at; (at = text.find(place)) != text.npos;)
                text.replace(at, place.size(), value);
        return text;
    }
    // Both lists are pasted in as they are, so either may be empty. The medium rewards are always
    // empty, so the settings should not ask for medium tasks.
    static std::string Bucket(std::string_view settings, std::string_view kinds,
                              std::string_view easy = R"({a: [{key: "Coins", quantity: 5}]})") {
        return Format(R"({{difficultySettings: [{0}], rewards_easy: {2}, rewards_medium: {{}},
            rewards_hard: {{a: [{{key: "Coins", quantity: 7}}]}}, taskPrototypes: [{1}]}})",
                      settings, kinds, easy);
    }
    // Gives the player an event of two hours, of which one is left.
    void Give(std::string_view state, std::string_view buckets, std::string_view data = "",
              std::string_view caps = "[3, 6, 10]") {
        // The data goes in as the inside of an object, without outer braces, and so do the
        // buckets. The end lies one hour ahead of the test clock, so a step of over 3600 seconds
        // finishes the event.
        servers->Add(Format(R"({{eventId: "tasks", eventUUID: "u", state: "{0}", endsAt: {1}, data: {{{2}}},
            event: {{eventId: "tasks", eventCategory: "Offline", timing: {{duration: 7200000}}, data: {{
                className: "DailySpecialGemModel", bucketSeperationLevelWinCaps: {3}, buckets: {{{4}}}}}}}}})",
                            state, clock.UnixMilliseconds() + 3'600'000, data, caps, buckets));
    }
    // Starts the live events, and returns the model as it is after the first fetch.
    DailySpecialGemModel &Begin(const std::vector<DataAsset *> &components) {
        // The flag is set on the model as it is added, before the events start and the first fetch
        // makes use of it.
        Add<DailySpecialGemModel>(true, components).ManualRewarded = true;
        StartEvents();
        return Model<DailySpecialGemModel>("u");
    }
    DailySpecialGemModel &Begin() { return Begin({tasks.get(), layer.get(), tracking.get()}); }
    static auto &Layer(DailySpecialGemModel &model) {
        return *model.GetComponent<DailySpecialGemStandardizedEventLayer>();
    }

    TestRewards rewards;
    const Owned<DataAsset> tasks = CreateAsset<DailySpecialTasksComponent>();
    const Owned<DataAsset> layer = CreateAsset<DailySpecialGemStandardizedEventLayer>();
    const Owned<DataAsset> tracking = CreateAsset<DailySpecialGemTracking>();
};

// With a factor of 2 the goals are 10, 10 and 15, in this order, and many tests below rely on
// those indices.
constexpr std::string_view twoEasyOneHard =
    R"({difficulty: "easy", quantity: 2, scale: 1}, {difficulty: "hard", quantity: 1, scale: 1.5})";

TEST_F(DailySpecialsTest, PlayersGetTheBucketForTheirWins) {
    const std::string bucket = Bucket("", "");
    Give("InProgress", Format("a: {0}, b: {0}, c: {0}", bucket));
    auto &component = *Begin().GetComponent<DailySpecialTasksComponent>();
    auto &wins = ServiceRef<StateSegmentationManager>()->AverageD7WinCount;
    wins.DebugEnabled = true;
    // Against caps of 3, 6 and 10 the average is first cut to a whole number: 3.9 counts as 3 and
    // stays in the first bucket, 6.9 as 6 in the second. Beyond the last cap the last bucket is
    // used.
    const std::pair<float, int32_t> cases[] = {{0, 0}, {3.9f, 0}, {6.9f, 1}, {10, 2}, {25, 2}};
    for (const auto &[average, expected] : cases) {
        wins.DebugValue = average;
        EXPECT_EQ(component.GetBucketIndex(), expected) << average;
    }
}

TEST_F(DailySpecialsTest, EachDifficultyDrawsItsTasksAndRewards) {
    Give("InProgress", "only: " + Bucket(twoEasyOneHard,
                                         Kind("A") + ", " + Kind("B") + ", " + Kind("C") + ", " +
                                             Kind("S", 3, R"(, allowedDifficulties: ["special"])") + ", " +
                                             Kind("H", 3, R"(, allowedDifficulties: ["hard"])"),
                                         R"({a: [{key: "Coins", quantity: 5}], b: [{key: "Coins", quantity: 5}]})"));
    const DailySpecialGemModel &model = Begin();
    ASSERT_EQ(model.Tasks.size(), 3u);
    for (size_t i = 0; i < 3; ++i) {
        const DailySpecialTask &task = *model.Tasks[i];
        EXPECT_EQ(task.Id, int32_t(i));
        EXPECT_NE(task.ScoreType, "S") << "only for special tasks";
        EXPECT_EQ(task.Difficulty, i < 2 ? "easy" : "hard");
        // 2 * 5 * 1 is 10 and 2 * 5 * 1.5 is 15. For "H" it is 3 * 5 * 1.5 = 22.5, which becomes
        // 22.
        EXPECT_EQ(task.Goal, i < 2 ? 10 : task.ScoreType == "H" ? 22 : 15);
        EXPECT_EQ(task.Rewards.at(0).Quantity, i < 2 ? 5 : 7);
    }
    // Kinds without allowed difficulties fit any, but one kind is not drawn twice for the two easy
    // tasks.
    EXPECT_NE(model.Tasks[0]->ScoreType, model.Tasks[1]->ScoreType);
}

TEST_F(DailySpecialsTest, ADefinitionThatLacksSomethingGivesNoEvent) {
    const std::string_view cases[][2] = {
        {R"(a: {difficultySettings: []})", "rewards_easy"},
        {R"(a: {difficultySettings: [{difficulty: "easy", quantity: 1, scale: 1}], rewards_easy: {}, rewards_medium: {},
            rewards_hard: {}, taskPrototypes: []})",
         "too few kinds of tasks"},
        {"", "no bucket"}};
    Add<DailySpecialGemModel>(true, {tasks.get()});
    for (const auto &[buckets, trouble] : cases) {
        // The earlier definition is taken away, so the error can only come from the one of this
        // round.
        servers->events.clear();
        Give("InProgress", buckets);
        // The live events are started once, in the first round. Later rounds fetch again, ten
        // seconds further on.
        manager ? Fetch() : StartEvents();
        EXPECT_EQ(Models().GetById("u"), nullptr);
        // A bad definition is reported and leaves no model behind. It does not throw out of the
        // fetch.
        EXPECT_THAT(TakeErrors(), Contains(HasSubstr(trouble)));
        clock.Advance(TimeSpan::FromSeconds(10));
    }
}

TEST_F(DailySpecialsTest, TasksAreClaimedOnceAndTheEventEndsWithTheLastClaim) {
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<DailySpecialGemUpdateEvent>(
        [&](DailySpecialGemUpdateEvent &event) { told.push_back(event.SubEventId); });
    Give("Ready", "only: " + Bucket(twoEasyOneHard, Kind("A") + ", " + Kind("B") + ", " + Kind("C")));
    DailySpecialGemModel &model = Begin();
    EXPECT_EQ(Layer(model).CurrentState(), START) << "it begins by itself";
    EXPECT_TRUE(Layer(model).EventWasStarted());
    Step(2);
    // Drops what was sent for the start, so that the count below covers only the progress.
    servers->TakeSent();

    DailySpecialTask &first = *model.Tasks[0];
    DailySpecialTask &second = *model.Tasks[1];
    second.OnScoreUpdateCallback(4);
    // The score may overshoot: progress stops at the goal of 10, and the report of 45 changes
    // nothing more.
    first.OnScoreUpdateCallback(40);
    EXPECT_EQ(first.Progress, 10);
    first.OnScoreUpdateCallback(45);
    Step(3);
    EXPECT_EQ(servers->TakeSent().size(), 1u) << "one write for both";
    // Changes that share one write are told as one event, with the id of the first: the second
    // task's step to 4 came before the first task was completed.
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("task_progressed")) << "what came first";
    EXPECT_EQ(Layer(model).CurrentState(), CLAIM);

    EXPECT_TRUE(model.TryClaimTaskRewards(&first));
    EXPECT_FALSE(model.TryClaimTaskRewards(&first));
    EXPECT_FALSE(model.TryClaimTaskRewards(&second)) << "not complete";
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5");
    EXPECT_EQ(Layer(model).CurrentState(), PROGRESS);

    second.OnScoreUpdateCallback(10);
    // One second more than the hour that was left.
    StepSeconds(3601);
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Completed) << "something is left to claim";
    EXPECT_EQ(Layer(model).CurrentState(), CLAIM);
    // Only the second task is paid here. The first was claimed before, and the hard one is not
    // complete.
    EXPECT_TRUE(model.TryClaimAllTaskRewards());
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5");
    Step(2);
    // Time was up already, so the event closes although the hard task was never finished.
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
    EXPECT_EQ(told.back(), "event_auto_end");
}

TEST_F(DailySpecialsTest, DevelopersCanCompleteATask) {
    // Without a model the page shows a message instead of failing, so this has to be checked
    // before the event is given.
    EXPECT_TRUE(DebugPage("DailySpecialsDebugWidget").Has("Failed to load DailySpecialGemModel"));
    Give("InProgress", "only: " + Bucket(R"({difficulty: "easy", quantity: 1, scale: 1})", Kind("A")));
    DailySpecialGemModel &model = Begin();
    const DebugPage page("DailySpecialsDebugWidget");
    EXPECT_TRUE(page.Has("Aeasy"));
    // Typing the full goal completes the task as play would: it can be claimed, and the progress
    // is sent to the server.
    page.Type("Goal: 10  Progress: ", "10");
    Step(3);
    EXPECT_EQ(Layer(model).CurrentState(), CLAIM);
    EXPECT_THAT(servers->TakeSent(), Contains(HasSubstr(R"("progress":10)")));
}

TEST_F(DailySpecialsTest, TheTasksOfTheStateGoOn) {
    Give("InProgress", "only: " + Bucket(twoEasyOneHard, Kind("A") + ", " + Kind("B") + ", " + Kind("C")),
         R"(currentBucketIndex: 2, tasks: {"0": {scoreType: "Old", difficulty: "easy", goal: 30, progress: 30, id: 0,
            rewards: {Coins: 3, Hearts: 1}, descriptionKey: "bake", rewardClaimed: true},
            "1": {scoreType: "Paid", difficulty: "easy", goal: 1, progress: 1, id: 1, rewards: {}, descriptionKey: "bake",
            rewardClaimed: false}})");
    // Must come before Begin: the prize is on record as granted while the event's data still says
    // unclaimed. On loading, the record wins, so the prize cannot be paid twice.
    ASSERT_TRUE(GrantedPrizes::Grant("u", "task-1", {}));
    const DailySpecialGemModel &model = Begin();
    // The bucket would give three tasks, but the two saved ones are kept and nothing is added.
    ASSERT_EQ(model.Tasks.size(), 2u);
    EXPECT_TRUE(model.Tasks[1]->RewardClaimed) << "the game was killed before the event noted it";
    EXPECT_EQ(model.Tasks[0]->ScoreType, "Old");
    EXPECT_EQ(model.Tasks[0]->Rewards.at(1).Key, "Hearts");
    EXPECT_EQ(model.Tasks[0]->CurrentState(), DailySpecialTask::TaskState::RewardClaimed);
    // The saved index is kept even though the event now has just one bucket.
    EXPECT_EQ(model.CurrentBucketIndex, 2);
}

TEST_F(DailySpecialsTest, TasksGoOnFromWhereAnotherDeviceHasLeftThem) {
    Give("Ready", "only: " + Bucket(R"({difficulty: "easy", quantity: 1, scale: 1})", Kind("A")));
    const DailySpecialGemModel &model = Begin();
    Step(2);
    // Changes the event on the server only, so the new progress can reach the model through the
    // fetch alone.
    servers->Event("u").Data[DailySpecialGemModel::TASKS].AsDictionary()["0"].AsDictionary().Set("progress", 4);
    clock.Advance(TimeSpan::FromSeconds(10));
    Fetch();
    EXPECT_EQ(model.Tasks.at(0)->Progress, 4);
}

TEST_F(DailySpecialsTest, TasksThatCannotBeReadAreDrawnAnew) {
    Give("InProgress", "only: " + Bucket(twoEasyOneHard, Kind("A") + ", " + Kind("B") + ", " + Kind("C")),
         R"(tasks: {"0": {scoreType: "Old", goal: "many"}})");
    // A goal that is not a number spoils the saved tasks, so they give way to the three of the
    // bucket.
    EXPECT_EQ(Begin().Tasks.size(), 3u);
}

TEST_F(DailySpecialsTest, TheLayerTellsWhatTheTasksAreForThePlayer) {
    Give("InProgress", "only: " + Bucket(twoEasyOneHard, Kind("A") + ", " + Kind("B") + ", " + Kind("C")));
    DailySpecialGemModel &model = Begin();
    auto &states = Layer(model);
    int changes = 0;
    states.StateChanged.Add([&] { ++changes; });
    // The state is asked for first and the changes counted after it. They go by task and not by
    // field: two tasks filled count 2, while the last one, filled and claimed at once, counts 1.
    // The count is set back for the next step.
    const auto expect = [&](PlayerFacingStates state, int expectedChanges, const char *when) {
        EXPECT_EQ(states.CurrentState(), state) << when;
        EXPECT_EQ(std::exchange(changes, 0), expectedChanges) << when;
    };
    expect(START, 0, "nothing done");
    model.Tasks[0]->Progress = 1;
    expect(PROGRESS, 1, "begun");
    model.Tasks[0]->Progress = model.Tasks[1]->Progress = 10;
    expect(CLAIM, 2, "two to claim");
    model.Tasks[0]->RewardClaimed = true;
    expect(CLAIM, 1, "one to claim");
    model.Tasks[1]->RewardClaimed = true;
    expect(PROGRESS, 1, "one is left");
    model.Tasks[2]->Progress = model.Tasks[2]->Goal;
    model.Tasks[2]->RewardClaimed = true;
    expect(END, 1, "all done");

    // One of two hours is left, which is half. At exactly a quarter the time is already low.
    EXPECT_FALSE(states.IsOnLowTime());
    clock.Advance(TimeSpan::FromMinutes(30));
    EXPECT_TRUE(states.IsOnLowTime()) << "half an hour is a quarter of its time";
}

TEST_F(DailySpecialsTest, ItsPopupComesAgainSoonerWhileSomethingCanBeClaimed) {
    Give("InProgress", "only: " + Bucket(twoEasyOneHard, Kind("A") + ", " + Kind("B") + ", " + Kind("C")));
    DailySpecialGemModel &model = Begin();
    EXPECT_TRUE(model.DailySpecialsMainPopupCoolDownOver());
    model.SetLastDailySpecialsMainPopupTimeStamp();
    StepSeconds(11 * 60);
    EXPECT_FALSE(model.DailySpecialsMainPopupCoolDownOver());
    // The same eleven minutes are too short with nothing to claim and long enough once a task is
    // full.
    model.Tasks[0]->Progress = 10;
    EXPECT_TRUE(model.DailySpecialsMainPopupCoolDownOver());
}

}
}
