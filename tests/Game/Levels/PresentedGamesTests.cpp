#include "Game/LevelNumbers.h"
#include "Game/PresentedLevel.h"

#include "Hostside/StageFixture.h"
#include "MatchGame/ConfiguredBoards.h"
#include "MatchGame/Levels/LevelGames.h"

#include <cstdlib>

// Games that are played twice with the same seed and moves: by the rules alone, and on a board that shows everything.
// Both have to go the same way. More than one game on each of the levels:
//
//     PRESENTED_GAMES=10 ./test PresentedGames

using namespace MatchGame;

namespace {

class PresentedGamesTest : public StageTest, public testing::WithParamInterface<int32_t> {
protected:
    static int32_t Games() {
        const char *wanted = std::getenv("PRESENTED_GAMES");
        return wanted ? std::atoi(wanted) : 1;
    }

    // Until the goals are met or no move is left.
    void Play(Tarrowby::LevelDefinition &level, int32_t seed) {
        // Neither smooth nor slow frames may matter.
        frame = TimeSpan::FromMilliseconds(16 + seed % 4 * 80);
        BoardInit init;
        init.seed = seed;
        init.moveCount = level.MoveCount();
        LevelSimulator alone(level, init);
        Simulator &rules = *alone.CurrentBoard()->simulator;
        const PresentedLevel shown(level, seed);
        int32_t score = 0;
        shown.Rules().onScoreDelta.Add([&](int32_t points, Queue &) { score += points; });

        const std::array both{&rules, &shown.Rules()};
        for (Simulator *board : both)
            board->InjectInput<GameEntranceInput>("Test", true);
        ResolveBoth(rules, shown.Board());
        for (Simulator *board : both)
            board->InjectInput<GameEntranceInput>("Test", false);

        LevelPlayer player(LevelPlayer::Random, seed);
        while (!HasFailure() && !shown.IsOver()) {
            const auto move = player.ChooseMove(rules);
            ASSERT_TRUE(move);
            for (Simulator *board : both)
                LevelPlayer::Make(*move, *board);
            ResolveBoth(rules, shown.Board());
            ASSERT_EQ(score, alone.GetCurrentScore());
        }
    }

private:
    void ResolveBoth(Simulator &rules, BoardController &shown) {
        rules.Resolve("Test", &rules.CountingQueue());
        bool isShown = false;
        shown.Resolve("Test", [&](bool) { isShown = true; });
        for (int frames = 0; frames < 5000 && !isShown; ++frames)
            Step(1, frame);
        ASSERT_TRUE(isShown);
        ASSERT_EQ(DescribeBoard(shown.Board()), DescribeBoard(rules.Board()));
        // Every block has its view, in its cell.
        rules.Board().ForEachBlock([&](const BlockModel &block) {
            ASSERT_TRUE(shown.HasBlockView(block.key)) << block.ToString();
            const Vector3 way = shown.GetBlockPosition(block.key) - shown.View().GetWorldPosition(block.cubeKey);
            EXPECT_LT(way.Magnitude(), 0.001f) << block.ToString();
        });
    }

    TimeSpan frame;
};

TEST_P(PresentedGamesTest, GoAsTheRulesPlayThemAlone) {
    for (int32_t game = 0; game < Games() && !HasFailure(); ++game) {
        const int32_t seed = GetParam() + 100 * game;
        SCOPED_TRACE(seed);
        Play(*LevelNumbered(GetParam()), seed);
    }
}

// Levels and games take turns with the options, so four games try all of them on every level.
TEST_P(PresentedGamesTest, GoSoWithTheSteppedRefillAndWithBatches) {
    const struct {
        bool stepped, tileByTile, batched;
    } options[] = {{true, false, false}, {true, true, false}, {false, false, true}, {true, true, true}};
    for (int32_t game = 0; game < Games() && !HasFailure(); ++game) {
        const size_t chosen = (GetParam() + game) % std::size(options);
        SCOPED_TRACE(chosen);
        const ConfiguredBoards boards;
        Norvex::GameplayConfig &gameplay = boards.configuration->gameplay;
        gameplay.populateV2 = options[chosen].stepped;
        gameplay.enableTileBasePopulate = options[chosen].tileByTile;
        gameplay.enableInnerMatchListCommandBatch = options[chosen].batched;
        Play(*LevelNumbered(GetParam()), GetParam() / 4 + 101 * game);
    }
}

INSTANTIATE_TEST_SUITE_P(All, PresentedGamesTest, testing::ValuesIn(LevelNumbers()));

}
