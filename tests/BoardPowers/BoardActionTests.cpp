#include "BoardPowers/PowerFixture.h"

#include "BoardPowers/Actions/BoardActions.h"
#include "BoardPowers/Actions/ChargeActions.h"
#include "BoardPowers/Actions/CollectActions.h"
#include "BoardPowers/Actions/EffectorActions.h"
#include "BoardPowers/Actions/EventActions.h"
#include "BoardPowers/Actions/GridKeyActions.h"
#include "BoardPowers/Actions/LoopActions.h"
#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "BoardPowers/Modules/ChargedReminderModule.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/Modules/EventsModule.h"
#include "BoardPowers/Modules/GridKeysModule.h"
#include "BoardPowers/Modules/TargetingModule.h"
#include "BoardPowers/PowerEvents.h"
#include "BoardPowers/PowersMechanic.h"

#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/TestBoard.h"

namespace BoardPowers {
namespace {

using MatchGame::BreakContext;
using MatchGame::Queue;
using MatchGame::Simulator;

// Breaks the block, and logs the cell and the delay.
struct NotedHit final : MatchGame::EffectDefinition {
    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
               const MatchGame::EffectCall &call) const override {
        hits.push_back(ToText(cubeKey.x) + "," + ToText(cubeKey.y) + " " + ToText(int32_t(call.parentDelay)));
        BreakContext context;
        context.targetCubeKey = cubeKey;
        return simulator.TryBreakBlock(context, call.parentDelay, queue);
    }
    std::string TakeHits() const { return Join("; ", std::exchange(hits, {})); }

    mutable std::vector<std::string> hits;
};

struct BoardActionTest : PowerTest {
    // A board without views, whose only mechanics are those for powers.
    void Start(std::vector<std::string> rows) {
        auto &powers = test.DefineMechanic<PowersMechanic>("Powers");
        auto &asked = test.DefineMechanic<PowersMechanic>("Asked");
        test.rules.mechanics = {&powers, &asked};
        test.AddInput<PowerInput>({&powers});
        auto &resolves = test.Make<PowerResolveInputDefinition>("PowerResolveInput");
        resolves.subscribers = {&asked};
        test.rules.inputDefinitions.push_back(&resolves);
        test.Start(std::move(rows));
        board = std::make_shared<BlindPowersBoardCommunicator>(*test.simulator);
    }
    // Gives the power its modules: a charge of this many pieces, a list of cells, and events.
    void GiveModules(int32_t charge = 1) {
        auto &charging = Make<ChargingModuleDefinition>("Charge");
        charging.count = charge;
        power->modules = {&charging, &Make<GridKeysModuleDefinition>("Keys"),
                          &Make<PlainPowerModuleDefinition<EventsModule>>("Events")};
    }
    PowerActionDefinition &Cell(int x, int y) {
        auto &cell = Make<DefinedLocationActionDefinition>("Cell");
        cell.gridKey = {x, y};
        return cell;
    }
    template <typename Effector>
    Effector &Hitting() {
        auto &effector = Make<Effector>("Effector");
        effector.effectDefinition = &hit;
        return effector;
    }
    PowerActionDefinition &Resolve() { return Make<ResolveBoardActionDefinition>("Resolve"); }
    void Break(int x, int y) {
        BreakContext context;
        context.targetCubeKey = {x, y, 0};
        test.simulator->TryBreakBlock(context, 0, test.simulator->CountingQueue());
    }

    MatchGame::TestBoard test;
    NotedHit &hit = test.Make<NotedHit>("Hit");
};

TEST_F(BoardActionTest, ALineGoesFromEndToEndWithItsFirework) {
    Start(std::vector<std::string>(9, "RGBRGBRGB"));
    for (const int32_t row : {7, 8})
        test.Board().GetTileModel({4, row}).isEmpty = true;
    auto &line = Hitting<LineEffectorActionDefinition>();
    line.direction = {0, 1};
    line.delayInterval = 40;
    line.fireworkIndex = 0;
    line.fireworkStartOffset = {0, -2};
    const auto apply = [&](const Vector2Int &origin) {
        Queue &queue = test.simulator->RecordingQueue();
        EXPECT_TRUE(line.CreatePowerAction()->Apply({origin}, test.Board(), *test.simulator, queue));
        const auto *group = dynamic_cast<const Queue *>(queue.Commands().front());
        const auto &firework = dynamic_cast<const MatchGame::ShowFirework &>(*group->Commands().front());
        EXPECT_EQ(firework.destination, Vector3Int(4, 6, 0));
        return firework;
    };
    const MatchGame::ShowFirework whole = apply({4, 3});
    EXPECT_EQ(hit.TakeHits(), "4,0 40; 4,1 80; 4,2 120; 4,3 160; 4,4 200; 4,5 240; 4,6 280");
    EXPECT_EQ(whole.origin, Vector3Int(4, -2, 0));
    EXPECT_FLOAT_EQ(whole.duration, 0.32f);

    line.fullLine = false;
    apply({4, 5});
    EXPECT_EQ(hit.TakeHits(), "4,5 40; 4,6 80");
    line.direction = {0, 0};
    line.fireworkIndex = -1;
    Queue none(Queue::Sink::None);
    EXPECT_TRUE(line.CreatePowerAction()->Apply({{0, 0}}, test.Board(), *test.simulator, none));
    EXPECT_EQ(hit.TakeHits(), "0,0 40");
    EXPECT_FALSE(line.CreatePowerAction()->Apply({{0, 0}}, test.Board(), *test.simulator, none)) << "It is broken";
    EXPECT_FALSE(line.CreatePowerAction()->Apply({{9, 9}}, test.Board(), *test.simulator, none));
}

TEST_F(BoardActionTest, WhatPowersAskForHappensInTheNextTurnInItsOrder) {
    Start({"RGB", "GBR"});
    GiveModules();
    auto &shape = Hitting<ShapeEffectorActionDefinition>();
    shape.shape = MatchGame::TestBoard::ShapeOf({"xx"}).shapeModel;
    auto &consume = Make<ConsumeGridKeysActionDefinition>("Consume");
    auto &swap = Make<ViewSwapActionDefinition>("Swap");
    auto &ask = ListOf<PowerActionSequenceDefinition>({&Cell(0, 0), &Cell(1, 1), &swap, &consume, &Cell(1, 1), &shape,
                                                       &consume, &Cell(0, 0), &Hitting<EffectorActionDefinition>(),
                                                       &Note("asked", true)});
    EXPECT_EQ(Run(ask), "asked");
    EXPECT_EQ(test.Rows(), "RGB\nGBR");
    test.simulator->Resolve("Test");
    EXPECT_EQ(hit.TakeHits(), "1,1 0; 2,1 0; 0,0 0");
    EXPECT_EQ(test.Rows(), "R..\n.BR");
    EXPECT_FALSE(test.simulator->GetInput<PowerInput>()->HasValue());

    // A single cell, or the same cell twice, changes nothing.
    const auto apply = [&](const GridKeys &keys) {
        return swap.CreatePowerAction()->Apply(keys, test.Board(), *test.simulator, test.simulator->CountingQueue());
    };
    EXPECT_FALSE(apply({{0, 1}}));
    EXPECT_FALSE(apply({{0, 1}, {0, 1}}));
    EXPECT_FALSE(apply({{0, 1}, {1, 1}})) << "An empty cell";
}

// Asks to be applied again while it is being applied.
struct Echo final : IPowerAction {
    const std::string &Name() const override { return name; }
    bool IsActive() const override { return true; }
    void Activate(IActionablePower &, const CompletionCallback &) override {}
    bool Apply(const GridKeys &, MatchGame::BoardModel &, Simulator &simulator, Queue &) override {
        ++times;
        simulator.GetInput<PowerInput>()->AddAction({{}, this});
        return true;
    }
    void Deactivate() override {}
    void Dispose() override {}

    std::string name = "Echo";
    int times = 0;
};

TEST_F(BoardActionTest, WhatIsAskedForDuringATurnWaitsForTheNext) {
    Start({"R"});
    Echo echo;
    test.simulator->GetInput<PowerInput>()->AddAction({{}, &echo});
    for (int turn = 1; turn <= 3; ++turn) {
        test.simulator->Resolve("Test");
        EXPECT_EQ(echo.times, turn);
    }
}

TEST_F(BoardActionTest, NamedPlacesFitEveryBoard) {
    Start(std::vector<std::string>(7, "RGBRGBRGB"));
    const std::pair<BoardPosition, Vector2Int> cases[] = {
        {BoardPosition::Center, {4, 3}},       {BoardPosition::TopLeft, {0, 6}},
        {BoardPosition::TopCenter, {4, 6}},    {BoardPosition::TopRight, {8, 6}},
        {BoardPosition::RightCenter, {8, 3}},  {BoardPosition::BottomRight, {8, 0}},
        {BoardPosition::BottomCenter, {4, 0}}, {BoardPosition::BottomLeft, {0, 0}},
        {BoardPosition::LeftCenter, {0, 3}},
    };
    for (const auto &[position, cell] : cases)
        EXPECT_EQ(PredefinedTargetActionDefinition::CellOf(position, {9, 7}), cell);
    GiveModules();
    auto &target = Make<PredefinedTargetActionDefinition>("Target");
    target.offset = {-1, 2};
    Run(ListOf<PowerActionSequenceDefinition>({&target, &Note("wait", true)}));
    EXPECT_EQ(ModuleOfPower<GridKeysModule>().GetCurrent(), Vector2Int(3, 5));
}

// A complete power like that of a pet: it charges, waits to be used, acts, and starts again.
TEST_F(BoardActionTest, APowerChargesActsAndChargesAgain) {
    Start({"RGBRGB"});
    GiveModules(3);
    auto &state = Make<PlainPowerManagerModuleDefinition<GameStateModule>>("State");
    const auto &use = Make<Norvex::EventDefinition>("Use");
    definition->modules = {&state, &Make<SoakTesterModuleDefinition>("Player")};
    dynamic_cast<SoakTesterModuleDefinition &>(*definition->modules[1]).usePowerEvent =
        const_cast<Norvex::EventDefinition *>(&use);
    auto &wait = Make<WaitEventActionDefinition>("Wait");
    wait.eventName = const_cast<Norvex::EventDefinition *>(&use);
    auto &take = Make<BlockPowerInputActionDefinition>("Take");
    take.blockInput = true;
    auto &finished = Make<SendGameEventActionDefinition>("Finished");
    finished.eventType = &Type::Of<PowerFinishedEvent>();
    NoteActionDefinition &acting = Note("acting");
    acting.onStart = [&] {
        EXPECT_TRUE(test.simulator->GetBoolData(Simulator::DataKey::PowerActing));
        EXPECT_FALSE(manager->Modules().GetModule<GameStateModule>()->IsInputValid(nullptr));
    };
    auto &tree = ListOf<PowerActionSequenceDefinition>(
        {&Make<GoalCollectActionDefinition>("Collect"), &wait, &take, &Cell(5, 0), &Hitting<EffectorActionDefinition>(),
         &acting, &Resolve(), &Make<BlockPowerInputActionDefinition>("Give back"),
         &Make<PlainPowerActionDefinition<ResetChargeAction>>("Reset"), &finished});
    EXPECT_EQ(Run(LoopOver<ForLoopActionDefinition>(tree, 2)), "");
    auto &player = *manager->Modules().GetModule<SoakTesterModule>();
    std::string used;
    for (int x : {0, 1}) {
        Break(x, 0);
        EXPECT_EQ(player.UsePowerIfAble(used), PowerStatus::None);
    }
    Simulator clone;
    clone.CopyFrom(*test.simulator);
    BreakContext context;
    context.targetCubeKey = {2, 0, 0};
    clone.TryBreakBlock(context, 0, clone.CountingQueue());
    EXPECT_EQ(ModuleOfPower<ChargingModule>().Count(), 1) << "Only the real board charges it";
    Break(2, 0);
    EXPECT_EQ(player.UsePowerIfAble(used), PowerStatus::Fired);
    EXPECT_EQ(used, "Power");
    EXPECT_EQ(TakeNotes(), "acting");
    EXPECT_EQ(test.Rows(), "...RG.");
    EXPECT_FALSE(test.simulator->GetBoolData(Simulator::DataKey::PowerActing));
    EXPECT_EQ(manager->PowersUsed(), 1);
    EXPECT_EQ(ModuleOfPower<ChargingModule>().Count(), 3);
    EXPECT_EQ(player.UsePowerIfAble(used), PowerStatus::None);
}

TEST_F(BoardActionTest, AMoveIsWaitedForBesideOthersWhoAsk) {
    definition->modules = {&Make<PlainPowerManagerModuleDefinition<GameStateModule>>("State")};
    auto &wait = Make<WaitOnMoveCompleteActionDefinition>("Wait");
    wait.endGameOnly = true;
    Run(ListOf<PowerActionSequenceDefinition>({&wait, &Note("won")}));
    auto &hook = manager->Modules().GetModule<GameStateModule>()->OnMoveComplete();
    int others = 0;
    hook.Add([&](bool) {
        ++others;
        return false;
    });
    EXPECT_FALSE(hook(false));
    EXPECT_EQ(TakeNotes(), "");
    hook(true);
    EXPECT_EQ(TakeNotes(), "won.");
    EXPECT_FALSE(hook(true));
    EXPECT_EQ(others, 3);
}

TEST_F(BoardActionTest, EventsAreSentAndWaitedFor) {
    GiveModules();
    const auto &tap = Make<Norvex::EventDefinition>("Tap");
    struct Never final : Norvex::AssetValidator {
        bool IsValid() override { return isValid; }
        bool isValid = false;
    };
    auto &validator = Make<Never>("Never");
    auto &wait = Make<WaitEventActionDefinition>("Wait");
    wait.eventName = const_cast<Norvex::EventDefinition *>(&tap);
    wait.validator = &validator;
    auto &onGame = Make<OnGameEventActionDefinition>("OnGame");
    onGame.eventType = &Type::Of<PowerReadyEvent>();
    auto &tree = ListOf<PowerActionSequenceDefinition>({&wait, &Note("tapped"), &onGame, &Note("ready")});
    EXPECT_EQ(Run(tree), "");
    auto &events = ModuleOfPower<EventsModule>();
    events.HandleEvent(tap);
    EXPECT_EQ(TakeNotes(), "");
    validator.isValid = true;
    events.HandleEvent(tap);
    EXPECT_EQ(TakeNotes(), "tapped");
    Services::Event()->Dispatch<PowerReadyEvent>();
    EXPECT_EQ(TakeNotes(), "ready.");

    testing::internal::CaptureStderr();
    auto &unknown = Make<SendGameEventActionDefinition>("Unknown");
    for (const Type *const type : {static_cast<const Type *>(nullptr), &Type::Of<PowerDefinition>()}) {
        unknown.eventType = type;
        EXPECT_EQ(Run(unknown), ".") << "It is passed over";
    }
    testing::internal::GetCapturedStderr();
}

TEST_F(BoardActionTest, TargetsThatAreNoneDontCount) {
    struct FakeTargets final : BaseTargetingModule {
        FakeTargets() : BaseTargetingModule("Targets", 3) {}
        bool HasMoreTargets() override { return next < 5; }
        std::optional<ValidTarget> GetValidTarget() override {
            const int target = next++;
            return ValidTarget{target != 1, {target, 0}};
        }
        int next = 0;
    };
    struct FakeTargetsDefinition final : PowerModuleDefinition {
        std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> Create() override {
            return std::make_shared<FakeTargets>();
        }
    };
    GiveModules();
    power->modules.push_back(&Make<FakeTargetsDefinition>("Targets"));
    Run(ListOf<PowerActionSequenceDefinition>(
        {&Make<PlainPowerActionDefinition<GatherTargetsAction>>("Gather"), &Note("wait", true)}));
    EXPECT_THAT(ModuleOfPower<GridKeysModule>().Keys(),
                testing::ElementsAre(Vector2Int(0, 0), Vector2Int(2, 0), Vector2Int(3, 0)));
}

}
}
