/*
 * Checks the help a player gets when new blocks are chosen so that they complete a match. The
 * spawner gives blue alone, so another colour in a refilled cell shows that help came. A test sets
 * the tuning, starts a row, and calls Refill() with the moves left; one generator decides by
 * activation points, the other by a curve of moves against goals. Cooldowns outlive a level, while
 * clones keep their own progress.
 */
#include "MatchGame/Mechanics/Difficulty/TunedBoard.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Mechanics/Difficulty/Cascades/CascadesBlockInjector.h"

using namespace MatchGame;

namespace {

// A level with twenty moves, and thirty pieces as its goal. Without help, all new pieces are blue.
struct CascadesTest : TunedBoardTest {
    CascadesTest() {
        MatchShapesDefinition &shapes = test.DefineShapes({test.ShapeOf({"xxxx"}), test.ShapeOf({"xxx"})});
        auto &byPoints = Add<CascadesGenerator>();
        // Both generators share these shapes, the longer one first. Indirect matches are known to
        // the generator with points.
        byPoints.matchShapes = Add<CascadesGeneratorV2>().matchShapes = &shapes;
        byPoints.indirectMatchShapes = &test.DefineShapes({test.ShapeOf({"x.x"})});
        Add<CascadesBlockInjector>();
        Add<CascadesBlockInjectorV2>();
        test.SpawnFrom("B", true);
        test.AddGoal('P', 30);
    }
    // A point that activates when less than half of the moves, but more than one goal, are left.
    static ActivationPoint Late(int32_t cascades = 1, int32_t moves = 1, int32_t pieces = 4) {
        // Directions -1 and 1 ask for below and above. Of 20 moves, 10 are exactly 50% and don't
        // pass, while 9 are 45% and do.
        return {.movesPct = 50,
                .movesDirection = -1,
                .goalsCount = 1,
                .goalsDirection = 1,
                .numCascades = cascades,
                .numMoves = moves,
                .maxCascadingPieces = pieces};
    }
    CascadesGeneratorV2TuningData &TuneCurve() {
        auto &tuning = Tune<CascadesGeneratorV2TuningData>();
        for (const auto &[moves, goals] : {std::pair(100, 100), {50, 60}, {0, 0}})
            tuning.activationCurve.push_back({.movesPct = moves, .goalsPct = goals, .numCascades = 1, .numMoves = 1});
        return tuning;
    }
    void UseBooster() {
        Mechanic::BoosterContext booster;
        booster.BreakBlocks = {true};
        test.simulator->InvokeOnBoosterEvent(booster, test.simulator->CountingQueue());
    }
};

}

TEST_F(CascadesTest, APointPlantsTheBestShapeThatItsPiecesAllow) {
    ActivationPoint &point = Tune<CascadesGeneratorTuningData>().activationPointList.emplace_back();
    const std::tuple<int32_t, bool, std::string, int, std::string> cases[] = {
        {4, false, "RRGG", 2, "RRRR"}, {1, false, "RRGG", 2, "RRRB"}, {0, false, "RRGG", 2, "RRBB"},
        {4, false, "RGYG", 1, "RGYB"}, {4, true, "RGYR", 1, "RGYG"},  {-4, false, "RBBG", 1, "RBBB"},
        {-3, false, "RBBG", 1, "RBB?"}};
    for (const auto &[pieces, isIndirect, row, cells, expected] : cases) {
        // Assigns to the entry inside the tuning, so each case changes what the next Start() sees.
        // The list must not grow meanwhile, or the reference would dangle.
        point = Late(1, 1, pieces);
        point.indirectMatch = isIndirect;
        Start({row});
        const std::string result = Refill(9, cells);
        // A negative limit works against the player: with -3 the three blues that would come by
        // themselves are prevented, while -4 lets them through.
        if (expected.back() == '?')
            EXPECT_NE(result.back(), 'B') << "The match is spoilt";
        else
            EXPECT_EQ(result, expected) << pieces << " " << row;
        // The rows are four wide, so this looks at the refilled cells alone. If they are all blue,
        // the generator has done nothing.
        EXPECT_EQ(The<CascadesGenerator>().DidCascade(), result.substr(4 - cells) != std::string(cells, 'B')) << row;
    }
}

TEST_F(CascadesTest, APointFiresOncePastItsThresholdsAndLastsItsMoves) {
    auto &tuning = Tune<CascadesGeneratorTuningData>();
    tuning.id = "late";
    tuning.conditionalActivationPointLists = {{{1, 5}, {}}, {{6, 20}, {Late(0), Late(5, 2)}}};
    Start({"RRG"});
    EXPECT_EQ(Refill(10), "RRB") << "Exactly half is not below it";
    const std::unique_ptr<Simulator> clone = test.simulator->Clone();
    EXPECT_EQ(Refill(9, 1, clone.get()), "RRR");
    EXPECT_EQ(The<CascadesGenerator>().CascadeGeneratorActivationNum(), 0) << "The clone has its own";

    EXPECT_EQ(Refill(9), "RRR");
    EXPECT_EQ(The<CascadesGenerator>().CascadedIndex(), 1);
    EXPECT_EQ(
        The<CascadesGenerator>().TuningDetails(),
        "CSG V3: late: MVP:45% GLP:100% MV:9 GL:30\nActivated: [MVP:50% GLC:1% MCP:4 RC:4 RM:1] \nTotalInduced: 1");
    // The second point allows five cascades within two moves. Moves 9 and 8 use up both, so the
    // other three cascades lapse and blue comes again.
    EXPECT_EQ(Refill(8), "RRR");
    for (const int32_t moves : {7, 6, 5})
        EXPECT_EQ(Refill(moves), "RRB") << moves;
    EXPECT_EQ(The<CascadesGenerator>().CascadeGeneratorActivationNum(), 2);
}

TEST_F(CascadesTest, ThePlayerSeesOnlyTheNewColour) {
    Tune<CascadesGeneratorTuningData>().activationPointList = {Late()};
    const CreateBlock *shown = nullptr;
    // Runs after the generators and keeps the create command of the first new block. It returns
    // false so as not to count as a change. The command must hold the planted red, or the player
    // would see a blue block turn.
    step.definitions.push_back(&test.DefineRule("Look", [&](Simulator &simulator, Queue &) {
        shown = simulator.GetSpawnedBlocks().empty() ? shown : simulator.GetSpawnedBlocks()[0].command;
        return false;
    }));
    Start({"RR."});
    test.simulator->SetCurrentMoveCount(9);
    test.simulator->Resolve("Test", &test.simulator->RecordingQueue());
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->block->VariantIndex(), 0);
}

TEST_F(CascadesTest, AfterBoughtMovesTheListDecides) {
    auto &tuning = Tune<CascadesGeneratorTuningData>();
    tuning.activationPointList = {{}};
    tuning.desperateBuyCascades = {1, 0};
    for (const bool goesOn : {true, false}) {
        tuning.postDBenabled = goesOn;
        Start({"RRG"});
        // Reaching 0 and then having 5 moves again is what marks the moves as bought.
        EXPECT_EQ(Refill(0), "RRB");
        std::string last;
        // With postDBenabled, each move takes the next number from desperateBuyCascades, except right after a cascade.
        // So the four moves get 1, nothing, 0 and 1.
        for (const int32_t moves : {5, 4, 3, 2})
            last += Refill(moves).back();
        EXPECT_EQ(last, goesOn ? "RBBR" : "RBBB");
    }
}

TEST_F(CascadesTest, TheCurveFiresWhenMoreIsLeftThanItExpects) {
    TuneCurve();
    Tune<CascadesGeneratorTuningData>().activationPointList = {Late()};
    // With 13 of 20 moves, 65% are left. Between the points (50, 60) and (100, 100) the curve
    // expects 60 + 40 * 15 / 50 = 72% of the goals. 22 of 30 are 73% and bring help, 21 are 70%
    // and don't.
    for (const auto &[left, expected] : {std::pair(22, "RRR"), {21, "RRB"}}) {
        Start({"RRG"});
        // Set after the start, which fills in the goals of the level.
        GoalCount() = left;
        EXPECT_EQ(Refill(13), expected);
        EXPECT_EQ(The<CascadesGeneratorV2>().Output().interpolatedGoalPct, 72);
        EXPECT_EQ(The<CascadesGeneratorV2>().CascadedIndex(), left == 22 ? 1 : 0);
        // When a curve is tuned, the generator with points stands back, although its own point is
        // set.
        EXPECT_FALSE(The<CascadesGenerator>().isEnabled);
    }
    EXPECT_EQ(The<CascadesGeneratorV2>().TuningDetails(),
              "CSG V2: : MV:65% GL:70% (72): [CS#=0, TRN=0, MXP=-1], CRV#=-1\nTotalInduced: 0");
}

TEST_F(CascadesTest, TheCurveKeepsItsLimits) {
    auto &tuning = TuneCurve();
    tuning.limitCascades = true;
    Start({"YRRG"});
    std::string last;
    for (const int32_t moves : {20, 13, 12, 9, 8})
        last += Refill(moves).back();
    // Move 13 uses the part from 100% to 50% and move 9 the part below it. Moves 12 and 8 fall in
    // parts already used, and at move 20 the goals are just as expected.
    EXPECT_EQ(last, "BRBRB") << "Once for each part of the curve";

    tuning.capCascadingPieces = true;
    tuning.activationCurve[1].maxCascadingPieces = 1;
    Start({"RGYG"});
    // R and G leave two cells, and three greens would need both of them. With R in the second
    // cell, one piece is enough for three reds.
    EXPECT_EQ(Refill(13, 2), "RGBB") << "Two pieces are one too many";
    test.Board().SetBlockModel({1, 0, 0}, &test.piece.CreateModel(0, test.Board()));
    EXPECT_EQ(Refill(12, 2), "RRRB") << "What had no room carries over";
}

TEST_F(CascadesTest, TheServersDifficultyComesFirst) {
    auto &dts = Tune<LevelStartDTSTuningData>();
    dts.moveCount = 20;
    dts.enablePid = dts.enableCascades = true;
    // Help is given for outputs from 0 up to, but not including, 0.5, as the second start shows.
    dts.cascadeHelpDataList = {{{0, 0.5f}, 1}};
    Start({"RRG"});
    EXPECT_EQ(Refill(19), "RRR") << "Without a controller its output is 0";
    Add<Controller>().output = 0.5;
    Start({"RRG"});
    EXPECT_EQ(Refill(19), "RRB");
}

TEST_F(CascadesTest, HelpAfterABoosterRestsForSomeLevels) {
    auto &tuning = Tune<CascadesGeneratorTuningData>();
    tuning.igbCooldown = 2;
    tuning.activationPointList = {{.numCascades = 1, .numMoves = 1, .maxCascadingPieces = 4, .activateOnIGB = true}};
    Start({"RRG"});
    UseBooster();
    EXPECT_EQ(Refill(19, 1, test.simulator->Clone().get()), "RRR");
    EXPECT_EQ(cooldowns.boosterCascades, 0) << "A look-ahead doesn't count";
    std::string last;
    for (int level = 0; level < 3; level++) {
        Start({"RRG"});
        UseBooster();
        last += Refill(19).back();
    }
    // The first level gets help and starts the cooldown, the second rests, and the third gets help
    // again. The clone's help before them left the cooldown untouched.
    EXPECT_EQ(last, "RBR");
}

TEST_F(CascadesTest, APointBringsItsBlocksInOrder) {
    test.DefineBlock('W', "Waffle", {{Properties::Key::Movable, 1}}, 2);
    auto &tuning = TuneCurve();
    tuning.limitCascades = true;
    tuning.spawnBlockCooldown = 2;
    // The board has no orange, so the orange piece in this list is skipped.
    tuning.activationCurve[1] = {
        .movesPct = 50,
        .goalsPct = 60,
        .spawnBlocks = {{"Unknown", "ColorR"}, {"Piece", "ColorO"}, {"Piece", "ColorY"}, {"Waffle", "WaffleLayers"}},
        .maxSpawnBlocks = 4};
    for (const std::string expected : {"BBBYW", "BBBBB", "BBBYW"}) {
        Start({"RRG"});
        std::string last;
        for (int refill = 0; refill < 5; refill++)
            last += Refill(13).back();
        // The yellow piece and the waffle keep the order of the list. The cooldown of 2 then makes
        // the second level go without, and the third gets the same blocks again.
        EXPECT_EQ(last, expected);
    }
    EXPECT_EQ(test.At(2, 0)->GetHp(true), 2);
    // The list is used up for this level, so the spawner's blue returns.
    EXPECT_EQ(Refill(13), "RRB");
}
