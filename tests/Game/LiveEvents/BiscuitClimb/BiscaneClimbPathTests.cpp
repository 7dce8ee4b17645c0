/*
 * Checks how the players of a climb tier are shown as tokens on a stone that has room for ten. The
 * builder asks the tier for those who drop out and those who go on, scales both groups down if
 * together they exceed maxTokens, and fills the spawn points in order, losers first. One builder
 * serves all the cases, so Cleanup has to empty it after each.
 */
#include "Engine/ScreensFixture.h"
#include "Game/LiveEvents/BiscuitClimb/ClimbTier.h"

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerTokensBuilder.h"

namespace Tarrowby {
namespace {

// A tier with these numbers of players who drop out and who go on.
struct CrowdedTier : ClimbTier {
    CrowdedTier(int losers, int winners) : losers(losers), winners(winners) {}
    // Ids are the numbers from 0 up, so losers and winners share some of them; the test tells the
    // groups apart by the builder's two lists.
    static LevelStreakCompetitors Crowd(int count) {
        LevelStreakCompetitors crowd;
        for (int i = 0; i < count; ++i)
            crowd.push_back(std::make_shared<WendalLevelStreakCompetitorBase>(Competitor{ToText(i), 0}));
        return crowd;
    }
    LevelStreakCompetitors GetCompetitorsWithStreakCount(int32_t) override { return Crowd(losers); }
    LevelStreakCompetitors GetCompetitorsCompeting(int32_t) override { return Crowd(winners); }
    int losers, winners;
};

using BiscaneClimbPathTest = Norvex::ScreensTest;

TEST_F(BiscaneClimbPathTest, ACrowdShrinksByTheSamePartOnBothSides) {
    // The token is loaded first because the stone refers to it by name.
    Load<SceneObject>("token", R"({"type": "Template", "object": {"components": {"BiscaneClimbPlayerToken": {}}}})");
    const SceneObject *stone = Instantiate(Load<SceneObject>("stone", R"({"type": "Template", "object": {
        "components": {"RectTransform": {}, "BiscaneClimbPlayerTokensProcessor": {}, "BiscaneClimbPlayerTokensBuilder": {
            "playerTokenTemplate": "token", "spawnArea": ".", "maxTokens": 10, "biscaneClimbPlayerTokensProcessor": ".",
            "listSpawnPoints": [{"SpawnPointsData": [[0, 0], [1, 0], [2, 0], [3, 0], [4, 0],
                                                     [5, 0], [6, 0], [7, 0], [8, 0], [9, 0]]}]}}}})"));
    auto &builder = *stone->GetComponent<BiscaneClimbPlayerTokensBuilder>();
    struct Case {
        int losers, winners;
        size_t losersSeen, winnersSeen;
    };
    // 7 and 13 are halved to 3.5 and 6.5 and shown as 4 and 6; 5 and 15 become 2.5 and 7.5, shown
    // as 2 and 8. Halves thus go to the even number, and the sum stays 10. The 3 and 4 fit as they
    // are, and an empty tier gives no tokens.
    for (const Case &each : {Case{7, 13, 4, 6}, {5, 15, 2, 8}, {0, 12, 0, 10}, {3, 4, 3, 4}, {0, 0, 0, 0}}) {
        SCOPED_TRACE(each.losers);
        CrowdedTier tier(each.losers, each.winners);
        builder.SpawnWinningAndLosingTokens(tier, 0, 1);
        EXPECT_EQ(builder.LosingTokensList().size(), each.losersSeen);
        EXPECT_EQ(builder.WinningTokensList().size(), each.winnersSeen);
        // The losers stand on the first spawn points, the winners on the next ones.
        for (size_t i = 0; i < each.winnersSeen; ++i)
            EXPECT_EQ(builder.WinningTokensList()[i]->GetTransform()->LocalPosition().x, float(each.losersSeen + i));
        builder.Cleanup();
        EXPECT_TRUE(builder.LosingTokensList().empty());
    }
}

}
}
