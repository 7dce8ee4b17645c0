/*
 * Checks when the shuffle mechanic acts, what it may move, and what happens if no arrangement
 * helps. The fixture sets up a board with lines of three and five as shapes, resolves a turn into
 * a recorded queue and digs the shuffled cells out of it. Tests then compare that list, the
 * letters on the board and the simulator's flags. Settings and legend entries are filled in before
 * the board is started, while flags and move counts are set afterwards.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::IsEmpty;
using testing::SizeIs;
using Key = Properties::Key;
using DataKey = Simulator::DataKey;

namespace {

struct ShuffleTest : testing::Test {
    ShuffleTest() {
        test.DefineBlock('W', "Wall", {{Key::Matchable, 1}});
        settings.matchShapes = &shapes;
    }
    // Resolves a turn, and returns the cells of its shuffle command.
    std::vector<Vector3Int> Resolve() {
        // The shuffle is looked for one level down, inside the queues that the recorded queue
        // holds. An empty result means that no shuffle was found there.
        Queue &queue = test.simulator->RecordingQueue();
        changed = test.simulator->Resolve("Test", &queue);
        for (const Command *command : queue.Commands()) {
            const auto *group = dynamic_cast<const Queue *>(command);
            for (const Command *member : group ? group->Commands() : std::span<Command *const>()) {
                if (const auto *shuffle = dynamic_cast<const Commands::Shuffle *>(member))
                    return shuffle->cubeKeys;
            }
        }
        return {};
    }
    // Reads the combos at the time of the call, so a test may set them later than the fixture
    // does. The last argument lets breaking a single block count as a move.
    bool HasMove() { return MatchMaker(0).HasValidMove(test.Board(), shapes, MatchCombos(settings.matchCombos), true); }
    bool HasMatch() {
        MatchMaker matchMaker(0);
        bool found = false;
        test.Board().ForEachBlock(
            [&](BlockModel &block) { found |= matchMaker.FindMatch(test.Board(), shapes, block) != nullptr; });
        return found;
    }
    // Sorting the letters drops their places, so two boards compare equal if they hold the same
    // blocks in any arrangement.
    static std::string Sorted(std::string rows) {
        std::sort(rows.begin(), rows.end());
        return rows;
    }

    // Must stay the first member: shapes and settings are references obtained from it while the
    // fixture is being built.
    TestBoard test;
    MatchShapesDefinition &shapes = test.DefineShapes(
        {TestBoard::ShapeOf({"xxxxx"}), TestBoard::ShapeOf({"xxx"}), TestBoard::ShapeOf({"x", "x", "x"})});
    ShuffleSettings &settings = test.AddMechanic<Shuffle>("Shuffle");
    bool changed = false;
};

TEST_F(ShuffleTest, GivesAStuckBoardAMove) {
    const std::vector<std::string> stuck{"RGBYRG", "BYRGBY", "RGBYRG", "BYRGBY"};
    std::set<std::string> results;
    for (int seed = 1; seed <= 30; seed++) {
        test.Start(stuck, seed);
        ASSERT_FALSE(HasMove());
        // 4 rows of 6 make 24, so the whole board takes part.
        EXPECT_THAT(Resolve(), SizeIs(24));
        EXPECT_TRUE(changed);
        EXPECT_TRUE(HasMove()) << test.Rows();
        EXPECT_FALSE(HasMatch()) << test.Rows();
        EXPECT_EQ(Sorted(test.Rows()), Sorted(Join("\n", stuck)));
        results.insert(test.Rows());
        EXPECT_THAT(Resolve(), IsEmpty()) << "Now there is a move";
    }
    // Different seeds should give different boards. A few of the 30 results may coincide.
    EXPECT_GT(results.size(), 25u);
    test.Start(stuck, 30);
    Resolve();
    EXPECT_TRUE(results.contains(test.Rows())) << "The same seed, the same board";
}

// Each of the three kept blocks is held by another rule: the tile under the top left cell, the
// list in the config, and a data field on the block itself. Of 18 blocks, 15 remain to be moved.
TEST_F(ShuffleTest, LeavesAloneWhatMustStay) {
    auto &config = test.Make<ShuffleConfigDefinition>("Config");
    // The special is shuffleable by its own property, so only the list can hold it. The null entry
    // checks that gaps in the list are tolerated.
    config.noShuffleList = {nullptr, &test.DefineSpecial('S', "Special", {{Key::Shuffleable, 1}})};
    test.level.definitions = {&config};
    test.AddToLegend('N', test.piece, 5).dataFields.push_back({BlockDataField::Key::NoShuffle, 1});
    test.TileLegend('x').noShuffle = true;
    test.SetTiles({"x....."});
    for (int seed = 1; seed <= 10; seed++) {
        test.Start({"RGBYRG", "SNRGBY", "RGBYRG"}, seed);
        EXPECT_THAT(Resolve(), SizeIs(15));
        EXPECT_EQ(test.LetterOf(test.At(0, 2)), 'R');
        EXPECT_EQ(test.LetterOf(test.At(0, 1)), 'S');
        EXPECT_EQ(test.LetterOf(test.At(1, 1)), 'N');
    }
}

TEST_F(ShuffleTest, EndsTheGameWhenNothingHelps) {
    struct Case {
        const char *what;
        std::vector<std::string> rows;
        int32_t movesLeft;
        bool isForced;
        bool isOver;
        size_t moved;
    };
    // There are only two R and two G on the board with specials, too few for a line, so only
    // bringing the two S together gives a move.
    BlockDefinition &special = test.DefineSpecial('S', "Special", {{Key::Shuffleable, 1}, {Key::Comboable, 1}});
    test.DefineSpecial('T', "Single", {{Key::BreakableSingle, 1}});
    auto &combos = test.Make<MatchCombosDefinition>("Combos");
    combos.combos.push_back({.block0 = &special, .block1 = &special});
    settings.matchCombos = &combos;
    for (const Case &board : {
             // The last three values are whether a shuffle is forced, whether the game ends, and
             // how many blocks move. In "RR.R", "GBRG" the gap is not counted, which leaves 7 of 8
             // cells.
             Case{"Two of a colour are too few", {"RG", "GR"}, 20, false, true, 0},
             Case{"Walls have no colour to match", {"RGB", "YWW"}, 20, false, true, 0},
             Case{"Two specials can meet", {"SRS", "RGG"}, 20, false, false, 6},
             Case{"One move is left already", {"RR.R", "GBRG"}, 20, true, false, 7},
             Case{"No arrangement, but a legal move", {"WT", "WG"}, 20, true, false, 0},
             Case{"The player is out of moves", {"RGR", "GRG"}, 0, false, false, 0},
         }) {
        test.Start(board.rows, 4);
        test.simulator->SetCurrentMoveCount(board.movesLeft);
        test.simulator->SetBoolData(DataKey::ForceShuffle, board.isForced);
        const std::string before = test.Rows();
        EXPECT_THAT(Resolve(), SizeIs(board.moved)) << board.what;
        EXPECT_EQ(test.simulator->GetBoolData(DataKey::GameOver), board.isOver) << board.what;
        EXPECT_EQ(test.simulator->GetBoolData(DataKey::NoLegalMoves), board.isOver) << board.what;
        // A forced shuffle is a single request, and it is used up even if no arrangement was
        // found.
        EXPECT_FALSE(test.simulator->GetBoolData(DataKey::ForceShuffle)) << board.what;
        EXPECT_TRUE(board.moved > 0 || test.Rows() == before) << board.what;
    }
}

// The list holds one rule that only counts its runs and reports no change. It must run for a stuck
// board and for a forced shuffle, but not once the goal is met or while a move exists.
TEST_F(ShuffleTest, TheListRunsOnlyWhenAShuffleIsNeeded) {
    int runs = 0;
    auto &list = test.AddList<ShuffleLogic>(
        "Logic", {&test.DefineRule("Count", [&](Simulator &, Queue &) { return runs++, false; })});
    list.prototype.matchShapes = &shapes;
    // Replaces the mechanics as a whole, so the list is the only one that runs.
    test.rules.mechanics = {&list};
    test.AddGoal('R', 1);
    test.Start({"RG", "GR"});
    test.simulator->Resolve("Stuck");
    EXPECT_EQ(runs, 1);
    // The board is still stuck here, so only the fulfilled goal can keep the list from running.
    test.simulator->GetBlockGoalSet()->Goals()[0].count = 0;
    test.simulator->Resolve("Won");
    EXPECT_EQ(runs, 1);
    test.Start({"RRG", "GGR"});
    test.simulator->Resolve("There is a move");
    EXPECT_EQ(runs, 1);
    test.simulator->SetBoolData(DataKey::ForceShuffle, true);
    test.simulator->Resolve("Forced");
    EXPECT_EQ(runs, 2);
}

}
