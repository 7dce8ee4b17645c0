/*
 * Checks that edits through BoardModelEditor change what they should and leave the rest of a
 * stored board as it was. A test opens a level, which builds a board model from the stored state
 * and puts an editor on that model. It then places, removes or resizes, and compares the model or
 * the result of Store with the level's own data or with rows written out here. Each Open replaces
 * the board and the editor, so block pointers from an earlier board must not be used after it,
 * while edits between two calls of Open add up.
 */
#include "Game/BoardPieces.h"
#include "LevelEditor/Board/BoardModelEditor.h"

#include "Game/LevelNumbers.h"
#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/FrozenLevels.h"
#include "MatchGame/Levels/BaseBoardServices.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

using MatchGame::StoredBoard;
using testing::ElementsAre;
using Error = PexlarError::ErrorType;

// Boards of the game's own levels.
struct EveryBoardTest : testing::Test {
    EveryBoardTest() { config->Initialize(); }

    // Keeps the level as well as its board, because tests compare the edited board with the
    // level's stored one.
    void Open(const std::string &name) {
        level = ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/" + name);
        Open(*level->boardStateDefinition);
    }
    // The model has to be made before the editor that is constructed on it. The member level stays
    // as it is, so after opening a state of its own a test can't take level for the source of the
    // board.
    void Open(const MatchGame::BoardStateDefinition &state) {
        board = BoardDrawing(state).CreateBoardModel(7);
        editor.emplace(*board, state, *config);
    }
    // Fills in what placing a block needs. A caller that wants to remove something must also set
    // cellTypeRemoval and the layer.
    GridCellInfo Brush(const std::string &block, int32_t hp, const Vector2Int &gridKey) {
        GridCellInfo cell;
        cell.cellTypePlacement = GridCellInfo::ECellType::Block;
        cell.gridPos = gridKey;
        cell.selectedBlockData->blockDefinition = Tarrowby::BlockNamed(block);
        // Palettes write a variant in this way.
        cell.selectedBlockData->variants = {{.displayFlag = 1, .hp = hp}};
        return cell;
    }
    // Compares the stored text, not its meaning: two boards with the same blocks but other
    // letters, or with an extra empty row, count as different.
    static bool IsSame(const StoredBoard &a, const StoredBoard &b) {
        return a.blocks == b.blocks && a.layers == b.layers && a.tiles == b.tiles && a.tileRows == b.tileRows;
    }

    const MatchGame::BaseBoardServices services;
    const Ref<PexlarConfigBoardInspector> config =
        ContentLoader::Current().Load<PexlarConfigBoardInspector>("pexlar/board/Editor");
    Ref<Tarrowby::LevelDefinition> level;
    std::unique_ptr<MatchGame::BoardModel> board;
    // Declared last and therefore destroyed first, while the board, level and configuration that
    // it was given still exist.
    std::optional<BoardModelEditor> editor;
};
// Bases are constructed in this order, so FrozenLevels is set up before EveryBoardTest loads its
// configuration.
struct BoardModelEditorTest : FrozenLevels, EveryBoardTest {};

}

// Each level is first stored without an edit. Where cell (2, 2) holds a simple block, that block
// is then replaced by a crate, the crate is removed and the block is put back, after which the
// stored board must match again, letters and rows included.
TEST_F(EveryBoardTest, EveryLevelIsWrittenAsItWasAlsoAfterAnEditThatWasTakenBack) {
    for (const int number : LevelNumbers()) {
        SCOPED_TRACE(number);
        const std::string digits = std::to_string(number);
        // Level names have three digits: 7 becomes "007" and 57 becomes "057". The subtraction is
        // unsigned, so the numbers must stay below 1000.
        Open(std::string(3 - digits.size(), '0') + digits);
        const StoredBoard &stored = level->boardStateDefinition->boardModel;
        EXPECT_TRUE(IsSame(editor->Store(), stored));

        const Vector2Int cell(2, 2);
        const MatchGame::BlockModel *const before = board->GetBlockModel(cell, 1);
        // The swap works with one cell, so the block must cover one cell and have its own key
        // there. Levels with no block or a larger one at this place get just the first comparison.
        const bool isPlain = before && before->GridSize() == Vector2Int::One && before->cubeKey.XY() == cell;
        if (!isPlain)
            continue;
        // The crate's data is a placeholder that the next statement overwrites with the data of
        // the block that stands there. This must happen before the crate is placed, as long as the
        // pointer to the old block is valid.
        GridCellInfo back = Brush("Crate", 3, cell);
        *back.selectedBlockData = board->Store(*before);
        GridCellInfo crate = Brush("Crate", 3, cell);
        ASSERT_TRUE(editor->PlaceBoardElement(crate).NoError());
        // Proves that the crate did change the stored board; otherwise the last comparison would
        // pass even if placing did nothing.
        EXPECT_FALSE(IsSame(editor->Store(), stored));
        editor->RemoveBoardElement([&] {
            GridCellInfo removal = crate;
            removal.cellTypeRemoval = GridCellInfo::ECellType::Block;
            removal.layerType = 1;
            return removal;
        }());
        ASSERT_TRUE(editor->PlaceBoardElement(back).NoError());
        EXPECT_TRUE(IsSame(editor->Store(), stored));
    }
}

TEST_F(BoardModelEditorTest, ANewLayerHasTheRowsThatItNeedsAndTheLettersOfTheLegend) {
    Open("057");
    ASSERT_TRUE(editor->PlaceBoardElement(Brush("Sugar", 2, {2, 5})).NoError());
    StoredBoard expected = level->boardStateDefinition->boardModel;
    // Rows are written from the top, so these are y = 7, 6 and 5. The block at (2, 5) is the third
    // letter of the third row, and the empty rows below it are left out.
    expected.layers[0] = {"........", "........", "..X....."};
    EXPECT_TRUE(IsSame(editor->Store(), expected));
}

TEST_F(BoardModelEditorTest, ResizingKeepsWhatStillFits) {
    const auto state = CreateAsset<MatchGame::BoardStateDefinition>();
    Open("057");
    state->boardDefinition = level->boardStateDefinition->boardDefinition;
    state->colorFactory = level->boardStateDefinition->colorFactory;
    state->definitions = {ContentLoader::Current().Load<DataAsset>("board/Legend")};
    state->boardModel = StoredBoard::Empty({8, 8, 7});
    // Begins with the same three boxes at each call. With doShift, columns and rows come and go at
    // the left and bottom, and the blocks move along; without it, they come and go at the right
    // and top, and the blocks keep their cells.
    const auto resize = [&](const Vector2Int &delta, bool doShift) {
        Open(*state);
        for (const Vector2Int &corner : {Vector2Int(0, 5), {1, 3}, {6, 3}})
            EXPECT_TRUE(editor->PlaceBoardElement(Brush("CakeBox", 3, corner)).NoError());
        EXPECT_TRUE(editor->Resize(delta, doShift, config->minBoardSize, config->maxBoardSize).NoError());
        std::vector<Vector2Int> corners;
        board->ForEachBlock([&](const MatchGame::BlockModel &block) { corners.push_back(block.GridKey()); });
        return corners;
    };
    // The box at (0, 5) loses its left column and goes, while the others move one to the left: (1,
    // 3) to (0, 3) and (6, 3) to (5, 3).
    EXPECT_THAT(resize({-1, 0}, true), ElementsAre(Vector2Int(0, 3), Vector2Int(5, 3)));
    // Now column 7 goes, and with it the box at (6, 3), which covers columns 6 and 7.
    EXPECT_THAT(resize({-1, 0}, false), ElementsAre(Vector2Int(0, 5), Vector2Int(1, 3)));
    EXPECT_THAT(resize({0, 1}, true), ElementsAre(Vector2Int(0, 6), Vector2Int(1, 4), Vector2Int(6, 4)));
    EXPECT_EQ(board->GridSize(), Vector2Int(8, 9));
    // Goes on with the board of 8 by 9 that the last resize left, so one more row would make 10
    // and four columns fewer would leave 4. Both must be refused.
    const auto tryTo = [&](const Vector2Int &delta) {
        return editor->Resize(delta, false, config->minBoardSize, config->maxBoardSize).errorType;
    };
    EXPECT_EQ(tryTo({0, 0}), Error::NoDelta);
    EXPECT_EQ(tryTo({0, 1}), Error::GridSizeOutOfRange);
    EXPECT_EQ(tryTo({-4, 0}), Error::GridSizeOutOfRange);
}

// A file may leave out the last rows of its board. Resizing must not add them, as long as something else tells the
// board's height.
TEST_F(BoardModelEditorTest, ResizingWritesNoMoreRowsThanAreNeeded) {
    Open("023");
    const std::vector<std::string> rows = level->boardStateDefinition->boardModel.tileRows;
    ASSERT_LT(std::ssize(rows), board->GridSize().y);
    const auto shrink = [&](bool doShift) {
        ASSERT_TRUE(editor->Resize(Vector2Int(0, -1), doShift, config->minBoardSize, config->maxBoardSize).NoError());
    };
    // Takes away the lowest row. The stored rows are counted from the top, so they stay the same.
    shrink(true);
    EXPECT_EQ(editor->Store().tileRows, rows);
    // Takes away the top row this time, so the rows that are written have to change.
    shrink(false);
    EXPECT_THAT(editor->Store().tileRows, ElementsAre("__d___d__", "vv.vvv.vv"));
    EXPECT_EQ(editor->Store().Size().XY(), Vector2Int(9, 7));

    // Without blocks, the stored board must still tell its full size.
    for (const Vector2Int &cell : MatchGame::GridCells(board->GridSize()))
        editor->ClearAllBlocks(cell.x, cell.y);
    EXPECT_EQ(editor->Store().Size().XY(), Vector2Int(9, 7));
}

TEST_F(BoardModelEditorTest, WhateverComesAndGoesAtTheEdgeTheBoardIsFedFromThere) {
    // Works on the board as the last call left it. A test that needs the original board must open
    // the level again.
    const auto resize = [&](const Vector2Int &delta, bool doShift) {
        EXPECT_TRUE(editor->Resize(delta, doShift, config->minBoardSize, config->maxBoardSize).NoError());
        return editor->Store().tileRows;
    };
    Open("012");
    const std::vector<std::string> rows = level->boardStateDefinition->boardModel.tileRows;
    // The new top row takes over the feeding, so the text from the top down stays the same. The
    // next call takes that row away again.
    EXPECT_EQ(resize({0, 1}, false), rows);
    EXPECT_EQ(resize({0, -1}, false), rows);
    // The spawners N and J feed this board from below. They move up when its lowest row is removed.
    Open("073");
    EXPECT_EQ(resize({0, -1}, true).back(), "NNJNJNN");
    EXPECT_EQ(resize({0, 1}, false).front(), "__UUU__");
    // Pieces enter a new column from the same side as the column beside it: here from above at the left, and from below
    // at the right.
    Open("024");
    // The top row was "vvvvnnnn". A column at the left copies the v beside it, and below, a column
    // at the right copies the n.
    EXPECT_EQ(resize({1, 0}, true).front(), "vvvvvnnnn");
    Open("024");
    EXPECT_EQ(resize({1, 1}, false).front(), "vvvvnnnnn");
    EXPECT_EQ(editor->Store().tileRows.back(), "....uuuuu");
    EXPECT_EQ(resize({0, -1}, true).back(), "....uuuuu");
    // A new column gets pieces from above even if the corner beside it is cut off.
    Open("057");
    EXPECT_EQ(resize({1, 0}, true).front(), "v__vvvv__");
    // A row that is fed from its left.
    Open("026");
    EXPECT_EQ(resize({1, 0}, true).front(), "s>>>>>>.");
}

TEST_F(BoardModelEditorTest, LayersComeAndGoWithWhatStandsOnThem) {
    Open("057");
    const Vector2Int cell(2, 5);
    ASSERT_TRUE(editor->PlaceBoardElement(Brush("Crate", 2, cell)).NoError());
    // The third component of the delta changes the number of layers.
    const auto resize = [&](int32_t layers) {
        return editor->Resize(Vector3Int(0, 0, layers), false, config->minBoardSize, config->maxBoardSize).NoError();
    };
    ASSERT_TRUE(resize(1));
    EXPECT_EQ(board->Size().z, 8);
    const MatchGame::BlockModel *const crate = board->GetBlockModel(cell, 1);
    ASSERT_TRUE(crate);
    EXPECT_EQ(crate->name.Text(), "Crate");
    // Eight layers less seven leave layer 0 alone, so the crate on layer 1 must go with its layer
    // and not slide down.
    ASSERT_TRUE(resize(-7));
    EXPECT_EQ(board->Size().z, 1);
    EXPECT_FALSE(board->GetBlockModel(cell, 0));
}

TEST_F(BoardModelEditorTest, RefusesWhatHasNoPlace) {
    Open("057");
    // The corner is on the board, but the box is two columns wide and would reach column 8, while
    // the last one is 7. The crate in the next line has its only cell outside, which gives another
    // error.
    EXPECT_EQ(editor->PlaceBoardElement(Brush("CakeBox", 3, {7, 4})).errorType, Error::GridSizeOutOfRange);
    EXPECT_EQ(editor->PlaceBoardElement(Brush("Crate", 1, {8, 4})).errorType, Error::NoTileExists);
    GridCellInfo removal = Brush("Crate", 1, {0, 7});
    removal.cellTypeRemoval = GridCellInfo::ECellType::Tile;
    EXPECT_EQ(editor->RemoveBoardElement(removal).errorType, Error::NoTileExists);
    removal.gridPos = {3, 3};
    removal.layerType = 1;
    EXPECT_EQ(editor->RemoveBoardElement(removal).errorType, Error::NoObjectExists);
    // A refused edit must leave no trace.
    EXPECT_TRUE(IsSame(editor->Store(), level->boardStateDefinition->boardModel));
}

TEST_F(EveryBoardTest, LevelsKeepToTheListOfWhatCannotShareACell) {
    const Blocklist::Names &forbidden = config->blockList.blacklist;
    // With an empty list the loops below would find nothing to check, and the test would pass
    // without a reason.
    ASSERT_FALSE(forbidden.empty());
    for (const int number : LevelNumbers()) {
        const std::string digits = std::to_string(number);
        Open(std::string(3 - digits.size(), '0') + digits);
        for (const Vector2Int &cell : MatchGame::GridCells(board->GridSize())) {
            // Gathers the names from all layers of one cell, with those of modifiers, since the
            // list forbids sharing a cell and not just a layer.
            std::set<std::string, std::less<>> present;
            for (int32_t layer = 0; layer < board->Size().z; layer++) {
                const MatchGame::BlockModel *const block = board->TryGetBlockModel(Vector3Int(cell, layer));
                if (!block)
                    continue;
                present.emplace(block->name.Text());
                for (const MatchGame::ModifierVariant &modifier : block->modifiers)
                    present.emplace(modifier.name.Text());
            }
            // Each name takes its turn as the key, so a pair is found even if the list has it
            // under one of its two names.
            for (const std::string &name : present) {
                const auto others = forbidden.find(name);
                // A name without an entry gives an empty vector. Both branches yield a temporary,
                // which the loop keeps alive until it ends.
                for (const std::string &other : others == forbidden.end() ? std::vector<std::string>() : others->second)
                    EXPECT_FALSE(present.contains(other)) << number << ": " << name << " and " << other;
            }
        }
    }
}

TEST_F(BoardModelEditorTest, AnyColourIsFoundByItsNumber) {
    constexpr int32_t anyColour = 6;
    for (const char *const name : {"Piece", "Bee", "Climber", "LineHorizontal", "LineVertical", "Bomb"}) {
        const auto block = Tarrowby::BlockNamed(name);
        // Finds the variant by number and then checks its name and index, so that the number and
        // the name can't drift apart for any of these blocks.
        const MatchGame::VariantDefinition *const variant = block->TryGetVariant(anyColour);
        ASSERT_TRUE(variant) << name;
        EXPECT_EQ(variant->Name(), MatchGame::VariantDefinition::ANY_VARIANT);
        EXPECT_EQ(variant->index, anyColour);
    }
}

TEST_F(BoardModelEditorTest, TilesGetBackToWhereTheyBelong) {
    Open("057");
    EXPECT_FALSE(editor->SyncTileGridOrderWithData());
    MatchGame::TileModel &hole = board->GetTileModel({0, 7}), &tile = board->GetTileModel({4, 4});
    ASSERT_TRUE(hole.isEmpty && !tile.isEmpty);
    // Swaps the keys but not the places in storage. The two references stay bound to their places,
    // which now hold tiles with the wrong keys.
    std::swap(hole.gridKey, tile.gridKey);
    EXPECT_TRUE(editor->SyncTileGridOrderWithData());
    EXPECT_EQ(hole.gridKey, Vector2Int(0, 7));
    // The key decides where a tile belongs: the filled tile had got the key (0, 7), so it now lies
    // in the place that held the hole.
    EXPECT_TRUE(!hole.isEmpty && tile.isEmpty);
    EXPECT_FALSE(editor->SyncTileGridOrderWithData());
}

}
