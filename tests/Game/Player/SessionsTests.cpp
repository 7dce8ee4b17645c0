/*
 * Tests how play sessions and recent form are counted across days, restarts, clock changes and app
 * versions. The tests that need a new session move the clock or set a version, call Restart and
 * then read what the player's state says. Each start builds on the one before it, so the rows of a
 * loop depend on their order. The ring of sessions and the streaks are tested within a single run.
 */
#include "Game/Configuration/SessionsConfig.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Player/PlayStats.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/Sessions/SessionData.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Hostside/Device/AppVersion.h"

namespace Tarrowby {

using Norvex::Services;
using testing::ElementsAre;

TEST_F(PlayerTest, SessionsCountStartsAndRoundsByTheDay) {
    const int64_t installed = Player().Sessions().InstallDate();
    EXPECT_TRUE(Player().Sessions().FirstSession());
    // Moves to one minute past the next UTC midnight, so that the offsets below fall on known
    // days. An install at second 50000 of its day advances by 86400 - 50000 + 60 = 36460 seconds.
    clock.Advance(TimeSpan::FromSeconds(86400 - installed % 86400 + 60));

    struct Start {
        int64_t secondsAway;
        int32_t perDay, roundsAtStart, lapsedDays;
    };
    constexpr int64_t day = 86400;
    // The start an hour later shares the day, so its count is 2. One hour short of 30 days away is
    // no lapse, and 30 days is one. The lapse is still reported 30 seconds before seven days have
    // passed since that return, and it is gone at seven days.
    for (const auto &[secondsAway, perDay, roundsAtStart, lapsedDays] : {Start{0, 1, 0, -1},
                                                                         {3600, 2, 1, -1},
                                                                         {30 * day - 3600, 1, 0, -1},
                                                                         {30 * day, 1, 0, 30},
                                                                         {7 * day - 30, 1, 0, 30},
                                                                         {30, 2, 1, -1}}) {
        SCOPED_TRACE(secondsAway);
        clock.Advance(TimeSpan::FromSeconds(secondsAway));
        Restart();
        Sessions &sessions = Player().Sessions();
        EXPECT_EQ(sessions.SessionsPerDay(), perDay);
        EXPECT_EQ(sessions.RoundsToday(), roundsAtStart);
        EXPECT_EQ(sessions.LapsedDaysAtReactivation(), lapsedDays);
        EXPECT_EQ(sessions.IsReactivatedUser(), lapsedDays != -1);
        Lose(1);
        EXPECT_EQ(sessions.RoundsToday(), roundsAtStart + 1);
        EXPECT_EQ(Norvex::ServiceRef<ISessionCounts>()->RoundsPerSession(), 1);
    }
    EXPECT_EQ(Player().Sessions().SessionCount(), 7);
    EXPECT_EQ(Player().Sessions().InstallDate(), installed);
}

TEST_F(PlayerTest, AStartWithAWrongClockIsNoLongAbsence) {
    for (const int days : {-31, 31}) {
        // Both orders end at the right time, but one of the two starts seems to come 31 days after
        // the start before it. That must not count as a lapse.
        for (const int moved : {days, -days}) {
            clock.SetUtcNow(clock.UtcNow() + TimeSpan::FromDays(moved));
            Restart();
        }
        EXPECT_FALSE(Player().Sessions().IsReactivatedUser()) << days;
    }
}

TEST_F(PlayerTest, AnInstallationByAClockThatWasAheadIsDatedAnew) {
    const DateTime now = clock.UtcNow();
    Player().Sessions().SetInstallDate(now.AddDays(30).UnixSeconds());
    Player().ApplyChanges();
    Restart();
    const int64_t started = Player().Sessions().CurrentStartAt();
    clock.SetUtcNow(now.AddDays(-4));
    // The device's clock is now four days behind the time heard from the server. Neither date may
    // shift by that difference.
    ServersTime::Hear(now);
    EXPECT_EQ(Player().Sessions().InstallDate(), started);
    EXPECT_EQ(Player().Sessions().CurrentStartAt(), started);
}

TEST_F(PlayerTest, SessionsCompareVersionsByTheirNumbers) {
    using enum Norvex::SessionType;
    EXPECT_EQ(Player().Sessions().SessionType(), Install);
    // Compared as text, 2.10.0 would come before 2.9.5. As numbers 10 is above 9, so it is an
    // update, while the way back to 2.9.5 counts as a normal start.
    const std::pair<std::string, Norvex::SessionType> starts[] = {
        {"2.9.5", Update}, {"2.10.0", Update}, {"2.10.0", Normal}, {"2.9.5", Normal}};
    for (const auto &[version, type] : starts) {
        Player().ApplyChanges();
        AppVersion::Set(version);
        Restart();
        EXPECT_EQ(Player().Sessions().SessionType(), type) << version;
    }
}

TEST_F(PlayerTest, SessionsAreKeptInARing) {
    SessionData &ring = Get<SessionData>();
    const auto wins = [&](bool includeCurrent) {
        std::vector<int32_t> found;
        for (const SessionStats &session : ring.GetSessions(includeCurrent, false))
            found.push_back(session.Wins());
        return found;
    };
    int32_t &slots = Services::Config()->Get<SessionDataTrackerConfig>()->numberOfSessionsToTrack;
    slots = 0;
    ring.AddNewSession({9, 9});
    EXPECT_THAT(wins(true), ElementsAre());

    slots = 3;
    for (int32_t session = 1; session <= 5; ++session) {
        ring.StartNewSession();
        ring.UpdateActiveSession(session, 60);
    }
    ring.GetSessions(true, true).front().Clear();
    EXPECT_THAT(wins(true), ElementsAre(5, 4, 3));
    // An added session goes behind the active one, and the oldest falls out: 5, 4, 3 becomes 5, 9,
    // 4.
    ring.AddNewSession({9, 9});
    EXPECT_THAT(wins(false), ElementsAre(9, 4));
    ring.RemoveLastSession();
    EXPECT_THAT(wins(true), ElementsAre(5, 9));

    ring.UpdateStateDictionary(Value(State()).Clone().AsDictionary());
    // UpdateActiveSession adds to the active entry, so 5 wins and 1 more give 6.
    ring.UpdateActiveSession(1, 0);
    EXPECT_THAT(wins(true), ElementsAre(6, 9)) << "The active one goes on in a new tree";
}

TEST_F(PlayerTest, RecentFormCountsOnlyTheHighestLevel) {
    const PlayStats &form = Get<PlayStats>();
    const auto streaks = [&] { return std::pair(form.ConsecutiveWins(), form.ConsecutiveLosses()); };
    Lose(1);
    Lose(1);
    EXPECT_EQ(streaks(), std::pair(0, 2));
    // Levels 1 and 2 are each the highest when first won, which makes 2. The loss at 1 and the
    // second win at 2 lie below level 3 and change nothing.
    Win(1, 1, 100);
    Win(2, 1, 100);
    Lose(1);
    Win(2, 1, 100);
    EXPECT_EQ(streaks(), std::pair(2, 0));

    EXPECT_FALSE(form.ReachEOC());
    Player().SetUnlockedLevel(Player().MaxLevel());
    Win(Player().MaxLevel(), 1, 100);
    EXPECT_TRUE(form.ReachEOC());

    Services::Event()->Dispatch<RoundStartEvent>();
    Services::Event()->Dispatch<Norvex::PurchaseSuccessEvent>();
    Services::Event()->Dispatch<RoundStartEvent>();
    EXPECT_EQ(form.RoundsAfterLastPurchase(), 1);
}

}
