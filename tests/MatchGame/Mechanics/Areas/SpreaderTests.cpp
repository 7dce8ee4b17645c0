/*
 * Checks two ways in which an area grows over the board. Dough, or a modifier in its place, takes
 * one neighbouring cell in a step, unless something of it was just broken. Glaze lies at a depth
 * of its own and spreads at once when a match, a line or a booster acts, so its tests need no
 * step. Settings are changed before the board starts, and the results are read from the rows, the
 * goals and the commands.
 */
#include "MatchGame/Mechanics/Areas/Liquid.h"
#include "MatchGame/Mechanics/Areas/Spreader.h"
#include "MatchGame/Mechanics/Areas/SpreaderGoal.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Effects/BlockChangeEffects.h"
#include "MatchGame/Effects/SpawnBlockEffectDefinition.h"
#include "MatchGame/Mechanics/Areas/AreaBoard.h"

using namespace MatchGame;

namespace {

struct DoughBoard : AreaBoard<Spreader> {
    DoughBoard() {
        settings.spreaderBlock = &DefineBlock('d', "Dough", {{Key::Breakable, 1}});
        SetProperty(piece, Key::BreakNeighbors, 1);
    }
    BlockDefinition &special = DefineSpecial('S', "Special", {{Key::BreakNeighbors, 1}});
};

TEST(SpreaderTest, GrowsIntoWhatItMay) {
    // By default dough takes pieces, but no walls or empty cells. The lists allow or forbid
    // further blocks, a priority beats the other candidates, and IsBlocked protects a block as
    // well as stopping dough that has it.
    const struct {
        std::string before, after;
        // Does nothing by default, so that a case without special settings can leave it out.
        void (*change)(DoughBoard &) = [](DoughBoard &) {};
    } cases[] = {
        {"WdRG", "WddG"},
        {".dW", ".dW"},
        {"dWdWdR", "dWdWdd"},
        {"Wd.", "dd.", [](DoughBoard &test) { test.settings.enabledList = {&test.wall}; }},
        {"SdR", "Sdd", [](DoughBoard &test) { test.settings.disabledList = {&test.special}; }},
        {"SdR", "ddR", [](DoughBoard &test) { test.settings.priorities = {{&test.special, 1}}; }},
        {"SdR", "Sdd", [](DoughBoard &test) { test.SetProperty(test.special, Properties::Key::IsBlocked, 1); }},
        {"dR", "dR",
         [](DoughBoard &test) { test.SetProperty(*test.settings.spreaderBlock, Properties::Key::IsBlocked, 1); }},
    };
    for (const auto &[before, after, change] : cases) {
        // Several seeds, because a single draw could hit the right neighbour by luck.
        for (int32_t seed = 1; seed <= 4; seed++) {
            DoughBoard test;
            change(test);
            test.Start({before}, seed);
            EXPECT_EQ(test.Step(), before != after);
            EXPECT_EQ(test.Rows(), after) << before;
            // The comparison serves as a count: one morph if the row changes, otherwise none.
            EXPECT_EQ(test.Written<MorphBlock>().size(), before != after);
        }
    }
}

TEST(SpreaderTest, RestsForOneStepAfterABreak) {
    DoughBoard test;
    test.Start({"ddRG"});
    test.Hit({0, 0, 0});
    // The break costs the dough this step, although R is within reach. In the next step it takes
    // R. Once the game is over it rests for good, even with G beside it.
    EXPECT_FALSE(test.Step());
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(test.Rows(), ".ddG");
    test.simulator->SetBoolData(Simulator::DataKey::GameOver, true);
    EXPECT_FALSE(test.Step());
}

TEST(SpreaderTest, KeepsOutOfTheLiquid) {
    DoughBoard test;
    test.settings.doNotSpreadInLiquid = true;
    test.AddMechanic<Liquid>("Liquid");
    auto &config = test.Configure<LiquidConfigDefinition>();
    config.levelStart = 100;
    config.skipFirstAnim = true;
    test.Start({"R", "d", "G"});
    // With skipFirstAnim, this gives the liquid its level without an entrance. G is then covered,
    // so the dough can go up to R but finds nothing to take in the second step.
    test.simulator->GetMechanic<Liquid>()->Finalize(test.simulator->CountingQueue());
    EXPECT_TRUE(test.Step());
    EXPECT_FALSE(test.Step());
    EXPECT_EQ(test.Rows(), "d\nd\nG");
}

TEST(SpreaderTest, AModifierCreepsOverItsNeighbours) {
    DoughBoard test;
    ModifierDefinition &honey = test.DefineModifier("Honey");
    honey.variant->SetName("Honey");
    test.SetProperty(honey, Properties::Key::HasModifier, 1);
    auto &effect = test.Make<AddModifierEffectDefinition>("AddHoney");
    effect.modifierData.modifierDefinition = &honey;
    // Without a block, the spreader is recognised by the modifier's variant, and it grows by
    // applying addModifierEffect.
    test.settings.spreaderBlock = {};
    test.settings.spreaderModifier = honey.variant;
    test.settings.addModifierEffect = &effect;
    test.Legend('R').modifiers = {effect.modifierData};
    test.Start({"RGB"});
    EXPECT_TRUE(test.Step());
    EXPECT_TRUE(test.At(1, 0)->HasModifier() && !test.At(2, 0)->HasModifier());
    EXPECT_TRUE(test.Step());
    EXPECT_FALSE(test.Step());
    test.Hit({2, 0, 0});
    // The hit opens the last cell again. As with dough, one step of rest comes before it is
    // retaken.
    EXPECT_FALSE(test.Step());
    EXPECT_TRUE(test.Step());
}

// A board whose pieces can be covered with glaze, g, at depth 1. Walls stop the glaze, and it never covers a stone, #.
struct GlazeBoard : AreaBoard<SpreaderGoal> {
    // Two separate rules are set up here. The black list of createEffect names what cannot be
    // covered, while spreadBlockerExceptions names the blocks at the piece depth that let the
    // glaze through.
    GlazeBoard() {
        BlockDefinition &glaze = DefineBlock('g', "Glaze");
        glaze.defaultDepthId = &covers;
        auto &factory = Make<BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>>("Glazes");
        factory.prototype.block = Legend('g');
        settings.spreaderBlock = &glaze;
        settings.createEffect = &Make<SpawnBlockEffectDefinition>("Cover");
        settings.createEffect->factoryDefinition = &factory;
        settings.createEffect->blockerBlackList = {&DefineBlock('#', "Stone")};
        settings.blockerDepths = {&pieces};
        settings.spreadBlockerExceptions = &Make<BlockDefinitionList>("Exceptions");
        settings.spreadBlockerExceptions->blockDefinitions = {&piece, &line};
        settings.audioClipIndex = 3;
        AddGoal('g', 99);
    }

    int32_t GoalsLeft() const { return simulator->GetBlockGoalSet()->Goals()[0].count; }
    // Hits all other cells of the bottom row, with the first block as the instigator.
    void Shoot() {
        BreakContext context;
        context.instigator.Set(At(0, 0));
        context.skipInstigatorVariantCheck = true;
        // Left to right, since the glaze is carried onwards from the cells already passed.
        for (int x = 1; x < Board().Size().x; x++)
            Hit({x, 0, 0}, 1, context);
    }
    // Breaks one whole match with a single call, aimed at its first cell, so the list must not be
    // empty. The simulator is a parameter so that a clone can be used too.
    static void Match(Simulator &simulator, std::initializer_list<Vector3Int> cells) {
        BreakContext context;
        context.type = BreakContext::Type::Match;
        context.targetCubeKey = *cells.begin();
        context.matchPositions = {simulator.Board().Memory(), cells};
        simulator.TryBreakBlock(context, 0, simulator.CountingQueue());
    }

    BlockDefinition &line = DefineSpecial('-', "Line");
};

TEST(SpreaderGoalTest, AMatchThatTouchesTheCoverSpreadsItAndCounts) {
    GlazeBoard test;
    test.Start({"RRRGGG#"}, 1, {{"..g...."}});
    // The 99 given to AddGoal is replaced at the start by what can still be covered: 7 cells, less
    // the stone and the one already glazed, make 5.
    EXPECT_EQ(test.GoalsLeft(), 5);
    test.Match(*test.simulator, {{3, 0, 0}, {4, 0, 0}, {5, 0, 0}});
    // The first match lay beside the cover without containing it, so nothing spread. This one
    // contains cell 2, so cells 0 and 1 are covered and 5 goals become 3.
    test.Match(*test.simulator, {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}});
    EXPECT_EQ(test.Rows(1), "ggg....");
    EXPECT_EQ(test.GoalsLeft(), 3);
    EXPECT_EQ(test.Mover().NumSpreaderGoalsLeft(), 3);
}

TEST(SpreaderGoalTest, ALineCarriesItFromWhereItPasses) {
    const struct {
        std::string blocks, before, after;
        bool shootsThrough = true;
    } cases[] = {{"-RGBY", "g....", "ggggg"}, {"-RGBY", "..g..", "..ggg"},        {"-RWBY", "g....", "gg.gg"},
                 {"-RWBY", "..g..", "..g.."}, {"-RGBY", "..g..", "..g..", false}, {"-RGBY", "g....", "ggggg", false}};
    // A wall keeps its own cell free, but a line that already carries glaze takes it past:
    // "gg.gg". Glaze under a wall is not picked up. With noShootThrough a line picks up none on
    // its way, but still spreads what it started on.
    for (const auto &[blocks, before, after, shootsThrough] : cases) {
        GlazeBoard test;
        if (!shootsThrough)
            test.settings.noShootThrough = {&test.line};
        test.Start({blocks}, 1, {{before}});
        test.Shoot();
        EXPECT_EQ(test.Rows(1), after) << blocks << " " << before;
        // In these cases the last cell is covered whenever anything spreads, so it tells whether
        // the one sound is due.
        EXPECT_EQ(test.Written<PlayAudio>().size(), after.back() == 'g');
    }
}

TEST(SpreaderGoalTest, ACellThatRefusedItCarriesItForOneCascadeAlsoInAClone) {
    for (const bool isSameCascade : {true, false}) {
        GlazeBoard test;
        test.settings.createEffect->blockerBlackList = {&test.line};
        test.Start({"R-G"}, 1, {{"g.."}});
        const std::unique_ptr<Simulator> clone = test.simulator->Clone();
        test.Match(*clone, {{0, 0, 0}, {1, 0, 0}});
        if (!isSameCascade) {
            clone->ShouldIncrementCascades();
            clone->TryIncrementCascades(clone->CountingQueue());
        }
        // Cell 1 met the glaze in the first match but refused it. Within the same cascade it still
        // passes it on to cell 2; in the next one that is forgotten. The original simulator keeps
        // its one open goal, as the matches were made in the clone.
        test.Match(*clone, {{2, 0, 0}, {1, 0, 0}});
        EXPECT_EQ(test.RowsOf(clone->Board(), 1), isSameCascade ? "g.g" : "g..");
        EXPECT_EQ(test.GoalsLeft(), 1);
    }
}

TEST(SpreaderGoalTest, ABoosterCoversWhatNothingBlocks) {
    GlazeBoard test;
    test.Start({"R.WG"}, 1, {{"...."}});
    Mechanic::BoosterContext booster{.TargetCubeKeys = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}}};
    test.simulator->InvokeOnBoosterEvent(booster, test.simulator->CountingQueue());
    // An empty cell can be covered too. The wall cannot, and G was not among the targets.
    EXPECT_EQ(test.Rows(1), "gg..");
}

}
