/*
 * Steps effectors by hand over small boards and compares the cells they reach and the delays they
 * pass on. Their effect only writes down its calls and leaves the board as it was, so one board
 * can serve several firings. A test defines its effectors, calls Start, which also opens a resolve
 * and a queue, and then mostly calls Fire, which returns the log of each step separately. The
 * services hand out a configuration that tests may change between firings. Colour effectors have a
 * fixture of their own, which fires a rainbow from (0, 0).
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Effects/ColorEffectorDefinition.h"
#include "MatchGame/Effects/DistanceEffectorDefinition.h"
#include "MatchGame/Effects/ShapeEffectorDefinition.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using testing::IsEmpty;
using Key = Properties::Key;
using Steps = std::vector<std::string>;

namespace {

// Logs the cell and the delay of each application: "3,4@100".
class TracingEffect : public EffectDefinition {
public:
    // Adds no commands, so the queues hold only what the effector itself puts there. The trace is
    // mutable because Apply is const.
    bool Apply(Simulator &, const Vector3Int &cubeKey, Queue &, const EffectCall &call) const override {
        trace.push_back(std::to_string(cubeKey.x) + "," + std::to_string(cubeKey.y) + "@" +
                        std::to_string(call.parentDelay));
        return true;
    }
    mutable Steps trace;
};

class TestServices : public BoardServices {
public:
    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return shared; }
    void OnEffectorComplete(const BlockModel &, const BreakContext *,
                            std::span<BlockModel *const> effectedBlocks) const override {
        completed.push_back(static_cast<int>(effectedBlocks.size()));
    }
    // Tests write through this pointer, and the board reads the same object through the const one.
    // It has to be declared first, because shared is initialised from it.
    std::shared_ptr<BoardConfiguration> configuration = std::make_shared<BoardConfiguration>();
    std::shared_ptr<const BoardConfiguration> shared = configuration;
    mutable std::vector<int> completed;
};

struct EffectorTest : testing::Test {
    template <typename E>
    E &Define() {
        E &effector = test.Make<E>("Effector" + std::to_string(count++));
        effector.effectDefinition = &effect;
        return effector;
    }
    // Effectors are fired outside Resolve, so the resolve is opened by hand. The queue is null
    // until then and Fire dereferences it, so this must come first.
    void Start(std::vector<std::string> rows = std::vector<std::string>(9, "RGBYPRGBY")) {
        test.init.services = &services;
        test.Start(std::move(rows));
        test.simulator->StartResolve("Test", test.simulator->RecordingQueue());
        queue = &test.simulator->NewQueue(Queue::Order::Series);
    }
    // Returns what each step of the effector has logged.
    std::vector<Steps> Fire(const EffectorDefinition &effector, const Vector2Int &cell, const EffectorCall &call = {}) {
        EffectorEnumerator enumerator =
            effector.CreateEnumerator(*test.simulator, *test.At(cell.x, cell.y), *queue, call);
        std::vector<Steps> steps;
        for (bool goesOn = true; goesOn;) {
            effect.trace.clear();
            // Advance returns false on the last step, but that step may still have reached cells,
            // so its log is kept before the loop ends. A finished enumerator has to go on
            // returning false.
            goesOn = enumerator.Advance();
            steps.push_back(effect.trace);
        }
        EXPECT_FALSE(enumerator.Advance());
        return steps;
    }

    TestBoard test;
    TestServices services;
    TracingEffect &effect = test.Make<TracingEffect>("Trace");
    Queue *queue = nullptr;
    int count = 0;
};

ShapeModel::Root Rays(std::vector<Vector2Int> directions, uint32_t delay = 0) {
    return {.directions = std::move(directions), .delay = delay};
}

TEST_F(EffectorTest, RaysGoStepByStepUntilAllHaveLeftTheBoard) {
    auto &line = Define<ShapeEffectorDefinition>();
    line.shape.roots = {Rays({{1, 0}, {-1, 0}})};
    Start();
    const std::vector<Steps> steps = Fire(line, {3, 4});
    // From x = 3 the right ray has six cells and the left ray four. Steps 0 to 5 reach cells, and
    // a seventh finds both rays outside.
    ASSERT_EQ(steps.size(), 7u);
    // Both rays begin on the source cell, so it is reached twice.
    EXPECT_EQ(steps[0], Steps({"3,4@0", "3,4@0"}));
    EXPECT_EQ(steps[1], Steps({"4,4@100", "2,4@100"}));
    EXPECT_EQ(steps[5], Steps({"8,4@500"}));
    // One completion is reported, with no blocks, since the tracing effect touches none.
    EXPECT_EQ(services.completed, std::vector{0});

    // A distance of 3 allows steps 0, 1 and 2, so step 3 is empty. The 0 set afterwards lifts the
    // limit.
    line.maxDistance = 3;
    EXPECT_THAT(Fire(line, {3, 4})[3], IsEmpty());
    line.maxDistance = 0;
    line.enableSkipStep0Control = true;
    services.configuration->gameplay.skipShapeEffectorDirectionStep0 = true;
    EXPECT_THAT(Fire(line, {3, 4})[0], IsEmpty());
    EXPECT_EQ(Fire(line, {3, 4})[1].size(), 2u);

    // All steps now run in one Advance, while the delays still grow by 100 per cell. From x = 7
    // the right ray ends after one cell and the left ray goes on alone. The source cell is still
    // skipped.
    line.enableMoveNextProcessOnce = true;
    EXPECT_EQ(
        Fire(line, {7, 0}),
        std::vector({Steps({"8,0@100", "6,0@100", "5,0@200", "4,0@300", "3,0@400", "2,0@500", "1,0@600", "0,0@700"})}));
    // A ray without a direction reaches no cell.
    line.shape.roots = {Rays({{0, 0}})};
    EXPECT_THAT(Fire(line, {7, 0}), ElementsAre(IsEmpty()));
}

TEST_F(EffectorTest, DelaysGrowWithTheStepsAndShrinkWithTheSpeed) {
    auto &ray = Define<ShapeEffectorDefinition>();
    ray.shape.roots = {Rays({{0, 1}}, 50)};
    ray.configSpeedGetter = &test.Make<Norvex::EffectorSpeedFloatGetter>("Speed");
    ray.effectorSpeedType = EffectorDefinition::EffectorSpeedType::BOMB_BREAKER;
    // BOMB_BREAKER reads entry 2. The reference leads into the live configuration, so the later
    // change to 0 takes effect without another Start.
    float &speed = services.configuration->effects.effectorSpeeds[2];
    speed = 2;
    Start();
    // The speed divides the root's delay and the steps but not the parent's delay: 200 + (50 + 3 *
    // 100) / 2 = 375.
    EXPECT_EQ(Fire(ray, {0, 0}, {.parentDelay = 200})[3], Steps({"0,3@375"}));
    speed = 0;
    EXPECT_EQ(Fire(ray, {0, 0})[1], Steps({"0,1@150"})) << "Without a speed it is 1";
}

TEST_F(EffectorTest, SpreadsFromTheChosenCellOfALargeBlock) {
    BlockDefinition &large = test.DefineBlock('W', "Wall");
    large.variants[0]->gridSize = {2, 2};
    auto &point = Define<ConfigShapeEffectorDefinition>();
    point.configShape = &test.Make<ConfigShape>("Point");
    Start({"RGBYPRGBY", "RGBW.RGBY", "RGB..RGBY", "RGBYPRGBY", "RGBYPRGBY", "RGBYPRGBY", "RGBYPRGBY", "RGBYPRGBY"});
    // The wall covers x 3 to 4 and y 5 to 6, and its own cell is the top left one. Offsets count
    // to the right and down and are limited to the block: {5, 1} becomes {1, 1}, which is (4, 5),
    // and {0, 9} becomes {0, 1}, which is (3, 5).
    const std::pair<Vector2Int, std::string> cases[] = {
        {{0, 0}, "3,6@0"}, {{5, 1}, "4,5@0"}, {{-3, 0}, "3,6@0"}, {{0, 9}, "3,5@0"}};
    for (const auto &[offset, cell] : cases)
        EXPECT_EQ(Fire(point, {3, 6}, {.gridOffset = offset})[0], Steps({cell}));
    point.centerEffect = true;
    EXPECT_EQ(Fire(point, {3, 6}, {.gridOffset = {1, 1}})[0], Steps({"4,4@0"}));
}

TEST_F(EffectorTest, RectanglesTakeTheirSizeFromTheConfiguration) {
    auto &bomb = Define<ConfigShapeEffectorDefinition>();
    auto &shape = test.Make<ConfigShape>("Bomb");
    shape.shapeName = "bomb";
    shape.defaultDistance = {1, 1};
    bomb.configShape = &shape;
    Start();
    // The square reaches one cell each way, but in the corner only four of its nine cells are on
    // the board. Each column and each row away from the centre adds 100, so (1, 1) gets 10 + 200.
    EXPECT_EQ(Fire(bomb, {0, 0}, {.parentDelay = 10}),
              std::vector({Steps({"0,0@10", "0,1@110", "1,0@110", "1,1@210"})}));
    auto &custom = services.configuration->gameplay.customShapeForShapeEffector;
    custom = std::make_shared<Norvex::GameplayConfig::CustomShapeForShapeEffector>();
    // The entry is found by shapeName and replaces defaultDistance. The huge reach is cut off at
    // the edge of the board, which leaves one line of 9 cells.
    custom->customShapes["bomb"] = {0, 1000000000};
    EXPECT_EQ(Fire(bomb, {0, 0})[0].size(), 9u);
}

TEST_F(EffectorTest, ShowsItsStartEvenIfItReachesNothing) {
    auto &silent = Define<ShapeEffectorDefinition>();
    silent.audioClipIndex2 = 3;
    silent.effectorVibrationDefinitions = {{.delay = 150}};
    Start();
    // Without roots the first step is also the last, so Apply returns false. The commands for the
    // start are queued all the same.
    EXPECT_FALSE(silent.Apply(*test.simulator, *test.At(0, 0), *queue, {.parentDelay = 200}));
    ASSERT_EQ(queue->Commands().size(), 1u) << "Together";
    const auto &together = dynamic_cast<const Queue &>(*queue->Commands()[0]);
    ASSERT_EQ(together.Commands().size(), 2u);
    EXPECT_EQ(dynamic_cast<const PlayAudio &>(*together.Commands()[0]).index, 3);
    // The parent's 200 and the vibration's own 150.
    EXPECT_EQ(together.Commands()[1]->delay, 350u);
}

TEST_F(EffectorTest, DistanceTakesTheNearestWholeNumber) {
    auto &wave = Define<DistanceEffectorDefinition>();
    // The index is the rounded distance. (2, 2) is 2.83 away, which rounds to 3 and lies past the
    // end, so it gets 200.
    wave.delaysPerDistance = {0, 100, 200};
    Start({"RGB", "RGB", "RGB", "RGB"});
    // The diagonal neighbour's distance of 1.41 is rounded to 1. Distances beyond delaysPerDistance get its last delay.
    EXPECT_EQ(Fire(wave, {0, 0})[0], Steps({"0,0@0", "0,1@100", "1,0@100", "1,1@100", "0,2@200", "0,3@200", "1,2@200",
                                            "1,3@200", "2,0@200", "2,1@200", "2,2@200", "2,3@200"}));
}

TEST_F(EffectorTest, AListFiresItsMembersTogether) {
    auto &column = Define<ShapeEffectorDefinition>();
    column.shape.roots = {Rays({{0, 1}})};
    auto &row = Define<ShapeEffectorDefinition>();
    row.shape.roots = {Rays({{1, 0}})};
    row.enableMoveNextProcessOnce = true;
    auto &list = Define<ListEffectorDefinition>();
    list.effectors = {&column, &row};
    list.effectorControllerDefinitions = {&test.Make<EffectorControllerDefinition>("A")};
    row.effectorControllerDefinitions = {&test.Make<EffectorControllerDefinition>("B")};
    Start({"RGB", "RGB"});
    // The row is done within the first step, and the list goes on until the column is done, too.
    // It applies nothing of its own: (0, 0) is logged once for each member.
    EXPECT_EQ(Fire(list, {0, 0}),
              std::vector({Steps({"0,0@0", "0,0@0", "1,0@100", "2,0@200"}), Steps({"0,1@100"}), Steps()}));
    std::string views;
    // The list's own controllers come before those of its members.
    list.ForEachController([&](const EffectorControllerDefinition &view) { views += view.Name(); });
    EXPECT_EQ(views, "AB");
    // Apply tells whether steps remain, and here the column still has some.
    EXPECT_TRUE(list.Apply(*test.simulator, *test.At(0, 0), *queue));
    EXPECT_FALSE(row.Apply(*test.simulator, *test.At(0, 0), *queue)) << "Its only step is its last";
}

struct ColorEffectorTest : EffectorTest {
    // The sorted cells that the effector reaches.
    std::vector<std::string> Cells(const EffectorCall &call = {}) {
        // Only the first step is read. Cutting off the delays and sorting keeps the comparison
        // independent of the order in which cells are reached.
        Steps steps = Fire(rainbow, {0, 0}, call)[0];
        for (std::string &step : steps)
            step.resize(step.find('@'));
        std::sort(steps.begin(), steps.end());
        return steps;
    }
    // Define can be called here because the base fixture is complete before these members are
    // initialised.
    ColorEffectorDefinition &rainbow = Define<ColorEffectorDefinition>();
    BlockDefinition &special = test.DefineSpecial('S', "Rainbow");
};

TEST_F(ColorEffectorTest, ChoosesTheColour) {
    // S is a red rainbow: DefineSpecial gives it the first colour.
    Start({"GBB", "GRY", "SGB"});
    BreakContext cause;
    // The cause names no colour yet, so the rainbow takes its own and reaches itself as well.
    EXPECT_THAT(Cells({.breakContext = &cause}), ElementsAre("0,0", "1,1"));
    cause.targetColorIndex = 3;
    EXPECT_THAT(Cells({.breakContext = &cause}), ElementsAre("2,1"));

    // The instigator's colour goes before targetColorIndex, which is still 3: green is chosen over
    // yellow. When the instigator is red like the rainbow, index 3 decides again.
    rainbow.targetInstigatorColor = true;
    cause.instigator.Set(test.At(1, 0));
    EXPECT_THAT(Cells({.breakContext = &cause}), ElementsAre("0,1", "0,2", "1,0"));
    cause.instigator.Set(test.At(1, 1));
    EXPECT_THAT(Cells({.breakContext = &cause}), ElementsAre("2,1")) << "Its own colour doesn't count";

    // Green and blue both have three blocks, but green is the first to reach three.
    rainbow.targetInstigatorColor = false;
    rainbow.mostPresentColor = true;
    EXPECT_THAT(Cells(), ElementsAre("0,1", "0,2", "1,0"));
}

TEST_F(ColorEffectorTest, FurtherColoursFollowAndTheSourceIsHitAtTheEnd) {
    rainbow.additionalRandomColors = 2;
    rainbow.ignoreLeastPresentColor = true;
    rainbow.delayInterval = 50;
    rainbow.interColorDelay = 1000;
    rainbow.damageSelfAtEnd = 1;
    Start({"GBBP", "GRYP", "SGBY"});
    std::vector<uint32_t> breaks;
    test.simulator->onBreakBlock.Add([&](BreakContext &, uint32_t delay, Queue &) { breaks.push_back(delay); });
    const Steps steps = Fire(rainbow, {0, 0}, {.parentDelay = 5})[0];
    // The two red blocks are hit first, 50 ms apart, although red is the rarest colour. Then two of the other four
    // colours are hit.
    ASSERT_GE(steps.size(), 6u);
    EXPECT_TRUE(steps[0].ends_with("@5") && steps[1].ends_with("@55")) << steps[0] << steps[1];
    // The third hit comes at 5 + 2 * 50 + 1000 = 1105, because the change of colour adds its
    // pause.
    EXPECT_TRUE(steps[2].ends_with("@1105")) << steps[2];
    // The tracing effect breaks nothing, so the single break is the rainbow's own. It counts 50
    // for each logged cell but not the pauses between colours: six cells would give 5 + 300 = 305.
    EXPECT_THAT(breaks, ElementsAre(5 + 50 * steps.size()));
    EXPECT_EQ(test.At(0, 0), nullptr);
}

TEST_F(ColorEffectorTest, PassesOverWhatTheFilterAndTheTilesRefuse) {
    rainbow.filterProperties = {{Key::Matchable, 1}};
    rainbow.blockTileProperties = {{.key = Key::IsBlocked, .value = 2}};
    rainbow.fireworkIndices = {4, -1};
    Start({"RRR", "SGB"});
    BoardDepthId &depth = test.DefineDepth(0);
    // The value has to fit as well as the key: the 2 here makes the rainbow pass over this red
    // block, while the 1 at (2, 1) doesn't. S is red, too, but the Matchable filter keeps it out.
    test.Board().GetTileModel({1, 1}).AddTileProperty({.key = Key::IsBlocked, .value = 2, .depthId = &depth}, 7);
    test.Board().GetTileModel({2, 1}).AddTileProperty({.key = Key::IsBlocked, .value = 1, .depthId = &depth}, 7);
    EXPECT_THAT(Cells(), ElementsAre("0,1", "2,1"));
    // There is a queue for each red block. It begins with the firework. The effect's commands would follow, but this
    // test's effect has none.
    const auto &together = dynamic_cast<const Queue &>(*queue->Commands()[1]);
    // Two queues for three red blocks, as the one on the refused tile gets none.
    ASSERT_EQ(together.Commands().size(), 2u);
    EXPECT_EQ(dynamic_cast<const ShowFirework &>(*dynamic_cast<const Queue &>(*together.Commands()[0]).Commands()[0])
                  .viewIndex,
              4);
}

}
