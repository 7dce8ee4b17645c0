/*
 * Lets pieces fall, slide and spawn on small boards, and compares the rows after a turn. Resolve
 * runs a whole turn of the simulator and then walks through the recorded queue, so that a test can
 * also look at the way and the delay of each drop. Spawners, tiles and blocks belong to the legend
 * and are set up before Start, while changes to single cells are made on the board after it. Cells
 * count from the bottom left, and gravity points south unless a tile says otherwise.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Mechanics/Refill/Populate.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using Key = Properties::Key;
using Cell = Vector2Int;

namespace {

struct PopulateTest : testing::Test {
    PopulateTest() : settings(test.AddMechanic<Populate>("Populate")) {
        test.DefineBlock('W', "Wall", {{Key::Breakable, 1}});
    }

    // Gives the tiles of this letter a spawner that hands out the pieces in the order of the
    // string.
    void SpawnAt(char letter, std::string_view pieces, Directions::Key direction = Directions::Key::S) {
        auto &sequence =
            test.Make<BlockModelFactoryDefinitionOf<SequenceBlockModelFactory>>(std::string("Feed") + letter);
        for (char piece : pieces)
            sequence.prototype.blocks.push_back(test.Legend(piece));
        test.TileLegend(letter).spawnerFactory = &sequence;
        test.TileLegend(letter).spawnerDirection = direction;
    }
    void Clear(std::initializer_list<Cell> cells) {
        for (const Cell &cell : cells)
            test.Board().SetBlockModel(Vector3Int(cell, 0), nullptr);
    }
    // Resolves a turn, and stores its drop commands.
    bool Resolve() {
        Queue &queue = test.simulator->RecordingQueue();
        drops.clear();
        delays.clear();
        const bool changed = test.simulator->Resolve("Test", &queue);
        Collect(queue, 0);
        return changed;
    }
    // Nested queues are walked in order, and their delays add up: a drop in a queue with delay 50
    // inside one with delay 100 is noted with 150. Entries of drops and delays with the same index
    // belong together.
    void Collect(const Queue &queue, uint32_t delay) {
        for (const Command *command : queue.Commands()) {
            if (const auto *nested = dynamic_cast<const Queue *>(command))
                Collect(*nested, delay + nested->delay);
            if (const auto *drop = dynamic_cast<const DropBlock *>(command)) {
                drops.push_back(drop);
                delays.push_back(delay);
            }
        }
    }
    static std::vector<Cell> WayOf(const DropBlock &drop) {
        std::vector<Cell> way;
        for (const DropWaypoint &waypoint : drop.waypoints)
            way.push_back(waypoint.gridKey);
        return way;
    }

    // Must stay above settings, which is bound to a mechanic that the constructor adds to this
    // board.
    TestBoard test;
    PopulateSettings &settings;
    // The commands belong to the recording queue. Each Resolve starts the list anew.
    std::vector<const DropBlock *> drops;
    std::vector<uint32_t> delays;
};

TEST_F(PopulateTest, FillsWhatCanBeReached) {
    SpawnAt('v', "RGBYPORGBYPO");
    test.SetTiles({".v."});
    test.Start({"...", ".W.", "...", "..."});
    EXPECT_TRUE(Resolve());
    // The wall below the spawner sends the pieces aside. Nine of the twelve are used, and the
    // upper corners stay empty, since no way leads sideways into them.
    EXPECT_EQ(test.Rows(), ".B.\n"
                           "OWG\n"
                           "BPR\n"
                           "RGY");
    EXPECT_EQ(test.simulator->GetSpawnedBlocks().size(), 0u) << "The last refill had nothing to do";
    // drops[4] is the fourth piece's: the first piece has two drops, since it fell straight down and then slid aside.
    EXPECT_THAT(WayOf(*drops[4]), ElementsAre(Cell(1, 3), Cell(0, 2), Cell(2, 0)));
    EXPECT_FALSE(Resolve());
    EXPECT_TRUE(drops.empty());
}

TEST_F(PopulateTest, RefillsEveryColumnInTurn) {
    test.SpawnFrom("GYRYRB");
    test.Start({"RGBB", "G...", "BGYG"});
    const std::unique_ptr<Simulator> clone = test.simulator->Clone();
    Resolve();
    // The three pieces above the gaps fall by one, and G, Y and R from the sequence fill the top
    // row.
    EXPECT_EQ(test.Rows(), "RGYR\n"
                           "GGBB\n"
                           "BGYG");
    // The original has already taken three pieces, and the clone must still get the same ones. So
    // each has its own place in the sequence, and the clone's turn doesn't use up the Y, R and B
    // that the original needs next.
    clone->Resolve("Ahead", &clone->CountingQueue());
    EXPECT_TRUE(clone->Board().Equals(test.Board()));

    Clear({{1, 0}, {1, 1}, {1, 2}});
    Resolve();
    EXPECT_EQ(test.Rows(), "RBYR\n"
                           "GRBB\n"
                           "BYYG");
    // The three pieces come from one spawner, each 150 after the one before.
    EXPECT_THAT(delays, ElementsAre(0u, 150u, 300u));
}

TEST_F(PopulateTest, SpawnersTakeTurnsWhereTheyShould) {
    test.SpawnFrom("RGBY");
    settings.spawnBreadthFirst = true;
    settings.delayPerSpawn = 0;
    test.Start({"..", ".."});
    Resolve();
    // The bottom row is filled first, with R and G, and then the top row. Column by column it
    // would be GY above RG's other half, that is GY and RB.
    EXPECT_EQ(test.Rows(), "BY\n"
                           "RG");
    EXPECT_THAT(delays, ElementsAre(0u, 0u, 0u, 0u));
    // B is the second piece of its column. Without a delay it would start in the same place as R,
    // so it is held one cell further back.
    const DropWaypoint &start = drops[2]->waypoints.front();
    EXPECT_TRUE(start.hold);
    EXPECT_EQ(start.offset, Cell(0, 2)) << "Behind the one before";
}

TEST_F(PopulateTest, HolesAndWallsLieInTheWay) {
    test.DefineBlock('T', "Thin", {{Key::PassThrough, 1}});
    test.TileLegend('h').isEmpty = true;
    test.TileLegend('x').isEmpty = true;
    test.TileLegend('x').canFallThrough = false;
    // The result reads from top to bottom. R falls past a hole and a thin block, but not through x
    // or a wall. A blocked north side keeps it out of the middle cell, and a blocked south side
    // keeps it in there.
    const struct {
        const char *tile;
        char inBetween;
        Directions::Key wall;
        const char *result;
    } cases[] = {
        {".", '.', Directions::Key::None, "..R"}, {"h", '.', Directions::Key::None, "..R"},
        {"x", '.', Directions::Key::None, "R.."}, {".", 'T', Directions::Key::None, ".TR"},
        {".", 'W', Directions::Key::None, "RW."}, {".", '.', Directions::Key::N, "R.."},
        {".", '.', Directions::Key::S, ".R."},
    };
    for (const auto &[tile, inBetween, wall, result] : cases) {
        SCOPED_TRACE(std::string(tile) + inBetween + std::to_string(int(wall)));
        test.SetTiles({".", tile, "."});
        test.Start({"R", std::string(1, inBetween), "."});
        // The side is blocked on the board's own tile, so this has to come after Start.
        test.Board().GetTileModel({0, 1}).SetBlockedByDirection(wall, true);
        Resolve();
        std::string rows = test.Rows();
        std::erase(rows, '\n');
        EXPECT_EQ(rows, result);
    }
}

TEST_F(PopulateTest, SlidesToTheLeftFirst) {
    // Left is meant as seen with the board turned so that gravity points down. For gravity to the
    // north that is the right side of the board, so R ends at 2,2.
    const std::pair<Directions::Key, Cell> cases[] = {{Directions::Key::S, {0, 0}},
                                                      {Directions::Key::N, {2, 2}},
                                                      {Directions::Key::E, {2, 0}},
                                                      {Directions::Key::W, {0, 2}}};
    for (const auto &[gravity, expected] : cases) {
        test.TileLegend('g').gravity = gravity;
        test.SetTiles({"ggg", "ggg", "ggg"});
        test.Start({"...", ".R.", "..."});
        const Cell below = Cell(1, 1) + Directions::GetVector(gravity);
        // A wall right in front of R leaves it only the diagonal ways.
        test.Board().SetBlockModel(Vector3Int(below, 0), &test.Legend('W').blockDefinition->CreateModel(test.Board()));
        Resolve();
        EXPECT_EQ(test.LetterOf(test.At(expected.x, expected.y)), 'R') << test.Rows();
    }
}

TEST_F(PopulateTest, OneOfTwoSlidesIn) {
    // Both pieces could slide into the one gap. The number of moves made decides between them, R
    // at 0 and B at 1, and a higher priority lets B win even at 0.
    const struct {
        int moves;
        int priority;
        const char *result;
    } cases[] = {{0, 0, "..B\nWRW"}, {1, 0, "R..\nWBW"}, {0, 1, "R..\nWBW"}};
    for (const auto &[moves, priority, result] : cases) {
        // The property stays on the variant for the cases that follow, so the one with a priority
        // has to come last.
        if (priority)
            test.SetProperty(*test.piece.variants[2], Key::DiagonalPriority, priority);
        test.Start({"R.B", "W.W"});
        for (int i = 0; i < moves; i++)
            test.simulator->IncrementMove(test.simulator->CountingQueue());
        Resolve();
        EXPECT_EQ(test.Rows(), result);
    }
}

TEST_F(PopulateTest, PortalsAreTakenOnce) {
    BoardDepthId &above = test.DefineDepth(1);
    for (const auto &[letter, name, direction] :
         {std::tuple('I', "Inlet", Directions::Key::S), {'E', "Exit", Directions::Key::N}}) {
        BlockDefinition &portal = test.DefineBlock(letter, name, {{Key::Direction, int(direction)}});
        // The portals lie at depth 1, so that a piece at depth 0 can be in the same cell.
        portal.defaultDepthId = &above;
        (letter == 'I' ? settings.portalInletDefinitions : settings.portalOutletDefinitions).push_back(&portal);
    }
    test.Start({"R.", "..", ".."}, 1, {{".E", "..", "I."}});
    Resolve();
    EXPECT_EQ(test.LetterOf(test.At(1, 0)), 'R');
    ASSERT_EQ(drops.size(), 1u);
    // R falls to the inlet at 0,0, is moved to the exit at 1,2 and falls to 1,0, all in one drop.
    // The repeated cells are the stages of entering and leaving the portal.
    EXPECT_THAT(WayOf(*drops[0]),
                ElementsAre(Cell(0, 0), Cell(0, 0), Cell(0, 0), Cell(1, 2), Cell(1, 2), Cell(1, 2), Cell(1, 0)));
    EXPECT_TRUE(drops[0]->waypoints[1].inlet);
    EXPECT_TRUE(drops[0]->waypoints[3].snap);

    // The portal leads back to the top, but no piece takes it twice.
    test.Start({".", "R", "."}, 1, {{"E", ".", "I"}});
    Resolve();
    EXPECT_EQ(test.Rows(), ".\n.\nR");
    EXPECT_FALSE(Resolve());

    // Two portals that each lead back up, one above the other, must leave no piece hanging in the air.
    for (const auto &[letter, kind] : {std::pair('i', 'I'), {'e', 'E'}})
        test.AddToLegend(letter, *test.Legend(kind).blockDefinition, 0).dataFields.push_back({.value = 1});
    test.Start({"R", "G", "B", "."}, 1, {{"E", "I", "e", "i"}});
    Resolve();
    EXPECT_EQ(test.Rows(), ".\nR\nG\nB");
}

TEST_F(PopulateTest, NothingIsLostInARingOfHoles) {
    for (const auto &[letter, gravity] :
         {std::pair('e', Directions::Key::E), {'n', Directions::Key::N}, {'w', Directions::Key::W}}) {
        test.TileLegend(letter).gravity = gravity;
        test.TileLegend(letter).isEmpty = true;
    }
    test.TileLegend('s').isEmpty = true;
    test.SetTiles({".es", ".nw"});
    test.Start({"R..", "..."});
    // Only R's own cell is turned, since the letter '.' also stands for other cells. R would go
    // east into the hole at 1,1, then round through 2,1, 2,0 and 1,0 and back to 1,1, without a
    // cell to rest in. So it has to stay.
    test.Board().GetTileModel({0, 1}).currentGravity = Directions::Key::E;
    EXPECT_FALSE(Resolve());
}

TEST_F(PopulateTest, ARingOfGravityComesToRest) {
    test.TileLegend('n').gravity = Directions::Key::N;
    test.TileLegend('e').gravity = Directions::Key::E;
    test.TileLegend('w').gravity = Directions::Key::W;
    test.SetTiles({"e.", "nw"});
    // The four cells lead round in a circle, and with one gap among three pieces there is always
    // one that could move on. The turn must end all the same, and the next one must change
    // nothing.
    test.Start({"RG", "B."});
    EXPECT_TRUE(Resolve());
    EXPECT_FALSE(Resolve());
}

// A mechanic that changes no block, but writes one command the first time that the board is
// populated.
struct Greeter : MechanicOf<>, Mechanic::IPopulateObserver {
    using MechanicOf::MechanicOf;
    bool Apply(Queue &) override { return false; }
    void OnPopulate(Queue &queue) override {
        if (!std::exchange(hasGreeted, true))
            queue.Enqueue<DebuggableCommand>(InSeries, 0u);
    }
    bool hasGreeted = false;
};

TEST_F(PopulateTest, WhatObserversWriteIsAChange) {
    test.AddMechanic<Greeter>("Greeter");
    // The only cell is full, so the command is all that can make the first turn count as a change.
    test.Start({"R"});
    EXPECT_TRUE(Resolve());
    EXPECT_FALSE(Resolve());
}

// A conveyor with a single link between two tiles. Both pointers are set by the test before use.
struct Belt : ITileConveyor {
    const TileModel *GetConveyorTarget(const TileModel &tile) const override { return &tile == from ? to : nullptr; }
    const TileModel *from;
    const TileModel *to;
};

TEST_F(PopulateTest, ScoresTheWayToATarget) {
    test.DefineBlock('J', "Jelly", {}, 3);
    test.TileLegend('h').isEmpty = true;
    test.SetTiles({"..", ".h", "..", ".."});
    test.Start({"..", "J.", "G.", "R."});
    PathFinder paths(0, settings.portalInletDefinitions, settings.portalOutletDefinitions);
    paths.Sync(test.Board(), false);
    const Blocks targets{test.At(0, 0)};
    const TileModel &start = test.Board().GetTileModel({0, 3});
    // With true, the score is the number of steps from 0,3 down to 0,0.
    EXPECT_EQ(paths.GetPathScore(start, targets, true, nullptr), 3);
    // With false, the blocks on the way count by what it takes to break them: 3 for the jelly's
    // hit points, and 1 each for G and the target R.
    EXPECT_EQ(paths.GetPathScore(start, targets, false, nullptr), 3 + 1 + 1);
    // The score is 0 on the target's own cell, and also in the next column, where the way never
    // meets the target.
    EXPECT_EQ(paths.GetPathScore(test.Board().GetTileModel({0, 0}), targets, true, nullptr), 0);
    EXPECT_EQ(paths.GetPathScore(test.Board().GetTileModel({1, 3}), targets, true, nullptr), 0);
    Belt belt;
    belt.from = &start;
    belt.to = &test.Board().GetTileModel({0, 1});
    // One step along the belt to 0,1 and one down to the target.
    EXPECT_EQ(paths.GetPathScore(start, targets, true, &belt), 2);
    // The jelly now counts for what is left of its goal, 9 - 2 = 7, instead of its hit points.
    test.At(0, 2)->AddDataField(BlockDataField::Key::GoalCount, 9);
    test.At(0, 2)->AddDataField(BlockDataField::Key::CurrentGoalCount, 2);
    EXPECT_EQ(paths.GetPathScore(start, targets, false, nullptr), 7 + 1 + 1);
}

}
