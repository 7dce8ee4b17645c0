/*
 * Plays small boards on which blocks hold or emit other blocks, and compares the board, written as
 * rows of letters, with what a turn should leave. A test changes settings and legend first; then
 * Start builds the board, Hit deals damage, and Step lets the mechanic under test act on it.
 * Commands are read back from the queue of the latest call. Two tests need another main mechanic
 * and build their own board; the rest share Oven.
 */
#include "MatchGame/Mechanics/Spawners/BlockSpawner.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/PreviewCommands.h"
#include "MatchGame/ConfiguredBoards.h"
#include "MatchGame/Mechanics/Spawners/BlockSelfSpawner.h"
#include "MatchGame/Mechanics/Spawners/PreviewGenerator.h"
#include "MatchGame/Mechanics/Spawners/SpawnerBoard.h"

#include <gmock/gmock.h>

using namespace MatchGame;
using testing::ElementsAre;

namespace {

// The spawner, S, has two layers, and puts two cookies, c, on cells with matchable blocks.
struct Oven : SpawnerBoard<BlockSpawner> {
    // The body can use oven and cookie although they are declared below it, since member
    // initialisers run first. They must exist by then, because SetFactory looks up the letter c in
    // the legend.
    Oven() {
        SetFactory("c");
        settings.blockSpawner = &oven;
        settings.damage = 1;
        settings.numSpawns = 2;
        settings.delayPerSpawn = 100;
        settings.spawnerBreakAction = &breakAction;
        settings.targetProperties = {{Key::Matchable, 1}};
        // A lower-case s is an oven with one layer left, so a single hit breaks it, while S needs
        // two.
        AddToLegend('s', oven, 0);
    }
    // Gives the tiles marked 1 and the spawner the same zone number, which links the two. It edits
    // the legend and the tiles, so it must come before Start, which builds the board from them.
    void Zone(std::vector<std::string> rows, char spawner = 's') {
        TileLegend('1').spawnZone = 1;
        SetTiles(std::move(rows));
        Legend(spawner).dataFields = {{Field::SpawnZone, 1}};
    }
    // Keeps the order in which the flights were written, so a test sees both the gap between
    // cookies and where the count begins again.
    std::vector<uint32_t> FlightDelays() const {
        std::vector<uint32_t> delays;
        for (const MoveBlock *flight : Written<MoveBlock>())
            delays.push_back(flight->delay);
        return delays;
    }

    BlockDefinition &oven = DefineBlock('S', "Oven", {{Key::Breakable, 1}}, 2);
    BlockDefinition &cookie = DefineBlock('c', "Cookie", {{Key::Breakable, 1}}, 1);
};

TEST(BlockSpawner, SurvivesItsLastHitThenBreaksAndEmits) {
    Oven test;
    test.AddGoal('S', 1);
    test.Start({"RSWG"});
    test.Hit(1, 0);
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(test.Rows(), "RSWG");
    EXPECT_EQ(test.At(1, 0)->GetHp(true), 1);

    // The second of these hits finds the oven protected and must not add to the two cookies. The
    // oven keeps its cell until Step, which removes it and lands the cookies on R and G; the wall
    // is not matchable and is left alone.
    test.Hit(1, 0);
    test.Hit(1, 0);
    EXPECT_EQ(test.Rows(), "RSWG");
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(test.Rows(), "c.Wc");
    EXPECT_EQ(test.GoalLeft(), 0);
    EXPECT_THAT(test.FlightDelays(), ElementsAre(0, 100));
    EXPECT_FALSE(test.Step());
}

// The spawner is in cell 0, and the end row shows which candidates were chosen. The cases put the
// expected cell against rivals: with G as a goal and the zone over cell 2, sGRG ends as .GcG, so
// the zone outranks both goals. In the first case, two cookies have one target, and the spare one
// is dropped.
TEST(BlockSpawner, ChoosesWhereItsBlocksLand) {
    struct Case {
        const char *what;
        std::function<void(Oven &)> setUp;
        std::string start;
        std::string end;
    };
    // With a single cookie the end row shows the first choice alone; a second cookie would take
    // the runner-up too.
    const auto one = [](Oven &test) { test.settings.numSpawns = 1; };
    const Case cases[] = {
        {"no more than there are targets", [](Oven &) {}, "sRW", ".cW"},
        {"goals first", [&](Oven &test) { one(test), test.AddGoal('G', 5); }, "sRRGRR", ".RRcRR"},
        {"the zone before goals", [&](Oven &test) { one(test), test.AddGoal('G', 5), test.Zone({"..1."}); }, "sGRG",
         ".GcG"},
        {"priority before goals",
         [&](Oven &test) {
             one(test), test.AddGoal('G', 5);
             // A listed block becomes a target although it is not matchable, and its priority puts
             // the wall ahead of both G goals.
             test.settings.targetData = {{.block = &test.wall, .priority = 1}};
         },
         "sGWG", ".GcG"},
        {"a rule that wants a zone",
         [](Oven &test) { test.settings.targetData = {{.block = &test.wall, .requiresSpawnZone = true}}; }, "sWR",
         ".Wc"},
        {"the fallback order passes over goals",
         [&](Oven &test) {
             one(test), test.AddGoal('G', 5);
             // The pieces share one priority here, so the sorting decides, and it passes over the
             // G cells on both sides of R.
             test.settings.useFallbackSorting = true;
             test.settings.targetData = {{.block = &test.piece, .priority = 1}};
         },
         "sGGRG", ".GGcG"},
        {"empty tiles of the zone",
         [&](Oven &test) { one(test), test.Zone({"..1."}), test.settings.targetEmptyZoneTiles = true; }, "sR..",
         ".Rc."},
        {"the own cell first", [](Oven &test) { test.settings.targetBrokenSpawner = true; }, "sR", "cc"},
        {"the own cell last",
         [](Oven &test) {
             // The factory makes Y, then B. W is the goal and gets Y, and the own cell gets B. The
             // own cell thus takes the last block emitted, not the last place among the targets,
             // and R stays although it is matchable.
             test.settings.spawnData = {{0, 2, &test.DefineFactory("YB")}};
             test.settings.targetBrokenSpawner = test.settings.targetBrokenSpawnerLast = true;
             test.settings.targetData = {{.block = &test.wall}};
             test.AddGoal('W', 1);
         },
         "sWR", "BYR"},
        {"the own cell is given up where a rule refuses it",
         [](Oven &test) {
             test.settings.targetBrokenSpawner = true;
             // The rule covers the oven's own cell, but there is no zone, so the cell is refused.
             // Both cookies then go to R and G instead of one being lost.
             test.settings.targetData = {{.block = &test.oven, .stackOnly = true, .requiresSpawnZone = true}};
         },
         "sRG", ".cc"},
        {"the colour of the target",
         [](Oven &test) {
             test.settings.spawnData = {{0, 2, &test.DefineFactory("Y")}};
             // The Y blocks take on red and green as they land, so the row looks as if the pieces
             // had stayed.
             test.settings.matchTargetVariant = true;
         },
         "sRG", ".RG"},
        {"free tiles of the zone, then any",
         [](Oven &test) { test.Zone({"1.11."}), test.settings.useTileTargeting = true, test.settings.numSpawns = 3; },
         "sR.R.", "cRcRc"},
    };
    // In the last case, cells 0 and 2 are the free tiles of the zone once the oven is gone, and
    // cell 3 holds an R. The third cookie therefore goes outside the zone, to cell 4.
    for (const Case &each : cases) {
        // The choice must follow from the rules and not from a lucky draw, so several seeds have
        // to give the same row.
        for (int seed = 1; seed <= 4; seed++) {
            Oven test;
            each.setUp(test);
            test.Start({each.start}, seed);
            test.Hit(0, 0);
            test.Step();
            EXPECT_EQ(test.Rows(), each.end) << each.what;
        }
    }
}

TEST(BlockSpawner, StacksOnItsOwnKindAndPassesOverOthers) {
    Oven test;
    test.AddToLegend('w', test.wall, 0);
    test.settings.spawnData = {{0, 2, &test.DefineFactory("w")}};
    // R has the higher priority but is of another kind than the emitted wall, so stackOnly rules
    // it out. One of the two blocks finds a place, on w, whose single layer becomes two.
    test.settings.targetData = {{.block = &test.wall, .stackOnly = true},
                                {.block = &test.piece, .priority = 1, .stackOnly = true}};
    test.Start({"sRw"});
    test.Hit(0, 0);
    test.Step();
    EXPECT_EQ(test.Rows(), ".RW");
    EXPECT_EQ(test.At(2, 0)->GetHp(true), 2);
    EXPECT_EQ(test.Written<DiscardBlockView>().size(), 1);
}

TEST(BlockSpawner, ALargeBlockNeedsASquareOfFreeTiles) {
    Oven test;
    test.cookie.variants[0]->gridSize = {2, 2};
    test.settings.useTileTargeting = true;
    // Rows are given from the top, so the oven is at y 2. The last two cells of the upper two rows
    // are the one free square of two by two, so the second cookie finds no room.
    test.Start({"sR..", "RR..", ".R.R"});
    test.Hit(0, 2);
    test.Step();
    EXPECT_EQ(test.Rows(), ".Rcc\nRRcc\n.R.R");
}

TEST(BlockSpawner, DelaysRunOnUnlessEachSpawnerIsABatch) {
    for (bool isBatched : {false, true}) {
        const ConfiguredBoards boards;
        // Without batches the delay counts on across both ovens, up to 300; with them, the second
        // oven starts at 0 again.
        boards.configuration->gameplay.enableInnerMatchListCommandBatch = isBatched;
        Oven test;
        test.Start({"ssRRRR"});
        test.Hit(0, 0);
        test.Hit(1, 0);
        test.Step();
        EXPECT_EQ(test.Rows(), "..cccc");
        EXPECT_EQ(test.FlightDelays(),
                  (isBatched ? std::vector{0u, 100u, 0u, 100u} : std::vector{0u, 100u, 200u, 300u}));
    }
}

TEST(BlockSpawner, AHitOnItsModifierIsNoneOfItsBusiness) {
    Oven test;
    // The ice takes the hit in place of the oven, which then has nothing to emit.
    test.Legend('s').modifiers.push_back({.modifierDefinition = &test.DefineModifier("Ice")});
    test.Start({"sR"});
    test.Hit(0, 0);
    EXPECT_FALSE(test.Step());
    EXPECT_FALSE(test.At(0, 0)->HasModifier());
}

TEST(PreviewGenerator, TheSpawnerEmitsWhatItHasShownAndGetsAnother) {
    Oven test;
    // The constructor has already configured a factory of cookies. It is cleared away so that the
    // sequence Y, B, P takes its place.
    test.level.definitions.clear();
    test.SetFactory("YBP");
    test.settings.generatePreview = test.settings.spawnEveryHit = true;
    test.settings.numSpawns = 1;
    test.AddMechanic<PreviewGenerator>("Previews").blocksWithPreviews = {&test.oven};
    test.Start({"SR"});
    const auto preview = [&] {
        test.simulator->Resolve("Test", test.shown = &test.simulator->RecordingQueue());
        return test.LetterOf(&test.At(0, 0)->GetContainedBlocks()[0]);
    };
    EXPECT_EQ(preview(), 'Y');
    EXPECT_EQ(test.Written<UpdatePreviews>().size(), 1);
    // A preview that has not been used stays; a new draw would have given B here.
    EXPECT_EQ(preview(), 'Y');
    test.Hit(0, 0);
    // Within one Resolve, the spawner emits the Y that was shown, and the generator then draws B
    // for the oven, which has a layer left.
    EXPECT_EQ(preview(), 'B');
    EXPECT_EQ(test.Rows(), "SY");
}

TEST(PreviewGenerator, SettlesOpenColoursAndDropsDisabledKinds) {
    SpawnerBoard<PreviewGenerator> test;
    BlockDefinition &jar = test.DefineSpecial('j', "Jar", {{TestBoard::Key::UniqueVariants, 1}});
    auto &any = test.Make<VariantDefinition>("Any");
    test.SetProperty(any, TestBoard::Key::VariantAny, 1);
    // Existing variants are kept by resize, and open ones fill up to five. This has to precede
    // SetFactory, which copies the jar from the legend.
    test.Legend('j').variants.resize(5, {.variantDefinition = &any});
    test.SetFactory("jR");
    test.settings.blocksWithPreviews = {&test.wall};
    test.Start({"W"});
    EXPECT_FALSE(test.Step());
    std::vector<int32_t> colors;
    for (const Variant &variant : test.At(0, 0)->GetContainedBlocks()[0].variants)
        colors.push_back(variant.index);
    EXPECT_THAT(colors, testing::UnorderedElementsAre(0, 1, 2, 3, 4));

    test.Board().spawningState.AddDisabledBlock(jar.Id());
    // The jar on show is no longer allowed, so it is thrown out and the next block of the factory,
    // R, is drawn.
    test.Step();
    ASSERT_EQ(test.At(0, 0)->GetContainedBlocks().size(), 1);
    EXPECT_EQ(test.LetterOf(&test.At(0, 0)->GetContainedBlocks()[0]), 'R');
}

TEST(BlockSelfSpawner, LosesOneLayerForEachHitAndLeavesABlock) {
    for (bool isBatched : {false, true}) {
        const ConfiguredBoards boards;
        boards.configuration->gameplay.enableInnerMatchListCommandBatch = isBatched;
        SpawnerBoard<BlockSelfSpawner> test;
        test.settings.blockDefinition = &test.wall;
        test.settings.spawnerBreakAction = &test.breakAction;
        test.SetFactory("Y");
        test.Start({"WW"});
        // A wall lasts three turns. Damage of 5 still costs one layer, and a second hit in the
        // same turn is refused, so both walls become Y together.
        for (const char *rows : {"WW", "WW", "YY"}) {
            BreakContext hard;
            hard.damage = 5;
            test.Hit(0, 0, hard);
            test.Hit(1, 0);
            EXPECT_FALSE(test.Hit(1, 0));
            EXPECT_EQ(test.Rows(), "WW");
            EXPECT_TRUE(test.Step());
            EXPECT_EQ(test.Rows(), rows);
            EXPECT_EQ(test.Written<BreakBlock>().size(), 2);
        }
        EXPECT_FALSE(test.Step());
    }
}

}
