#include "Game/LevelNumbers.h"
#include "Game/PresentedLevel.h"
#include "Game/Tuning/LosingPlayer.h"
#include "Game/Tuning/TuningFixture.h"

#include "Hostside/StageFixture.h"
#include "MatchGame/ConfiguredBoards.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"
#include "MatchGame/Mechanics/Difficulty/Cascades/AbstractCascadesGenerator.h"

#include <cstdlib>

// Plays levels on a board with views and on one without. With the same seed and moves, both games must go the same way.
// To play several games on each level:
//
//     PRESENTED_GAMES=10 ./test PresentedGames

using namespace MatchGame;

namespace {

std::string DescribeGame(const Simulator &game) {
    std::string text = DescribeBoard(game.Board()) + "goals";
    for (const BlockGoal &goal : game.GetBlockGoalSet()->Goals())
        text += ' ' + std::to_string(goal.count);
    return text;
}

template <typename Surroundings>
class PresentedGames : public Surroundings, public testing::WithParamInterface<int32_t> {
protected:
    static int32_t Games() {
        const char *wanted = std::getenv("PRESENTED_GAMES");
        return wanted ? std::atoi(wanted) : 1;
    }

    // Plays this test's share of the levels, one after the other, until a game fails.
    template <typename F>
    void PlayLevelsOfShare(F &&play) {
        for (const int32_t level : LevelsOfShare(this->GetParam())) {
            for (int32_t game = 0; game < Games() && !this->HasFailure(); ++game) {
                SCOPED_TRACE(Format("Level {0}, game {1}", level, game));
                play(level, game);
            }
        }
    }

    // Plays until the goals are met or no move is left.
    void Play(Tarrowby::LevelDefinition &level, int32_t seed, const TuningDataList &tuning = {}) {
        // Varies the length of the frames, which must not matter.
        frame = TimeSpan::FromMilliseconds(16 + seed % 4 * 80);
        LevelSimulator alone(level, {.seed = seed,
                                     .moveCount = level.MoveCount(),
                                     .tuningData = CopyOfRecords(tuning),
                                     .gameMode = level.GameMode()});
        Simulator &rules = *alone.CurrentBoard()->simulator;
        const PresentedLevel shown(level, seed, {.tuningData = CopyOfRecords(tuning)});
        int32_t score = 0;
        shown.Rules().onScoreDelta.Add([&](int32_t points, Queue &) { score += points; });

        const std::array both{&rules, &shown.Rules()};
        for (Simulator *board : both)
            board->InjectInput<GameEntranceInput>("Test", true);
        ResolveBoth(rules, shown);
        for (Simulator *board : both)
            board->InjectInput<GameEntranceInput>("Test", false);

        SimplePlayer player(SimplePlayer::Random, seed);
        Simulator clone;
        while (!this->HasFailure() && !shown.IsOver()) {
            const auto move = player.ChooseMove(rules);
            ASSERT_TRUE(move);
            const std::string before = DescribeGame(rules);
            clone.CopyFrom(rules);
            SimplePlayer::Make(*move, clone);
            clone.Resolve("Test", &clone.CountingQueue());
            ASSERT_EQ(DescribeGame(rules), before);

            for (Simulator *board : both)
                SimplePlayer::Make(*move, *board);
            ResolveBoth(rules, shown);
            ASSERT_EQ(score, alone.GetCurrentScore());
            ASSERT_EQ(DescribeGame(clone), DescribeGame(rules));
        }
        for (const auto *generator : rules.GetMechanics<AbstractCascadesGenerator>())
            plantedCascades += generator->InducedCascadeNum();
    }

    int32_t plantedCascades = 0;

private:
    // Returns copies of the records, since each game changes its own.
    static TuningDataList CopyOfRecords(const TuningDataList &records) {
        TuningDataList copies;
        for (const auto &record : records)
            copies.push_back(record->Clone());
        return copies;
    }

    void ResolveBoth(Simulator &rules, const PresentedLevel &shown) {
        rules.Resolve("Test", &rules.CountingQueue());
        bool isShown = false;
        shown.Board().Resolve("Test", [&](bool) { isShown = true; });
        for (int frames = 0; frames < 5000 && !isShown; ++frames)
            this->Step(1, frame);
        ASSERT_TRUE(isShown);
        ASSERT_EQ(DescribeGame(shown.Rules()), DescribeGame(rules));
        shown.ExpectViewsInPlace();
    }

    TimeSpan frame;
};

using PresentedGamesTest = PresentedGames<StageTest>;

TEST_P(PresentedGamesTest, GoAsTheRulesPlayThemAlone) {
    PlayLevelsOfShare([&](int32_t level, int32_t game) {
        const BaseBoardServices services;
        Play(*LevelNumbered(level), level + 100 * game);
    });
}

// Each game has one of four sets of options, chosen by level and game. So four games try all sets on every level.
TEST_P(PresentedGamesTest, GoSoWithTheSteppedRefillAndWithBatches) {
    const struct {
        bool stepped, tileByTile, batched;
    } options[] = {{true, false, false}, {true, true, false}, {false, false, true}, {true, true, true}};
    PlayLevelsOfShare([&](int32_t level, int32_t game) {
        const size_t chosen = (level + game) % std::size(options);
        SCOPED_TRACE(chosen);
        const ConfiguredBoards boards;
        Norvex::GameplayConfig &gameplay = boards.configuration->gameplay;
        gameplay.populateV2 = options[chosen].stepped;
        gameplay.enableTileBasePopulate = options[chosen].tileByTile;
        gameplay.enableInnerMatchListCommandBatch = options[chosen].batched;
        Play(*LevelNumbered(level), level / 4 + 101 * game);
    });
}

INSTANTIATE_TEST_SUITE_P(Shares, PresentedGamesTest, testing::Range(0, sharesOfLevels));

// The same as PresentedGamesTest, but within the running game.
using TunedPresentedGamesTest = PresentedGames<Tarrowby::TuningTest>;

TEST_P(TunedPresentedGamesTest, GoSoWithAllHelpForAPlayerWhoKeepsLosing) {
    PlayLevelsOfShare([&](int32_t level, int32_t game) {
        // These seeds make Play use its longest frames.
        Play(*LevelNumbered(level), 4 * (level + 100 * game) + 3, Tarrowby::TuningForLosingPlayer(level));
    });
    EXPECT_GT(plantedCascades, 0);
}

INSTANTIATE_TEST_SUITE_P(Shares, TunedPresentedGamesTest, testing::Range(0, sharesOfLevels));

}
