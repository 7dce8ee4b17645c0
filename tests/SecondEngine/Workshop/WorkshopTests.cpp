/*
 * Checks the helpers around the simulation: recorded input, agents that play by themselves, tins
 * that collect pieces, and collectors below the board. Each test adds the mechanic to the board
 * first, sets its fields by name and loads a small board from text. Listeners then note what the
 * mechanic reports. Where mechanics have to hear of each other's events, the tests wire them by
 * name, as a scene would.
 */
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Matching/MatchMechanic.h"
#include "SecondEngine/Workshop/Agent.h"
#include "SecondEngine/Workshop/CollectionContainerMechanic.h"
#include "SecondEngine/Workshop/Recorder.h"

namespace PuzzleGame {

TEST_F(BoardTest, ARecordingPlaysEveryInputInItsTick) {
    auto &recorder = Add<Recorder>();
    const auto track = [&](const char *name) {
        return SceneObject::New(name, recorder.GetTransform())->AddComponent<Vector3IntTrack>();
    };
    Vector3IntTrack *taps = track("Taps"), *other = track("Other");
    Set(recorder, "tracks", std::vector<Ref<Recorder::Track>>{taps, other});
    std::vector<std::pair<int32_t, int32_t>> heard;
    taps->onEvent.Action.Add([&](const Vector3Int &cell) { heard.emplace_back(tick.tickNumber, cell.x); });

    Load({"R"});
    recorder.Record();
    // Two events share tick 5 and one falls into tick 8, so the recording has to keep both the
    // ticks and the order within a tick.
    Tick(5);
    taps->CaptureEvent({1, 0, 0});
    taps->CaptureEvent({2, 0, 0});
    Tick(3);
    taps->CaptureEvent({3, 0, 0});
    // Emptying the list here lets the replay fill it afresh for the comparison at the end.
    const auto played = std::exchange(heard, {});
    EXPECT_EQ(taps->LastTick(), 8);

    Recorder::Model model = recorder.GetModel();
    // The recorder has no track of this name. Loading the model must still restore the tracks that
    // it does have.
    model.trackNames.push_back("Missing");
    model.tracks.push_back("{}");
    recorder.Clear();
    recorder.Load(model);
    EXPECT_EQ(model.tracks[0],
              R"({"tickNumbers":[5,5,8],"values":[{"x":1,"y":0,"z":0},{"x":2,"y":0,"z":0},{"x":3,"y":0,"z":0}]})");
    Load({"R"});
    recorder.Play();
    // Ten ticks reach past the last recorded event, at tick 8.
    Tick(10);
    EXPECT_EQ(heard, played);
}

TEST_F(BoardTest, AgentsFindTheOnlyMatch) {
    auto &match = Add<MatchMechanic>();
    auto &shapes = Make<MatchShapesDefinition>("Shapes");
    auto &row = Make<ShapeDefinition>("Row");
    // Three cells side by side make a match. On the board below, only swapping the G at (2, 2)
    // with the R beneath it at (2, 1) completes such a row: R R R at the top.
    row.shape.rays = {{{0, 0, 0}, {}}, {{1, 0, 0}, {}}, {{2, 0, 0}, {}}};
    shapes.matchShapes.push_back({&row, nullptr});
    match.SwitchMatchShapes(&shapes);
    Load({"RRGB", "BYRP", "GBYG"});

    SceneObject *object = SceneObject::New("Agent");
    // The object stays inactive until the fields of its components are set, so that they don't
    // start without them.
    object->SetActive(false);
    auto &agent = *object->AddComponent<Agent>();
    auto &swapper = *object->AddComponent<AgentSwapToMatch>();
    Set(agent, "simulator", Ref<BoardSimulator>(&simulator));
    Set(agent, "agentComponents", std::vector<Ref<AgentComponent>>{&swapper});
    Set(swapper, "smartSwapToMatch", true);
    Set(swapper, "match", Ref<MatchMechanic>(&match));
    object->SetActive(true);
    int32_t swaps = 0;
    swapper.onSwapToMatch.Action.Add([&](const DualVector3Int &pair) {
        ++swaps;
        EXPECT_EQ(pair.vector0.x, 2);
        EXPECT_EQ(pair.vector1.x, 2);
        EXPECT_EQ(std::max(pair.vector0.y, pair.vector1.y), 2);
    });
    // Not each move has to be a swap, so many are made. The listener checks every swap, and at
    // least one must have happened.
    for (int i = 0; i < 300; ++i)
        agent.MakeMove();
    EXPECT_GT(swaps, 0);
}

// A board with tins that collect three pieces of a sort. The tin's contents live in a simulator
// state of its own, which the wired event creates when the tin is added to the board. The members
// at the end are initialized before the constructor's body, which already uses them.
struct ContainerTest : BoardTest {
    ContainerTest() {
        AddFalling();
        Set(tins, "containerBlockDefinition", Ref<BlockDefinition>(&tin));
        Set(tins, "minSpawnContent", 3);
        Set(tins, "maxSpawnContent", 3);
        Wire("BoardSimulator.onBlockAdded", {"CollectionContainerMechanic.TryCreateContainerSimulatorState"});
        tins.OnContainerBlockRemove.Action.Add([this](const Block &) { ++collected; });
    }

    // The piece gets the common traits first and then those of the letter, such as its color. It
    // isn't put on the board.
    Block Biscuit(char letter) {
        const Block block = pastry.CreateBlock({});
        block.SetTraits(pastry.traits);
        block.SetTraits(legend[std::string(1, letter)].traits);
        return block;
    }
    void Fill(const Block &tin, std::string_view letters) {
        for (const char letter : letters)
            tins.AddCollectTo(tin, Biscuit(letter), {});
    }

    BlockDefinition &tin = Define('T', "Tin");
    CollectionContainerMechanic &tins = Add<CollectionContainerMechanic>();
    int32_t collected = 0;
};

TEST_F(ContainerTest, ThreeAlikeAreCollected) {
    Load({"TTR"});
    const Block full = At(0, 0), other = At(1, 0);
    Fill(full, "RG");
    Fill(other, "RR");
    // The red block at x = 2 is no tin, so it has no space either.
    EXPECT_FALSE(tins.IfContainerHasSpace(At(2, 0)));
    // "R" was put into the tin first, so it is at the front.
    const Block red = tins.GetSimulatorState(full)->Blocks().front();
    // The third red piece completes the other tin, which is collected along with its contents. The
    // first tin keeps its "G".
    tins.TransferContentBlockTo(full, other, red, {});
    EXPECT_EQ(collected, 1);
    EXPECT_EQ(red.GetTraitValue(&Trait("hitPoints")), 0);
    EXPECT_FALSE(tins.GetSimulatorState(other));
    // Now it holds G, G and R: full, but not alike, so nothing more is collected.
    Fill(full, "GR");
    tins.ExecuteCollect(full);
    EXPECT_EQ(collected, 1);
}

TEST_F(ContainerTest, TheLastTinStaysEmptyWhenEachSortIsLimited) {
    auto &content = tins.ContainerBlockFactoryDict().emplace_back();
    content.container = &tin;
    content.factory.blockCreator = &Make<RandomBlockCreator>("Random");
    // Two sorts with three pieces each allow six pieces, which is enough for two tins of three.
    // Nothing is left for the third.
    for (const char *sort : {"Star", "Heart"})
        content.factory.weightedList.members.push_back({.definition = &Define(*sort, sort), .maxInstances = 3});
    Wire("CollectionContainerMechanic.OnSimulatorStateCreated",
         {"CollectionContainerMechanic.RandomlyAddCollectBlock"});
    // The second load shows that the limits count the pieces of one board and not those of the
    // board before.
    for (int load = 0; load < 2; ++load) {
        Load({"TTT"});
        EXPECT_FALSE(tins.IfContainerHasSpace(At(0, 0)));
        EXPECT_FALSE(tins.IfContainerHasSpace(At(1, 0)));
        EXPECT_TRUE(tins.GetSimulatorState(At(2, 0))->Blocks().empty());
    }
}

TEST_F(BoardTest, CollectorsTakeWhatRestsOnThem) {
    AddFalling();
    auto &collector = Add<CollectorMechanic>();
    auto &tray = Define('T', "Tray");
    Set(collector, "collector", Ref<BlockDefinition>(&tray));
    Define('e', "Egg", {{"movable", 1}, {"collectible", 1}});
    std::vector<Vector3Int> taken;
    collector.breakCollectible.Action.Add([&](const Vector3Int &cell) {
        taken.push_back(cell);
        simulator.RemoveBlock(simulator.GetBlock(cell));
    });
    // The trays lie in a second layer under the bottom row. Both blocks fall onto them, but only
    // the egg is collectible.
    Load({"eR", "..", ".."}, {{"  ", "  ", "TT"}});
    Settle();
    EXPECT_THAT(taken, testing::ElementsAre(Vector3Int(0, 0, 0)));
}

}
