/*
 * Checks how the move AI rates candidate moves on small boards and which one it picks. The fixture
 * holds the settings, the board and the AI, and the tests go through them in that order: they fill
 * in the settings, Lay builds a simulator for a few rows of pieces, and Judge creates an AI from
 * the settings and lets it rate the moves. Judge returns the ratings and leaves the chosen move in
 * best. Lay has to come first, since Judge reads the board. The last two tests set up a random AI
 * on such a board instead.
 */
#include "Game/BoardPieces.h"
#include "LevelEditor/MoveAI/MoveAI.h"

#include "Hostside/Scene/ContentLoader.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::Contains;
using testing::Each;
using testing::FloatEq;
using testing::SizeIs;

namespace LevelEditor {
namespace {

using Quality = MoveQuality;

TEST(MoveAISettingsTest, TheFirstStrategyThatIsNotPastCounts) {
    MoveAISettings::AIQualitySettings level;
    level.strategy = {{"Early", 0.3F, {{Quality::BlocksBroken, 5}, {Quality::BlocksBroken, 2}}},
                      {"Middle", 0.7F, {{Quality::CollectedGoals, 3}}},
                      {"Late", 1, {}}};
    // The lookup has one multiplier for each quality, and 1 where the strategy names none.
    // BlocksBroken is listed twice in Early, and the later 2 wins over the 5.
    EXPECT_EQ(level.FindStrategy(0.2F)->GenerateMultiplierLookup(), (MoveQualities{2, 1, 1, 1, 1}));
    EXPECT_EQ(level.FindStrategy(0.5F)->GenerateMultiplierLookup(), (MoveQualities{1, 3, 1, 1, 1}));
    EXPECT_EQ(level.FindStrategy(1)->GenerateMultiplierLookup(), (MoveQualities{1, 1, 1, 1, 1}));
    level.strategy.pop_back();
    // Without Late, the last strategy ends at 0.7, so 0.8 is past all of them.
    EXPECT_EQ(level.FindStrategy(0.8F), nullptr);
}

// A small board with the game's rules, and AI settings with a single quality level.
struct MoveAITest : testing::Test {
    template <typename T>
    static Ref<T> Load(const std::string &identifier) {
        return ContentLoader::Current().Load<T>(identifier);
    }

    MoveAITest() {
        settings->aiQualitySettings = {{.name = "High", .cascadeBreakNum = 1}};
        settings->defaultAiQuality = MoveAISettings::AIQuality::High;
    }

    // Sets up a board with these rows of pieces, from the top down, in the letters of the game's levels. No new pieces
    // fall onto it.
    void Lay(const std::vector<std::string> &pieces, const std::string &goal, int32_t count,
             const std::vector<std::string> &baskets = {}) {
        // The state starts as a copy of a real level's, and only the pieces, tile rows and goals
        // are replaced. Whatever else the level sets up stays in force.
        state = CopyOf(*Load<AbstractLevelDefinition>("levels/015")->ActiveBoardState());
        state->boardModel.layers = {{}, pieces, {}, {}, baskets};
        state->boardModel.tileRows = {};
        state->blockGoalSet = {};
        state->blockGoalSet.Insert({Tarrowby::GoalNamed(goal), count});
        // The fixed seed keeps the results the same from run to run.
        board = state->CreateSimulator({.seed = 1, .moveCount = 20});
        board->Finalize();
    }

    // What each of the moves is worth.
    std::vector<MoveAI::MoveQualityInfo> Judge(std::vector<MoveAI::Move> moves) {
        // A new AI for each call takes up settings that a test has changed since the last one.
        ai = settings->Create();
        ai->Setup(*board, 1);
        std::vector<MoveAI::MoveQualityInfo> qualities;
        // The result is dereferenced unchecked, so the moves have to include one that the AI can
        // choose.
        best = *ai->GetBestMove(moves, {.currentMoveCount = 20}, &board->Board().Definition(), &qualities);
        return qualities;
    }

    // Declared first, so that it is constructed before the settings, the board and the AI and
    // destroyed after them.
    const BaseBoardServices services;
    Owned<MoveAISettings> settings = CreateAsset<MoveAISettings>("Settings");
    Owned<BoardStateDefinition> state;
    std::unique_ptr<Simulator> board;
    std::unique_ptr<MoveAI> ai;
    DualVector2 best;
};

}

// Two crates are collected, which wins the level. The third crate only loses a layer, and no goal asks for it any more.
TEST_F(MoveAITest, WeighsWhatIsCollectedAndWhatIsHit) {
    settings->boardElementTargets = {
        {.targetDefinition = Tarrowby::BlockNamed("Crate"), .baseWeight = 2, .goalWeight = 3}};
    settings->aiQualitySettings[0].strategy = {
        {"Double", 1, {{Quality::BlocksBroken, 2}, {Quality::CollectedGoals, 2}}}};
    Lay({"112", "ssb", "pls"}, "Crate", 2);
    const std::string before = DescribeBoard(board->Board());
    // Rows count from the bottom. The swap brings the s from (2, 0) up to (2, 1), and the middle
    // row becomes sss, right below the three crates.
    const auto qualities = Judge({{{{2, 1}, {2, 0}}}});
    ASSERT_THAT(qualities, SizeIs(1));
    // With the multiplier 2, three crates of base weight 2 make 12. The two collected ones come to
    // 2 * (3 + 3) = 12 by goal weight, and the win makes that ten times as much.
    EXPECT_THAT(qualities[0].qualityValues, testing::ElementsAre(12, 120, 0, 0, 0));
    // Moves are tried out without leaving a trace on the board that was passed to Setup.
    EXPECT_EQ(DescribeBoard(board->Board()), before);

    // If the goal asks for all three crates, the hit on the third one counts, too.
    Lay({"112", "ssb", "pls"}, "Crate", 3);
    // The third crate now counts towards the goal with three quarters of its weight, 2 * (3 + 3 +
    // 2.25) = 16.5, and no longer as a broken block: 2 * (2 + 2) = 8.
    EXPECT_THAT(Judge({{{{2, 1}, {2, 0}}}})[0].qualityValues,
                testing::ElementsAre(8, FloatEq(2 * (3 + 3 + 0.75F * 3)), 0, 0, 0));
    // A target without a definition stands for all elements that no other target names.
    const auto listed = Judge({{{{2, 1}, {2, 0}}}})[0].qualityValues;
    // Piece is named with weights of 0 because the open target would otherwise take in the matched
    // pieces, too, and the values would differ from those of the listed crate.
    settings->boardElementTargets = {
        {.baseWeight = 2, .goalWeight = 3},
        {.targetDefinition = Tarrowby::BlockNamed("Piece"), .baseWeight = 0, .goalWeight = 0}};
    EXPECT_EQ(Judge({{{{2, 1}, {2, 0}}}})[0].qualityValues, listed);
}

// All moves of a special are tried, and some of the others.
TEST_F(MoveAITest, TriesFewerMovesWhereItShould) {
    settings->boardElementTargets = {{.targetDefinition = Tarrowby::BlockNamed("Crate")}};
    settings->createdBreakerQuality = {{.targetDefinition = Tarrowby::BlockNamed("Bomb")}};
    settings->aiQualitySettings[0].maxMovesPct = 0.35F;
    settings->aiQualitySettings[0].minMoves = 4;
    Lay({"sblpas", "bslpab", "lbopsa", "pabsla"}, "Crate", 1);
    std::vector<MoveAI::Move> moves;
    // Five swaps in each of two rows make ten moves. Of these, 35 percent would be 3.5, and
    // minMoves asks for four.
    for (int32_t x = 0; x < 5; ++x)
        moves.insert(moves.end(), {{{{x, 1}, {x + 1, 1}}}, {{{x, 3}, {x + 1, 3}}}});
    const auto qualities = Judge(moves);
    ASSERT_THAT(qualities, SizeIs(4));
    // The special is the o at (2, 1), so the swaps that start at x = 1 and x = 2 are the two that
    // move it. They must be among the four, whichever others are tried.
    for (const int32_t x : {1, 2})
        EXPECT_THAT(qualities,
                    Contains(testing::Field(&MoveAI::MoveQualityInfo::move, DualVector2{{x, 1}, {x + 1, 1}})));
    // No move is worth anything, so the first one is taken.
    EXPECT_EQ(best, qualities[0].move);
}

TEST_F(MoveAITest, GoesOnWhileItsSettingsChange) {
    settings->boardElementTargets = {{.targetDefinition = Tarrowby::BlockNamed("Crate")}};
    // The swap below lines up four s, which creates a line breaker. Both directions have the same
    // weight, so it doesn't matter which one appears.
    settings->createdBreakerQuality = {{.targetDefinition = Tarrowby::BlockNamed("LineHorizontal"), .baseWeight = 2},
                                       {.targetDefinition = Tarrowby::BlockNamed("LineVertical"), .baseWeight = 2}};
    Lay({"ssbs", "plsl"}, "Crate", 1);
    std::vector<MoveAI::Move> moves{{{{2, 1}, {2, 0}}}};
    Judge(moves);
    // The AI from Judge lives on while the list it was created with is replaced. It still has to
    // rate the new breaker with the weight 2.
    settings->createdBreakerQuality = std::vector<MoveAISettings::TargetInfo>();
    std::vector<MoveAI::MoveQualityInfo> qualities;
    ai->GetBestMove(moves, {.currentMoveCount = 20}, &board->Board().Definition(), &qualities);
    EXPECT_EQ(qualities.at(0).GetQuality(Quality::CreatedBlocks), 2);
}

TEST_F(MoveAITest, BringsEggsDown) {
    settings->boardElementTargets = {{.targetDefinition = Tarrowby::BlockNamed("Crate")}};
    settings->perBlockDefinitionHelpers.collectibleDefinition = Tarrowby::BlockNamed("Egg");
    settings->perBlockDefinitionHelpers.collectorDefinition = Tarrowby::BlockNamed("Basket");
    Lay({"8p", "sl", "sp", "bs", "pl"}, "WhiteEgg", 1, {"..", "..", "..", "..", ".4"});
    // The first swap puts a third s into the left column, below the egg, which then drops from the
    // top row by three. The second swap matches nothing and is worth 0.
    const auto qualities = Judge({{{{0, 1}, {1, 1}}}, {{{0, 3}, {1, 3}}}});
    ASSERT_THAT(qualities, SizeIs(2));
    EXPECT_FLOAT_EQ(qualities[0].GetQuality(Quality::BoardDifferential), 3.5F);
    EXPECT_EQ(qualities[1].TotalQuality(), 0);
    EXPECT_EQ(best, qualities[0].move);
}

TEST_F(MoveAITest, WithoutAnythingToPlayForItMovesByChance) {
    Lay({"sb", "bs"}, "Crate", 1);
    ai = MoveAI::CreateRandomAI();
    ai->Setup(*board, 1);
    const auto *const definition = &board->Board().Definition();
    // The first move leads off the board, which leaves a single choice in spite of the chance.
    std::vector<MoveAI::Move> moves{{{{0, 0}, {-1, -1}}}, {{{0, 0}, {1, 0}}}};
    EXPECT_EQ(*ai->GetBestMove(moves, {}, definition), (DualVector2{{0, 0}, {1, 0}}));
    moves = {{{{0, 0}, {-1, -1}}}};
    // The same call answers NO_MOVE first and null the next time, so callers have to be ready for
    // both.
    EXPECT_EQ(*ai->GetBestMove(moves, {}, definition), MoveAI::NO_MOVE);
    EXPECT_EQ(ai->GetBestMove(moves, {}, definition), nullptr);
}

TEST_F(MoveAITest, WithoutASeedItPlaysAlikeOnLikeBoards) {
    Lay({"sb", "bs"}, "Crate", 1);
    const auto play = [this] {
        ai = MoveAI::CreateRandomAI();
        ai->Setup(*board, -1);
        std::vector<DualVector2> chosen;
        for (int turn = 0; turn < 20; ++turn) {
            // The list is built anew each turn, so that nothing a call does to it carries over to
            // the next.
            std::vector<MoveAI::Move> moves{{{{0, 0}, {1, 0}}}, {{{0, 1}, {1, 1}}}, {{{0, 0}, {0, 1}}}};
            chosen.push_back(*ai->GetBestMove(moves, {}, &board->Board().Definition()));
        }
        return chosen;
    };
    // A seed of -1 stands for none. With three moves over 20 turns, two independent even draws
    // would agree only once in about 3.5 billion runs.
    EXPECT_EQ(play(), play());
}

}
