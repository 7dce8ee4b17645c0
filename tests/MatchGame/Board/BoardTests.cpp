/*
 * Checks the board model: placing, swapping and sliding blocks, finding them by name or property,
 * looking up properties, and copying, storing and loading whole boards. Most tests draw a board as
 * rows of letters, with the top row first, and compare the rows after each change. Cells are given
 * as column and row with row 0 at the bottom, so the first letter of two rows is (0, 1). Several
 * tests go on from the state the lines before have left, so the order of their steps matters.
 */
#include "MatchGame/Board/GatheredProperties.h"
#include "MatchGame/TestBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using Key = Properties::Key;

namespace {

// Writes each block as its letter and cell, such as "R(0, 1)", so that an expectation shows the
// order of a list as well as its content.
std::vector<std::string> Letters(const TestBoard &test, const Blocks &blocks) {
    std::vector<std::string> letters;
    for (const BlockModel *block : blocks)
        letters.push_back(test.LetterOf(block) + CellText(block->GridKey()));
    return letters;
}

TEST(BoardTests, PlacingGivesKeysStampsTilesAndDisplaces) {
    TestBoard test;
    test.Start({"R..", "..."});
    BoardModel &board = test.Board();
    std::vector<int32_t> created;
    // The listener is added after Start, so it hears of blocks the test places and not of those
    // drawn in the rows.
    board.onCreateBlock.Add([&](BlockModel &block, bool) { created.push_back(block.key); });

    BlockModel &block = test.piece.CreateModel(1, board);
    EXPECT_EQ(block.key, 0);
    // With false the block gets its key and its cell but the board does not take it in. The red
    // piece from Start has key 1, so the next is 2; 0 means that there is none yet.
    board.SetBlockModel({2, 0, 0}, &block, false);
    EXPECT_EQ(block.key, 2);
    EXPECT_EQ(test.Rows(), "R..\n...") << "It has its place, but is not on the board";
    board.SetBlockModel({2, 0, 0}, &block);
    board.SetBlockModel({0, 1, 0}, &block);
    EXPECT_EQ(test.Rows(), "G..\n...") << "It left its old cell and took the place of the other block";
    // The block was placed three times but announced once, with the key it already had.
    EXPECT_THAT(created, ElementsAre(2));
    EXPECT_EQ(board.NextChangeIteration(), 3u);
    // The tile written last carries the same number as the board's counter.
    EXPECT_EQ(board.GetTileModel({0, 1}).changeIteration, 3u);
    EXPECT_THAT(Letters(test, board.GetBlocksWithName(test.piece.Id())), ElementsAre("G(0, 1)"));
    // A column outside the board is an error, not an empty cell.
    EXPECT_THROW(board.GetBlockModel({3, 0, 0}), OutOfRangeError);
}

TEST(BoardTests, LargeBlocksCoverCellsToTheEastAndSouth) {
    TestBoard test;
    BlockDefinition &crate = test.DefineBlock('C', "Crate");
    crate.variants[0]->gridSize = {2, 2};
    test.Start({"......", "......", "....R.", "......", "......", "......"});
    BoardModel &board = test.Board();
    // Creating from the board alone gives no variant, so it is added by hand. It brings the size
    // of two by two cells.
    BlockModel &large = crate.CreateModel(board);
    large.AddVariant(*crate.variants[0], {});
    // The crate stands at (3, 4) and also covers (4, 4), (3, 3) and (4, 3). The red piece was on
    // the last of these.
    board.SetBlockModel({3, 4, 0}, &large);

    // A covered cell normally answers with the block that covers it. With true it answers just for
    // a block that has its own place there.
    EXPECT_EQ(board.GetBlockModel({4, 3, 0}), &large);
    EXPECT_EQ(board.GetBlockModel({4, 3, 0}, true), nullptr);
    EXPECT_TRUE(board.GetBlocksWithName(test.piece.Id()).empty()) << "A covered block leaves the index of names too";
    EXPECT_FALSE(board.IsPossibleSwap({3, 4}, {4, 4}, 0, true, true)) << "Two cells of one block";

    board.SetBlockModel({4, 3, 0}, &test.piece.CreateModel(0, board));
    EXPECT_EQ(test.Rows(), "......\n......\n....R.\n......\n......\n......")
        << "Whatever lands on a covered cell ends the block";
    EXPECT_EQ(board.CountBlocksWithName(crate.Id()), 0);
}

TEST(BoardTests, QueriesScanByColumnsAndOnlyAdd) {
    TestBoard test;
    test.DefineBlock('C', "Crate", {{Key::BreakCadence, 2}});
    test.Start({"RC", "GR"});
    BoardModel &board = test.Board();
    // Just the bottom left cell, which holds the green piece, belongs to zone 3.
    board.GetTileModel({0, 0}).spawnZone = 3;
    const NameId red = test.At(1, 0)->variants[0].name;
    Blocks found;
    // All four queries add to the same list, and none clears it. Each scans column by column, so
    // (0, 1) comes before (1, 0).
    board.GetBlocksWithVariant(red, found);
    // Asks for red blocks by a property that was given to the crate alone, and so adds nothing.
    board.GetBlocksWithVariant(red, found, std::array{Key::BreakCadence});
    board.GetBlocksWithIntProperty(Key::BreakCadence, 2, found);
    board.GetBlocksOnSpawnZone(3, 0, found);
    EXPECT_THAT(Letters(test, found), ElementsAre("R(0, 1)", "R(1, 0)", "C(1, 1)", "G(0, 0)"));
}

TEST(BoardTests, NamesKeepTheOrderOfPlacing) {
    TestBoard test;
    test.Start({"RGB"});
    BoardModel &board = test.Board();
    EXPECT_THAT(Letters(test, board.GetBlocksWithName(test.piece.Id())), ElementsAre("R(0, 0)", "G(1, 0)", "B(2, 0)"));
    // A real swap places both blocks anew, which puts them behind the blue one in the list. The
    // second swap restores the board but not the old order of names.
    board.SwapBlocks(*test.At(0, 0), *test.At(1, 0), true);
    board.SwapBlocks(*test.At(0, 0), *test.At(1, 0), true);
    EXPECT_EQ(test.Rows(), "RGB");
    EXPECT_THAT(Letters(test, board.GetBlocksWithName(test.piece.Id())), ElementsAre("B(2, 0)", "R(0, 0)", "G(1, 0)"));
    // With false the cells change but the list of names is left alone: blue is still first, now
    // with its new cell.
    board.SwapBlocks(*test.At(0, 0), *test.At(2, 0), false);
    EXPECT_EQ(test.Rows(), "BGR");
    EXPECT_EQ(Letters(test, board.GetBlocksWithName(test.piece.Id())).front(), "B(0, 0)") << "Only tried out";
}

TEST(BoardTests, SwapRules) {
    TestBoard test;
    BlockDefinition &wall = test.DefineBlock('W', "Wall");
    test.SetProperty(wall, Key::IsBlockedButInteractable, 1);
    // The top right cell is a hole in the board, which is not the same as a cell without a block.
    test.TileLegend('x').isEmpty = true;
    test.SetTiles({"...x"});
    test.Start({"RGW.", "B..."});
    BoardModel &board = test.Board();

    struct Case {
        Vector2Int first, second;
        bool withBlock, withEmptyCells;
    };
    // In order: neighbours, a diagonal, two cells apart, a wall, a block beside an empty cell, two
    // empty cells, a wall beside a hole, and a cell below the board. Empty cells make a difference
    // in the fifth case alone, and at least one of the two cells has to hold a block.
    const Case cases[] = {
        {{0, 1}, {1, 1}, true, true},   {{0, 1}, {1, 0}, false, false},  {{0, 1}, {2, 1}, false, false},
        {{1, 1}, {2, 1}, false, false}, {{1, 1}, {1, 0}, false, true},   {{1, 0}, {2, 0}, false, false},
        {{2, 1}, {3, 1}, false, false}, {{0, 0}, {0, -1}, false, false},
    };
    for (const Case &swap : cases) {
        SCOPED_TRACE(CellText(swap.first) + CellText(swap.second));
        EXPECT_EQ(board.IsPossibleSwap(swap.first, swap.second, 0, true, false), swap.withBlock);
        EXPECT_EQ(board.IsPossibleSwap(swap.first, swap.second, 0, true, true), swap.withEmptyCells);
    }

    TileModel &tile = board.GetTileModel({0, 1});
    tile.SetBlockedByDirection(Directions::Key::E, true);
    // A diagonal has no bit of its own, so the flag still shows just the east side.
    tile.SetBlockedByDirection(Directions::Key::NE, true);
    EXPECT_EQ(tile.blockedByDirectionFlag, 8);
    // A side blocked on one tile stops swaps across it from both cells, while the swap with the
    // cell below still works.
    EXPECT_FALSE(board.IsPossibleSwap({0, 1}, {1, 1}, 0, true, false));
    EXPECT_FALSE(board.IsPossibleSwap({1, 1}, {0, 1}, 0, true, false));
    EXPECT_TRUE(board.IsPossibleSwap({0, 1}, {0, 0}, 0, true, false));
    // Forcing the tile lifts its blocked side.
    tile.forceMeetSwapRequirements = true;
    EXPECT_TRUE(board.IsPossibleSwap({1, 1}, {0, 1}, 0, true, false));
    // The single cells: the wall is refused, an empty cell is accepted because the last argument
    // allows it, and the hole is refused even so.
    EXPECT_FALSE(board.MeetsSwapRequirements({2, 1}, 0, true, true));
    EXPECT_TRUE(board.MeetsSwapRequirements({2, 0}, 0, true, true));
    EXPECT_FALSE(board.MeetsSwapRequirements({3, 1}, 0, true, true));
}

TEST(BoardTests, SlidingCrossesHoles) {
    TestBoard test;
    test.TileLegend('x').isEmpty = true;
    // The rows run from the top, so the two holes are at rows 4 and 3 of the board.
    test.SetTiles({".", ".", ".", ".", "x", "x", ".", ".", "."});
    test.Start(std::vector<std::string>(9, "R"));
    // The direction counts, not its length: (0, 5) goes up cell by cell. Without a limit, which is
    // what 0 means, the slide crosses the holes and ends at the top row, 8.
    EXPECT_EQ(test.Board().GetDestinationPos({0, 0, 0}, {0, 5}, 0), Vector3Int(0, 8, 0));
    // Three steps would end in the hole at row 3, so the block stays on the last real cell before
    // it, row 2.
    EXPECT_EQ(test.Board().GetDestinationPos({0, 0, 0}, {0, 5}, 3), Vector3Int(0, 2, 0));
    // Without a direction the block stays where it is, whatever the limit.
    EXPECT_EQ(test.Board().GetDestinationPos({0, 0, 0}, {0, 0}, 3), Vector3Int(0, 0, 0));
}

TEST(BoardTests, KindsBringTheirOwnProperties) {
    TestBoard test;
    BlockDefinition &crate = test.DefineBlock('C', "Crate");
    const auto definition = CreateAsset<GatheredPropertiesDefinition>();
    // The default holds for kinds that have no value of their own. A kind may also bring a key
    // that is not in this list, as the crate does with its score.
    definition->properties = {{.key = Key::Movable, .defaultValue = 1}};
    definition->kinds = {{.block = &crate, .values = {{Key::Movable, 0}, {Key::BreakScore, 20}}}};
    const auto properties = CreateProperties(*CopyOf(*definition));
    EXPECT_EQ(properties->GetIntFromBlockName(test.piece.Id(), Key::Movable), 1);
    EXPECT_EQ(properties->GetIntFromBlockName(crate.Id(), Key::Movable), 0);
    EXPECT_EQ(properties->GetIntFromBlockName(crate.Id(), Key::BreakScore), 20);
}

TEST(BoardTests, PropertiesComeFromTheStrongestLiveLayer) {
    TestBoard test;
    ModifierDefinition &lock = test.DefineModifier("Lock");
    test.SetProperty(lock, Key::Movable, 0);
    test.SetProperty(lock, Key::HasModifier, 1);
    test.SetProperty(*test.piece.variants[1], Key::BreakScore, 50);
    // Gives the red piece three possible sources for a property: its lock, its variant and its
    // kind. The green one has no lock, but its variant has a score.
    test.Legend('R').modifiers.push_back({.modifierDefinition = &lock});
    BoardDepthId &depth = test.DefineDepth(0);
    test.Start({"RG"});
    BoardModel &board = test.Board();
    BlockModel &red = *test.At(0, 0);
    BlockModel &green = *test.At(1, 0);

    // The lock answers first and forbids moving. It says nothing about matching, so that answer
    // comes from the layers below.
    EXPECT_FALSE(board.GetBool(red, Key::Movable));
    EXPECT_TRUE(board.GetBool(red, Key::Matchable));
    // The variant's 50 goes before the 10 of the kind. A lookup by the name of the kind knows
    // nothing of variants and gives 10.
    EXPECT_EQ(board.GetInt(green, Key::BreakScore), 50);
    EXPECT_EQ(board.GetProperties().GetIntFromBlockName(test.piece.Id(), Key::BreakScore), 10);
    EXPECT_EQ(board.GetInt(green, Key::Immortal), 0) << "The board has no such rule";

    BreakContext hit;
    EXPECT_TRUE(red.Break(hit, board.GetProperties(), false));
    EXPECT_TRUE(board.GetBool(red, Key::Movable)) << "The lock is gone";

    board.AddProperty(test.piece.Id(), Key::Movable, 7);
    EXPECT_EQ(board.GetInt(red, Key::Movable), 1) << "Known values stay until they are looked up again";
    // Blocks remember the values they have looked up, so a property changed on the board needs
    // this call before the block sees it.
    red.ResetCachedProperties();
    EXPECT_EQ(board.GetInt(red, Key::Movable), 7);

    TileModel &tile = board.GetTileModel({0, 0});
    // Values on the tile go before the 7 of the block, and no reset is needed for them. With two
    // values for one key the block reads the first, 5, while the tile lookup with true gives 3.
    tile.AddTileProperties(std::vector<TilePropertyValue>{{Key::Movable, 5, &depth}, {Key::Movable, 3, &depth}}, 1);
    EXPECT_EQ(board.GetInt(red, Key::Movable), 5);
    EXPECT_EQ(board.GetIntFromTileModel({0, 0, 0}, Key::Movable, true), 3);
    // The values were given for depth 0, so depth 1 has none and reads as 0.
    EXPECT_EQ(board.GetIntFromTileModel({0, 0, 1}, Key::Movable), 0);
    // The number is the one given to AddTileProperties, so both values go together.
    tile.RemoveTileProperties(1);
    EXPECT_FALSE(board.TileModelContains({0, 0, 0}, Key::Movable));
}

TEST(BoardTests, ReplacedKindsOfBlocks) {
    TestBoard test;
    BlockDefinition &a = test.DefineBlock('1', "A");
    BlockDefinition &b = test.DefineBlock('2', "B");
    BlockDefinition &c = test.DefineBlock('3', "C");
    test.Start({"R"});
    BoardModel &board = test.Board();
    board.AddBlockDefinitionRemapping(b, c);
    // A kind can have several replacements at a time. The one by C is added after the one by B and
    // is the one that counts.
    board.AddBlockDefinitionRemapping(a, b);
    board.AddBlockDefinitionRemapping(a, c);
    board.AddBlockDefinitionRemapping(c, a);
    EXPECT_EQ(board.GetBlockDefinitionRemapping(a), &c);
    EXPECT_EQ(board.GetBlockDefinitionRemapping(c), nullptr) << "It would have closed a circle";
    // Creating a block from A already uses the replacement, so the block bears the name of C.
    EXPECT_EQ(a.CreateModel(0, board).name, c.Id());
    // Once both replacements by C are gone, the earlier one of A by B shows again.
    board.RemoveBlockDefinitionRemapping(a, c);
    board.RemoveBlockDefinitionRemapping(b, c);
    EXPECT_EQ(board.GetBlockDefinitionRemapping(a), &b);
}

TEST(BoardTests, ClonesAreEqualAndIndependent) {
    TestBoard test;
    // A block over two cells, one with a data field and another block inside, and a spawner: each
    // is something that a copy could miss or share by mistake.
    test.DefineBlock('C', "Crate").variants[0]->gridSize = {2, 1};
    test.Legend('R').dataFields.push_back({BlockDataField::Key::Distance, 4});
    test.Legend('R').containedBlocks.push_back(TestBoard::DataOf(test.piece, 2));
    test.SpawnColors();
    test.Start({"RC..", "GBYP"}, 7);
    BoardModel &board = test.Board();
    board.ColorFactory();

    BoardModel clone;
    clone.CopyFrom(board);
    EXPECT_TRUE(clone.Equals(board));
    // The board's generator is copied before drawing, so the comparison does not move it on.
    // CopyFrom takes the generator over as it stands, unlike Clone in the next test.
    EXPECT_EQ(clone.random.NextWord(), RandomGenerator(board.random).NextWord());
    const BlockModel &red = *clone.GetBlockModel({0, 1, 0});
    // Ids can be carried from board to board, but pointers cannot: the clone has a block of its
    // own.
    EXPECT_EQ(clone.Find(test.At(0, 1)->Id()), &red) << "An id names the same block there";
    EXPECT_EQ(test.LetterOf(&red.GetContainedBlocks()[0]), 'B');
    // Both cells of the crate must lead to one and the same copy.
    EXPECT_EQ(clone.GetBlockModel({2, 1, 0}), clone.GetBlockModel({1, 1, 0}));

    // Changes the clone in two ways, by removing a block and by adding a field to one that stays.
    // Neither may show on the original.
    clone.SetBlockModel({0, 1, 0}, nullptr);
    clone.GetBlockModel({0, 0, 0})->AddDataField(BlockDataField::Key::Delay, 3);
    EXPECT_FALSE(clone.Equals(board));
    EXPECT_EQ(test.Rows(), "RCC.\nGBYP");
    EXPECT_FALSE(test.At(0, 0)->HasDataField(BlockDataField::Key::Delay));
    // Copying over a board that has been changed must leave nothing of the changes.
    clone.CopyFrom(board);
    EXPECT_TRUE(clone.Equals(board));
}

TEST(BoardTests, AClonesChancesBeginAnew) {
    TestBoard test;
    test.Start({"RG"}, 7);
    BoardModel &board = test.Board();
    // Moves the board's generator on, so that a clone which merely copied its state would be
    // noticed.
    board.random.NextInt(0, 100);
    EXPECT_EQ(board.Clone()->random.State(), RandomGenerator(7).State());
    const std::unique_ptr<BoardModel> clone = board.Clone(8);
    // Another seed may be given. The clone still equals the board, so Equals does not compare the
    // generators.
    EXPECT_EQ(clone->random.State(), RandomGenerator(8).State());
    EXPECT_TRUE(clone->Equals(board));
    // The red piece takes the place of the green one, which is gone afterwards.
    clone->MoveOverwriteBlock(*clone->GetBlockModel({0, 0, 0}), *clone->GetBlockModel({1, 0, 0}), true);
    EXPECT_EQ(test.RowsOf(*clone), ".R");
    EXPECT_EQ(test.Rows(), "RG");
}

TEST(BoardTests, StoresAndLoadsStartPositions) {
    TestBoard test;
    ModifierDefinition &lock = test.DefineModifier("Lock", 2);
    test.Legend('R').modifiers.push_back({.modifierDefinition = &lock, .hp = 2});
    test.SpawnColors();
    test.Start({"RG.", "R.B"});
    const StoredBoard stored = test.Board().Store();
    // Storing may choose its own letters, so the test relies just on the point for an empty cell
    // and on equal blocks sharing a letter.
    EXPECT_EQ(stored.layers[0][0].substr(2), ".");
    EXPECT_EQ(stored.layers[0][0][0], stored.layers[0][1][0]) << "Equal blocks have the same letter";

    const BoardModel again(stored, test.rules, test.level.colorFactory, nullptr, 1);
    EXPECT_EQ(test.RowsOf(again), "RG.\nR.B");
    // The lock comes back with both hit points, and the tile at the top with its spawner.
    EXPECT_EQ(again.GetBlockModel({0, 0, 0})->GetModifierHP(), 2);
    EXPECT_TRUE(again.GetTileModel({1, 1}).spawnerFactory);

    // The sign in the middle belongs to no block, so loading fails instead of leaving the cell
    // empty.
    test.level.boardModel.layers[0][0] = "R!G";
    EXPECT_THROW(test.level.CreateBoardModel(1), FormatError);
    test.level.boardModel = StoredBoard::Empty({257, 1, 1});
    EXPECT_THROW(test.level.CreateBoardModel(1), FormatError);
    // Each side of 256 is accepted, where 257 was not, but 65536 cells together are too many. This
    // is a different error.
    test.level.boardModel = StoredBoard::Empty({256, 256, 1});
    EXPECT_THROW(test.level.CreateBoardModel(1), OverflowError);
}

TEST(StoredBoardTest, WhatIsDrawnOnALevelTakesItsLetters) {
    const auto crate = [](int32_t hp) {
        StoredBlock block;
        block.variants.push_back({.hp = hp});
        return block;
    };
    const StoredBlock one = crate(1), two = crate(2), three = crate(3), four = crate(4);
    StoredBoard legends, board;
    // Two legends are used: a shared one passed to each call and the board's own. They must not
    // give one letter to different blocks.
    legends.blocks = {{"1", one}, {"2", two}, {"A", four}};
    board.blocks = {{"B", three}};
    board.layers = {{}, {".*", "2."}};
    // The three rows of tiles give the height, so row 2 is the first text. The block layers may be
    // shorter or have no rows at all.
    board.tileRows = {"..", "..", "_."};

    // The shared legend already has this block as 1, so the letter is used and nothing is added to
    // the board. Doing it twice changes nothing more.
    board.SetBlock({0, 1, 1}, &one, &legends);
    board.SetBlock({0, 1, 1}, &one, &legends);
    // This block is in the board's own legend, so its B is written in the first row.
    board.SetBlock({1, 2, 1}, &three, &legends);
    // Clearing a cell in a layer without rows leaves the layer without rows.
    board.SetBlock({1, 0, 0}, nullptr, &legends);
    EXPECT_EQ(board.layers, (std::vector<std::vector<std::string>>{{}, {".B", "1."}}));
    // Adds a new row at the bottom. Its block gets the letter C, which neither legend uses yet.
    const StoredBlock five = crate(5);
    board.SetBlock({0, 0, 1}, &five, &legends);
    EXPECT_EQ(board.layers[1], (std::vector<std::string>{".B", "1.", "C."}));
    // The board holds B and C. The block with the letter 1 stayed in the shared legend.
    EXPECT_EQ(board.blocks.size(), 2);
}

}
