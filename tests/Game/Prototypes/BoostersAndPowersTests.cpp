/*
 * Tests the bridges that bring boosters, powers and refused swaps onto a small board. Each test
 * adds the mechanics it needs, wires their fields by name with Set, loads a board from text and
 * lets the simulation run. Most results are read back as text with Rows, where one character
 * stands for one cell; the swap is followed through the position of a view instead.
 */
#include "Engine/EngineFixture.h"
#include "Game/Prototypes/AddBoosterToBoard.h"
#include "Game/Prototypes/MoveBlockView.h"
#include "Game/Prototypes/PowerSupport.h"
#include "SecondEngine/BoardFromText.h"
#include "SecondEngine/Breaking/BreakMechanic.h"
#include "SecondEngine/Breaking/MorphMechanic.h"
#include "SecondEngine/Breaking/TargetRules.h"
#include "SecondEngine/Breaking/TargetSelectMechanic.h"

namespace Tarrowby {

using namespace PuzzleGame;

namespace {

struct PrototypeBoardTest : Norvex::EngineTest, TestBoard {
    using TestBoard::Tick;

    // The trait on the pastry is what the target rule below filters by. Rockets are written as ^
    // when they carry color 1, so the expected rows check the trait as well as the block.
    PrototypeBoardTest() {
        pastry.traits.SetValue(&Trait("breakable"), 1);
        Define('^', rocket, {{"color", 1}});
    }

    BlockDefinition &rocket = Make<BlockDefinition>("Rocket");
    MorphMechanic &morph = Add<MorphMechanic>();
    CloneBlockMechanic &clone = Add<CloneBlockMechanic>();
};

}

TEST_F(PrototypeBoardTest, BoostersTakeThePlacesOfPlainPieces) {
    auto &bridge = Add<AddBoosterToBoardBridge>();
    Set(bridge, "defaultBlockDefinition", Ref<BlockDefinition>(&pastry));
    Set(bridge, "mappingDict", AddBoosterToBoardBridge::Mapping{{"Rocket", {&rocket, &Trait("color")}}});
    Set(bridge, "viewDuration", 50);
    Set(bridge, "delayPerBooster", 100);
    std::vector<int32_t> starts;
    // Notes the tick at which each booster is applied, to measure the delay between them.
    bridge.onAddApply.Action.Add([&](Fix64, const Block &, const Vector3Int &) { starts.push_back(tick.tickNumber); });
    Load({"GGG#"});
    Tick(10);

    int completed = 0;
    const auto add = [&](const char *name) {
        AddBoosterToBoard event;
        event.BoosterName = name;
        event.OnComplete = [&completed] { ++completed; };
        Norvex::Services::Event()->Dispatch(event);
    };
    for (int i = 0; i < 3; ++i)
        add("Rocket");
    // Dispatching only queues the work while plain pieces are left: the callbacks come as the
    // board settles.
    EXPECT_EQ(completed, 0);
    Settle();
    EXPECT_EQ(completed, 3);
    EXPECT_EQ(Rows(), "^^^#");
    ASSERT_EQ(starts.size(), 3u);
    // A delayPerBooster of 100 is expected to put about 10 ticks between two starts, with two
    // ticks of tolerance.
    EXPECT_NEAR(starts[1] - starts[0], 10, 2);
    // All three plain pieces are rockets by now and # does not give way. The booster is still
    // reported complete, and at once, so whoever waits for OnComplete is not left hanging.
    add("Rocket");
    EXPECT_EQ(completed, 4) << "nothing gives way any more";
    // An unknown name also completes at once, but leaves an error.
    add("Unknown");
    EXPECT_EQ(completed, 5);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(PrototypeBoardTest, PowersBreakAndMorphTheCellsThatTheyChose) {
    auto &hits = Add<BreakMechanic>();
    auto &support = Add<PowerSupportMechanic>();
    Set(support, "breakMechanic", Ref<BreakMechanic>(&hits));
    Set(support, "morphMechanic", Ref<MorphMechanic>(&morph));
    Set(support, "morphCustomTrait", Ref<PuzzleGame::Trait>(&Trait("color")));
    int morphs = 0;
    support.onPowerMorph.Action.Add([&](const Ref<PuzzleGame::Trait> &, int32_t) { ++morphs; });
    Load({"GGG."});
    const auto apply = [&](CommandType type, std::vector<Vector2Int> keys) {
        CommandActionDefinition definition;
        definition.commandType = type;
        definition.morphBlockDefinition = &rocket;
        const std::unique_ptr<BoardPowers::IPowerAction> action = definition.CreatePowerAction();
        // The support gets only a raw pointer to the action. The unique_ptr keeps it alive until
        // Settle has returned.
        support.HandlePowerActionApplication({std::move(keys), action.get()});
        Settle();
    };
    apply(CommandType::Break, {{0, 0}});
    // Cell 3 is empty. Together with cell 1 it does not stop the morph there, and chosen alone it
    // causes none, so onPowerMorph is raised once for the two calls.
    apply(CommandType::Morph, {{1, 0}, {3, 0}});
    apply(CommandType::Morph, {{3, 0}});
    EXPECT_EQ(Rows(), ".^G.");
    EXPECT_EQ(morphs, 1);

    // With a rule for targets: if the chosen cell holds no pastry, another pastry is morphed instead, if there is one.
    auto &isPastry = *SceneObject::New("Rule")->AddComponent<TraitRule>();
    Set(isPastry, "traitFilter", TraitFilter{{{&Trait("breakable"), 1}}});
    Set(support, "morphTargets", std::vector<Ref<TargetRule>>{&isPastry});
    Add<TargetSelectMechanic>();
    // The first morph aims at # and moves on to the only pastry, in the middle. The second finds
    // no pastry left, so it changes nothing and raises no event: the count goes from 1 to 2.
    Load({"#G#"});
    for (int pet = 0; pet < 2; ++pet)
        apply(CommandType::Morph, {{0, 0}});
    EXPECT_EQ(Rows(), "#^#");
    EXPECT_EQ(morphs, 2);
}

TEST_F(PrototypeBoardTest, ARefusedSwapGoesThereAndBack) {
    auto &board = *SceneObject::New("BoardController")->AddComponent<Reference::BoardController>();
    auto &moves = *SceneObject::New("Moves")->AddComponent<MoveBlockView>();
    auto &prototype = Make<SingleBlockPrototype>("Pastry");
    *static_cast<Ref<BlockDefinition> *>(Instance::Of(prototype).Find("blockDefinition").address) = &pastry;
    *static_cast<Ref<BlockController> *>(Instance::Of(prototype).Find("template").address) =
        SceneObject::New("Model")->AddComponent<BlockController>();
    Set(board, "boardSimulator", Ref<BoardSimulator>(&simulator));
    Set(board, "viewParent", Ref<Transform>(SceneObject::New("Views")->GetTransform()));
    Set(board, "blockControllerPrototypes", std::vector<Ref<BlockPrototype>>{&prototype});
    Set(moves, "boardController", Ref<Reference::BoardController>(&board));
    Load({"RG"});
    board.Load(*state);
    // The view exists only after board.Load. The reference is taken before the swap, so the loop
    // follows the same view all the way.
    const Transform &red = *board.TryGetBlockController(Vector3Int())->GetTransform();
    moves.ApplySwapFail(MsToSec(100), {At(0, 0), At(1, 0)});
    float farthest = 0;
    for (int i = 0; i < 20; ++i) {
        Step();
        farthest = std::max(farthest, red.LocalPosition().x);
    }
    // The view rests at x 0.5. It must pass 1.3 on its way to the neighbouring cell and be back at
    // 0.5 when the 20 steps are over, so checking the end alone would miss a swap that never
    // moved.
    EXPECT_GT(farthest, 1.3f);
    EXPECT_FLOAT_EQ(red.LocalPosition().x, 0.5f);
}

}
