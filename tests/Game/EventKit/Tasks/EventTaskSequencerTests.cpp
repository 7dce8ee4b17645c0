/*
 * Checks the state machine that leads an event task from joining to its end, and the helper that
 * works out the time left in a window. The machine's states, exits and validators come from JSON,
 * while Tier supplies the times, the streak and the values that the validators look at.
 * InitializeSequencer starts it and takes the callbacks for a change and for an abort; after that
 * each UpdateSequencer asks whether an exit is open. CleanupSequencer has to come before a second
 * start.
 */
#include "Game/EventKit/Tasks/EventTaskSequencerComponent.h"

#include "CommonSdk/LoggedLines.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/StageFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Tarrowby {

namespace {

// A tier of the climb: the player must join within half a second, and then win twice in a row.
struct Tier final : IBiscaneClimbEventTaskSequencerData {
    Dictionary SequencerData() const override { return values; }
    int64_t OptInVal() const override { return 500; }
    int64_t TaskVal() const override { return 1000; }
    int64_t LockedVal() const override { return 0; }
    int64_t CurrentOptInStartedVal() const override { return start; }
    int64_t CurrentTaskStartedVal() const override { return start; }
    int64_t CurrentLockedStartedVal() const override { return 0; }
    int64_t OptInEndWonVal() const override { return 0; }
    std::vector<Range> SuppressionRanges() const override { return {}; }
    int32_t CurrentWinStreakCount() const override { return streak; }
    int32_t WinStreakGoal() const override { return 2; }

    Dictionary values;
    // Both the time to join and the time for the task are counted from here, so moving it back by
    // 500 ms uses up the first and leaves half of the second.
    int64_t start = Clock::Current().UnixMilliseconds();
    int32_t streak = 0;
};

struct SequencerTest : StageTest {
    // Mounts an asset with the given JSON array of states and loads it. The states may refer to
    // the four validators by their "#" names.
    BiscaneClimbEventTaskSequencerComponent &Sequencer(const std::string &states) {
        ContentLoader::Current().Mount("sequencer", {{"Asset.json", R"({
            "type": "BiscaneClimbEventTaskSequencerComponent", "eventTaskSequencerStates": )" +
                                                                        states + R"(,
            "#joined": {"type": "BooleanDataEventTaskSequencerValidator", "keyToCompare": "joined", "requiredValue": true},
            "#late": {"type": "TimeOptInEventTaskSequencerValidator", "remainingType": "OptIn"},
            "#timeIsUp": {"type": "TimeOptInEventTaskSequencerValidator", "remainingType": "Task"},
            "#hasWon": {"type": "WinStreakEventTaskSequencerValidator"} })"}});
        return *ContentLoader::Current().Load<BiscaneClimbEventTaskSequencerComponent>("sequencer/Asset");
    }
};

TEST_F(SequencerTest, LeadsATaskThroughItsStates) {
    // The exits of a state are tried in order, so joining late is asked about before joining as
    // such; otherwise a late player would get to InProgress. An exit without validators is open by
    // default, as in Invalid, but closed with "OR", since none of its validators agrees. That is
    // why InProgress does not fall to Lost at once.
    auto &sequencer = Sequencer(R"([
        {"taskState": "Invalid", "validatorsForStateDatas": [{"TaskStateToSwitchTo": "NotStarted"}]},
        {"taskState": "NotStarted", "validatorsForStateDatas": [
            {"validators": ["#joined", "#late"], "TaskStateToSwitchTo": "Lost"},
            {"validators": ["#joined"], "TaskStateToSwitchTo": "InProgress"}]},
        {"taskState": "InProgress", "validatorsForStateDatas": [
            {"TaskStateToSwitchTo": "Lost", "MultiValidatorOperationMode": "OR"},
            {"validators": ["#hasWon", "#timeIsUp"], "TaskStateToSwitchTo": "Won", "MultiValidatorOperationMode": "OR"}]},
        {"taskState": "Won"}])");
    Tier tier;
    std::vector<EventTaskState> states;
    // Returns the changes since the last look and empties the list, so each check sees just its
    // own.
    const auto update = [&] {
        sequencer.UpdateSequencer(&tier);
        return std::exchange(states, {});
    };
    sequencer.InitializeSequencer(&tier, [&](EventTaskState state) { states.push_back(state); }, {});
    // The first change comes from InitializeSequencer itself, without an update.
    EXPECT_THAT(std::exchange(states, {}), ElementsAre(EventTaskState::NotStarted));
    EXPECT_THAT(update(), IsEmpty());
    tier.values.Set("joined", "true");
    EXPECT_THAT(update(), ElementsAre(EventTaskState::InProgress));
    EXPECT_THAT(update(), IsEmpty());
    tier.streak = 2;
    EXPECT_THAT(update(), ElementsAre(EventTaskState::Won));
    EXPECT_THAT(update(), IsEmpty());

    // Compares only the beginning and the end of the text. The 74 is the length of the expected
    // beginning and has to change with it.
    EXPECT_EQ(sequencer.StringifySequencerData(&tier).substr(0, 74),
              "BiscaneClimbEventTaskSeuqencerComponent stringified data: TaskState: Won C");
    EXPECT_TRUE(sequencer.StringifySequencerData(&tier).ends_with(
        " CurrentWinStreakCount: 2 WinStreakGoal: 2 General data: {\"joined\":\"true\"}"));

    // Starts again with a tier whose time to join has already run out.
    sequencer.CleanupSequencer();
    tier.start -= 500;
    sequencer.InitializeSequencer(&tier, [&](EventTaskState state) { states.push_back(state); }, {});
    // The list still holds NotStarted from the new start. The update then adds Lost, because
    // "joined" is still set and 500 ms of 500 have passed.
    EXPECT_THAT(update(), ElementsAre(EventTaskState::NotStarted, EventTaskState::Lost));
}

TEST_F(SequencerTest, OneThatRunsInCirclesIsStopped) {
    auto &sequencer = Sequencer(R"([
        {"taskState": "Invalid", "validatorsForStateDatas": [{"TaskStateToSwitchTo": "Won"}]},
        {"taskState": "Won", "validatorsForStateDatas": [{"TaskStateToSwitchTo": "Lost"}]},
        {"taskState": "Lost", "validatorsForStateDatas": [{"TaskStateToSwitchTo": "Won"}]}])");
    Kelvane::CommonSdk::LoggedLines log;
    Tier tier;
    int changes = 0, aborts = 0;
    // Both callbacks call this, so the sequencer is entered again from inside its own
    // notification, and Won and Lost would follow each other without end.
    const auto goOn = [&] { sequencer.UpdateSequencer(&tier); };
    sequencer.InitializeSequencer(
        &tier,
        [&](EventTaskState) {
            ++changes;
            goOn();
        },
        [&] {
            ++aborts;
            goOn();
        });
    // The 50 changes include the first one, from Invalid to Won. The update made from within the
    // abort must not lead to further changes or a second abort.
    EXPECT_EQ(std::pair(changes, aborts), std::pair(50, 1));
    EXPECT_THAT(log.Take(), ElementsAre(testing::StartsWith("Error: High frequency of CalculateState calls detected")));
    // A new frame does not set the sequencer going again.
    Step();
    goOn();
    EXPECT_EQ(changes, 50);
}

TEST_F(SequencerTest, AStateWithoutAWayOutIsReported) {
    auto &sequencer = Sequencer("[]");
    Kelvane::CommonSdk::LoggedLines log;
    // Neither initialized nor given any data, the sequencer must report the state it is stuck in.
    sequencer.UpdateSequencer(nullptr);
    EXPECT_THAT(log.Take(), ElementsAre("Error: IBiscaneClimbEventTaskSequencerData could not handle "
                                        "cachedCurrentTaskState Invalid"));
}

TEST(OptInEventTaskSequencerDataHelperTest, TellsWhatIsLeftOfAWindow) {
    using Helper = OptInEventTaskSequencerDataHelper;
    // The window runs from 1000 to 1500, so 100 are left at 1400. At 1600 the answer is 0, not
    // -100.
    EXPECT_EQ(Helper::GetRemaining(1000, 500, 1400), 100);
    EXPECT_EQ(Helper::GetRemaining(1000, 500, 1600), 0);
    const std::vector<Helper::Range> ranges{{10, 20}, {15, 30}};
    // Both ranges contain 15, and the first one counts: 20 - 15 = 5. At 21 only the second is
    // left, with 30 - 21 = 9.
    EXPECT_EQ(Helper::GetSuppressionRemaining(ranges, 15), 5);
    EXPECT_EQ(Helper::GetSuppressionRemaining(ranges, 21), 9);
    Helper::Range active;
    // The end of a range still belongs to it. Without an active range, the output is set back to
    // an empty one instead of keeping its old value.
    EXPECT_TRUE(Helper::SuppressionIsActive(ranges, 20, active));
    EXPECT_EQ(active, ranges[0]);
    EXPECT_FALSE(Helper::SuppressionIsActive(ranges, 31, active));
    EXPECT_EQ(active, Helper::Range(0, 0));
}

}

}
