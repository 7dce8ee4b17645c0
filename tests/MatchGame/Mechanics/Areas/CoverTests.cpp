/*
 * Checks mechanics that react to what covers a cell or lies in it: they stamp properties on tiles,
 * refill a container, tell tiles of their neighbours or replace kinds of blocks. Each test starts
 * a tiny board and then alternates between Hit, a turn of its own in which blocks break, and Step,
 * which runs the mechanic and returns whether it did something. Many checks look at the board
 * between the two, because it matters which of them brings about a change. Commands are read from
 * the queue that was last shown.
 */
#include "MatchGame/Mechanics/Areas/BlockRemapping.h"
#include "MatchGame/Mechanics/Areas/DisplayCase.h"
#include "MatchGame/Mechanics/Areas/ObjectBlockers.h"
#include "MatchGame/Mechanics/Areas/TemporaryTileProperties.h"
#include "MatchGame/Mechanics/Areas/TileMap.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/ConfiguredBoards.h"
#include "MatchGame/Mechanics/Areas/AreaBoard.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"

using namespace MatchGame;

namespace {

// The board as rows, with an x for each tile that has properties.
std::string StampsOf(const BoardModel &board) {
    // Builds the rows from the top down, as Start takes them, so that a result can be held against
    // the board it came from. The line break goes between rows and not after the last.
    std::string rows;
    for (int y = board.Size().y - 1; y >= 0; y--) {
        for (int x = 0; x < board.Size().x; x++)
            rows += board.GetTileModel({x, y}).properties.empty() ? '.' : 'x';
        rows += y > 0 ? "\n" : "";
    }
    return rows;
}

// A box, X, covers four cells and has two layers; a lid, l, covers one.
struct ObjectBoard : AreaBoard<ObjectBlockers> {
    // The box and the lid are declared further down but already exist when this body runs. Both
    // stamp the same property, and for the pieces' depth alone.
    ObjectBoard() {
        box.variants[0]->gridSize = {2, 2};
        settings.depthId = &pieces;
        for (BlockDefinition *kind : {&box, &lid})
            settings.objectBlockers.push_back(
                {.block = kind, .tileProperties = {{Key::IdleAnimsDisabled, 1, &pieces}}});
    }
    // The upper row comes first, so the lid lies at (2, 1) and the cell below it stays bare.
    // Finalize puts down the first stamps, which a test expects before its first hit.
    void Begin() {
        Start({"RGB", "BRG"}, 1, {{"X.l", "..."}});
        Finalize();
    }
    BlockDefinition &box = DefineBlock('X', "Box", {}, 2);
    BlockDefinition &lid = DefineBlock('l', "Lid");
};

TEST(ObjectBlockersTest, ASmallObjectUncoversAtOnceAndALargeOneAtTheNextStep) {
    ObjectBoard test;
    test.Begin();
    // Hits the box through one of its other cells. It loses one of two layers and keeps all four
    // stamps, so Step has nothing to do.
    test.Hit({1, 0, 1});
    EXPECT_FALSE(test.Step());
    EXPECT_EQ(StampsOf(test.Board()), "xxx\nxx.");
    test.Hit({2, 1, 1});
    // The lid's stamp is gone before Step runs. For the box, further down, the four stamps outlast
    // the hit and go in Step.
    EXPECT_EQ(StampsOf(test.Board()), "xx.\nxx.");
    EXPECT_TRUE(test.Step());

    test.Hit({0, 1, 1});
    // No object is left, but its tile properties must still be removed.
    test.Board().OnDirtyBoard();
    EXPECT_EQ(StampsOf(test.Board()), "xx.\nxx.");
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(StampsOf(test.Board()), "...\n...");
    // One command for each of the four cells that the box had covered.
    EXPECT_EQ(test.Written<AnimatorControl>().size(), 4u);
    EXPECT_FALSE(test.Step());
}

TEST(ObjectBlockersTest, NewObjectsAreStampedUnlessTheConfigurationSwitchesTheirKindOff) {
    for (const bool isOff : {false, true}) {
        ConfiguredBoards boards;
        // Has to be set before the board is made. The override holds whether the kind is on, hence
        // the negation.
        boards.configuration->objectBlockerOverrides = {{NameId("Lid"), !isOff}};
        ObjectBoard test;
        test.Begin();
        // Placing the lid is enough to stamp its cell, without a Step. When lids are off the first
        // lid has no stamp either, while the box keeps its four.
        test.Board().SetBlockModel({2, 0, 1}, &test.lid.CreateModel(0, test.Board()));
        EXPECT_EQ(StampsOf(test.Board()), isOff ? "xx.\nxx." : "xxx\nxxx");
    }
}

TEST(DisplayCaseTest, RefillsAndWearsOut) {
    // `course` tells the display case's content and hit points after each break of the content: "Y1 .0 " is yellow and
    // 1, then empty and 0.
    const struct {
        bool whenContentBroken, onFinalBreak, isActive;
        std::string course;
    } cases[] = {{true, false, true, "Y1 .0 "},
                 {true, true, true, "Y1 Y0 "},
                 {false, false, true, "Y1 .1 "},
                 {false, true, true, "Y1 Y0 "},
                 {true, true, false, ".2 .2 "}};
    // With breakWhenBlockInsideBroken the case wears with each broken content: 2 to 1 with a
    // refill, then 1 to 0. Without it the case wears when it refills. The refill that would be its
    // last is left out unless spawnOnFinalBreak is set, so it stays empty at 1.
    for (const auto &[whenContentBroken, onFinalBreak, isActive, course] : cases) {
        AreaBoard<DisplayCase> test;
        test.settings.displayCases = {&test.DefineBlock('c', "Case", {{Properties::Key::Breakable, 1}}, 2)};
        test.settings.damage = 1;
        test.settings.breakWhenBlockInsideBroken = whenContentBroken;
        test.settings.spawnOnFinalBreak = onFinalBreak;
        auto &yellow = test.Make<BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>>("Yellow");
        yellow.prototype.block = test.Legend('Y');
        // The case names its factory by index. The null in front makes sure that 1 picks the
        // second entry.
        test.Configure<FactoriesConfigDefinition>().factories = {nullptr, &yellow};
        test.Legend('c').dataFields = {{BlockDataField::Key::FactoryId, 1}, {BlockDataField::Key::Active, isActive}};
        test.Start({"W"}, 1, {{"c"}});
        test.Hit({0, 0, 0});
        EXPECT_FALSE(test.Step()) << "Its content has only lost a layer";
        std::string seen;
        for (int i = 0; i < 2; i++) {
            // Two points of damage break what is inside at once. The refill happens in Step, so
            // the content is read after it.
            test.Hit({0, 0, 0}, 2);
            test.Step();
            // A case that is gone has no block to ask and is written as 0.
            seen += test.Rows() + std::to_string(test.At(0, 0, 1) ? test.At(0, 0, 1)->GetHp(true) : 0) + " ";
        }
        EXPECT_EQ(seen, course);
        EXPECT_FALSE(test.Step());
    }
}

TEST(TemporaryTilePropertiesTest, StampsFollowTheirBlock) {
    AreaBoard<TemporaryTileProperties> test;
    test.settings.tileModifiers = {{&test.wall, {{Properties::Key::IsBlocked, 1, &test.covers}}}};
    test.Start({"WR."});
    test.Finalize();
    EXPECT_EQ(StampsOf(test.Board()), "x..");
    test.Board().SwapBlocks(*test.At(0, 0), *test.At(1, 0), true);
    // The wall has moved to x = 1. After this event the stamp is gone from its old cell and not
    // yet set at the new one.
    test.simulator->InvokeOnPopulateEvent(test.simulator->CountingQueue());
    EXPECT_EQ(StampsOf(test.Board()), "...");
    EXPECT_FALSE(test.Step());
    test.Board().SetBlockModel({2, 0, 0}, &test.wall.CreateModel(0, test.Board()));
    // By now the wall at x = 1 has its stamp again, beside the new one at x = 2.
    EXPECT_EQ(StampsOf(test.Board()), ".xx");
    test.Board().SwapBlocks(*test.At(0, 0), *test.At(1, 0), true);
    test.Hit({2, 0, 0});
    // The swap has taken the first wall back to x = 0 and its stamp with it. The hit at x = 2 has
    // removed the other.
    EXPECT_EQ(StampsOf(test.Board()), "x..");
}

TEST(TileMapTest, TellsBlocksOfTheirNeighboursInOrder) {
    AreaBoard<TileMap> test;
    test.settings.tileBlock = &test.DefineBlock('t', "Tile");
    test.Start({"tR", "tt"});
    // Lists the commands that tell tiles of their neighbours, such as "10/0": the flags of the neighbours, and the
    // command's order number.
    const auto updates = [&] {
        std::string text;
        for (const UpdateTileMapView *update : test.Written<UpdateTileMapView>())
            text += std::to_string(update->neighbors) + "/" + std::to_string(update->order) + " ";
        return text;
    };
    // Setting shown to the queue that is about to be filled lets Written read from it.
    test.Mover().FinalizeVisual(*(test.shown = &test.simulator->RecordingQueue()));
    // Each neighbour adds one flag: 1 upper left, 2 above, 8 right, 16 lower right, 32 below, 128
    // left. The tile at (0, 0) has one above and one to the right, 2 + 8 = 10. The one above it
    // gets 16 + 32 = 48, and the one to its right 1 + 128 = 129.
    EXPECT_EQ(updates(), "10/0 48/0 129/0 ");
    test.Hit({0, 0, 0});
    // The two tiles left touch only diagonally, so one keeps 16 and the other 1. Their order
    // numbers rise, which lets a view tell a newer update from an older one.
    EXPECT_EQ(updates(), "16/1 1/1 ");
    EXPECT_FALSE(test.Step());

    test.Board().SetBlockModel({1, 1, 0}, &test.settings.tileBlock->CreateModel(0, test.Board()));
    test.simulator->InvokeOnCreatedBlockEvent(*test.At(1, 1), 0, *(test.shown = &test.simulator->RecordingQueue()));
    // The new tile counts from 0 and has neighbours below and to the left, 32 + 128 = 160. The old
    // ones go on to 2.
    EXPECT_EQ(updates(), "160/0 3/2 24/2 ");
    test.settings.enableApply = true;
    // With enableApply a step sends all tiles again. The flags stay the same and each order number
    // still rises by one.
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(updates(), "24/3 3/3 160/1 ");
}

TEST(BlockRemappingTest, ReplacesKindsOnTheBoardAndInContainers) {
    AreaBoard<BlockRemapping> test;
    BlockDefinition &first = test.DefineSpecial('1', "First"), &second = test.DefineSpecial('2', "Second");
    // The first group turns pieces into walls. The second is a chain from piece to first to
    // second, and its empty last entry must be skipped.
    test.settings.remapData = {{{{&test.piece, &test.wall}}}, {{{&test.piece, &first}, {&first, &second}, {}}}};
    test.AddInput<BlockRemappingInput>({test.rules.mechanics[0].Get()});
    test.Legend('W').containedBlocks = test.Legend('G').containedBlocks = {test.Legend('B')};
    test.Start({"G1W"});
    // The input has to be used up by one step even if the group doesn't exist, or it would be
    // applied again in the next.
    const auto apply = [&](int32_t group) {
        test.simulator->InjectInput<BlockRemappingInput>("Test", group);
        EXPECT_FALSE(test.Step());
        EXPECT_FALSE(test.simulator->GetInput<BlockRemappingInput>()->HasValue());
        return test.Rows();
    };
    // Groups count from 1: 0 stands for none, and 3 is past the two that are defined. Both leave
    // the board as it is.
    EXPECT_EQ(apply(0), "G1W");
    EXPECT_EQ(apply(3), "G1W");
    EXPECT_EQ(apply(2), "22W");
    // G goes through both links of the chain and the special block through one, 2 + 1 = 3.
    EXPECT_EQ(test.Written<MorphBlock>().size(), 3u);
    // The kind changes but the variant stays: G keeps its 1, and the B inside the containers keeps
    // its 2. The wall itself isn't in the group, yet its content is replaced.
    EXPECT_EQ(test.At(0, 0)->VariantIndex(), 1);
    for (const int x : {0, 2}) {
        EXPECT_EQ(test.At(x, 0)->GetContainedBlocks()[0].name, second.Id());
        EXPECT_EQ(test.At(x, 0)->GetContainedBlocks()[0].VariantIndex(), 2);
    }
    // Asks for pieces to become walls after they were already mapped to the second special block.
    // New pieces must still follow the earlier mapping.
    apply(1);
    EXPECT_EQ(test.piece.CreateModel(0, test.Board()).name, second.Id()) << "The first replacement stays";
}

}
