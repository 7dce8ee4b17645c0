/*
 * Runs the second refill mechanic by itself, and compares the rows and the waypoints of the drops
 * that it writes. The fixture turns the mechanic on in the configuration, Begin starts a board and
 * prepares the mechanic, and Step applies it once. Ways then turns the last step's drops into
 * short strings that show at which step a block is in which cell, so that blocks that move at the
 * same time can be compared.
 */
#include "MatchGame/Mechanics/Refill/PopulateV2.h"

#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/ConfiguredBoards.h"
#include "MatchGame/Mechanics/Movers/MoverBoard.h"

#include <gmock/gmock.h>

namespace MatchGame {

namespace {

struct PopulateV2Test : testing::Test {
    PopulateV2Test() { gameplay.populateV2 = true; }

    void Begin(std::vector<std::string> rows, std::vector<std::vector<std::string>> furtherDepths = {}) {
        test.Start(std::move(rows), 1, std::move(furtherDepths));
        // Step applies nothing but the mechanic, so its Finalize is called here, after Start.
        test.Mover().Finalize(test.simulator->CountingQueue());
    }
    // The waypoints of each drop: "1,0@2" is the cell 1,0 at step 2, and "^1" the depth 1 in the spawner.
    std::vector<std::string> Ways() const {
        std::vector<std::string> ways;
        for (const DropBlock *drop : test.Written<DropBlock>()) {
            std::vector<std::string> points;
            for (const DropWaypoint &point : drop->waypoints)
                points.push_back(point.inSpawner
                                     ? "^" + std::to_string(point.inSpawnerDepth)
                                     : std::to_string(point.gridKey.x) + "," + std::to_string(point.gridKey.y) + "@" +
                                           std::to_string(point.step));
            ways.push_back(Join(" ", points));
        }
        return ways;
    }

    ConfiguredBoards boards;
    // Refers into the configuration that boards holds, so boards has to be declared first.
    Norvex::GameplayConfig &gameplay = boards.configuration->gameplay;
    MoverBoard<PopulateV2> test;
};

TEST_F(PopulateV2Test, WorksOnlyWhereItIsConfigured) {
    gameplay.populateV2 = false;
    // R could fall here, so only the setting can keep it in place.
    Begin({"R", "."});
    EXPECT_FALSE(test.Step());
}

TEST_F(PopulateV2Test, NewBlocksQueueUpInTheirSpawner) {
    test.SpawnFrom("RGBYPO");
    Begin({"..", ".W", ".W"});
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(test.Rows(), "YG\nBW\nRW");
    // R and G enter at step 0. B waits one place back in the left spawner, enters at step 1 and
    // stops above R. Y waits two places back and enters at step 2. P and O are not needed.
    EXPECT_THAT(Ways(), testing::ElementsAre("0,2@0 0,0@2", "1,2@0", "^1 0,2@1 0,1@2", "^2 0,2@2"));
    EXPECT_FALSE(test.Step());
}

TEST_F(PopulateV2Test, TileByTileEachStepIsADropThatDependsOnItsTwoCells) {
    gameplay.enableTileBasePopulate = true;
    test.SpawnFrom("RGB");
    Begin({".", ".", "."});
    test.Step();
    // R has three drops, one for each cell. G and B spend their first steps moving up in the
    // spawner, so each of them also gets three.
    EXPECT_THAT(Ways(), testing::ElementsAre("0,2@0", "0,1@1", "0,0@2", "^1", "0,2@1", "0,1@2", "^2", "^1", "0,2@2"));
    const std::vector<const DropBlock *> drops = test.Written<DropBlock>();
    EXPECT_TRUE(drops[0]->dropSync);
    // The keys are those of the cell that the block leaves and the one it enters, with 256 for
    // each row: the first drop goes from the spawner's place at y = 3 to y = 2, and the third from
    // y = 1 to y = 0.
    EXPECT_THAT(drops[0]->dependencyKeys, testing::ElementsAre(3 * 256, 2 * 256));
    EXPECT_THAT(drops[2]->dependencyKeys, testing::ElementsAre(256, 0));
}

TEST_F(PopulateV2Test, FindsWays) {
    test.TileLegend('_').isEmpty = true;
    test.TileLegend('n').gravity = Directions::Key::N;
    test.TileLegend('e').gravity = Directions::Key::E;
    test.TileLegend('w').gravity = Directions::Key::W;
    // Step 0 already ends in the first new cell. A hole takes no step, so R gets from 0,2 to 0,0
    // with one waypoint at 0,1 only where no hole lies between. In the last case both blocks want
    // 1,1 at step 0. R gets it and falls on to 1,0, and B has no drop.
    const struct {
        const char *what;
        std::vector<std::string> tiles, rows, ways;
    } cases[] = {
        {"falls, slides to the left and falls", {}, {".R.", "...", ".W.", "..."}, {"1,2@0 0,1@1 0,0@2"}},
        {"passes a hole", {".", "_", "."}, {"R", ".", "."}, {"0,1@0 0,0@1"}},
        {"doesn't end in one", {".", ".", "_"}, {"R", ".", "."}, {"0,1@0"}},
        {"rests on opposite gravity", {".", ".", "n"}, {"R", ".", "."}, {"0,1@0"}},
        {"one slides into a gap", {}, {"R.B", "W.W"}, {"1,0@0"}},
        {"the way of one is taken at that step", {"e.w"}, {"R.B", "W.W"}, {"1,1@0 1,0@1"}},
    };
    for (const auto &[what, tiles, rows, ways] : cases) {
        test.SetTiles(tiles);
        Begin(rows);
        test.Step();
        EXPECT_EQ(Ways(), ways) << what;
    }
}

TEST_F(PopulateV2Test, ARingOfGravityIsFilledAndComesToRest) {
    test.TileLegend('n').gravity = Directions::Key::N;
    test.TileLegend('e').gravity = Directions::Key::E;
    test.TileLegend('w').gravity = Directions::Key::W;
    test.SetTiles({"e.n", "nww"});
    for (const char *lower : {"R.G", ".RG"}) {
        Begin({"RRW", lower});
        test.Step();
        // The four cells on the left form the ring and have one gap. G, at the end of the bottom
        // row, is drawn into it, so its own cell is empty afterwards. The full ring must then
        // stand still.
        EXPECT_EQ(test.Rows().back(), '.');
        EXPECT_FALSE(test.Step());
    }
}

TEST_F(PopulateV2Test, APortalIsTakenOnce) {
    BoardDepthId &above = test.DefineDepth(1);
    for (const auto &[letter, direction] : {std::pair('I', Directions::Key::S), {'E', Directions::Key::N}}) {
        BlockDefinition &portal =
            test.DefineBlock(letter, std::string(1, letter), {{Properties::Key::Direction, int(direction)}});
        portal.defaultDepthId = &above;
        (letter == 'I' ? test.settings.portalInletDefinitions : test.settings.portalOutletDefinitions)
            .push_back(&portal);
    }
    Begin({"R.", "..", ".."}, {{".E", "..", "I."}});
    test.Step();
    EXPECT_EQ(test.Rows(), "..\n..\n.R");
    EXPECT_TRUE(test.Written<DropBlock>().at(0)->waypoints.at(1).inlet);

    // The inlet at the bottom leads back to the top of the same column. R must come to rest on the
    // inlet and not go through again.
    Begin({".", "R", "."}, {{"E", ".", "I"}});
    test.Step();
    EXPECT_EQ(test.Rows(), ".\n.\nR");
    EXPECT_FALSE(test.Step());
}

}

}
