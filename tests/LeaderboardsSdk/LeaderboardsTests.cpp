/*
 * Checks the leaderboards client against a simulated backend. The fixture logs a player in and
 * then starts the service; from there a test calls the service, awaits the future it returns and
 * compares entries, recorded requests or the exception. Other players, club membership and time
 * are set straight on the backend through Steer, past the client. Two tests replace the backend's
 * content with a small calendar of their own.
 */
#include "AuthSdk/AccountFixture.h"
#include "SocialFrameSdk/BadBackends.h"

#include "LeaderboardsSdk/LeaderboardsService.h"
#include "StandIns/Backend/Clubs/Clubs.h"
#include "StandIns/Backend/Rankings/Leaderboards.h"

namespace Kelvane::LeaderboardsSdk {
namespace {

using CommonSdk::HttpServiceBadRequestException;
using CommonSdk::HttpServiceNotFoundException;
using std::nullopt;
using testing::ThrowsMessage;

// Turns a page into one text with a blank after each entry, so that one comparison covers ranks,
// ids, scores and order.
std::string Told(const std::vector<LeaderboardEntry> &entries) {
    std::string text;
    for (const LeaderboardEntry &entry : entries)
        text += Format("{0}:{1}={2} ", entry.Rank, entry.Id, entry.Score);
    return text;
}

class LeaderboardsTest : public AccountTest {
protected:
    LeaderboardsTest() : AccountTest("content/backend"), me(LogIn()) {
        LeaderboardsService::Init();
        boards = LeaderboardsService::Service();
    }

    void Add(const std::string &player, int64_t points) {
        backend.Steer<StandIns::Leaderboards>()->AddScore({"bakeOff", "bakeOff-1"}, player, points);
    }
    static ScoreBuilder Points(int64_t value) { return ScoreBuilder::Create(value); }

    const std::string me;
    const LeaderboardEvent event{"bakeOff", "bakeOff-1"};
    std::shared_ptr<ILeaderboardsService> boards;
};

TEST_F(LeaderboardsTest, ScoresAddUpAndOfEqualOnesTheEarlierIsFirst) {
    EXPECT_FALSE(Await(boards->GetPlayersLeaderboard(event, nullopt, 0, 1)).ContainsCurrent());
    Await(boards->AddScore(event, Points(10).Build()));
    EXPECT_EQ(backend.Requests("/scores").at(0).body, R"({"score":10})");
    Add("ada", 30);
    Add("bo", 5'000'000'000);
    // The player scored before ada but only now reaches 30, after ada did. Between equal totals it
    // counts when the total was reached, so ada stays ahead, and cy, who gets 30 later, lands
    // behind.
    Await(boards->AddScore(event, Points(20).Build()));
    // A score in a segment stays apart from the board without one: the total there remains 10 + 20
    // = 30, and the 99 shows up only under north.
    Await(boards->AddScore(event, Points(99).WithSegment("north").Build()));
    Add("cy", 30);
    Add("di", 1);

    // The page holds two entries, yet Current still gives the player at rank 2. Total counts the
    // five players on the whole board.
    const Leaderboard page = Await(boards->GetPlayersLeaderboard(event, nullopt, 0, 2));
    EXPECT_EQ(Told(page.Entries), "0:bo=5000000000 1:ada=30 ");
    EXPECT_EQ(Told({page.Current}), "2:" + me + "=30 ");
    EXPECT_EQ(page.Pagination.Total, 5);
    EXPECT_EQ(Told(Await(boards->GetPlayersLeaderboardForPlayer(event, nullopt, 1)).Entries),
              "1:ada=30 2:" + me + "=30 3:cy=30 ");
    EXPECT_EQ(Told(Await(boards->GetPlayersLeaderboardByRank(event, 0, "north", 50)).Entries), "0:" + me + "=99 ");
}

TEST_F(LeaderboardsTest, RivalsScoreUntilAStepEndsWithoutThem) {
    const std::filesystem::path seed = folder / "seed";
    std::filesystem::create_directories(seed / "calendar");
    std::filesystem::copy_file("content/backend/people.json", seed / "people.json");
    // The player takes one of the surviving places: of 60 on the board 30 go on after the first
    // step and 10 after the second, which leaves 29 and then 9 rivals.
    WriteFile(seed / "calendar/race.json", R"({"length": 3, "rivals": 59, "rivalScore": 1000000, "survivors": [30, 10],
        "leaderboard": {}})");
    backend.ReadSeed(seed);
    const LeaderboardEvent race{"race", "race-1"};
    Await(boards->AddScore(race, Points(2'000'000).Build()));
    // Keyed by id, because ranks may shift between two snapshots. The limit of 100 leaves room for
    // the whole board of 60.
    const auto scores = [&] {
        std::map<std::string, int64_t> found;
        for (const LeaderboardEntry &entry : Await(boards->GetPlayersLeaderboard(race, nullopt, 0, 100)).Entries)
            found[entry.Id] = entry.Score;
        return found;
    };
    for (const int scoring : {59, 29, 9}) {
        const auto before = scores();
        // Stops an hour short of the day, so that both snapshots fall in the same step. The hour
        // added at the end of the loop starts the next one.
        backend.Steer()->MoveClock(TimeSpan::FromHours(23));
        const auto after = scores();
        ASSERT_EQ(after.size(), 60u);
        EXPECT_EQ(
            std::ranges::count_if(after, [&](const auto &entry) { return entry.second > before.at(entry.first); }),
            scoring);
        backend.Steer()->MoveClock(TimeSpan::FromHours(1));
    }
    EXPECT_EQ(Await(boards->GetPlayersLeaderboard(race, "north", 0, 9)).Pagination.Total, 0);
}

TEST_F(LeaderboardsTest, EachEventHasItsOwnNumberOfWinners) {
    const std::filesystem::path seed = folder / "seed";
    std::filesystem::create_directories(seed / "calendar");
    std::filesystem::copy_file("content/backend/people.json", seed / "people.json");
    // The winners list is used in turn and starts over: draw-1 has 0, draw-2 has 6 and draw-3 has
    // 0 again.
    WriteFile(seed / "calendar/draw.json", R"({"length": 1, "repeat": 1, "winners": [0, 6], "leaderboard": {}})");
    backend.ReadSeed(seed);
    for (const auto &[id, winners] : {std::pair("draw-1", 0), {"draw-2", 6}, {"draw-3", 0}}) {
        const std::vector<LeaderboardEntry> entries =
            Await(boards->GetPlayersLeaderboard({"draw", id}, nullopt, 0, 9)).Entries;
        EXPECT_EQ(std::ranges::count(entries, 1, &LeaderboardEntry::Score), winners) << id;
        EXPECT_EQ(int(entries.size()), winners) << id;
        backend.Steer()->MoveClock(TimeSpan::FromDays(1));
    }
}

TEST_F(LeaderboardsTest, AClubScoresThroughItsMembersAndAnEndedEventHasTops) {
    const Score forClub = Points(7).WithClubId("team-02").Build();
    // The player isn't in team-02 yet, so the score is refused. The 7 found further down shows
    // that it left nothing behind, or the sum would be 14.
    EXPECT_THAT([&] { Await(boards->AddScore(event, forClub)); },
                ThrowsMessage<CommonSdk::HttpServiceException>(testing::StartsWith("Failed to add score: {")));
    backend.Steer<StandIns::Clubs>()->Patch(me, "team-02",
                                            List{Dictionary{{"operation", "Add"}, {"path", "/users/" + me}}});
    Await(boards->AddScore(event, forClub));
    EXPECT_EQ(Await(boards->GetClubsLeaderboard(event, nullopt, 0, 5, "team-02")).Current.Score, 7);
    // Tops appear only once an event has ended.
    EXPECT_THAT(Await(boards->GetTops("bakeOff")).Players, testing::IsEmpty());

    backend.Steer()->MoveClock(TimeSpan::FromDays(8));
    const LeaderboardEvents events = Await(boards->GetLeaderboardEvents("bakeOff"));
    EXPECT_EQ(*events.at(0).State, LeaderboardState::Finished);
    EXPECT_EQ(*events.at(1).State, LeaderboardState::InProgress);
    EXPECT_THROW(Await(boards->AddScore(event, forClub)), HttpServiceBadRequestException);
    EXPECT_EQ(Await(boards->GetTopPlayers("bakeOff")).at(0).Entries.at(0).Score, 7);
    EXPECT_EQ(Await(boards->GetTopClubs("bakeOff")).at(0).Entries.at(0).ClubId, "team-02");
    EXPECT_THAT([&] { Await(boards->GetLeaderboardEvents("other")); },
                ThrowsMessage<HttpServiceNotFoundException>("Leaderboard not found"));
    EXPECT_THROW(Await(boards->GetTops("other")), HttpServiceNotFoundException);
}

TEST_F(LeaderboardsTest, WrongArgumentsFailAtOnceAndUnsent) {
    // The calls run while this table is built, yet their errors wait in the futures instead of
    // being thrown here. Where two arguments are wrong, the message shows which check comes first:
    // the score of 0 before the empty segment.
    const std::pair<FuturePtr<>, std::string> cases[] = {
        {boards->GetPlayersLeaderboard(event, "", 0, 1), "Segment is empty"},
        {boards->GetPlayersLeaderboardForPlayer(event, nullopt, 0), "Window is out of range [1,50]"},
        {boards->GetPlayersLeaderboardByRank(event, 1, nullopt, 51), "Window is out of range [1,50]"},
        {boards->AddScore(event, Points(0).WithSegment("").Build()), "Score is <= 0"},
        {boards->AddScore(event, Points(1).WithSegment("").Build()), "Segment is empty"},
        {boards->AddScore(event, Points(1).WithClubSegment("a").Build()), "Club id is null or empty"},
        {boards->AddScore(event, Points(1).WithClubId("a").WithClubSegment("").Build()), "Club segment is empty"},
        {boards->GetLeaderboardEvents(""), "Leaderboard id is null or empty"},
        {boards->GetTopClubs(""), "Leaderboard id is null or empty"},
    };
    // Get(0) leaves no time for an answer, so the failure must already be in the future when the
    // call returns.
    for (const auto &each : cases)
        EXPECT_THAT([&] { each.first->Get(0); }, ThrowsMessage<HttpServiceBadRequestException>(each.second));
    EXPECT_THROW(boards->GetTops("..")->Get(0), ArgumentError);
    // Gives a request that was queued after all the time to go out; otherwise the empty list would
    // prove little.
    Step(5);
    EXPECT_THAT(backend.Requests("/leaderboards/"), testing::IsEmpty());
}

TEST_F(LeaderboardsTest, EveryKindOfOperationEndsOnceWithABadBackend) {
    const std::function<FuturePtr<>()> operations[] = {
        [&] { return boards->GetLeaderboardEvents("bakeOff"); },
        [&] { return boards->GetPlayersLeaderboard(event, nullopt, 0, 1); },
        [&] { return boards->GetPlayersLeaderboardByRank(event, 0, nullopt, 1); },
        [&] { return boards->AddScore(event, Points(1).Build()); },
        [&] { return boards->GetTopPlayers("bakeOff"); },
    };
    for (const auto &[name, fault] : BadBackends()) {
        // Has to stay a reference: the skip below recognises AddScore by its address, at index 3.
        // Reordering the list means changing that index.
        for (const auto &operation : operations) {
            // Waits, since so many failures in a row would count as being offline.
            StepSeconds(11);
            // A 204 has no body that could be cut off.
            if (fault.kind == StandIns::Fault::Kind::CutOff && &operation == &operations[3])
                continue;
            backend.AddFault("/leaderboards/", fault);
            int failures = 0;
            const FuturePtr<> future = operation();
            future->Catch([&](const std::exception_ptr &) { ++failures; });
            EXPECT_THROW(Await(future), CommonSdk::HttpServiceException) << name;
            EXPECT_EQ(failures, 1) << name;
        }
    }
}

}
}
