/*
 * Checks that the aims of pets and bees pick cells where a hit achieves something. The tests play
 * real levels by the rules alone, with fixed seeds so that a failure can be repeated. The first
 * tries the picked targets on copies of a running game, while the other two look at one glazed
 * level: where a bee takes its glaze, and which cells the pets' aims choose.
 */
#include "Game/LevelNumbers.h"
#include "Game/PresentedLevel.h"
#include "MatchGame/Effects/EffectDefinition.h"
#include "MatchGame/Effects/TargetSelector.h"
#include "MatchGame/Mechanics/Seekers/BreakSeekers.h"

#include "Hostside/StageFixture.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"

using namespace MatchGame;

namespace {

struct TargetsTest : StageTest {
    // Expects that a hit on each of the first three targets changes the board.
    void ExpectHits(const TargetSelector::Settings &aims, const Simulator &game, bool isPet) {
        // The selector works on one copy and the hits on another, so the caller's game goes on
        // unchanged.
        Simulator board, afterHit;
        board.CopyFrom(game);
        TargetSelector selector(aims);
        selector.Initialize({&board.Board(), &board, board.GetBlockGoalSet()});
        for (int target = 0; target < 3; ++target) {
            const TargetLocation location = selector.GetValidTarget(1);
            ASSERT_TRUE(location.IsValid());
            // Copied afresh for each target, so a hit is judged against the same position and not
            // against what the previous hit left.
            afterHit.CopyFrom(game);
            afterHit.SetBoolData(Simulator::DataKey::PowerActing, isPet);
            hit->Apply(afterHit, {location.gridKey, DepthOf(aims.DefaultDepth)}, afterHit.CountingQueue(), {});
            // Some hits show at once in the board's description. If this one doesn't, the board is
            // resolved, and the hit still counts when Resolve reports that something happened.
            EXPECT_TRUE(DescribeBoard(afterHit.Board()) != DescribeBoard(game.Board()) ||
                        afterHit.Resolve("Test", &afterHit.CountingQueue()))
                << location.ToString();
        }
    }

    const Ref<EffectDefinition> hit = ContentLoader::Current().Load<EffectDefinition>("board/effects/Hit");
};

}

TEST_F(TargetsTest, PetsAndBeesHitWhatBreaks) {
    const BaseBoardServices services;
    const auto pets = ContentLoader::Current().Load<TargetSelectorDefinition>("powers/Aims");
    const auto bees = ContentLoader::Current().Load<MechanicDefinitionOf<BreakSeekers>>("board/seekers/Bees");
    for (const int level : LevelNumbers()) {
        const Ref<Tarrowby::LevelDefinition> definition = LevelNumbered(level);
        LevelSimulator game(*definition, {.seed = 1, .moveCount = 30, .gameMode = definition->GameMode()});
        Simulator &board = *game.CurrentBoard()->simulator;
        SimplePlayer player(SimplePlayer::Random, 1);
        // Checks come before the move, so they see the opening position and those after 1, 2 and 3
        // moves. With two selectors and three targets each, that makes 4 * 2 * 3 = 24 hits a
        // level.
        for (int move = 0; move < 4; ++move) {
            SCOPED_TRACE(Format("Level {0}, move {1}", level, move));
            ExpectHits(pets->prototype, board, true);
            ExpectHits(bees->prototype.targetSelector, board, false);
            SimplePlayer::Make(*player.ChooseMove(board), board);
            board.Resolve("Test", &board.CountingQueue());
        }
    }
}

TEST_F(TargetsTest, ABeeCarriesGlazeToANewCell) {
    const BaseBoardServices services;
    LevelSimulator game(*LevelNumbered(43), {.seed = 1, .moveCount = 30});
    Simulator &rules = *game.CurrentBoard()->simulator;
    BoardModel &board = rules.Board();
    const auto glaze = ContentLoader::Current().Load<BlockDefinition>("board/blocks/glaze/Glaze");
    // Takes only the column and row from the cell and looks at the glaze's own depth, so a cell
    // given at the bee's depth works as well.
    const auto isGlazed = [&](const Vector3Int &cell) {
        return board.HasBlockModel({cell.XY(), glaze->DefaultDepth()});
    };
    const auto bee = ContentLoader::Current().Load<BlockDefinition>("board/blocks/bee/Bee");
    const Vector3Int start(3, 1, bee->DefaultDepth());
    // The test depends on this level having glaze at column 3, row 1. If the level is changed, it
    // stops here instead of failing later for an unclear reason.
    ASSERT_TRUE(isGlazed(start));
    board.SetBlockModel(start, &bee->CreateModel(0, board));
    std::optional<Vector3Int> target;
    // Added before the hit, so that no targeting is missed. The cell must be bare at the moment it
    // is chosen; finding glaze there after the board has resolved then shows that it was carried
    // in.
    rules.onSeekerTargeted.Add([&](const Vector3Int &cell) {
        target = cell;
        EXPECT_FALSE(isGlazed(cell));
    });
    hit->Apply(rules, start, rules.CountingQueue(), {});
    rules.Resolve("Test", &rules.CountingQueue());
    // Ends the test if no seeker chose a cell, because the next line reads the target.
    ASSERT_TRUE(target);
    EXPECT_TRUE(isGlazed(*target));
}

TEST_F(TargetsTest, PetsAimWhereGlazeIsMissing) {
    const BaseBoardServices services;
    LevelSimulator game(*LevelNumbered(43), {.seed = 1, .moveCount = 30});
    Simulator &rules = *game.CurrentBoard()->simulator;
    const auto glaze = ContentLoader::Current().Load<BlockDefinition>("board/blocks/glaze/Glaze");
    TargetSelector selector(ContentLoader::Current().Load<TargetSelectorDefinition>("powers/Aims")->prototype);
    selector.Initialize({&rules.Board(), &rules, rules.GetBlockGoalSet()});
    // Nothing is hit between the picks, so all 20 are made on the same opening position, and a
    // single glazed cell among them fails the test.
    for (int target = 0; target < 20; ++target) {
        const TargetLocation location = selector.GetValidTarget(1);
        ASSERT_TRUE(location.IsValid());
        EXPECT_FALSE(rules.Board().HasBlockModel({location.gridKey, glaze->DefaultDepth()})) << location.ToString();
    }
}
