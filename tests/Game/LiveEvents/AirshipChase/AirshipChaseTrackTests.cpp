/*
 * Checks the rules that place competitors on a track: who wins among equals, how long the track is
 * and who shares a place. The first test calls a plain function on made-up competitors. The others
 * build a manager with lanes, set the wins of each lane and let the manager work out its result,
 * several times on the same manager, so that what it keeps between calls is tested too.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChaseTrack.h"

#include "Foundation/SetField.h"
#include "Hostside/StageFixture.h"

namespace Tarrowby {
namespace {

using Competitor = AirshipChaseLeaderboardItem::Competitor;

TEST(AirshipTrackTest, OfEqualsThePlayerHasWonAndElseAlwaysTheSameOne) {
    const auto competitor = [](int32_t score, uint32_t hash, bool isLocal = false) {
        Competitor made;
        made.curData.progress = score;
        made.curData.hash = hash;
        made.curData.isLocalPlayer = isLocal;
        return made;
    };
    // The winner is named by his hash. In the first case two have 3 and the local player, hash 9,
    // is preferred. In the second he is behind with 2, and of the equal others the smaller hash 4
    // wins though it stands later in the list. In the third nobody has scored, and the local
    // player still wins.
    const std::pair<std::vector<Competitor>, uint32_t> cases[] = {
        {{competitor(3, 1), competitor(3, 9, true), competitor(2, 0)}, 9},
        {{competitor(3, 7), competitor(3, 4), competitor(2, 9, true)}, 4},
        {{competitor(0, 1), competitor(0, 9, true)}, 9},
    };
    for (const auto &[competitors, winner] : cases)
        EXPECT_EQ(AirshipChaseLeaderboardStateBinder::WinnerOf(competitors), winner);
}

struct RaceTrackTest : StageTest {
    template <typename Manager>
    Manager &Track(size_t lanes) {
        auto &manager = *SceneObject::New("Track")->template AddComponent<Manager>();
        for (size_t i = 0; i < lanes; ++i)
            players.emplace_back(SceneObject::New("Lane")->AddComponent<PVPPlayerProgression>());
        FieldOf<std::vector<Ref<PVPPlayerProgression>>>(&manager, "players") = players;
        return manager;
    }
    void Win(const std::vector<int32_t> &levels) {
        for (size_t i = 0; i < levels.size(); ++i)
            players[i]->targetLevelsWon = levels[i];
    }

    std::vector<Ref<PVPPlayerProgression>> players;
};

TEST_F(RaceTrackTest, TheAirshipsTrackGrowsWithItsLeaderAndNeverShrinks) {
    auto &track = Track<PVPPlayerManager>(2);
    // With a leader at 3 the track has length 5, at 5 wins it grows to 6, and when the leader
    // falls back to 4 it stays at 6.
    for (const auto &[wins, length] : {std::pair(3, 5), std::pair(5, 6), std::pair(4, 6)}) {
        Win({wins, 1});
        track.ProcessNewMaxLevels();
        EXPECT_EQ(track.MaxLevels(), length);
    }
}

TEST_F(RaceTrackTest, SprintersWithEqualWinsShareAPlace) {
    auto &track = Track<SugSprint_PlayerManager>(4);
    const auto places = [&](const std::vector<int32_t> &wins) {
        Win(wins);
        track.SetPlacements();
        std::vector<int32_t> found;
        for (const auto &player : players)
            found.push_back(player->PlayerPlacement());
        return found;
    };
    // The place after a shared one follows directly: two firsts are followed by a 2 and not by a
    // 3.
    EXPECT_THAT(places({4, 4, 2, 1}), testing::ElementsAre(1, 1, 2, 3));
    // The lanes are not sorted by wins here, so places have to follow the wins and not the order
    // of the lanes, and nothing of the first call may remain.
    EXPECT_THAT(places({3, 5, 3, 1}), testing::ElementsAre(2, 1, 2, 3));
    EXPECT_EQ(track.BestRankPossible(), 2);
}

}
}
