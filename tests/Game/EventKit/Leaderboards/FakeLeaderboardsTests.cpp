#include "Game/EventKit/Leaderboards/FakeLeaderboardsServiceDataAsset.h"

#include "Foundation/Json.h"
#include "Hostside/StageFixture.h"

namespace Tarrowby {
namespace {

using FakeLeaderboards = FakeLeaderboardsServiceDataAsset;

TEST(FakeLeaderboardsTest, APageHasTheRanksUpToTheLimitAndOneMore) {
    const List entries;
    for (int32_t rank = 1; rank <= 50; ++rank)
        entries.Add(Dictionary{{"rank", rank}, {"id", rank >= 49 ? "twins" : "b" + ToText(rank)}, {"score", 7}});
    const std::string board = Json::Stringify(Dictionary{{"entries", entries}});
    const auto ranks = [&](uint32_t offset, uint32_t limit) {
        const auto page = FakeLeaderboards::ParseLeaderboard(board, offset, limit).Entries;
        return std::tuple(page.size(), page.front().Rank, page.back().Rank);
    };
    // ParseLeaderboard removes the entries of other pages by their id, but only the first one with each id. Rank 50 has
    // the same id as rank 49, so it stays on every page.
    EXPECT_EQ(ranks(0, 10), std::tuple(11u, 1, 50));
    EXPECT_EQ(ranks(10, 10), std::tuple(12u, 10, 50));
    EXPECT_THROW(FakeLeaderboards::ParseLeaderboard("[", 0, 10), Error);
}

}
}
