/*
 * Takes one leaderboard event through the wrapper against a fake backend: finds the running event,
 * adds the player's score and made-up rivals, reads the standing back, then changes and deletes
 * scores. The test is one long sequence. `event` is filled by the `keep` callback and used by each
 * later request, `failures` collects error texts in the order in which they arrive, and the
 * backend keeps the scores between the steps. Moving a step therefore changes the ranks that later
 * steps expect.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"

#include "Foundation/Json.h"
#include "LeaderboardsSdk/LeaderboardsService.h"
#include "StandIns/Backend/Rankings/Leaderboards.h"

namespace Tarrowby {
namespace {

using LeaderboardsWrapperTest = DeviceTest;

TEST_F(LeaderboardsWrapperTest, ItFindsTheRunningEventAndThePlayerAmongMadeUpOnes) {
    using namespace Kelvane::LeaderboardsSdk;
    PlayOn("phone");
    LeaderboardsServiceWrapper &boards = *Norvex::ServiceRef<LeaderboardsServiceWrapper>();
    Texts failures;
    const auto fail = [&](const std::exception_ptr &error) { failures.push_back(MessageOf(error)); };
    LeaderboardEvent event;
    const auto keep = [&](const LeaderboardEvent &found) { event = found; };
    // Asks for the player's standing and steps five frames for the answer. A rank of -1 marks a
    // snapshot that no answer has replaced.
    const auto standing = [&] {
        LeaderboardEventPlayerSnapshot snapshot{.Rank = -1};
        boards.GetCurrentPlayerData(
            event, std::nullopt, [&](const LeaderboardEventPlayerSnapshot &told) { snapshot = told; }, fail);
        Step(5, frame);
        return snapshot;
    };
    const auto outcomeOf = [&](const Kelvane::CommonSdk::FuturePtr<> &future) {
        StepUntil([&] { return future->IsDone(); });
        return future->Exception() ? MessageOf(future->Exception()) : "done";
    };

    // The event has no id yet, so this request gives the first of the three expected failures.
    standing();
    boards.GetLeaderboardEvent("bakeOff", "third", keep, fail);
    boards.GetInProgressLeaderboardEvent("bakeOff", keep, fail);
    Step(5, frame);
    // Its failure is read only after `standing()` below has stepped more frames. A failed search
    // doesn't call `keep`, so `event` is still the running one.
    boards.GetInProgressLeaderboardEvent("other", keep, fail);
    ASSERT_EQ(event.EventId, "bakeOff-1");
    EXPECT_EQ(standing(), LeaderboardEventPlayerSnapshot::Empty());
    EXPECT_EQ(failures, Texts({"GetCurrentPlayerData LeaderboardEvent is not valid!",
                               "GetLeaderboardEvent did not find a leaderboardEvent given the leaderboardId: bakeOff",
                               "Leaderboard not found"}));

    const std::string token = backend.Steer<StandIns::Leaderboards>()->AdminAuthorization();
    const Dictionary fakes = Json::Parse(R"({"scores": [{"score": 50}, {"score": 5}]})").AsDictionary();
    outcomeOf(LeaderboardsService::Service()->AddScore(event, {20}));
    EXPECT_THAT(outcomeOf(boards.AddFakePlayersToLeaderboardEvent("Bearer x", "bakeOff", "bakeOff-1", fakes)),
                testing::EndsWith("response 401"));
    EXPECT_EQ(outcomeOf(boards.AddFakePlayersToLeaderboardEvent(token, "bakeOff", "bakeOff-1", fakes)), "done");
    // Ranks count from 0: with the scores 50, 20 and 5, the player's 20 has rank 1.
    EXPECT_EQ(standing(), LeaderboardEventPlayerSnapshot(true, 1, 20));

    const auto page = LeaderboardsService::Service()->GetPlayersLeaderboard(event, std::nullopt, 0, 9);
    outcomeOf(page);
    const std::vector<LeaderboardEntry> entries = page->Value().Entries;
    int64_t least = 0, most = 0;
    // Only the first two entries count here, 50 and 20, so the least is 20 and not 5. A limit of 0
    // leaves nothing to compare.
    EXPECT_TRUE(LeaderboardsServiceUtil::TryGetMinAndMaxScoreForEntries(entries, least, most, 2));
    EXPECT_EQ(std::pair(least, most), std::pair(20L, 50L));
    EXPECT_FALSE(LeaderboardsServiceUtil::TryGetMinAndMaxScoreForEntries(entries, least, most, 0));

    // The first entry is the rival with 50. At 19 it falls behind the player's 20, who moves up to
    // rank 0.
    outcomeOf(boards.ModifyFakePlayerScoreInLeaderboardEvent(token, "bakeOff", "bakeOff-1", entries.at(0).Id, 19));
    EXPECT_EQ(standing().Rank, 0);
    EXPECT_THAT(
        outcomeOf(boards.ModifyFakePlayerScoreInLeaderboardEvent(token, "bakeOff", "bakeOff-1", PlayerId(), 99)),
        testing::EndsWith("was not found!"));
    EXPECT_EQ(outcomeOf(boards.DeletePlayerFromLeaderboardEvent(token, "bakeOff", "bakeOff-1", "")), "An id is empty");
    outcomeOf(boards.DeletePlayerFromLeaderboardEvent(token, "bakeOff", "bakeOff-1", PlayerId()));
    EXPECT_FALSE(standing().HasCurrent);
}

}
}
