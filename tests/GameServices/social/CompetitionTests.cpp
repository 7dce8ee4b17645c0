/*
 * Checks the scores, groups and stored configurations of competitions, with the test giving the
 * servers' answers. Join brings the configuration of race and then its group g, and throws away
 * what the callbacks heard, so that a test begins with a joined competition. Scores are worked out
 * on the device from the state's wins, 5 at the start, which one test changes between calls.
 */
#include "GameServices/social/ScriptedOperations.h"

#include "GameServices/leaderboard/LeaderboardManager.h"
#include "GameServices/pvp/PVPEventManager.h"
#include "GameServices/state/StateManager.h"

namespace gs {

// Registers the name that ScriptedOperationsTest passes to Use. The clan and player service tests
// rely on this registration as well.
DESCRIBED_TYPE(ScriptedOperations, "Tests.ScriptedOperations")

namespace {

using testing::HasSubstr;

class CompetitionTest : public ScriptedOperationsTest {
protected:
    CompetitionTest() {
        descriptor.Set("state0", Tree("{wins: 5}"));
        descriptor.Set("appSecret", "s3");
        Start();
        Service<state::StateManager>().ForceSetLocalStateSocialId("pid1");
    }
    pvp::PVPEventManager &Events() { return Service<pvp::PVPEventManager>(); }
    void Join(const std::string &config) {
        Events().getEvents(success, failure);
        Answer("{r: {events: {race: " + config + "}}}");
        Events().getGroup("race", success, failure);
        Answer("{r: {group: {id: 'g'}}}");
        Heard();
    }
};

TEST_F(CompetitionTest, TheScoreIsWorkedOutSignedAndShownAtOnce) {
    Join("{clientExpr: 'wins + %levelId%', hmac: {validation: true}}");
    // 5 wins and level 10 give 15, which is returned before any answer arrives.
    EXPECT_EQ(Json::Stringify(Events().updateScore("race", 10, success, failure)),
              R"({"group":{"id":"g","users":{"pid1":{"currentVal":15}}},"eventId":"race"})");
    // The competition is over: what the player wins from now on doesn't count.
    Service<state::StateManager>().UserState().Set("wins", 9);
    // This call queues behind the update, so the first Answer below goes to updateScore and the
    // second to this one. The cast is there because another error class could carry the same text.
    Events().calculateReward("race", success, [this](const APIError &error) {
        heard += dynamic_cast<const pvp::HmacMismatchError *>(&error) ? error.what() : "another class";
    });
    EXPECT_EQ(Answer("{r: {error: 42, cls: 'c', message: 'm'}}"),
              R"(pvp.updateScore {"eventId":"race","levelId":10,"clientScore":15,"hmac":")" +
                  ToHex(HmacSha256("s3.race.pid1.15", "s3")) + "\"}");
    EXPECT_EQ(Heard(), "Unexpected error: 42 c m");
    EXPECT_THAT(Answer("{r: {error: 17}}"),
                testing::AllOf(HasSubstr(R"("clientScore":15)"), HasSubstr(R"("ack":false)")));
    EXPECT_EQ(Heard(), "HMAC mismatch");
    // The score doesn't fall, even if the device's own state is behind that of the servers.
    Service<state::StateManager>().UserState().Set("wins", 2);
    // 2 + 10 is only 12, so the 15 reached before is kept.
    EXPECT_THAT(Json::Stringify(Events().updateScore("race", 10, success, failure)), HasSubstr(R"("currentVal":15)"));
}

TEST_F(CompetitionTest, ConfigurationsAreAskedForEveryTenMinutesAndAfterAStart) {
    Join("{}");
    clock.Advance(TimeSpan::FromMinutes(9));
    Events().getEvents(success, failure);
    EXPECT_EQ(Heard(), R"({"events":{"race":{}}})");
    EXPECT_TRUE(Asked().empty());
    ASSERT_TRUE(Restart());
    // The stored configuration is returned at once, yet a new one is requested although only nine
    // minutes have passed.
    EXPECT_EQ(Json::Stringify(Events().getEvents(success, failure)), R"({"events":{"race":{}}})");
    EXPECT_EQ(Asked().size(), 1u);
}

TEST_F(CompetitionTest, AGroupIsKeptUntilItExpiresOrThePlayerChanges) {
    ServersTime::Hear(clock.UtcNow());
    const auto hasGroup = [this] { return Events().getCachedInfo("race").Has("group"); };
    Join("{endTime: " + ToText(clock.UnixMilliseconds()) + "}");
    Events().getGroup("race", success, failure);
    Answer("{r: {group: {}}}");
    EXPECT_EQ(Heard(), R"({"group":{"id":"g"},"eventId":"race"})");
    // The days add up: 13 days after the end the group is still there, at 13 + 2 = 15 it is gone.
    for (const auto &[days, isKept] : {std::pair{13, true}, {2, false}}) {
        clock.Advance(TimeSpan::FromDays(days));
        ASSERT_TRUE(Restart());
        Service<state::StateManager>().ForceSetLocalStateSocialId("pid1");
        EXPECT_EQ(hasGroup(), isKept);
    }
    Join("{}");
    Events().OnUserIdChange.Add([this] { heard += "changed"; });
    Service<state::StateManager>().ForceSetLocalStateSocialId("pid2");
    EXPECT_FALSE(hasGroup());
    // The second look makes sure that the change is told once, not at each look.
    EXPECT_FALSE(hasGroup());
    EXPECT_EQ(Heard(), "changed");
}

TEST_F(CompetitionTest, ALeaderboardWithoutAnExpressionGetsNoScore) {
    auto &boards = Service<leaderboard::LeaderboardManager>();
    boards.getLeaderboards(success, failure);
    Answer("{r: {leaderboards: {a: {clientExpr: 'wins / 2'}, b: {}}}}");
    // Assigning instead of appending drops what getLeaderboards has put into heard. With 5 wins,
    // wins / 2 gives the whole number 2, and b is sent as null.
    boards.updateUserLeaderboards({"a", "b"}, success, [this](const APIError &error) { heard = ToText(error.Code()); });
    EXPECT_EQ(Answer("{r: {error: 7}}"), R"(ldrbd.update {"leaderboardsIds":["a","b"],"scores":{"a":2,"b":null}})");
    EXPECT_EQ(Heard(), "7");
}

}
}
