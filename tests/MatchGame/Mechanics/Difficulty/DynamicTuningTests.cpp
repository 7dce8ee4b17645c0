/*
 * Checks how tuning data changes the blocks, colour weights and goals of a board that refills
 * without matching. A test adds mechanics and tuning records, starts the board, then reads the
 * outcome from refilled letters, from the live colour factory or from the goals. The references
 * that Add and Tune return lead into settings and records that the running game reads, so the
 * controller tests can change an output between two resolves without a new start.
 */
#include "MatchGame/Mechanics/Difficulty/TunedBoard.h"

#include "MatchGame/Mechanics/Difficulty/BlockInjectors.h"
#include "MatchGame/Mechanics/Difficulty/DynamicColorWeights.h"
#include "MatchGame/Mechanics/Difficulty/DynamicGoalUpdate.h"

#include <gmock/gmock.h>

using namespace MatchGame;

namespace {

struct DynamicTuningTest : TunedBoardTest {
    using Table = DynamicColorWeightsByParamConfigDefinition;

    DynamicTuningTest() { test.SpawnFrom("B", true); }
    // Refills one cell 400 times and counts how often it became this letter. The rows are listed
    // from the top down, so the last character is the bottom right cell. That is the refilled cell
    // only while the board has a single row, as "Y" has.
    int CountSpawned(char letter) {
        int count = 0;
        for (int i = 0; i < 400; i++)
            count += Refill(10).back() == letter;
        return count;
    }
    std::vector<int32_t> Weights() const {
        std::vector<int32_t> weights;
        for (const auto &range : dynamic_cast<RandomBlockModelFactory &>(*test.Board().ColorFactory()).Ranges())
            weights.push_back(range.weight);
        return weights;
    }
    Table &AddTable(Table::ParamType type) {
        Table &table = test.Make<Table>("Table");
        table.enabled = true;
        table.type = type;
        // A row holds from its key on: the first for a progress of 0 and 1, the second from 2. The
        // rows differ in length, so a change of row also shows in the number of weights.
        table.dynamicColorData = {{0, {1, 2, 3}}, {2, {4, 5}}};
        test.level.definitions.push_back(&table);
        return table;
    }
    LevelStartDTSTuningData &TuneByServer() {
        auto &dts = Tune<LevelStartDTSTuningData>();
        dts.moveCount = 20;
        dts.enablePid = true;
        return dts;
    }
};

using WeightList = std::vector<int32_t>;

}

TEST_F(DynamicTuningTest, GlobalBlocksComeByTheirCappedWeight) {
    Add<GlobalBlockInjector>().weightCap = 2500;
    auto &tuning = Tune<GlobalBlockInjectorTuningData>();
    tuning.blockData = {{"Piece", "ColorR", 10000}, {"Piece", "ColorG", 0}};
    Start({"Y"});
    // The cap cuts R from 10000 to 2500, a quarter, so 400 * 0.25 = 100 are expected. The standard
    // deviation of such a count is about 9, which makes 30 a wide margin.
    EXPECT_NEAR(CountSpawned('R'), 100, 30);
    tuning.disableCapping = true;
    Start({"Y"});
    EXPECT_EQ(CountSpawned('R'), 400);
    test.Board().GetTileModel({0, 0}).disableGlobalInjection = true;
    EXPECT_EQ(CountSpawned('R'), 0);
}

TEST_F(DynamicTuningTest, TheServersBlocksFollowTheController) {
    Add<DTSBlockInjector>().weightCap = 10000;
    double &output = Add<Controller>().output;
    auto &dts = TuneByServer();
    dts.enableBlockInjection = true;
    // A range includes its lower bound but not its upper one. So 0 gives G although R's range ends
    // there, and 0.5 lies past both ranges, which leaves the ordinary B.
    dts.blockInjectionDataList = {{{-1, 0}, {{"Piece", "ColorR", 10000}}}, {{0, 0.5f}, {{"Piece", "ColorG", 10000}}}};
    Start({"Y"});
    for (const auto &[value, expected] : {std::pair(-0.5, "R"), {0.0, "G"}, {0.5, "B"}}) {
        output = value;
        test.simulator->Resolve("Step");
        EXPECT_EQ(Refill(10), expected);
    }
}

TEST_F(DynamicTuningTest, ThePlayersRatioThinsAColourUntilTheGameIsOver) {
    Add<DynamicColorWeights>().maxColors = 6;
    for (auto &color : test.colors.prototype.blocks)
        color.dynamicWeight = 10000;
    test.colors.prototype.blocks[4].dynamicWeight = 0;
    auto &tuning = Tune<DynamicColorWeightsTuningData>();
    tuning.dynamicRatio = 40;
    tuning.attempts = 3;
    Start({"R"});
    // A ratio of 40 takes 40% off the weight: 10000 * 0.6 = 6000.
    EXPECT_EQ(Weights().back(), 6000);
    EXPECT_EQ(The<DynamicColorWeights>().TuningDetails(), "Dynamic Color Weights (DCW): DRT%: 40% ATT: 3 TGP: 0\n");
    test.simulator->SetBoolData(Simulator::DataKey::GameOver, true);
    test.simulator->Resolve("End");
    EXPECT_EQ(Weights().back(), 10000);
}

TEST_F(DynamicTuningTest, ALevelsTableFollowsMovesOrGoals) {
    Add<DynamicColorWeights>().maxColors = 6;
    Table &table = AddTable(Table::ParamType::MoveCount);
    test.AddGoal('R', 10);
    for (const Table::ParamType type : {Table::ParamType::MoveCount, Table::ParamType::GoalCount}) {
        table.type = type;
        Start({"R"});
        for (const WeightList &expected : {WeightList{1, 2, 3}, {1, 2, 3}, {4, 5}, {4, 5}}) {
            test.simulator->Resolve("Step");
            EXPECT_EQ(Weights(), expected);
            if (type == Table::ParamType::MoveCount)
                test.simulator->IncrementMove(test.simulator->CountingQueue());
            else
                GoalCount()--;
        }
    }
}

TEST_F(DynamicTuningTest, TheControllerScalesTheServersTwoHeaviestColours) {
    Add<DynamicColorWeights>().maxColors = 6;
    double &output = Add<Controller>().output;
    auto &dts = TuneByServer();
    dts.enableColorWeights = true;
    dts.colorWeights = {{100, 300, 200}};
    // The heaviest colour is multiplied by 2 and the next one by 1.5, so 300 becomes 600 and 200
    // becomes 300. An output of 0 lies in the range as well, yet it leaves the weights as they
    // were given.
    dts.colorWeightDataList = {{{-1, 1}, 2, 1.5f}};
    Start({"R"});
    test.simulator->Resolve("Step");
    EXPECT_EQ(Weights(), WeightList({100, 300, 200}));
    output = 0.5;
    test.simulator->Resolve("Step");
    EXPECT_EQ(Weights(), WeightList({100, 600, 300}));
}

TEST_F(DynamicTuningTest, AGoalGrowsAndStaysLockedUntilItsSourcesAreGone) {
    auto enabled = std::make_shared<BoardConfiguration>();
    enabled->gameplay.enableDynamicGoalUpdate = true;
    configuration = enabled;
    BlockDefinition &bun = test.DefineBlock('U', "Bun");
    auto &settings = Add<DynamicGoalUpdate>();
    settings.targetBlockGoalVariant = {&bun};
    settings.otherTargetBlockGoalVariantList = {{&test.DefineBlock('V', "Oven", {{Properties::Key::Breakable, 1}}, 2)},
                                                {&test.DefineBlock('X', "WithoutAGoal")}};
    test.AddGoal('U', 1);
    test.AddGoal('V', 1);
    Start({"UV"});
    Queue &queue = test.simulator->CountingQueue();
    const auto isLocked = [](Simulator &simulator) { return simulator.GetBlockGoalSet()->Goals()[0].lockComplete; };

    test.simulator->InvokeOnCreatedBlockEvent(*test.At(0, 0), 0, queue);
    test.simulator->InvokeOnCreatedBlockEvent(*test.At(1, 0), 0, queue);
    // Two blocks were reported as created, but the goal grows by one, from 1 to 2.
    EXPECT_EQ(GoalCount(), 2);
    // The oven takes two hits, so the goal must still be locked before the second one. The source
    // that has no goal is not on the board and does not hold the lock.
    for (int layer = 0; layer < 2; layer++) {
        EXPECT_TRUE(isLocked(*test.simulator));
        BreakContext hit;
        hit.target = test.At(1, 0);
        hit.passProtectedBlockKeysCheck = true;
        ASSERT_TRUE(test.simulator->TryBreakBlock(hit, 0, queue));
    }
    EXPECT_FALSE(isLocked(*test.simulator));
    EXPECT_FALSE(isLocked(*test.simulator->Clone()));
}
