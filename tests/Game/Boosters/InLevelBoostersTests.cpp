/*
 * Checks the boosters used during a level in three layers. The first tests run the rules alone on
 * small boards written as text, where a Witness mechanic logs what each booster announces. The
 * next ones show the flights and check positions and parents at chosen frames. The last ones tap
 * in the running game and compare its board with a clone of the simulator that got the same input
 * directly, so they need no fixed expected board.
 */
#include "Game/Boosters/EffectMovers.h"
#include "Game/Boosters/InLevelBoosters.h"
#include "Game/GameFixture.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Effects/BreakEffectDefinition.h"
#include "MatchGame/Levels/LevelGames.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Presentation/Views/EffectorController.h"
#include "MatchGame/PresentedBoard.h"

#include "Engine/UI/Views/AnimatorView.h"
#include "Game/Events/BoosterEvents.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Window/Input.h"

#include <gmock/gmock.h>

using namespace Tarrowby;
using namespace MatchGame;
using Key = Properties::Key;

namespace {

// --- The rules ---

// The settings of Witness, a mechanic that writes down what boosters announce.
struct WitnessSettings : MechanicSettings {
    // Belongs to the fixture. OnBooster writes through it without a check, so it must be set
    // before a booster is used.
    std::vector<std::string> *log = nullptr;
};
class Witness final : public MechanicOf<WitnessSettings>, public Mechanic::IBoosterObserver {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &) override { return false; }
    // Writes the cells, the number of blocks, what happens to them and the delay, as in "(0, 0)(3,
    // 0) 2 moved at 0". Cells and blocks are counted apart: a line over five cells may hold only
    // two blocks.
    void OnBooster(Queue &, BoosterContext &context) override {
        std::string text;
        for (const Vector3Int &cubeKey : context.TargetCubeKeys)
            text += CellText(cubeKey.XY());
        text += " " + std::to_string(context.Targets.size()) + (context.BreaksAnyBlocks() ? " broken" : " moved");
        settings.log->push_back(text + " at " + std::to_string(context.TotalDelay(1)));
    }
};

// Returns the first command of type T in the queue and the queues inside it; null if there is none.
template <typename T>
const T *Find(const Queue &queue) {
    // Goes depth first, in the order of the commands. A queue is only searched, never returned
    // itself, and one without a match lets the search go on with the next command.
    for (const Command *command : queue.Commands()) {
        const auto *inner = dynamic_cast<const Queue *>(command);
        const T *found = inner ? Find<T>(*inner) : dynamic_cast<const T *>(command);
        if (found)
            return found;
    }
    return nullptr;
}

// R and G are pieces, C is a crate of two cells that stays where it is, and nothing moves or breaks W.
struct InLevelBoostersTest : testing::Test {
    InLevelBoostersTest() {
        // The crate and the pieces get the property that hit asks for below; W doesn't, which is
        // why walls outlast every booster here.
        test.DefineBlock('C', "Crate", {{Key::BreakableBooster, 1}}).variants[0]->gridSize = {2, 1};
        test.DefineBlock('W', "Wall");
        test.SetProperty(test.piece, Key::BreakableBooster, 1);
        test.AddMechanic<Witness>("Witness").log = &log;

        hit.propertyCheck = Key::BreakableBooster;
        sweep.effectDefinition = &hit;
        // Shows up as "at 50" in the log of the rows, while the columns are told with a delay of
        // 0.
        sweep.delayInterval = 50;
        sweep.effectorControllerDefinitions = {&test.Make<EffectorControllerDefinition>("View")};
    }

    // Adds a mechanic together with the input that feeds it, and returns the settings for the test
    // to fill in. The tests call it before Start.
    template <typename M, typename I>
    typename M::Settings &Add(const std::string &name) {
        typename M::Settings &settings = test.AddMechanic<M>(name);
        auto &input = test.Make<BoosterInputDefinitionOf<I>>(name + "Input");
        // The mechanic just added is the last in the list, so nothing may be added between the two
        // steps.
        input.subscribers = {test.rules.mechanics.back()};
        test.rules.inputDefinitions.push_back(&input);
        return settings;
    }
    // Gives the input its value, resolves the board and returns what Resolve reports. The input
    // must be empty afterwards even if the booster was refused, or the next Resolve would meet the
    // old target again.
    template <typename I, typename T>
    bool Use(const T &target, Queue *queue = nullptr) {
        test.simulator->GetInput<I>()->SetValue(target);
        const bool didChange = test.simulator->Resolve("Test", queue);
        EXPECT_FALSE(test.simulator->GetInput<I>()->HasValue());
        return didChange;
    }

    // Has to stay above hit and sweep, which are made by it while the members are being
    // initialized in this order.
    TestBoard test;
    BreakEffectDefinition &hit = test.Make<BreakEffectDefinition>("Hit");
    ShapeEffectorDefinition &sweep = test.Make<ShapeEffectorDefinition>("Sweep");
    std::vector<std::string> log;
};

TEST_F(InLevelBoostersTest, TakeOnlyWhatTheyCanUse) {
    Add<OvenMitt, OvenMittInput>("OvenMitt");
    Add<WoodenSpoon, WoodenSpoonInput>("WoodenSpoon");
    // The crate covers cells 2 and 3, so the row is five cells wide and (5, 0) lies just outside.
    test.Start({"RWC.G"});
    const struct {
        std::vector<Vector2Int> cells;
        bool isBreakable;
        bool isMovable;
    } cases[] = {
        {{}, false, false},
        {{{0, 0}}, true, true},
        {{{1, 0}}, false, false},
        {{{3, 0}}, true, false},
        {{{5, 0}}, false, false},
        {{{0, -1}}, false, false},
        {{{0, 0}, {4, 0}}, false, true},
        {{{0, 0}, {0, 0}}, false, false},
        {{{0, 0}, {2, 0}}, false, false},
        {{{0, 0}, {4, 0}, {0, 0}}, false, false},
    };
    // The spoon wants exactly one cell with a breakable block, and the second cell of the crate
    // counts too. The mitt takes one or two different cells with movable blocks; one is enough
    // because the first tap is checked before there is a second.
    for (const auto &[cells, isBreakable, isMovable] : cases) {
        EXPECT_EQ(test.simulator->GetInput<WoodenSpoonInput>()->IsValid(cells, test.Board()), isBreakable);
        EXPECT_EQ(test.simulator->GetInput<OvenMittInput>()->IsValid(cells, test.Board()), isMovable);
    }
    // Targets that aren't valid must be refused by the mechanics as well, with no announcement and
    // no change.
    EXPECT_FALSE(Use<WoodenSpoonInput>(Vector2Int(1, 0)));
    EXPECT_FALSE(Use<OvenMittInput>(DualVector2{{0, 0}, {2, 0}}));
    EXPECT_EQ(log, std::vector<std::string>());
    EXPECT_EQ(test.Rows(), "RWCCG");
}

// The line is cut to the blocks it meets: a tap on (6, 0) in "..R...G." gives the cells 2 to 6. In
// "WC.RW" five cells hold four blocks, as the crate counts once, and the walls are told among them
// though they stay. The first string is the top row, so in the column of five the G lies at (1, 1)
// and the empty cell below it is left out.
TEST_F(InLevelBoostersTest, LinesGoFromTheirFirstBlockToTheirLast) {
    Add<RollingPin, RollingPinInput>("RollingPin").effectorDefinition = &sweep;
    Add<PastryBag, PastryBagInput>("PastryBag").effectorDefinition = &sweep;
    const struct {
        bool isRow;
        std::vector<std::string> rows;
        Vector2Int tapped;
        std::string told;
        std::string left;
        std::string way;
    } cases[] = {
        {true, {"..R...G."}, {6, 0}, "(2, 0)(3, 0)(4, 0)(5, 0)(6, 0) 2 broken at 50", "........", "(2, 0)(6, 0)"},
        {true, {"RRR", ".R.", "RRR"}, {1, 1}, "(1, 1) 1 broken at 50", "RRR\n...\nRRR", "(1, 1)(1, 1)"},
        {true, {"WC.RW"}, {2, 0}, "(0, 0)(1, 0)(2, 0)(3, 0)(4, 0) 4 broken at 50", "W...W", "(0, 0)(4, 0)"},
        {false,
         {".R", ".R", ".W", ".G", "R."},
         {1, 4},
         "(1, 1)(1, 2)(1, 3)(1, 4) 4 broken at 0",
         "..\n..\n.W\n..\nR.",
         "(1, 1)(1, 4)"},
        {false, {"R", "C."}, {1, 0}, "(1, 0) 1 broken at 0", "R.\n..", "(1, 0)(1, 0)"},
    };
    for (const auto &[isRow, rows, tapped, told, left, way] : cases) {
        SCOPED_TRACE(told);
        // The rules must come out the same whether or not their commands are recorded; only the
        // recorded run has a view to look at.
        for (const bool isShown : {false, true}) {
            test.Start(rows);
            // Both boosters share sweep, so its direction has to be turned to fit the one in use.
            sweep.shape.roots = {{.directions = {isRow ? Vector2Int(1, 0) : Vector2Int(0, 1)}}};
            Queue *queue = isShown ? &test.simulator->RecordingQueue() : nullptr;
            EXPECT_TRUE(isRow ? Use<RollingPinInput>(tapped, queue) : Use<PastryBagInput>(tapped, queue));
            EXPECT_EQ(std::exchange(log, {}), std::vector({told}));
            EXPECT_EQ(test.Rows(), left);
            if (!queue)
                continue;
            // The view must span the same way as the cells told, and only the column waits for its
            // animation.
            const auto *view = Find<ShowEffectorView>(*queue);
            ASSERT_TRUE(view);
            EXPECT_EQ(CellText(view->cubeKey.XY()) + CellText(view->options.destKey.XY()), way);
            EXPECT_EQ(view->options.waitForAnimComplete, !isRow);
        }
    }
}

TEST_F(InLevelBoostersTest, TheSpoonHitsWhatTheMittHasBrought) {
    Add<OvenMitt, OvenMittInput>("OvenMitt");
    WoodenSpoonSettings &spoon = Add<WoodenSpoon, WoodenSpoonInput>("WoodenSpoon");
    spoon.effectorViewDefinition = &test.Make<WoodenSpoonEffectorControllerDefinition>("Flight");
    spoon.effectorDefinition = &sweep;
    // The mitt swaps cells 0 and 3, so the spoon on (0, 0) then meets the G that came from the far
    // end.
    test.Start({"R.WG"});
    EXPECT_TRUE(Use<OvenMittInput>(DualVector2{{0, 0}, {3, 0}}));
    EXPECT_EQ(test.Rows(), "G.WR");
    // With no effect set, the spoon still reports a change and is announced, but the G stays.
    EXPECT_TRUE(Use<WoodenSpoonInput>(Vector2Int(0, 0))) << "Also without an effect";
    EXPECT_EQ(test.Rows(), "G.WR");
    spoon.effectDefinition = &hit;
    EXPECT_TRUE(Use<WoodenSpoonInput>(Vector2Int(0, 0)));
    EXPECT_EQ(test.Rows(), "..WR");
    // Both uses of the spoon are told alike, so the announcement doesn't depend on whether
    // anything really broke.
    EXPECT_EQ(log, std::vector<std::string>(
                       {"(0, 0)(3, 0) 2 moved at 0", "(0, 0) 1 broken at 3050", "(0, 0) 1 broken at 3050"}));
}

// --- The views ---

struct BoosterViewsTest : PresentedBoardTest {
    // Shows the flight as the board does; returns the view.
    Norvex::View &Fly(const EffectorControllerDefinition &definition, const Vector3Int &from, const Vector3Int &to) {
        // The controller is kept in the fixture so that the view can still be examined after the
        // call; the next flight takes its place.
        flight = definition.CreateEffectorView({.board = board.get(), .cubeKey = from, .destKey = to});
        flight->Show({});
        return *flight->View();
    }
    static std::pair<Vector2, Vector2> WayOf(const Norvex::View &view) {
        const auto &mover = *view.GetComponent<AnimatedEffectorMover>();
        return {mover.StartPosition(), mover.EndPosition()};
    }

    Norvex::AnimatorView *prototype = SceneObject::New("Flight")->AddComponent<Norvex::AnimatorView>();
    std::shared_ptr<EffectorController> flight;
};

TEST_F(BoosterViewsTest, TheMittCarriesOneBlockThereAndTheOtherBack) {
    auto &definition = test.Make<OvenMittHandlerDefinition>("Mitt");
    // Each of the two ways takes 300 ms, which is 18 frames at 60 a second, so the whole swap is
    // over at 0.6 s.
    definition.prototype.swapTime = 300;
    definition.prototype.ovenMittViewPrefab = SceneObject::New("Mitt")->AddComponent<Norvex::View>();
    test.rules.commandHandlerDefinitions.push_back(&definition);
    Start({"R..G"});
    BlockView &first = *ViewAt(0, 0);
    BlockView &second = *ViewAt(3, 0);
    // Read before the flight, because the block must have this order again once it has arrived.
    const int order = first.GetSortingOrder();
    Queue &queue = Written();
    queue.Enqueue<Tarrowby::Commands::OvenMitt>(InSeries, test.At(0, 0)->key, test.At(3, 0)->key, 0u);
    board->Commands().Resolve(queue, Log("over"));
    const SceneObject *mitt = SceneObject::Find("Mitt(Clone)");
    // After 9 frames, half of the first way, the block is about halfway along its three cells and
    // carries the mitt.
    Step(9);
    EXPECT_NEAR(first.GetTransform()->LocalPosition().x, 1.5f, 0.2f);
    EXPECT_EQ(mitt->GetTransform()->Parent(), first.GetTransform());
    // Now at frame 27: the first block has arrived and the mitt is on its way back with the
    // second.
    Step(18);
    EXPECT_EQ(first.GetTransform()->LocalPosition().x, 3);
    EXPECT_EQ(first.GetSortingOrder(), order);
    EXPECT_EQ(mitt->GetTransform()->Parent(), second.GetTransform());
    Step(12);
    EXPECT_EQ(second.GetTransform()->LocalPosition().x, 0);
    // Looked up by name again, since the pointer from above no longer leads to a living object.
    EXPECT_FALSE(SceneObject::Find("Mitt(Clone)"));
    EXPECT_EQ(TakeLog(), std::vector<std::string>({"over at 0.6"}));
}

TEST_F(BoosterViewsTest, FlightsGoOverTheirCellsInTime) {
    prototype->GetOrAddComponent<Animator>();
    prototype->GetOrAddComponent<AnimatedEffectorMover>();
    Start({"RGBYRGBYR", "RGBYRGBYR", "RGBYRGBYR"});
    auto &pin = test.Make<RollingPinEffectorControllerDefinition>("Pin");
    pin.viewPrototype = prototype;
    pin.delay = 100;
    pin.startOffset = -1;
    const Norvex::View &view = Fly(pin, {2, 1, 0}, {6, 1, 0});
    // The offset of -1 moves the start from x = 2 to x = 1, while the end stays on its cell.
    EXPECT_EQ(WayOf(view), std::pair(Vector2(1, 1), Vector2(6, 1)));
    EXPECT_FLOAT_EQ(view.GetComponent<Animator>()->Speed(), 2);

    auto &spoon = test.Make<WoodenSpoonEffectorControllerDefinition>("Spoon");
    spoon.viewPrototype = prototype;
    // The spoon flies to the cell given first and ignores the second. It starts at (13, -2),
    // outside this board of nine by three cells.
    EXPECT_EQ(WayOf(Fly(spoon, {2, 1, 0}, {})), std::pair(Vector2(13, -2), Vector2(2, 1)));
    // No frame has passed yet, so the view must be put at its start when it is shown, or it would
    // flash somewhere else.
    EXPECT_EQ(flight->View()->GetTransform()->LocalPosition().XY(), Vector2(13, -2));
}

TEST_F(BoosterViewsTest, MoversFollowLinesAndArcs) {
    auto &mover = *SceneObject::New("Mover")->AddComponent<AnimatedEffectorMover>();
    mover.SetLerpPositions({1, 1}, {3, 1});
    // Progress beyond 1 is held at the end of a line: x stays 3 and doesn't become 4.
    mover.t = 1.5f;
    Step();
    EXPECT_EQ(mover.GetTransform()->LocalPosition(), Vector3(3, 1, 0));
    mover.SetParabolicParams({0, 0}, {4, 0}, 1, 9.8f);
    // With a flight time of 1 the height is 4.9 * t * (1 - t), which gives 1.225 at the middle, 0
    // at the end and about -3.7 at 1.5. Unlike the line, the arc isn't stopped at its end.
    EXPECT_NEAR(mover.GetParabola(0.5f).y, 1.225f, 1e-5f);
    EXPECT_NEAR(mover.GetParabola(1).y, 0, 1e-5f);
    EXPECT_LT(mover.GetParabola(1.5f).y, -1) << "It goes on";
}

TEST_F(BoosterViewsTest, DropsStayOnTheWayAndGoWithTheBag) {
    const auto bag = Load<Template>("Bag", R"({ "type": "Template", "object": { "components": {
        "AnimatedEffectorMover": { "endPos": [0, 30] },
        "PastryBagDropSpawner": { "DropViewTemplate": "#Drop" } } },
        "#Drop": { "type": "Template", "object": { "name": "Drop", "components": { "View": {} } } } })");
    SceneObject *object = Instantiate(bag->Root(), SceneObject::New("Board")->GetTransform());
    const auto countAt = [&](float progress) {
        object->GetComponent<AnimatedEffectorMover>()->t = progress;
        Step();
        return Stage::Current().FindComponents<Norvex::View>().size();
    };
    // Views that exist before any progress are counted first and taken off below.
    const size_t others = countAt(0);
    // The way is 30 long and gets one drop per unit, so half of it gives 15. Going back to 0.2
    // takes none away and adds none.
    EXPECT_EQ(countAt(0.5f) - others, 15u);
    EXPECT_EQ(countAt(0.2f) - others, 15u);
    EXPECT_EQ(countAt(1) - others, 30u);
    EXPECT_EQ(Stage::Current().FindComponents<Norvex::View>().back()->GetTransform()->LocalPosition().y, 29);
    Destroy(object);
    // The drops must be gone once a frame has passed after the bag was destroyed.
    Step();
    EXPECT_EQ(Stage::Current().FindComponents<Norvex::View>().size(), others);
}

// --- The game ---

struct BoosterInputTest : GameTest {
    BoosterInputTest() {
        Player().SetUnlockedLevel(6);
        Play();
        Norvex::Services::Event()->AddEventHandler<BoosterUseStartEvent>(
            [this](BoosterUseStartEvent &event) { log.push_back(event.BoosterId); });
        Norvex::Services::Event()->AddEventHandler<BoosterUseCompletedEvent>([this] { log.push_back("over"); });
    }
    // Works for each event type that has a BoosterId.
    template <typename Event>
    void Send(const std::string &booster) {
        Event event;
        event.BoosterId = booster;
        Norvex::Services::Event()->Dispatch(event);
    }
    // Goes through the camera, so it tests the way from the screen to the cell too. Press and
    // release come in separate frames, as with a real finger.
    void Tap(const Vector2Int &cell) {
        const Vector3 place = Board().View().GetWorldPosition({cell, 0});
        Hostside::Input::PostTouch(TouchPhase::Began, Camera::Main()->WorldToScreenPoint(place).XY());
        Step();
        Hostside::Input::PostTouch(TouchPhase::Ended, Camera::Main()->WorldToScreenPoint(place).XY());
        Step();
    }
    // The cells of all movable pieces, in the order of ForEachBlock.
    std::vector<Vector2Int> Pieces() {
        std::vector<Vector2Int> cells;
        Board().Board().ForEachBlock([&](BlockModel &block) {
            if (Board().Board().GetBool(block, Key::Movable))
                cells.push_back(block.GridKey());
        });
        return cells;
    }

    std::vector<std::string> log;
};

TEST_F(BoosterInputTest, ATapPlaysWhatTheRulesPlayAlone) {
    const int32_t moves = Moves().GetValue();
    const struct {
        std::string booster;
        void (*use)(Simulator &simulator, const Vector2Int &cell);
    } cases[] = {
        {"SpoonBooster",
         [](Simulator &simulator, const Vector2Int &cell) { simulator.InjectInput<WoodenSpoonInput>("Test", cell); }},
        {"RollingPinBooster",
         [](Simulator &simulator, const Vector2Int &cell) { simulator.InjectInput<RollingPinInput>("Test", cell); }},
        {"PastryBagBooster",
         [](Simulator &simulator, const Vector2Int &cell) { simulator.InjectInput<PastryBagInput>("Test", cell); }},
    };
    for (const auto &[booster, use] : cases) {
        SCOPED_TRACE(booster);
        // Asked anew each round, because the booster before has changed the board.
        const Vector2Int cell = Pieces()[10];
        // Cloned before the tap, so that both start from the same state. The boards can match only
        // if the clone also takes along whatever decides the new pieces.
        const std::unique_ptr<Simulator> alone = Board().GetSimulator().Clone();
        use(*alone, cell);
        EXPECT_TRUE(alone->Resolve("Test"));

        Send<BoosterInputEnableEvent>(booster);
        Tap(cell);
        EXPECT_EQ(State(), MatchGame::InputState::RESOLVING);
        StepUntilReady();
        EXPECT_EQ(DescribeBoard(Board().Board()), DescribeBoard(alone->Board()));
        EXPECT_EQ(std::exchange(log, {}), std::vector<std::string>({booster, "over"}));
    }
    // Using boosters must not cost any moves.
    EXPECT_EQ(Moves().GetValue(), moves);
}

TEST_F(BoosterInputTest, TheMittTakesTwoTaps) {
    const std::vector<Vector2Int> cells = Pieces();
    const std::string before = DescribeBoard(Board().Board());
    Send<BoosterInputEnableEvent>("OvenMittBooster");
    // A second tap on the same cell takes its mark away.
    Tap(cells.front());
    Tap(cells.front());
    Tap(cells.back());
    // The third tap counts as the first mark again, so the mitt still waits for its second cell.
    EXPECT_EQ(State(), Tarrowby::InputState::OVEN_MITT);
    Send<BoosterUseCanceledEvent>("OvenMittBooster");
    EXPECT_EQ(State(), MatchGame::InputState::SWAP);
    // After cancelling, the old mark must be forgotten: this tap would otherwise complete a swap.
    Tap(cells.front());
    EXPECT_EQ(DescribeBoard(Board().Board()), before);
    EXPECT_EQ(log, std::vector<std::string>());

    const std::unique_ptr<Simulator> alone = Board().GetSimulator().Clone();
    alone->InjectInput<OvenMittInput>("Test", DualVector2{cells.front(), cells.back()});
    EXPECT_TRUE(alone->Resolve("Test"));
    Send<BoosterInputEnableEvent>("OvenMittBooster");
    Tap(cells.front());
    Tap(cells.back());
    EXPECT_EQ(State(), MatchGame::InputState::RESOLVING);
    // Sent in the middle of a turn, this must neither change the state nor leave a trace in the
    // log checked at the end.
    Send<BoosterInputEnableEvent>("SpoonBooster");
    EXPECT_EQ(State(), MatchGame::InputState::RESOLVING) << "Not before the turn is over";
    StepUntilReady();
    EXPECT_EQ(DescribeBoard(Board().Board()), DescribeBoard(alone->Board()));
    EXPECT_EQ(log, std::vector<std::string>({"OvenMittBooster", "over"}));
}

}
