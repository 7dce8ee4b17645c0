/*
 * Tests the two mechanics that prepare a board before the first move: one settles open colours so
 * that nothing matches yet and a move exists, the other turns blocks into walls on the sides of
 * tiles. FinalizeBoardTest puts placeholders into the legend, and Finalized starts a board and has
 * them replaced. HasMatch and HasMove then judge the result by the same shapes that the mechanic
 * was given. Rules that must hold whatever the random draw are checked with many seeds.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Mechanics/Turn/FinalizeBoard.h"
#include "MatchGame/Mechanics/Turn/FinalizeTiles.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using Key = Properties::Key;
using Cell = Vector2Int;

namespace {

// On these boards, a star stands for a piece of any colour, and a digit for a random colour that is the same for all
// cells with this digit.
struct FinalizeBoardTest : testing::Test {
    FinalizeBoardTest() {
        auto &mechanic = test.DefineMechanic<FinalizeBoard>("FinalizeBoard");
        settings = &mechanic.prototype;
        settings->matchShapes = &shapes;
        test.rules.finalizeMechanicDefinition = &mechanic;
        AddPlaceholder('*', "AnyVariant", Key::VariantAny);
        for (char digit : {'0', '1', '9'}) {
            // The id ties the cells of one digit together. It can be added here because
            // AddPlaceholder returns a reference to the legend entry itself.
            AddPlaceholder(digit, std::string("RandomVariant") + digit, Key::VariantRandom)
                .dataFields.push_back({BlockDataField::Key::RandomId, digit - '0'});
        }
    }
    BlockVariantData &AddPlaceholder(char letter, const std::string &name, Key key) {
        VariantDefinition &variant = test.Make<VariantDefinition>(name);
        variant.hasColor = true;
        variant.data.push_back({.hp = 1});
        test.SetProperty(variant, key, 1);
        BlockVariantData &data = test.AddToLegend(letter, test.piece, 0).variants[0];
        data.variantDefinition = &variant;
        // No colour is painted; the definition says how to find one.
        data.variantIndex = -1;
        return data;
    }
    std::string Finalized(std::vector<std::string> rows, int seed) {
        test.Start(std::move(rows), seed);
        test.simulator->Finalize();
        return test.Rows();
    }
    // Tries each block as the start of a match, and passes over empty cells.
    bool HasMatch() {
        MatchMaker matchMaker(0);
        for (const Cell &cell : GridCells(test.Board().GridSize())) {
            BlockModel *block = test.At(cell.x, cell.y);
            if (block && matchMaker.FindMatch(test.Board(), shapes, *block))
                return true;
        }
        return false;
    }
    bool HasMove() { return MatchMaker(0).HasValidMove(test.Board(), shapes, MatchCombos(nullptr), true); }

    TestBoard test;
    // Its initialiser uses test, so it has to be declared after it.
    MatchShapesDefinition &shapes = test.DefineShapes();
    FinalizeBoardSettings *settings;
};

TEST_F(FinalizeBoardTest, NothingMatchesAndThereIsAMove) {
    // The first failing seed ends the test and is printed, so that the same board can be made
    // again.
    for (int seed = 1; seed <= 1000; seed++) {
        const std::string rows = Finalized(std::vector<std::string>(9, std::string(9, '*')), seed);
        ASSERT_EQ(rows.find('*'), std::string::npos);
        ASSERT_FALSE(HasMatch()) << seed;
        ASSERT_TRUE(HasMove()) << seed;
    }
}

TEST_F(FinalizeBoardTest, PreparesAMoveWhereThereIsNone) {
    test.DefineBlock('W', "Wall");
    // Four in a row does not fit into the first board below, whose longest free run is three. The
    // move there has to come from another shape.
    shapes.shapes.push_back(TestBoard::ShapeOf({"xxxx"}));
    for (int seed = 1; seed <= 50; seed++) {
        // With random colours alone, hardly any of these boards would have a move.
        for (const std::vector<std::string> &board : {std::vector<std::string>{"W*W*", "***W"}, {"*WWW", "****"}}) {
            const std::string rows = Finalized(board, seed);
            EXPECT_TRUE(HasMove()) << rows;
            EXPECT_FALSE(HasMatch()) << rows;
            // A move must not be gained by clearing a wall, so the three walls have to remain.
            EXPECT_EQ(std::count(rows.begin(), rows.end(), 'W'), 3);
        }
    }
    // No two free cells touch, so there is nothing to swap. Finalize must still come to an end and
    // accept a board without a move.
    const std::string stuck = Finalized({"W*W", "*W*"}, 1);
    EXPECT_FALSE(HasMove()) << "No shape has room there: " << stuck;
}

TEST_F(FinalizeBoardTest, PaintedPiecesStay) {
    // The row RRR is a match, but painted pieces may not change. With its line break each row
    // takes five characters, so the digits 0 and 1 are at 10 to 13 and the last row begins at 15.
    const std::string rows = Finalized({"RRR*", "GGBB", "0011", "99**"}, 3);
    EXPECT_EQ(rows.substr(0, 3), "RRR");
    EXPECT_EQ(rows.substr(5, 4), "GGBB");
    EXPECT_EQ(rows[10], rows[11]);
    EXPECT_EQ(rows[12], rows[13]);
    EXPECT_NE(rows[10], rows[12]);
    EXPECT_EQ(rows[15], rows[10]) << "A number without a colour takes the first one";
}

TEST_F(FinalizeBoardTest, UniqueVariantsDiffer) {
    StoredBlock &both = test.AddToLegend('D', test.piece, 0);
    // The index in the legend is still 0 for both open variants. Used as it stands, it would make
    // them equal.
    both.variants[0].variantDefinition = test.Legend('*').variants[0].variantDefinition;
    both.variants.push_back(both.variants[0]);
    // This variant is painted and comes last, so the open ones before it have to leave 2 free.
    both.variants.push_back({.variantIndex = 2});
    test.SetProperty(test.piece, Key::UniqueVariants, 1);
    for (int seed = 1; seed <= 20; seed++) {
        Finalized({"D"}, seed);
        const auto &variants = test.At(0, 0)->variants;
        EXPECT_EQ((std::set{variants[0].index, variants[1].index, variants[2].index}.size()), 3u);
        EXPECT_EQ(variants[2].index, 2);
    }
}

TEST(FinalizeTilesTest, BlocksMakeWalls) {
    TestBoard test;
    BlockDefinition &fence = test.DefineBlock('F', "Fence");
    fence.variants[0]->displayType = DisplayType::Parallel;
    fence.variants[0]->data.assign(4, {.hp = 1});
    // Bits 0 and 2 come out as the north and east walls of the first tile.
    test.Legend('F').variants[0].displayFlag = 0b0101;
    BlockDefinition &hedge = test.DefineBlock('H', "Hedge");
    auto &mechanic = test.DefineMechanic<FinalizeTiles>("FinalizeTiles");
    // The null entry has to be passed over without harm to the others.
    mechanic.prototype.directionalBlockers = {&fence, nullptr};
    // Of these two, W closes the west side, while the diagonal NE closes none of the four sides.
    mechanic.prototype.blockers = {{&hedge, Directions::Key::W}, {&hedge, Directions::Key::NE}};
    test.rules.finalizeMechanicDefinition = &mechanic;
    test.Start({"FH"});
    // This is set after Start, which builds the tiles. The fence has no wall in the west, so the
    // mark must be gone at the end: the sides are set anew and not merely added to.
    test.Board().GetTileModel({0, 0}).SetBlockedByDirection(Directions::Key::W, true);
    test.simulator->Finalize();

    std::vector<std::string> walls;
    for (const TileModel &tile : test.Board().Tiles()) {
        std::string &sides = walls.emplace_back();
        for (Directions::Key side : {Directions::Key::N, Directions::Key::S, Directions::Key::E, Directions::Key::W})
            sides += tile.IsBlockedByDirection(side) ? '|' : '.';
    }
    EXPECT_THAT(walls, ElementsAre("|.|.", "...|")) << "North, south, east and west of each tile";
}

}
