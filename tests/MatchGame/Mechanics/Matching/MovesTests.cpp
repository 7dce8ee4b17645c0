/*
 * Checks the search for legal moves against a slow solver and against small boards with known
 * answers. The solver works on grids of letters, and on random boards its list must equal that of
 * MatchMaker, order included, while HasValidMove must agree on whether the list is empty. The
 * hand-made boards cover the order of the list, moves that need no match, and taps. In the letter
 * grids the first string is the top row, whereas y counts up from the bottom.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Mechanics/Matching/MovesHelper.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using testing::IsEmpty;
using Key = Properties::Key;
using Move = MatchMaker::Move;

namespace {

// A plain implementation of the rules, to compare results with: it makes every swap, and tries every shape on every
// cell.
class PlainRules {
public:
    // The rows are a copy because trial swaps write to them. The shapes are kept by reference and
    // must outlive this object.
    PlainRules(std::vector<std::string> rows, const MatchShapesDefinition &shapes, bool allowSwapWithNoBlock)
        : rows(std::move(rows)), shapes(shapes), allowSwapWithNoBlock(allowSwapWithNoBlock) {}

    // Lists each valid pair of cells once, column by column and upwards within a column. The test
    // compares whole vectors, so the order of the cells and of the four sides is part of the
    // result.
    std::vector<Move> Moves() {
        std::vector<Move> moves;
        for (int x = 0; x < int(rows[0].size()); x++) {
            for (int y = 0; y < int(rows.size()); y++) {
                const Vector2Int cell(x, y);
                // A gap never starts a move. A swap with a gap is listed from the block's side.
                if (At(cell) == '.')
                    continue;
                for (const Vector2Int &side : {Vector2Int::Up, Vector2Int::Right, Vector2Int::Left, Vector2Int::Down}) {
                    const bool isOthers = side == Vector2Int::Left || side == Vector2Int::Down;
                    // Two neighbouring blocks at x 0 and 1 are listed as a move to the right from
                    // 0, so the move to the left from 1 is dropped. If x 0 is a gap, it was
                    // skipped as a start, and the move to the left is kept.
                    if (!(isOthers && At(cell + side) != '.') && IsValid(cell, cell + side))
                        moves.push_back({cell, cell + side});
                }
            }
        }
        return moves;
    }

private:
    // W is a wall, and M is red and green at once. Cells outside the board are walls.
    static std::string ColorsOf(char letter) {
        return letter == 'M' ? "RG" : letter == 'W' || letter == '.' ? "" : std::string(1, letter);
    }
    char &At(const Vector2Int &cell) {
        static char outside;
        // Callers get a reference they could write through, so the shared letter is set to a wall
        // again on each call.
        outside = 'W';
        // With 3 rows, y 0 reads rows[2] and y 2 reads rows[0].
        return IsInside(cell, Vector2Int(rows[0].size(), rows.size())) ? rows[rows.size() - 1 - cell.y][cell.x]
                                                                       : outside;
    }
    bool IsValid(const Vector2Int &a, const Vector2Int &b) {
        // Walls are ruled out before the swap, which also keeps cells outside the board from being
        // swapped.
        if (At(a) == 'W' || At(b) == 'W' || (!allowSwapWithNoBlock && (At(a) == '.' || At(b) == '.')))
            return false;
        std::swap(At(a), At(b));
        // Either of the two blocks may complete a shape in its new place, so both ends are tried.
        // The second swap then restores the grid for the next trial.
        const bool matches = Matches(a) || Matches(b);
        std::swap(At(a), At(b));
        return matches;
    }
    // Gathers the connected group around the start cell and tries to fit each shape from each cell
    // of it, as the start may be any part of the shape. A wall or gap gives an empty group and so
    // no match.
    bool Matches(const Vector2Int &start) {
        std::set<std::pair<int, int>> group;
        if (!ColorsOf(At(start)).empty())
            Collect(start, group);
        for (const Shape &shape : shapes.shapes) {
            for (const auto &[x, y] : group) {
                if (shape.shapeModel.Fits({x, y},
                                          [&](const Vector2Int &cell) { return group.contains({cell.x, cell.y}); }))
                    return true;
            }
        }
        return false;
    }
    // Flood fill that ends because a cell already in the group is not entered again. Only direct
    // neighbours need a common colour, so in "RMG" the M joins red and green into one group of
    // three.
    void Collect(const Vector2Int &cell, std::set<std::pair<int, int>> &group) {
        if (!group.insert({cell.x, cell.y}).second)
            return;
        for (const Vector2Int &side : BoardModel::neighborOffsets) {
            if (ColorsOf(At(cell)).find_first_of(ColorsOf(At(cell + side))) != std::string::npos)
                Collect(cell + side, group);
        }
    }

    std::vector<std::string> rows;
    const MatchShapesDefinition &shapes;
    bool allowSwapWithNoBlock;
};

TEST(MovesTest, FindsWhatThePlainRulesFind) {
    const Shape across = TestBoard::ShapeOf({"xxx"});
    const Shape upright = TestBoard::ShapeOf({"x", "x", "x"});
    const std::vector<std::vector<Shape>> shapeSets{
        {TestBoard::ShapeOf({"xxxx"}), across, upright},
        {across, upright, TestBoard::ShapeOf({"xx", "xx"})},
        {TestBoard::ShapeOf({"x..", "x..", "xxx"}), TestBoard::ShapeOf({"x.x"}), TestBoard::ShapeOf({"xxxxx"})}};
    // A letter that is listed more often has more blocks. Some boards have few moves, others are full of matches.
    const std::vector<std::string> letterSets{"RGBYPO", "RGBYRGBYRGBYW.", "RGBYP.", "RGB", "RGBYRGBYM", "RRRGGGB..."};
    RandomGenerator random(7);
    // The same object is used for boards of all sizes.
    MatchMaker matchMaker(0);
    int found = 0;
    int stuck = 0;
    // The letters repeat every 6 rounds and the shapes every 3, while swaps with gaps change every
    // 6. That makes 12 combinations, each used in 6 rounds of 25 boards.
    for (size_t round = 0; round < 72; round++) {
        const std::string &letters = letterSets[round % letterSets.size()];
        const bool allowSwapWithNoBlock = round / 6 % 2 == 0;
        const Vector2Int size(random.NextInt(1, 13), random.NextInt(1, 13));
        TestBoard test;
        test.DefineBlock('W', "Wall");
        test.AddToLegend('M', test.piece, 0).variants.push_back({.variantIndex = 1});
        test.SetVariable(Variables::Key::AllowSwapWithNoBlock, allowSwapWithNoBlock);
        const MatchShapesDefinition &shapes = test.DefineShapes(shapeSets[round % shapeSets.size()]);
        // Starts with gaps only, to fix the size. The blocks are then placed directly, in step
        // with the letters in rows.
        test.Start(std::vector<std::string>(size.y, std::string(size.x, '.')));
        for (int board = 0; board < 25; board++) {
            std::vector<std::string> rows(size.y, std::string(size.x, '.'));
            for (const Vector2Int &cell : GridCells(size)) {
                const char letter = letters[random.NextInt(0, letters.size())];
                rows[size.y - 1 - cell.y][cell.x] = letter;
                const StoredBlock *stored = letter == '.' ? nullptr : &test.Legend(letter);
                test.Board().SetBlockModel(cell, stored ? &stored->blockDefinition->CreateModel(*stored, test.Board())
                                                        : nullptr);
            }
            test.Board().FreeBlocks();
            const std::vector<Move> expected = PlainRules(rows, shapes, allowSwapWithNoBlock).Moves();
            std::vector<Move> moves;
            matchMaker.FindMoves(test.Board(), shapes, MatchCombos(nullptr), moves);
            ASSERT_EQ(moves, expected) << Join("\n", rows);
            ASSERT_EQ(matchMaker.HasValidMove(test.Board(), shapes, MatchCombos(nullptr), true), !expected.empty());
            found += int(moves.size());
            stuck += moves.empty();
        }
    }
    // Guards against a sample that proves little: both boards with moves and boards without any
    // must have come up often enough.
    EXPECT_GT(found, 5000);
    EXPECT_GT(stuck, 50);
}

// Swapping G and R at the left end of the middle row gives "RRR" there, and swapping G with the R
// to its right gives a column of G. Up comes before right for the same cell. The search must also
// leave the board as it was.
TEST(MovesTest, ListsMovesColumnByColumn) {
    TestBoard test;
    auto &definition = test.Make<AvailableBoardMovesHelperDefinition>("Moves");
    definition.settings.matchShapes = &test.DefineShapes();
    test.Start({"RGBR", "GRRB", "BGYG"});
    const std::string before = test.Rows();
    EXPECT_THAT(definition.Create()->FindBlocks(test.Board()),
                ElementsAre(Move{{{0, 1}, {0, 2}}}, Move{{{0, 1}, {1, 1}}}, Move{{{3, 1}, {3, 2}}}));
    EXPECT_EQ(test.Rows(), before);
}

// A tap is written as a move from a cell to itself and comes after the swaps of that cell. The
// lock takes away the swaps as well as the tap, and two bombs count only when they are neighbours.
TEST(MovesTest, SpecialsMoveWithoutAMatch) {
    TestBoard test;
    BlockDefinition &single = test.DefineSpecial('S', "Single", {{Key::BreakableSingle, 1}, {Key::BreakableTap, 1}});
    BlockDefinition &bomb = test.DefineSpecial('X', "Bomb", {{Key::Comboable, 1}});
    test.DefineModifier("Lock");
    test.AddToLegend('L', single, 0).modifiers.push_back({.modifierDefinition = test.rules.modifierDefinitions[0]});
    auto &combos = test.Make<MatchCombosDefinition>("Combos");
    combos.combos.push_back({.block0 = &bomb, .block1 = &bomb});
    auto &shapes = test.DefineShapes();
    MatchMaker matchMaker(0);
    const MatchCombos table(&combos);

    struct Case {
        std::vector<std::string> rows;
        std::vector<Move> moves;
        // The result of HasValidMove if breaking a single block doesn't count as a move.
        bool withoutSingles;
    };
    for (const Case &board :
         {Case{{"RSG"}, {{{{0, 0}, {1, 0}}}, {{{1, 0}, {2, 0}}}, {{{1, 0}, {1, 0}}}}, false}, Case{{"RLG"}, {}, false},
          Case{{"RXX"}, {{{{1, 0}, {2, 0}}}}, true}, Case{{"XRX"}, {}, false}}) {
        test.Start(board.rows);
        std::vector<Move> moves;
        matchMaker.FindMoves(test.Board(), shapes, table, moves);
        EXPECT_EQ(moves, board.moves) << board.rows[0];
        EXPECT_EQ(matchMaker.HasValidMove(test.Board(), shapes, table, false), board.withoutSingles) << board.rows[0];
    }
}

// The two G form a group of the minimum size and are listed once for each cell. The two R touch
// only at a corner, so neither is listed, while the special needs no group.
TEST(MovesTest, CollapseBoardsAreTapped) {
    TestBoard test;
    auto &definition = test.Make<AvailableCollapseMovesHelperDefinition>("Moves");
    definition.settings.collapseConfig.minimumBlocks = 2;
    definition.settings.collapseBreakers = {&test.DefineSpecial('S', "Special")};
    test.Start({"RGG", "SR."});
    // A tap on a collapse board has no second cell, which is written as (-1, -1).
    const Vector2Int none(-1, -1);
    const auto helper = definition.Create();
    EXPECT_THAT(helper->FindBlocks(test.Board()),
                ElementsAre(Move{{{0, 0}, none}}, Move{{{1, 1}, none}}, Move{{{2, 1}, none}}));
    EXPECT_THAT(helper->GetSpecialMoves(test.Board()), ElementsAre(Move{{{0, 0}, none}}));
}

}
