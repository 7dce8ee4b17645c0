/*
 * Plays the popup flow of the leaderboard event against a model set by hand, and checks which
 * popups come up for each state, score and blocking flag. One model and one flow serve the whole
 * table, so every case sets all three inputs again before it plays.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"

#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct Ranking : FakeStandardizedEvent, ILeaderboardEventGemPvpModel {
    FAKE_PROPERTY(bool, IsForceClaimActive)
    FAKE_PROPERTY(bool, StartPopupSeen)
    FAKE_PROPERTY(int64_t, CurrentScore)
    FAKE_PROPERTY(bool, BlockStartPopupAfterScore)
    FAKE_PROPERTY(bool, PrerequisiteScoreComplete)
};

TEST_F(EventPopupsTest, TheLeaderboardFlowGoesByStateAndScore) {
    using enum PlayerFacingStates;
    auto &ranking = events.Add<Ranking>("ranking");
    auto &flow = Flow("LeaderboardEventGemPvpUiFlow", ranking, {"start", "main"});
    // It takes both a score and the flag to leave out "start": 0 with the flag and 1 without it
    // still give "start,main".
    const std::tuple<PlayerFacingStates, int, bool, std::string> cases[] = {
        {PROGRESS, 0, true, "start,main"}, {PROGRESS, 1, true, "main"}, {PROGRESS, 1, false, "start,main"},
        {CLAIM, 0, false, "main"},         {LOCKED, 0, false, "start"}, {START, 0, false, ""}};
    for (const auto &[state, score, blocksStart, expected] : cases) {
        ranking.theCurrentState = state;
        ranking.theCurrentScore = score;
        ranking.theBlockStartPopupAfterScore = blocksStart;
        EXPECT_EQ(Play(flow), expected) << NameOf(state) << score;
    }
    // The START case plays nothing and must be the only one that logs an error.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr(
                                  "LeaderboardEventGemPvpUiFlow cannot handle PlayerFacingState START")));
}

}
}
