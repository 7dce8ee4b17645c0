/*
 * Checks when an event that is over may finally be removed: after enough levels, enough time in
 * the session or enough time overall. The checker reads its limits and the event's state through
 * EndedEvent, and counts levels by listening for LevelLoadComplete, so a test just dispatches that
 * event. Each rule is looked at alone through its debug string, and one that is fulfilled is
 * enough for ShouldTerminate.
 */
#include "Game/Player/PlayerFixture.h"

#include "Game/EventKit/TerminationControl.h"
#include "Game/Player/Sessions/Sessions.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct EndedEvent final : ITerminationRequirementsCheckerInfo {
    bool IsEventActive() const override { return isActive; }
    // An overAt of 0 stands for an event that is still running.
    bool IsEventOver() const override { return overAt != 0; }
    int64_t EventOverTimestampMs() const override { return overAt; }
    int32_t SettingsLevelsToTerminate() const override { return 2; }
    int64_t SettingsTimeToTerminateInPlay() const override { return 600'000; }
    int64_t SettingsTimeToTerminateMax() const override { return 86'400'000; }
    int32_t PersistedLevelsPlayedAfterEventOver() const override { return levels; }
    void SetPersistedLevelsPlayedAfterEventOver(int32_t value) override { levels = value; }

    bool isActive = true;
    int64_t overAt = 0;
    int32_t levels = 0;
};

TEST_F(PlayerTest, AnEventThatAsksByItselfIsToldWhenItIsTimeToGo) {
    ServersTime::Hear(clock.UtcNow());
    EndedEvent event;
    const TerminationRequirementsChecker checker(event);
    const auto playLevel = [] { Services::Event()->Dispatch<MatchGame::LevelLoadComplete>(); };
    const auto rules = [&] {
        return checker.DebugCheckTerminateOnLevelsPlayedString() + " " +
               checker.DebugCheckTerminateOnSessionDurationString() + " " +
               checker.DebugCheckTerminateOnOverallTimeString();
    };
    // Sessions keep their start in seconds, while the clock gives milliseconds.
    const auto startSession = [&] { Player().Sessions().SetCurrentStartAt(clock.UnixMilliseconds() / 1000); };

    playLevel();
    EXPECT_EQ(rules(), "not over yet not over yet not over yet");
    EXPECT_FALSE(checker.ShouldTerminate());

    // The event ended an hour before the game was started.
    startSession();
    event.overAt = clock.UnixMilliseconds() - 3'600'000;
    event.isActive = false;
    // Not counted, because the event is inactive. The level after it is the first that counts.
    playLevel();
    event.isActive = true;
    playLevel();
    // The second value is False although the event ended an hour ago: the 10 minutes in play are
    // counted from the start of the session.
    EXPECT_EQ(rules(), "False False False") << "one level has counted";
    playLevel();
    EXPECT_EQ(rules(), "True False False");
    EXPECT_TRUE(checker.ShouldTerminate());

    event.levels = 0;
    clock.Advance(TimeSpan::FromMinutes(10));
    // Exactly 10 minutes are enough. Overall it is 1 hour and 10 minutes, far from the 24 hours.
    EXPECT_EQ(rules(), "False True False");
    EXPECT_TRUE(checker.ShouldTerminate());

    clock.Advance(TimeSpan::FromHours(23));
    // The new session sets the time in play back to 0, which leaves the overall time of 24 hours
    // and 10 minutes as the only reason.
    startSession();
    EXPECT_EQ(rules(), "False False True");
    EXPECT_TRUE(checker.ShouldTerminate());

    event.overAt = 1000;
    // The end at 1 second after the epoch plus the maximum of 24 hours, written with the month
    // first.
    EXPECT_EQ(checker.DebugGetTerminationTimeInMillisecondsString(), "01/02/1970 00:00:01");
}

}
}
