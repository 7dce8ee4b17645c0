/*
 * Checks a liquid that stands at some height on the board: where blocks rest in it, what raises or
 * lowers it, and what it breaks. A test changes settings and config before it starts the board,
 * then injects the entrance input, which brings the liquid to its first level. After that it hits
 * cells or completes moves, steps the mechanic and compares the level, the rows and the commands
 * written.
 */
#include "MatchGame/Mechanics/Areas/Liquid.h"

#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/ConfiguredBoards.h"
#include "MatchGame/Effects/MorphEffectDefinition.h"
#include "MatchGame/Mechanics/Areas/AreaBoard.h"
#include "MatchGame/Mechanics/Refill/Populate.h"
#include "MatchGame/Mechanics/Refill/PopulateV2.h"

using namespace MatchGame;

namespace {

// A board with fillers, f, and drainers, d.
struct LiquidBoard : AreaBoard<Liquid> {
    LiquidBoard() {
        settings.fillerBlock = &DefineBlock('f', "Filler");
        settings.drainerBlock = &DefineBlock('d', "Drainer");
        AddInput<GameEntranceInput>({rules.mechanics[0].Get()});
        // Levels are set in hundredths of what Level() returns, so 100 puts one row under the
        // liquid.
        config.levelStart = 100;
    }
    void Enter(std::vector<std::string> rows) {
        Start(std::move(rows));
        Finalize();
        simulator->InjectInput<GameEntranceInput>("Test", true);
        EXPECT_TRUE(Step());
    }
    float Level() const { return Mover().LiquidLevel(); }

    LiquidConfigDefinition &config = Configure<LiquidConfigDefinition>();
};

TEST(LiquidTest, BlocksMeetAtItsSurfaceWithEitherRefill) {
    for (const bool isStepped : {false, true}) {
        // A cell counts as under the surface from 70 hundredths on. At 270 the cell at y = 2 does,
        // so G floats up to it and R sinks to y = 3. At 269 both end one row lower.
        for (const auto &[level, rows] : {std::pair(270, ".\n.\nR\nG\n.\n."), {269, ".\n.\n.\nR\nG\n."}}) {
            ConfiguredBoards boards;
            boards.configuration->gameplay.populateV2 = isStepped;
            LiquidBoard test;
            test.AddMechanic<Populate>("Populate");
            test.AddMechanic<PopulateV2>("PopulateV2");
            test.config.levelStart = level;
            test.Start({"R", ".", ".", ".", ".", "G"});
            test.Finalize();
            test.simulator->InjectInput<GameEntranceInput>("Test", true);
            test.simulator->Resolve("Test");
            EXPECT_EQ(test.Rows(), rows) << isStepped;
        }
    }
}

TEST(LiquidTest, SpawnersAtTheBottomWorkOnceTheyAreUnderIt) {
    ConfiguredBoards boards;
    boards.configuration->gameplay.populateV2 = true;
    LiquidBoard test;
    test.AddMechanic<PopulateV2>("PopulateV2");
    test.TileLegend('^').spawnerFactory = &test.colors;
    test.TileLegend('^').spawnerDirection = Directions::Key::N;
    test.SetTiles({".", "^"});
    test.Start({".", "."});
    test.Finalize();
    test.simulator->GetMechanic<PopulateV2>()->Finalize(test.simulator->CountingQueue());
    // Before the entrance the bottom cell is dry and its spawner gives nothing. At level 1 it is
    // covered, so a block comes and stays there.
    EXPECT_FALSE(test.simulator->Resolve("Test"));
    test.simulator->InjectInput<GameEntranceInput>("Test", true);
    test.simulator->Resolve("Test");
    EXPECT_TRUE(test.At(0, 0) && !test.At(0, 1));
}

TEST(LiquidTest, RisesAtTheEntranceUnlessItIsThereAlready) {
    for (const bool skips : {false, true}) {
        LiquidBoard test;
        test.config.skipFirstAnim = skips;
        test.Start({"R", "G"});
        test.Finalize();
        EXPECT_FALSE(test.Step());
        // The bool is compared as a number: with skipFirstAnim the level is 1 before the entrance,
        // otherwise 0. The entrance step returns true either way, but writes no MoveLiquid if the
        // level is already right.
        EXPECT_EQ(test.Level(), skips);
        test.simulator->InjectInput<GameEntranceInput>("Test", true);
        EXPECT_TRUE(test.Step());
        EXPECT_EQ(test.Level(), 1);
        EXPECT_EQ(test.Written<MoveLiquid>().size(), !skips);
        EXPECT_FALSE(test.Step());
    }
    AreaBoard<Liquid> dry;
    dry.Start({"R"});
    EXPECT_FALSE(dry.Mover().isEnabled);
    EXPECT_EQ(dry.Mover().LiquidLevel(), 0);
}

TEST(LiquidTest, FillersAndDrainersMoveItAndStopAtItsLimits) {
    LiquidBoard test;
    test.config.levelMax = 200;
    test.settings.genericFillerBlock = &test.DefineBlock('F', "Generic");
    test.settings.fillerMorph = &test.Make<MorphEffectDefinition>("Morph");
    test.settings.fillerMorph->blockDefinitions = {&test.piece};
    test.Enter({"fffF", "dd..", "...."});
    const auto comes = [&] { return !test.Board().spawningState.IsBlockDisabled(test.settings.fillerBlock->Id()); };
    for (const Vector3Int &cell : {Vector3Int(0, 2, 0), {1, 2, 0}, {0, 1, 0}})
        test.Hit(cell);
    EXPECT_TRUE(test.Step());
    // Two fillers and one drainer were hit: 1 + 2 - 1 = 2, the maximum. Clamping after each hit,
    // in that order, would give 1. At the maximum, fillers stop coming and the f left over becomes
    // a piece, while the generic one stays.
    EXPECT_EQ(test.Level(), 2);
    EXPECT_FALSE(comes());
    EXPECT_EQ(test.Rows(), "..RF\n.d..\n....");
    EXPECT_FALSE(test.Step());

    test.Hit({3, 2, 0});
    EXPECT_TRUE(test.Step());
    EXPECT_TRUE(test.Written<MoveLiquid>().empty());
    test.Hit({1, 1, 0});
    test.Step();
    EXPECT_EQ(test.Level(), 1);
    EXPECT_TRUE(comes());
}

TEST(LiquidTest, TheTimerStartsAnewWithEveryFiller) {
    LiquidBoard test;
    test.config.turnTimer = 2;
    test.Enter({"f", ".", ".", "."});
    std::vector<float> levels;
    for (int move = 0; move < 5; move++) {
        test.simulator->InvokeOnMoveComplete();
        if (move == 2)
            test.Hit({0, 3, 0});
        test.Step();
        levels.push_back(test.Level());
    }
    // Every second move adds half a row, a filler a whole one. The filler hit in the third move
    // gives 1.5 + 1 = 2.5 and restarts the count, so the fourth move adds nothing and the fifth
    // brings 3.
    EXPECT_EQ(levels, (std::vector{1.0f, 1.5f, 2.5f, 2.5f, 3.0f}));
}

TEST(LiquidTest, BreaksWhatItReachesOrOnlyItsModifier) {
    LiquidBoard test;
    ModifierDefinition &sugar = test.DefineModifier("Sugar", 2);
    test.SetProperty(sugar, Properties::Key::BreakableLiquid, 1);
    test.SetProperty(test.wall, Properties::Key::BreakableLiquid, 1);
    test.Legend('R').modifiers = {{.modifierDefinition = &sugar, .hp = 2}};
    test.TileLegend('n').noLiquid = true;
    test.SetTiles({"...", "..n"});
    test.Enter({"W..", "WRW"});
    // The liquid reaches the bottom row. The left wall breaks, the right one is spared by its
    // noLiquid tile, and R survives but loses its whole modifier, despite hp 2.
    EXPECT_EQ(test.Rows(), "W..\n.RW");
    EXPECT_FALSE(test.At(1, 0)->HasModifier());
}

TEST(LiquidTest, BlocksAreToldOnlyWhenTheirBobbingChanges) {
    LiquidBoard test;
    test.Enter({"RG", "BY"});
    ASSERT_EQ(test.Written<SetBlockViewParameter>().size(), 1u);
    EXPECT_EQ(test.Written<SetBlockViewParameter>()[0]->pairs.size(), 4u);
    const auto told = [&] {
        test.shown = &test.simulator->RecordingQueue();
        test.simulator->InvokeOnPopulateEvent(*test.shown);
        const auto commands = test.Written<SetBlockViewParameter>();
        return commands.empty() ? 0 : commands[0]->pairs.size();
    };
    // The upper blocks are above the surface, so trading places changes nothing for them. The
    // lower two bob differently from each other, so both must be told after their swap.
    test.Board().SwapBlocks(*test.At(0, 1), *test.At(1, 1), true);
    EXPECT_EQ(told(), 0u);
    test.Board().SwapBlocks(*test.At(0, 0), *test.At(1, 0), true);
    EXPECT_EQ(told(), 2u);
}

}
