/*
 * Checks how TargetSelectMechanic picks cells and which cells the individual rules let pass. Rules
 * are components on scene objects of their own, handed to the mechanic as a list whose order
 * matters. ColumnRule passes fixed columns, so that expected picks can be worked out by hand, and
 * Goal wants one block definition. The tests cover selection by rules, repeated questions, the
 * verdict of each rule, and rules that rank cells by trait values.
 */
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Breaking/TargetRules.h"
#include "SecondEngine/Breaking/TargetSelectMechanic.h"

namespace PuzzleGame {

namespace {

// Lets only the cells of these columns pass.
struct ColumnRule final : TargetRule {
    static void Describe(TypeDescription<ColumnRule> type) { type.Base<TargetRule>(); }
    bool Pass(const Vector3Int &cell) override { return std::ranges::count(columns, cell.x) > 0; }
    std::vector<int32_t> columns;
};
DESCRIBED_TYPE(ColumnRule, "Tests.ColumnRule")

struct Goal final : Component, IBlockGoal {
    static void Describe(TypeDescription<Goal> type) { type.Base<Component>(); }
    bool MatchesDef(const Block &block) const override { return block.Definition() == wanted; }
    Ref<BlockDefinition> wanted;
};
DESCRIBED_TYPE(Goal, "Tests.BlockGoal")

struct TargetTest : BoardTest {
    using Rules = std::vector<Ref<TargetRule>>;

    template <typename T>
    static T &New() {
        return *SceneObject::New("Rule")->AddComponent<T>();
    }
    static ColumnRule &Columns(std::vector<int32_t> columns) {
        auto &rule = New<ColumnRule>();
        rule.columns = std::move(columns);
        return rule;
    }
    // Returns the columns of `count` targets.
    std::vector<int32_t> Targets(const Rules &rules, int32_t count) {
        std::vector<Vector3Int> cells;
        select.TryGetTargets(rules, count, cells);
        std::vector<int32_t> columns;
        for (const Vector3Int &cell : cells)
            columns.push_back(cell.x);
        return columns;
    }

    TargetSelectMechanic &select = Add<TargetSelectMechanic>();
};

}

TEST_F(TargetTest, RulesSelectBeforeChanceDoes) {
    Load({"RGBYPOR"});
    std::vector<Vector3Int> pool;
    for (int32_t x = 0; x < 7; ++x)
        pool.emplace_back(x, 0);
    int32_t selected = 0;
    const Rules rules{&Columns({1, 4}), &Columns({2, 6})};
    // The first rule finds columns 1 and 4, which is short of three, so the second is asked too
    // and adds 2 and 6. All its matches are kept, which makes four. The selected cells are moved
    // to the front of the pool, those of the first rule before those of the second.
    EXPECT_TRUE(select.TrySelect(pool, rules, 3, selected));
    EXPECT_EQ(selected, 4);
    pool.resize(4);
    EXPECT_THAT(pool, testing::ElementsAre(Vector3Int(4, 0), Vector3Int(1, 0), Vector3Int(6, 0), Vector3Int(2, 0)));
    const int32_t next = simulator.Randomizer().CreateInt(0, 1'000'000);
    // Loading the same state starts the random sequence again. The first number after the load
    // equals the one drawn after TrySelect, so the selection used up none.
    Load(*state);
    EXPECT_EQ(simulator.Randomizer().CreateInt(0, 1'000'000), next) << "nothing was drawn";

    // Nine cells can't be had from a pool of four: the call fails, but selected still tells how
    // many there are.
    EXPECT_FALSE(select.TrySelect(pool, {}, 9, selected));
    EXPECT_EQ(selected, 4);
}

TEST_F(TargetTest, EachQuestionGoesOnFromTheLastOne) {
    // Of the six columns, 1, 2 and 3 pass this rule and 0, 4 and 5 don't. Three candidates are
    // left either way, so five questions in a row must come back to cells already given.
    Set(select, "cellExclusionRules", Rules{&Columns({1, 2, 3, 9})});
    std::vector<Vector3Int> first;
    for (int32_t game = 0; game < 2; ++game) {
        Load({"RGBYPO"});
        std::vector<Vector3Int> targets(5);
        for (Vector3Int &target : targets)
            EXPECT_TRUE(select.TryGetTarget(target));
        EXPECT_TRUE(first.empty() || first == targets);
        first = targets;
    }
    simulator.onCellAdded.Action.Add([this](const Vector3Int &cell) { select.OnCellAdded(cell); });
    simulator.AddCell({8, 0});
    simulator.AddCell({9, 0});
    // Of the new columns only 9 passes the rule, so just one of the two becomes a candidate and
    // there are now four. Five targets are too many, but index 3, the fourth, exists until its
    // cell is removed. A failed GetTarget also resets the cell it was given.
    EXPECT_FALSE(select.CalculateTargets(5));
    Vector3Int cell;
    EXPECT_TRUE(select.GetTarget(cell, 3));
    // A cell that is removed is no longer selected.
    select.OnCellRemoved(cell);
    EXPECT_FALSE(select.GetTarget(cell, 3));
    EXPECT_EQ(cell, Vector3Int());
}

TEST_F(TargetTest, RulesLookAtBlocksCellsAndGoals) {
    auto &crate = Define('C', "Crate");
    legend["G"].cellTraits.SetValue(&Trait("covered"), 1);
    auto &valid = New<ValidBlockTargetRule>();
    auto &traits = New<TraitRule>();
    Set(traits, "traitFilter", TraitFilter{{{&Trait("movable"), 1}}});
    auto &cellTraits = New<CellTraitRule>();
    Set(cellTraits, "traitFilter", TraitFilter{{{&Trait("covered"), 0}}});
    auto &layer = New<DepthRule>();
    Set(layer, "depths", std::vector<Ref<PuzzleGame::Trait>>{&Trait("upper")});
    // The default value of a depth trait is the z it stands for, so upper means cells with z = 1.
    Trait("upper").SetDefaultValue(1);
    auto &goal = New<Goal>();
    goal.wanted = &crate;
    auto &goals = New<GoalsRule>();
    Set(goals, "goalControllers", std::vector<Ref<IBlockGoal>>{&goal});
    Set(goals, "additionalDepths", std::vector<Ref<PuzzleGame::Trait>>{&Trait("upper")});
    auto &kinds = New<BlockPassTargetRule>();
    Set(kinds, "blockPassList", std::vector<BlockPassTargetRule::BlockPass>{{&crate, {}, 99}, {&pastry, {}, -1}});

    Load({"RGC.B"}, {{"   C "}});
    EXPECT_TRUE(simulator.TryLock(At(0, 0), this));
    // Column 0 is locked, 1 has a covered cell, 2 holds a crate and 3 is empty below but has a
    // crate at z = 1. So the locked and the empty column fail valid, while goals accepts 3 through
    // its additional depth. No cell with z = 0 passes layer.
    const struct {
        TargetRule &rule;
        std::vector<int32_t> passed;
    } cases[]{
        {valid, {1, 2, 4}}, {traits, {0, 1, 4}}, {cellTraits, {0, 2, 3, 4}},
        {layer, {}},        {goals, {2, 3}},     {kinds, {0, 1, 4}},
    };
    Targets({&valid, &layer, &goals, &traits, &cellTraits, &kinds}, 1);
    for (const auto &[rule, expected] : cases) {
        std::vector<int32_t> passed;
        for (int32_t x = 0; x < 5; ++x) {
            if (rule.Pass({x, 0}))
                passed.push_back(x);
        }
        EXPECT_EQ(passed, expected) << Type::OfObject(rule).Name();
    }
    EXPECT_TRUE(layer.Pass({3, 0, 1}));
}

TEST_F(TargetTest, TheHighestTotalsComeFirst) {
    auto &totals = New<MaxValuesRuleData>();
    Rules rules{&totals};
    std::vector<Ref<AtLeastValueRule>> steps;
    for (int32_t i = 0; i < 2; ++i) {
        auto &step = New<AtLeastValueRule>();
        Set(step, "maxValuesRuleData", Ref<MaxValuesRuleData>(&totals));
        steps.push_back(&step);
        rules.push_back(&step);
    }
    Set(totals, "atLeastValueRules", steps);
    Set(totals, "trait", Ref<PuzzleGame::Trait>(&Trait("hitPoints")));
    Trait("upper").SetDefaultValue(1);
    Set(totals, "validDepths", std::vector<Ref<PuzzleGame::Trait>>{&Trait("lower"), &Trait("upper")});
    Load({"RGBY"}, {{" RR "}});
    At(0, 0).SetTrait(&Trait("hitPoints"), 4);
    At(2, 0).SetTrait(&Trait("hitPoints"), 2);
    // If an untouched block counts 1 hit point, the sums over both depths are 4, 2, 3 and 1 from
    // left to right. Column 2 beats column 1 because its lower block was raised to 2, and both
    // have an R above.
    EXPECT_THAT(Targets(rules, 2), testing::ElementsAre(0, 2));
}

}
