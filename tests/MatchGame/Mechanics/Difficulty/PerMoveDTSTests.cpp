/*
 * Checks that progress is measured and the controller steps once per move, and under which
 * conditions neither happens. Calculators with a fixed progress stand in for real ones, so the
 * expected averages are known beforehand. A test sets up the level, tuning and mechanics first,
 * then calls Start and resolves "Move", whose rule uses up one move. Results are read from the
 * mechanics of the simulator or of a clone.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Mechanics/Difficulty/PerMoveDTS.h"
#include "MatchGame/Mechanics/Difficulty/PerMoveProgressCalculator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::DoubleEq;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Makes calculators for levels whose game mode is `mode`. They count 7 goals, and always report the same progress.
struct GivenProgress : GoalProgressCalculatorDefinition {
    struct Calculator : GoalProgressCalculator {
        explicit Calculator(const GivenProgress &given) : given(given) {}
        std::string GameMode() const override { return given.mode; }
        void Finalize(Simulator &) override { SetTotalGoals(7); }
        double CalculateProgress(Simulator &) override { return given.progress; }
        // A reference, not a copy: the definition must outlive its calculators, and a test that
        // changes its progress changes what running calculators report from then on.
        const GivenProgress &given;
    };

    GivenProgress(std::string mode, double progress) : mode(std::move(mode)), progress(progress) {}
    std::unique_ptr<GoalProgressCalculator> CreateCalculator() const override {
        return std::make_unique<Calculator>(*this);
    }
    std::string mode;
    double progress;
};

struct Playing : BoardServices {
    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return configuration; }
    const AbstractLevelDefinition *CurrentLevel() const override { return level; }
    std::shared_ptr<const BoardConfiguration> configuration = std::make_shared<BoardConfiguration>();
    const AbstractLevelDefinition *level = nullptr;
};

struct PerMoveDTSTest : testing::Test {
    PerMoveDTSTest() {
        test.AddRule("Move", [](Simulator &simulator, Queue &queue) {
            simulator.IncrementMove(queue);
            return false;
        });
        test.init.services = &playing;
        test.init.moveCount = 25;
        tuning->moveCount = 25;
        tuning->enablePid = true;
        test.init.tuningData = {tuning};
    }
    PerMoveProgressCalculatorSettings &MeasureProgress() {
        auto &settings = test.AddMechanic<PerMoveProgressCalculator>("Progress");
        settings.defaultProgressCalculator = &otherwise;
        return settings;
    }
    void Start() {
        // The list is built anew at each start from the mechanics added so far. A test may
        // therefore add another mechanic between two starts, but one added after the last start is
        // not finalized.
        auto &list = test.Make<MechanicListDefinitionOf<MechanicList>>("AtStart");
        list.definitions = test.rules.mechanics;
        test.rules.finalizeMechanicDefinition = &list;
        test.Start({"R"});
        test.simulator->Finalize();
    }
    template <typename M>
    static const M &In(const Simulator &simulator) {
        return *simulator.GetMechanic<M>();
    }

    // Members are destroyed in reverse order. The board is declared last, so it goes before the
    // services, level and calculators that it points to.
    Playing playing;
    LevelDefinition level;
    GivenProgress fifth{"default", 0.2}, threeFifths{"default", 0.6}, other{"Ingredient", 1}, otherwise{"any", 0.5};
    std::shared_ptr<LevelStartDTSTuningData> tuning = std::make_shared<LevelStartDTSTuningData>();
    TestBoard test;
};

TEST_F(PerMoveDTSTest, AveragesTheCalculatorsOfTheMode) {
    // The null entry and the calculator of the other mode are skipped, which leaves (0.2 + 0.6) /
    // 2 = 0.4.
    MeasureProgress().progressCalculators = {&fifth, nullptr, &other, &threeFifths};
    playing.level = &level;
    Start();
    test.simulator->Resolve("Move");
    EXPECT_THAT(In<PerMoveProgressCalculator>(*test.simulator).PerModeProgress(), ElementsAre(0.2, 0.6));
    EXPECT_THAT(In<PerMoveProgressCalculator>(*test.simulator).Progress(), DoubleEq(0.4));

    // Without a level the listed calculators are not used, and the default one alone reports its
    // 0.5.
    playing.level = nullptr;
    Start();
    test.simulator->Resolve("Move");
    EXPECT_THAT(In<PerMoveProgressCalculator>(*test.simulator).PerModeProgress(), ElementsAre(0.5));
}

TEST_F(PerMoveDTSTest, StepsWithEachMoveUntilTheGameIsOver) {
    MeasureProgress();
    test.AddMechanic<PerMoveDTS>("DTS");
    Start();
    EXPECT_EQ(In<PerMoveDTS>(*test.simulator).Steps().processedMove, -1);
    for (int i = 0; i < 3; i++)
        test.simulator->Resolve("Move");
    // The clone is taken before the game ends, so it goes on to a fourth move by itself while the
    // original stays at three.
    const std::unique_ptr<Simulator> ahead = test.simulator->Clone();
    ahead->Resolve("Move");
    // If progress were measured once more after the end, it would become 0.75. Both simulators
    // must still show 0.5, and the original must not count the move that is resolved after the
    // end.
    otherwise.progress = 0.75;
    test.simulator->SetBoolData(Simulator::DataKey::GameOver, true);
    test.simulator->Resolve("Move");
    for (const auto &[simulator, moves] : {std::pair(test.simulator.get(), 3), {ahead.get(), 4}}) {
        EXPECT_EQ(In<PerMoveDTS>(*simulator).Steps().moveNumber, moves);
        EXPECT_EQ(In<PerMoveDTS>(*simulator).Steps().processedMove, 25 - moves);
        EXPECT_EQ(In<PerMoveProgressCalculator>(*simulator).Progress(), 0.5);
    }
    EXPECT_THAT(test.simulator->GetTuningDetails(), HasSubstr("Final Moves: 25\nDTS current PID: 0\n"));
}

TEST_F(PerMoveDTSTest, NeedsTuningAndProgress) {
    test.AddMechanic<PerMoveDTS>("DTS");
    // Begins a new game at each call, so that a change to the tuning or the mechanics takes effect
    // before the one move is played.
    auto details = [&] {
        Start();
        test.simulator->Resolve("Move");
        return In<PerMoveDTS>(*test.simulator).TuningDetails();
    };
    EXPECT_EQ(details(), "PID: DISABLED") << "Without progress";
    MeasureProgress();
    EXPECT_EQ(details(), "PID: 0");
    tuning->enablePid = false;
    EXPECT_EQ(details(), "PID: DISABLED");
    EXPECT_THAT(test.simulator->GetTuningDetails(), Not(HasSubstr("PID")));
    test.init.tuningData.clear();
    EXPECT_EQ(details(), "PID: DISABLED");

    // The override turns the mechanic on although the tuning list is now empty. It reports a PID,
    // but its move number stays 0.
    auto forced = std::make_shared<BoardConfiguration>();
    forced->mechanicEnableOverrides[NameId("DTS")] = true;
    playing.configuration = forced;
    EXPECT_EQ(details(), "PID: 0");
    EXPECT_EQ(In<PerMoveDTS>(*test.simulator).Steps().moveNumber, 0) << "There is nothing to tune by";
}

TEST_F(PerMoveDTSTest, KnowsTheGoalsOfAllBoards) {
    test.AddGoal('R', 3);
    level.boardSimulatorPrototypes.resize(3);
    for (BoardSimulatorComponent &board : level.boardSimulatorPrototypes)
        board.boardStateDefinition = &test.level;
    // The third board also points to the shared level with its 3 goals, but ignores them and
    // counts its own 10 instead.
    level.boardSimulatorPrototypes[2].ignoreBoardGoals = true;
    level.boardSimulatorPrototypes[2].blockGoalSet.Goals().emplace_back(nullptr, 10);
    test.init.boardIndex = 1;
    test.Start({"R"});

    const std::unique_ptr<GoalProgressCalculator> source = fifth.CreateCalculator(), goals = fifth.CreateCalculator();
    auto measure = [&] {
        source->Init(*test.simulator);
        source->Finalize(*test.simulator);
        // The numbers are read from the copy, so a total that CopyFrom forgets would show up here.
        goals->CopyFrom(*source);
        return std::vector{goals->GoalsCompletedBoards(), goals->GoalsRemainingBoards(), goals->TotalGoalsAllBoards(),
                           goals->TotalGoals(GoalProgressCalculator::CURRENT_BOARD), goals->TotalGoals(5)};
    };
    EXPECT_THAT(measure(), ElementsAre(0, 0, 7, 7, 0)) << "Outside of a level";
    playing.level = &level;
    // The board with index 1 is being played. The one before it gives 3 completed goals and the
    // one after it 10 remaining, so the total is 3 + 7 + 10 = 20. The 7 comes from the calculator
    // and replaces the 3 of the level. An index without a board, 5, has 0 goals.
    EXPECT_THAT(measure(), ElementsAre(3, 10, 20, 7, 0));
}

}
