/*
 * Tests climbers and collectibles on small boards drawn as rows of letters. Each board type
 * defines its letters and fills the mover's settings, and a test then changes config, calls Start
 * with the rows, and calls Finalize where the mover has to choose its starting blocks. After that,
 * IncrementMove counts a move and Step lets the mover act, and the rows or goals are compared.
 */
#include "Game/Levels/Movers/Climber.h"
#include "Game/Levels/Movers/Collectible.h"

#include "MatchGame/Mechanics/Movers/MoverBoard.h"

using namespace MatchGame;
using namespace Tarrowby;

namespace {

// Climbers, c, are red. Other blocks can pass through the thin block, T.
struct ClimberBoard : MoverBoard<Climber> {
    ClimberBoard() {
        settings.climberBlockDefinition = &DefineSpecial('c', "Climber");
        settings.spawnOutBlockDefinition = &DefineSpecial('e', "Exit");
        settings.defaultBlockDefinition = &piece;
        DefineBlock('T', "Thin", {{Key::PassThrough, 1}});
        TileLegend('_').isEmpty = true;
    }
    // A reference, so that tests can change the configuration after the board is built, which they
    // do before Start.
    ClimberConfigDefinition &config = Configure<ClimberConfigDefinition>();
};

TEST(ClimberTest, ClimbsPastHolesAndLeavesAtTheTop) {
    ClimberBoard test;
    test.SetTiles({"......_", "._....."});
    test.Start({"GGGcWG.", "B.Tcc.c", "ccc.ccG"});
    EXPECT_TRUE(test.Step());
    // By column from the left: the climber swaps with B, passes the hole, passes T, and moves up
    // as the one above it leaves. In the fifth it is held by W, in the sixth by an empty cell that
    // is no hole. In the last the top tile is a hole, so the climber below it is already at the
    // top and leaves.
    EXPECT_EQ(test.Rows(), "GcccWG.\n"
                           "c.Tec.e\n"
                           "BGG.ccG");
}

TEST(ClimberTest, StartsWithSomeAndBringsMoreInTheirPlaces) {
    ClimberBoard test;
    test.config.numStart = 2;
    test.config.maxActive = 3;
    test.config.spawnInterval = 2;
    test.Start({"WWWWWW", "cccccG"});
    test.Mover().Finalize(test.simulator->CountingQueue());
    // Five climbers are laid out and two may start, so three turn into pieces.
    EXPECT_EQ(std::ranges::count(test.Rows(), 'R'), 3);
    // With an interval of 2 the third climber comes at the second move. The fourth move brings
    // none, as three is the most allowed.
    for (const int climbers : {2, 3, 3, 3}) {
        test.simulator->IncrementMove(test.simulator->CountingQueue());
        test.Step();
        EXPECT_EQ(std::ranges::count(test.Rows(), 'c'), climbers);
    }
    // G was never laid out as a climber, so no new one may take its cell.
    EXPECT_EQ(test.Rows().back(), 'G');
}

TEST(ClimberTest, WhatThePlayerHasMadeStays) {
    ClimberBoard test;
    BlockDefinition &bomb = test.DefineSpecial('b', "Bomb");
    test.config.maxActive = 3;
    test.Start({"WWW", "ccc"});
    test.Mover().Finalize(test.simulator->CountingQueue());
    // This leaves two climbers where three are allowed, so the bomb's cell, laid out for a
    // climber, is one the mover might want to fill.
    test.Board().SetBlockModel({1, 0, 0}, &bomb.CreateModel(0, test.Board()));
    for (int step = 0; step < 3; ++step)
        test.Step();
    EXPECT_EQ(test.Rows(), "WWW\n"
                           "cbc");
}

// Two kinds of eggs, e and f, and baskets, u.
struct EggBoard : MoverBoard<Collectible> {
    EggBoard() {
        settings.collectibleBlockDefinition = &DefineVariants("Egg", "ef");
        settings.collectorBlockDefinition = &DefineBlock('u', "Basket");
        settings.defaultBlockDefinition = &piece;
        settings.collectorDepthId = &DefineDepth(1);
    }
    void Begin(std::vector<std::string> rows, std::vector<std::string> baskets) {
        Start(std::move(rows), 1, {std::move(baskets)});
        Mover().Finalize(simulator->CountingQueue());
    }
    // Counts a move, and returns the letter of the egg that the refill then puts into the cell.
    char Offer(const Vector2Int &cell, int distance = 1) {
        // The move is counted even if no egg comes, so every call moves the spawn interval on.
        simulator->IncrementMove(simulator->CountingQueue());
        BlockModel *egg = Mover().TrySpawnBlock(Board().GetTileModel(cell), distance);
        if (egg) {
            Board().SetBlockModel(Vector3Int(cell, 0), egg);
            EXPECT_FALSE(Mover().TrySpawnBlock(Board().GetTileModel(cell), distance)) << "One for each move";
        }
        return LetterOf(egg);
    }
    CollectibleConfigDefinition &config = Configure<CollectibleConfigDefinition>();
};

TEST(CollectibleTest, StartsWithTheKindsThatTheGoalsNeed) {
    EggBoard test;
    test.config.numStart = 3;
    test.AddGoal('e', 1);
    test.AddGoal('f', 1);
    test.Start({"eeeee"});
    // Changes the goal as LevelDeltaApplier does.
    test.simulator->GetBlockGoalSet()->Goals().back().count = 2;
    test.Mover().Finalize(test.simulator->CountingQueue());
    EXPECT_EQ(std::ranges::count(test.Rows(), 'e'), 1);
    EXPECT_EQ(std::ranges::count(test.Rows(), 'f'), 2);
}

TEST(CollectibleTest, IsCollectedOnACollectorAtTheNextBreakOrStep) {
    for (const bool byBreak : {false, true}) {
        EggBoard test;
        test.config.numStart = 2;
        test.AddGoal('e', 2);
        // Only the first egg lies on a basket. The second has none below it, so it stays, the goal
        // goes from 2 to 1, and the last Step finds nothing to do.
        test.Begin({"eeR"}, {"u.u"});
        BreakContext context;
        context.target = test.At(2, 0);
        if (byBreak) {
            test.simulator->TryBreakBlock(context, 0, test.simulator->CountingQueue());
            EXPECT_EQ(test.Rows(), ".e.");
        }
        EXPECT_TRUE(test.Step());
        EXPECT_FALSE(test.At(0, 0));
        EXPECT_EQ(test.simulator->TotalGoalCount(false), 1);
        EXPECT_FALSE(test.Step());
    }
}

TEST(CollectibleTest, TheRefillBringsThemAsTheLevelSays) {
    const struct {
        int32_t interval;
        bool afterCollect;
        int32_t wanted;
        std::string offered;
    } cases[] = {
        {0, false, 5, "e.."}, {2, false, 5, ".e."}, {1, false, 3, "ee."}, {1, true, 5, "e.."}, {0, true, 1, "..."}};
    for (const auto &[interval, afterCollect, wanted, offered] : cases) {
        EggBoard test;
        test.config.numStart = 1;
        test.config.spawnInterval = interval;
        test.config.spawnAfterCollect = afterCollect;
        test.AddGoal('e', wanted);
        test.Begin({"....", "eee."}, {"....", "uuu."});
        test.Step();
        EXPECT_EQ(test.Offer({0, 1}, 2), '.') << "Only as the last block of its column";
        EXPECT_EQ(test.Offer({3, 1}), '.') << "Only where they were laid out";
        for (int x = 0; x < 3; x++)
            EXPECT_EQ(test.Offer({x, 1}), offered[x]) << interval << " " << x;
    }
}

}
