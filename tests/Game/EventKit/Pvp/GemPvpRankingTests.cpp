/*
 * Checks how a PvP ranking orders a group and remembers its moves, what two analytics trackers
 * report from such a ranking, and two helpers, the user hash and the trophy table. The ranking
 * tests feed hand-made events through Rank; a GemPvpRanking keeps its memory between calls, so
 * each expectation builds on the ones before it. The tracking test runs a model in the event
 * fixture and catches the update event a tracker dispatches. Both need the bound Account, whose id
 * tells which member is the player.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/Accounts/IPlayerInfo.h"
#include "Game/EventKit/Pvp/GemPvpRanking.h"
#include "Game/EventKit/Pvp/GemPvpTracking.h"
#include "Game/EventKit/Pvp/PVPUserHash.h"
#include "Game/EventKit/Pvp/TrophyTable.h"
#include "Game/Events/PvpTrackingEvents.h"

#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {
namespace {

using namespace Kelvane::GemSdk;

struct Account : IPlayerInfo {
    std::string PlayerId() const override { return "me"; }
    bool HasConnectedWithFacebook() const override { return false; }
    bool HasConnectedWithAnyProvider() const override { return false; }
};

struct GemPvpRankingTest : StageTest {
    GemPvpRankingTest() { Norvex::Services::Container().BindInstance<IPlayerInfo>(std::make_shared<Account>()); }
    ~GemPvpRankingTest() override { Norvex::Services::Container().ResetServicesContainer(); }

    // Returns "B 1>2 7, …" for all members: the rank before the last move, the rank now, and the score. The ranking's
    // version follows at the end.
    std::string Rank(GemPvpRanking &ranking, const std::map<std::string, int32_t> &scores) {
        // The event is built anew at each call from the fixture's current state and ranksDownTies,
        // so a test can change either between two calls on the same ranking. The scores must
        // include "me", as at() throws without it.
        GemUserEvent event;
        event.State = state;
        event.Event = std::make_shared<GemEvent>();
        event.Event->Pvp = GemEventPvp{3, ranksDownTies};
        event.Pvp = std::make_shared<GemUserEventPvp>();
        event.Pvp->GroupId = "g";
        for (const auto &[id, score] : scores)
            event.Pvp->Groups["g"].Users[id].Scores = std::make_shared<ScoreMap>(ScoreMap{{"wins", score}});
        (*event.Scores)["wins"] = scores.at("me");
        if (!ranking.Generate(&event, "wins"))
            return "none";
        std::string text;
        for (const auto &member : ranking.Members())
            text += Format("{0} {1}>{2} {3}, ", member.playerId, member.previous.rank, member.current.rank,
                           member.current.score);
        return text + ToText(ranking.Version());
    }

    GemUserEventState state = GemUserEventState::InProgress;
    bool ranksDownTies = false;
};

TEST_F(GemPvpRankingTest, AMoveStaysInSightUntilTheNext) {
    GemPvpRanking board({.mindsRankDownTies = true});
    EXPECT_EQ(Rank(board, {{"A", 5}, {"B", 7}, {"me", 5}}), "B 1>1 7, me 2>2 5, A 3>3 5, 1");
    // The second pass repeats the same scores: the shown move 2>1 has to stay and the version has
    // to remain 3.
    for (int time = 0; time < 2; ++time)
        EXPECT_EQ(Rank(board, {{"A", 5}, {"B", 7}, {"me", 8}}), "me 2>1 8, B 1>2 7, A 3>3 5, 3");
    // A's score rises from 5 to 6 and C joins, yet nobody changes places, so the version stays at
    // 3. C has no earlier rank and starts as 4>4.
    EXPECT_EQ(Rank(board, {{"A", 6}, {"B", 7}, {"C", 1}, {"me", 8}}), "me 2>1 8, B 1>2 7, A 3>3 6, C 4>4 1, 3");
    ranksDownTies = true;
    // With ranksDownTies set, the tie on 8 goes against the player, so B moves up and he falls to
    // second. C is missing from these scores and drops out of the members.
    EXPECT_EQ(Rank(board, {{"A", 6}, {"B", 8}, {"me", 8}}), "B 2>1 8, me 1>2 8, A 3>3 6, 4");

    ranksDownTies = false;
    GemPvpRanking race({.countsAllMoves = true});
    EXPECT_EQ(Rank(race, {{"A", 5}, {"me", 5}}), "me 1>1 5, A 2>2 5, 0");
    EXPECT_EQ(Rank(race, {{"A", 6}, {"me", 5}}), "A 2>1 6, me 1>2 5, 2");
    // Unlike the first ranking, this one raises its version even when the same scores come again,
    // here from 2 to 3.
    EXPECT_EQ(Rank(race, {{"A", 6}, {"me", 5}}), "A 2>1 6, me 1>2 5, 3") << "his move is still shown";

    state = GemUserEventState::AwaitingGroup;
    EXPECT_EQ(Rank(race, {{"me", 5}}), "none");
}

struct AirshipRace : AbstractGemModel, IGemPvpContest {
    std::string ProgressCoordinatorId() const override { return "wins"; }
    const GemPvpRanking *Ranking() const override { return &ranking; }
    static void Describe(TypeDescription<AirshipRace> type) { type.Base<AbstractGemModel>(); }

    GemPvpRanking ranking{{}};
};
DESCRIBED_TYPE(AirshipRace, "Tarrowby.AirshipRace")

struct GemPvpTrackingTest : GemModelsTest {};

TEST_F(GemPvpTrackingTest, AnalyticsHearHowThePlayerAndHisGroupStand) {
    Norvex::Services::Container().BindInstance<IPlayerInfo>(std::make_shared<Account>());
    Add<AirshipRace>();
    // One of the event's four hours has passed.
    Give("u", "InProgress", "className: \"AirshipRace\"", R"(scores: {wins: 50}, startedAt: 1704063600000,
        endsAt: 1704078000000, pvp: {groupId: "g", bucketId: "b", groups: {g: {users: {C: {scores: {wins: 10}},
        A: {scores: {wins: 50}}, me: {scores: {wins: 50}}, B: {scores: {wins: 40}}}}}},)");
    StartEvents();
    AirshipRace &race = Model<AirshipRace>("u");
    // The model doesn't generate its ranking itself, so the test has to do it before a tracker
    // reads it.
    race.ranking.Generate(race.GemUserEvent().get(), "wins");
    std::string told;
    Norvex::Services::Event()->AddEventHandler<GemPvpUpdateEvent>([&](GemPvpUpdateEvent &event) {
        told =
            Format("{0} {1} {2}% {3}", event.EventId, event.Score, event.CompletionRate, Json::Stringify(event.Data));
    });
    CreateAsset<AirshipChaseGemPvpTracking>()->TrackProgress(race);
    // The group is listed in the configured order C, A, me, B. Equal scores share a position and
    // the next one follows without a gap: both 50s are first, 40 is second and 10 is third.
    EXPECT_EQ(told, R"(AirshipChaseGemPvp 50 25% {"groupID":"g","bucketID":"b","leaderboard_rank":"1",)"
                    R"("leaderboard_score":"50","group_info":"pos_3_progress_10,pos_1_progress_50,pos_1_progress_50,)"
                    R"(pos_2_progress_40"})");

    const auto leaderboard = CreateAsset<LeaderboardEventGemPvpTracking>();
    told.clear();
    leaderboard->TrackProgress(race, 3, "score_update");
    EXPECT_EQ(told, "") << "it goes by the definition's length, and that has none";
    // One hour of a two-hour definition gives 50%, where the four hours between startedAt and
    // endsAt gave 25%.
    race.GemUserEvent()->Event->Timing = GemEventTiming{.Duration = TimeSpan::FromHours(2)};
    leaderboard->TrackProgress(race, 3, "score_update");
    EXPECT_EQ(told, R"(pies 50 50% {"leaderboard_rank":"1","groupID":"g","bucketID":"b","points_collected":"3",)"
                    R"("first_win_multiplier":"0","action":"score_update"})");
}

// The id has eight letters but takes ten bytes in UTF-8, since š and á need two each.
TEST(PVPUserHash, ItTakesLettersNotBytes) { EXPECT_EQ(CalculatePvpUserHash("crownRace-1", "pidšárka"), 4202431672u); }

TEST(TrophyTable, TheLastEntryCountsThatFits) {
    const TrophyTable table = TrophyTable::Of(Json::Parse(R"({"trophies": [{"attempt": 1, "trophies": 5},
        {"attempt": 2, "trophies": 3}, {"attempt": 4, "trophies": 1}, {"attempt": 1, "trophies": 10,
        "levelDifficulty": "Hard"}, {"attempt": 1, "trophies": 99, "levelDifficulty": "Odd"}]})")
                                                  .AsDictionary());
    // These are attempt, difficulty and expected trophies. Attempt 0 lies before the first entry
    // and still gets it; 3 falls back to the entry for 2, and 9 to the one for 4. Difficulty 1
    // finds the "Hard" entry, and an empty difficulty finds "Odd".
    const std::tuple<int, std::optional<int32_t>, int> cases[] = {
        {0, 0, 5}, {3, 0, 3}, {9, 0, 1}, {3, 1, 10}, {1, {}, 99}};
    for (const auto &[attempt, difficulty, trophies] : cases)
        EXPECT_EQ(TrophyTable::NumberOf(table.Find(attempt, difficulty), "trophies"), trophies) << attempt;
    EXPECT_FALSE(TrophyTable::Of(nullptr).Find(1, 0));
}

}
}
