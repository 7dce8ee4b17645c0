/*
 * Queues commands, plays them through their handlers and compares the views with the board, frame
 * by frame where time matters. The fixture registers the common handlers, and tests add others
 * before Start. Play runs a queue to its end and returns the time; tests that look at moments in
 * between resolve the queue themselves and call Step. Callbacks write to a shared log, which shows
 * the order of events and when they came. Views are found by block key, so a view may move or be
 * replaced while its block stays where it is.
 */
#include "MatchGame/PresentedBoard.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/BlockSpringDynamics.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/PreviewCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Mechanics/Matching/Match.h"
#include "MatchGame/Mechanics/Refill/Populate.h"
#include "MatchGame/Mechanics/Turn/TurnMechanics.h"
#include "MatchGame/Presentation/Motion/DropperV2.h"
#include "MatchGame/Presentation/Motion/Mover.h"
#include "MatchGame/Presentation/Views/BlockViews.h"

#include "Engine/UI/Motion/Tween.h"
#include "Hostside/Text/Label.h"

using namespace MatchGame;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct HandlerTest : PresentedBoardTest {
    HandlerTest() {
        for (const char *command : {"BreakBlock", "CreateBlock", "MorphBlock", "DiscardBlockView", "DropBlock",
                                    "SwapBlock", "MoveBlock", "ConsumeBlockGoal", "AnimateBlock", "TeleportBlock"})
            UseHandler(command);
    }
    // Positions are local to the board, where one unit is one cell. The block must have a view, as
    // the result is used unchecked.
    Vector2 PlaceOf(const BlockModel &block) const {
        return board->GetBlockView(block.key)->GetTransform()->LocalPosition().XY();
    }
    // Plays the queue to its end, and returns the seconds that this took.
    float Play(Queue &queue) {
        bool isOver = false;
        const float start = FrameTime::SinceStart();
        board->Commands().Resolve(queue, [&] { isOver = true; });
        // The limit makes a command that doesn't finish fail the test instead of hanging it. If
        // the queue is over inside Resolve, no frame passes and the result is exactly 0, which
        // tests use to show that nothing waited.
        for (int i = 0; i < 300 && !isOver; i++)
            Step();
        EXPECT_TRUE(isOver);
        return FrameTime::SinceStart() - start;
    }
    const Norvex::TweenDefinition *Tween(float seconds) {
        auto &definition = test.Make<Norvex::PlaneTweenDefinition>("Tween");
        definition.tweenPrototype.duration = seconds;
        return &definition;
    }
    // Fills in the cells alone; a test that needs a hold or a jump changes the waypoints
    // afterwards.
    static std::vector<DropWaypoint> Way(std::vector<Vector2Int> cells) {
        std::vector<DropWaypoint> way;
        for (const Vector2Int &cell : cells)
            way.push_back({.gridKey = cell});
        return way;
    }
};

TEST_F(HandlerTest, APreviewTakesThePlaceOfTheOneBefore) {
    UseHandler("UpdatePreviews");
    Start({"RG"});
    test.At(0, 0)->AddContainedBlock(*test.At(1, 0));
    const Transform *view = board->GetBlockView(test.At(0, 0)->key)->GetTransform();
    // The view already has children, so they are counted first: two previews in a row must add one
    // child, not two.
    const int layers = view->ChildCount();
    Queue &queue = Written();
    queue.Enqueue<UpdatePreviews>(InSeries, true, *test.At(0, 0), 0u);
    queue.Enqueue<UpdatePreviews>(InSeries, true, *test.At(0, 0), 0u);
    Play(queue);
    EXPECT_EQ(view->ChildCount(), layers + 1);
}

TEST_F(HandlerTest, AWholeTurnLeavesTheViewsAsTheBoardIs) {
    auto &match = test.DefineMechanic<Match>("Match");
    match.prototype.matchShapes = &test.DefineShapes();
    test.AddList("Turn", {&match, &test.DefineMechanic<IncrementCascades>("Cascades"),
                          &test.DefineMechanic<Populate>("Populate")})
        .prototype.looping = true;
    test.AddInput<SwapInput>({&match});
    // The swap completes R R R in the middle row. After the fall, G, Y and R fill the top, which
    // puts three G in the second column. They break in turn, and Y, R and B fill that column from
    // the bottom up.
    test.SpawnFrom("GYRYRB");
    Start({"RGBR", "GRRB", "BGYG"});
    test.simulator->GetInput<SwapInput>()->SetValue({{3, 1}, {3, 2}});
    const Ref<BlockView> swapped = ViewAt(3, 1);
    int turns = 0;
    // Counts the turns that end with a change; both cascades belong to the one turn.
    board->Resolve("Swap", [&](bool didChange) { turns += didChange; });
    // The rules are through before the first frame, so the rows are final here while the views
    // still have the whole way to go.
    EXPECT_EQ(test.Rows(), "RBYR\n"
                           "GRBB\n"
                           "BYYG");
    Step(2);
    EXPECT_GT(swapped->GetTransform()->LocalPosition().y, 1) << "It moves in the first frame";
    Step(180);
    EXPECT_EQ(turns, 1);
    // 4 x 3 cells: the views of broken pieces are gone and each new piece has one.
    EXPECT_EQ(board->View().blockViewMap.size(), 12u);
    for (const Vector2Int &cell : GridCells(test.Board().GridSize()))
        EXPECT_EQ(PlaceOf(*test.At(cell.x, cell.y)), Vector2(cell));
}

TEST_F(HandlerTest, ARefusedSwapIsSoonBack) {
    auto &match = test.AddMechanic<Match>("Match");
    match.matchShapes = &test.DefineShapes();
    match.refusedSwapDuration = 0.11f;
    // AddMechanic returns the settings, while the input needs the definition, which is the last
    // one in the rules.
    test.AddInput<SwapInput>({test.rules.mechanics.back().Get()});
    Start({"RG"});
    test.simulator->GetInput<SwapInput>()->SetValue({{0, 0}, {1, 0}});
    Queue &queue = Written();
    test.simulator->Resolve("Swap", &queue);
    // Neither piece finds a match, so the swap takes 0.11 s there and 0.11 s back.
    EXPECT_NEAR(Play(queue), 0.22f, 0.03f);
    EXPECT_EQ(PlaceOf(*test.At(0, 0)), Vector2(0, 0));
}

// One second in steps of a quarter: after the first step the pieces are at 0.25 and 0.75. The
// fourth step reaches the full second without ending the command; the fifth ends it.
TEST_F(HandlerTest, ASwapIsEvenAndEndsInTheFrameAfterItsTime) {
    Start({"RG"});
    Queue &queue = Written();
    queue.Enqueue<Commands::SwapBlocks>(InSeries, test.At(0, 0)->key, test.At(1, 0)->key, 1.0f, 0u);
    board->Commands().Resolve(queue, Log("over"));
    const TimeSpan quarter = TimeSpan::FromSeconds(0.25);
    Step(1, quarter);
    EXPECT_EQ(PlaceOf(*test.At(0, 0)), Vector2(0.25f, 0));
    EXPECT_EQ(PlaceOf(*test.At(1, 0)), Vector2(0.75f, 0));
    Step(3, quarter);
    EXPECT_THAT(TakeLog(), IsEmpty());
    Step(1, quarter);
    EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("over")));
}

TEST_F(HandlerTest, SlidesAreEvenUnlessTheyHaveCurves) {
    Start({"RG"});
    Mover curved;
    // Half the time with a time scale of 0.5 makes a quarter of the way: from x 1 towards 5 that
    // is x 2, where the even slide is halfway. The second curve lifts the piece by 2, and none of
    // that may remain on arrival.
    curved.timeScaleCurve = AnimationCurve::Linear(0, 0, 1, 1);
    curved.yOffsetCurve = AnimationCurve::Constant(0, 1, 2);
    ViewAt(0, 0)->Slide(Mover(), {4, 0}, 1, Log("even"));
    ViewAt(1, 0)->Slide(curved, {5, 0}, 1, Log("curved"));
    Step(2, TimeSpan::FromSeconds(0.25));
    EXPECT_EQ(PlaceOf(*test.At(0, 0)), Vector2(2, 0));
    EXPECT_EQ(PlaceOf(*test.At(1, 0)), Vector2(2, 2));
    Step(2, TimeSpan::FromSeconds(0.25));
    EXPECT_THAT(TakeLog(), IsEmpty()) << "They arrive once the time is over";
    Step(2, TimeSpan::FromSeconds(0.25));
    EXPECT_EQ(TakeLog().size(), 2u);
    EXPECT_EQ(PlaceOf(*test.At(1, 0)), Vector2(5, 0));
}

// --- Falls ---

TEST(FallMotionTest, GainsSpeedUpToTheTerminalOne) {
    // With gravity 40 and a terminal speed of 12, one cell from rest takes sqrt(2 / 40) = 0.2236 s
    // and ends at 8.944. Over five cells the terminal speed is reached after 0.3 s and 1.8 cells,
    // and the other 3.2 cells take 0.2667 s. A second cell entered at 8.944 takes 0.0931 s, and at
    // full speed a cell takes 1 / 12 s. No distance takes no time.
    struct Case {
        float distance, initialSpeed, duration;
    };
    for (const auto &[distance, initialSpeed, duration] :
         {Case{1, 0, 0.2236f}, {5, 0, 0.5667f}, {1, 8.944f, 0.0931f}, {1, 12, 1 / 12.0f}, {0, 0, 0}}) {
        const FallMotion motion(distance, 40, 12, initialSpeed);
        EXPECT_NEAR(motion.duration, duration, 1e-4f);
        EXPECT_NEAR(motion.DistanceAt(motion.duration), distance, 1e-4f);
    }
}

TEST_F(HandlerTest, StepsMakeOneFall) {
    Start({"R", ".", ".", "."});
    const BlockModel &block = *test.At(0, 3);
    Queue &queue = Written();
    // Each command covers one cell, and the speed must carry over between them. Three cells in one
    // go take 0.3 + 1.2 / 12 = 0.4 s; three falls from rest would take 0.67 s.
    for (int y : {2, 1, 0})
        queue.Enqueue<DropBlock>(InParallel, block, Way({{0, y}}), 0u, nullptr, nullptr, 1.0f, true);
    std::vector<int32_t> sounds;
    board->Commands().Subscribe<PlayAudio>([&](PlayAudio &command) { sounds.push_back(command.index); });
    EXPECT_NEAR(Play(queue), 0.425f, 0.01f) << "A fall of three cells, each step to the end of its frame";
    EXPECT_EQ(PlaceOf(block), Vector2(0, 0));
    EXPECT_THAT(sounds, ElementsAre(0)) << "Only the last one lands";
}

TEST_F(HandlerTest, FallsHoldJumpAndGoOnInAnotherView) {
    Start({"R..", "...", "...", "..."});
    BlockModel &block = *test.At(0, 3);
    std::vector<DropWaypoint> way = Way({{0, 3}, {0, 2}, {2, 3}, {2, 0}});
    way[0].offset = {0, 1};
    way[0].hold = true;
    // The view is put here at once, so it changes column without crossing the board.
    way[2].snap = true;
    Queue &queue = Written();
    queue.Enqueue<DropBlock>(InParallel, block, way, 0u, nullptr, nullptr, 1.0f, false);
    // Morphing the block into itself replaces its view 300 ms in, in the middle of the fall.
    queue.Enqueue<MorphBlock>(InParallel, block, block, MorphBlock::Options{}, 300u);
    board->Commands().Resolve(queue, Log("over"));
    // One cell from rest takes 0.2236 s, about 13.4 frames, so after 12 frames the hold isn't
    // over.
    Step(12);
    EXPECT_EQ(PlaceOf(block), Vector2(0, 3)) << "It waits for the time of one cell";
    Step(5);
    // Taken after 17 frames, or 0.28 s, shortly before the morph. Four frames later the reference
    // is empty because that view has been destroyed, while the fall goes on in its successor.
    const Ref<BlockView> first = ViewAt(0, 3);
    Step(4);
    EXPECT_FALSE(first);
    EXPECT_THAT(TakeLog(), IsEmpty());
    Step(20);
    EXPECT_EQ(PlaceOf(block), Vector2(2, 0));
    EXPECT_THAT(TakeLog(), ElementsAre("over at 0.6"));
}

struct FallLog : IDropListener {
    explicit FallLog(std::vector<std::string> &log) : log(log) {}
    void OnStarted(BlockView &) override { log.push_back("starts"); }
    void OnPortalIn(BlockView &, const DropWaypoint &) override { log.push_back("in"); }
    void OnPortalOut(BlockView &) override { log.push_back("out"); }
    void OnLanded(BlockView &, bool) override { log.push_back("lands"); }
    // Refers to the log of the fixture, since the listener itself is handed over with the request
    // and the test can't reach it any more.
    std::vector<std::string> &log;
};

TEST_F(HandlerTest, APlainDropperWaitsForAViewAndMeasuresSpawners) {
    Start({"R"});
    DropRequest fall{.gravity = 40, .terminal = 12, .listener = std::make_unique<FallLog>(log)};
    // The reference points into the vector, so the waypoint is completed before the request is
    // moved away.
    DropWaypoint &end = fall.waypoints.emplace_back(DropWaypoint{.position = {0, -1}});
    end.inSpawner = true;
    end.inSpawnerDepth = 5;
    Dropper dropper;
    dropper.Drop(std::move(fall));
    // No view is attached yet, so these frames must not count towards the fall.
    Step(30);
    dropper.Attach(*ViewAt(0, 0));
    // One cell takes 13.4 frames, so the landing comes with the 14th. A fall of 5 cells, the depth
    // given for the spawner, would last 34 frames.
    Step(13);
    EXPECT_THAT(TakeLog(), ElementsAre("starts"));
    Step();
    EXPECT_THAT(TakeLog(), ElementsAre("lands"));
    EXPECT_EQ(PlaceOf(*test.At(0, 0)), Vector2(0, -1));
}

TEST_F(HandlerTest, EachPortalIsPassedOnce) {
    Start({"R"});
    DropRequest fall{.gravity = 40, .terminal = 12, .listener = std::make_unique<FallLog>(log)};
    // Two portal events are due, one at the inlet and one at the outlet, however many frames the
    // fall takes. The jump between them costs no distance: 1 + 1 + 3 = 5 cells last 0.57 s, well
    // within the 60 frames.
    fall.waypoints = {{.inlet = true, .position = {0, -1}},
                      {.snap = true, .position = {5, 0}},
                      {.outlet = true, .position = {5, -1}},
                      {.position = {5, -4}}};
    ViewAt(0, 0)->Drop(std::move(fall));
    Step(60);
    EXPECT_THAT(TakeLog(), ElementsAre("in", "starts", "out", "lands"));
}

// --- Other commands ---

TEST_F(HandlerTest, WhatFliesToAGoalIsTheOptionThatTheConfigurationChooses) {
    // Binds itself for its lifetime and unbinds at the end, so that later tests don't find a
    // pointer to a destroyed object. The configuration is a member that can be exchanged, which
    // lets one binding serve both options.
    struct Configured : BoardServices {
        Configured() { Bind(this); }
        ~Configured() override { Bind(nullptr); }
        const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return configuration; }
        std::shared_ptr<const BoardConfiguration> configuration;
    } services;
    Write("Other", R"({"type": "Template", "object": {"components": {"Norvex.View": {}}}})");
    BlockDetector &detector = *test.AddGoal('R', 1).blockDetector;
    detector.dooberPrototype = pieceView;
    detector.variantBlockOptions.push_back({.dooberPrototype = WeakReference("Other")});
    // Option 0 picks the variant added above; with option 1 the usual prototype is expected to
    // stay.
    for (const auto &[option, isUsual] : {std::pair(0, false), {1, true}}) {
        const auto configuration = std::make_shared<BoardConfiguration>();
        // The choice is stored under the name of the detector.
        configuration->blocks.nameVariantListOptionIndex[detector.Name()] = option;
        services.configuration = configuration;
        ASSERT_TRUE(CreateDoober(detector));
        EXPECT_EQ(detector.Detect(test.piece.Id(), 0).doober == pieceView, isUsual) << option;
    }
}

TEST_F(HandlerTest, NothingWaitsForAMissingView) {
    for (const char *command : {"ShowBreakBlockView", "AttachViewToBlock", "ViewSwapBlock", "MoveBlockOffscreen",
                                "SetBlockText", "AnimatorControl", "SeekerDetach", "ShowEffectorView", "ShowView",
                                "ShowFirework", "DisplayBoardOverlay", "Shuffle", "CollectDoober", "PlayAudioClip"})
        UseHandler(command);
    Start({"RG"});
    const BlockModel &block = *test.At(0, 0);
    const BlockModel &other = *test.At(1, 0);
    const BreakContext context;
    // Only the view goes. The block stays on the board, so the commands below can still refer to
    // it.
    board->DiscardBlockView(block.key);
    const Norvex::AnimatorViewParameter &trigger = test.Make<Norvex::TriggerAnimatorViewParameter>("Trigger");

    Queue &queue = Written();
    // The entries run in series, so a single handler that never reports back would hold up all
    // that follow. Several carry a second of duration or a flag to wait, and one that waited for
    // them would move the end away from 0.0.
    queue.Enqueue<BreakBlock>(InSeries, block, context, 0u, true);
    queue.Enqueue<ShowBreakBlockView>(InSeries, block, context, 0u);
    queue.Enqueue<MorphBlock>(InSeries, block, block, MorphBlock::Options{.animOut = &trigger}, 0u);
    queue.Enqueue<DiscardBlockView>(InSeries, block, 0u);
    queue.Enqueue<AttachViewToBlock>(InSeries, pieceView, block.key, 0u, false, true, std::nullopt);
    queue.Enqueue<DropBlock>(InSeries, block, Way({{0, 0}}), 0u, nullptr, nullptr, 1.0f, true);
    queue.Enqueue<MoveBlock>(InSeries, block, 0u, MoveBlock::Options{.tweenPrototype = Tween(1)});
    queue.Enqueue<MoveBlockOffscreen>(InSeries, block, 0u, std::vector{Directions::Key::E}, true, Tween(1), 1.0f);
    // The partner has a view, but must stay at its place when the swap can't be shown.
    queue.Enqueue<Commands::SwapBlocks>(InSeries, other.key, block.key, 1.0f, 0u);
    queue.Enqueue<ViewSwapBlocks>(InSeries, 0, other.cubeKey, other.key, block.cubeKey, block.key, 0, 0u);
    queue.Enqueue<TeleportBlock>(InSeries, block, 0u, true, false);
    queue.Enqueue<Commands::Shuffle>(InSeries, nullptr, std::vector<BlockModel *>(), 0u);
    queue.Enqueue<AnimateBlock>(InSeries, block, 0u, &trigger, true);
    queue.Enqueue<SetBlockText>(InSeries, block, 0u, "5", BlockDataField::Key::DisplayGoalCount, 0);
    queue.Enqueue<AnimatorControl>(InSeries, block, 0u, true);
    queue.Enqueue<SeekerDetach>(InSeries, block, 0u, true);
    queue.Enqueue<ShowView>(InSeries, 0u, -1, block.cubeKey, Vector2Int(), true, true);
    queue.Enqueue<ShowEffectorView>(InSeries, nullptr, 0, block.cubeKey, 0u,
                                    ShowEffectorView::Options{.waitForAnimComplete = true});
    queue.Enqueue<ShowFirework>(InSeries, 7, block.cubeKey, Vector2(), other.cubeKey, 0u, 1.0f, 0.0f, block.key, 1.0f);
    queue.Enqueue<DisplayBoardOverlay>(InSeries, 1.0f, 0u);
    queue.Enqueue<ConsumeBlockGoal>(InSeries, block, other, 0u, ConsumeBlockGoal::Options{});
    // No clip is registered under this index, which accounts for the one error expected below.
    queue.Enqueue<PlayAudio>(InSeries, 3, 0u);
    board->Commands().Resolve(queue, Log("over"));
    EXPECT_THAT(TakeLog(), ElementsAre("over at 0.0"));
    EXPECT_EQ(PlaceOf(other), Vector2(1, 0));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Item not found for index: 3")));
}

TEST_F(HandlerTest, LateChangesOfABlockArePassedOver) {
    Start({"R"});
    const BlockModel &block = *test.At(0, 0);
    BreakContext context;
    Queue &queue = Written();
    // Order 5 creates a new view. Order 3 is older than what is shown and must leave that view
    // alone, so the first two ids are equal. Order 6 is newer and replaces it again, which gives a
    // third entry with another id.
    for (uint32_t order : {5u, 3u, 6u}) {
        context.viewOrderId = order;
        context.recreateBlock = true;
        queue.Enqueue<BreakBlock>(InSeries, block, context, 0u, false);
        // Stands in series behind each change, so it reads the id after that change and before the
        // next.
        queue.Enqueue<ExecuteAction>(InSeries, [&] { log.push_back(std::to_string(ViewAt(0, 0)->InstanceId())); }, 0u);
    }
    Play(queue);
    EXPECT_EQ(log[0], log[1]);
    EXPECT_NE(log[1], log[2]);
}

TEST_F(HandlerTest, MovesWithATween) {
    Write("Firework", R"({"type": "Template", "object": {"components": {"Norvex.FireworkView": {}}}})");
    UseHandler("ShowFirework", R"({"viewPrototypes": ["Firework"]})");
    Start({"R..", "..."});
    const BlockModel &block = *test.At(0, 1);
    std::vector<Vector2> arrivals;
    const auto arrive = [&](BlockView &view) { arrivals.push_back(view.GetTransform()->LocalPosition().XY()); };
    Queue &queue = Written();
    // Speed 2 halves the tween's one second. The callback gets the view at its destination, after
    // the last step of the move.
    queue.Enqueue<MoveBlock>(
        InParallel, block, 0u,
        MoveBlock::Options{
            .tweenPrototype = Tween(1), .dest = Vector3(2, 0), .speed = 2, .sortingOrder = 7, .onComplete = arrive});
    // Has 9 s of its own, but it is given the key of the block and so ends with the block's move;
    // otherwise the queue would last far longer than 0.5 s.
    queue.Enqueue<ShowFirework>(InParallel, 0, block.cubeKey, Vector2(), Vector3Int(2, 0, 0), 100u, 9.0f, 0.0f,
                                block.key, 1.0f);
    EXPECT_NEAR(Play(queue), 0.5f, 0.02f) << "The firework follows the block";
    EXPECT_THAT(arrivals, ElementsAre(Vector2(2, 0)));
    // A tween left here would make the view look as if it were still moving.
    EXPECT_EQ(ViewAt(0, 1)->currentMoveTween, nullptr);
    Queue &jump = Written();
    // Without a destination the block goes to its own cell, which never changed on the board, and
    // without a tween it gets there in no time.
    jump.Enqueue<MoveBlock>(InSeries, block, 0u, MoveBlock::Options{});
    EXPECT_EQ(Play(jump), 0);
    EXPECT_EQ(PlaceOf(block), Vector2(0, 1));
}

TEST_F(HandlerTest, AnEffectorShowsABlockAndGoes) {
    // The sparks are emitted for 0.3 s and live for 0.1 s, so the effect is over after 0.4 s. The
    // copy of the block is placed under Frame.
    Write("Burst", R"({"type": "Template", "object": {"components": {"Norvex.AsyncMultiView": {},
        "MatchGame.BlockViewForEffectorComponent": {"parent": "Frame"}}, "children": [{"name": "Frame"},
        {"name": "Sparks", "components": {"Norvex.ParticleSystemView": {},
            "ParticleSystem": {"settings": {"duration": 0.3, "lifetime": 0.1, "rate": 50}}}}]}})");
    auto *effector = Load<EffectorControllerDefinition>(
        "Effector", R"({"type": "MatchGame.MultiViewEffectorControllerDefinition", "variantPrototypes": ["Burst"]})");
    UseHandler("ShowEffectorView");
    Start({"RG"});
    const BlockModel &block = *test.At(1, 0);
    const Transform *carrier = ViewAt(1, 0)->GetTransform();
    Queue &queue = Written();
    // The parent key hangs the effect on the view of the block, where the test finds it as a
    // child, and waiting for the animation keeps the next entry back until the sparks are gone.
    queue.Enqueue<ShowEffectorView>(
        InSeries, effector, -1, block.cubeKey, 0u,
        ShowEffectorView::Options{.waitForAnimComplete = true, .parentKey = block.key, .copyBlockView = &block});
    queue.Enqueue<ExecuteAction>(InSeries, Log("over"), 0u);
    board->Commands().Resolve(queue);
    Step();
    ASSERT_EQ(carrier->ChildCount(), 1);
    EXPECT_NE(carrier->Find("Burst(Clone)/Frame")->GetComponentInChildren<BlockView>(), nullptr);
    Step(30);
    EXPECT_THAT(TakeLog(), ElementsAre("over at 0.4"));
    // The effect must remove itself, or each use would leave another child on the block.
    EXPECT_EQ(carrier->ChildCount(), 0);
}

TEST_F(HandlerTest, AGoalBlockCountsWhatArrives) {
    UseHandler("SetBlockText");
    // Added to the prototype before Start, because the views on the board are made from it.
    pieceView->AddComponent<Label>();
    Start({"RG"});
    BlockModel &goal = *test.At(0, 0);
    goal.AddDataField(BlockDataField::Key::DisplayGoalCount, 5);
    const Label *label = ViewAt(0, 0)->GetComponent<Label>();
    // Each arrival takes one off the number shown: 5 - 1 - 1 = 3.
    const ConsumeBlockGoal::Options takesOne{.tweenPrototype = Tween(0.2f), .countChange = -1};
    Queue &queue = Written();
    queue.Enqueue<ConsumeBlockGoal>(InSeries, goal, *test.At(1, 0), 0u, takesOne);
    queue.Enqueue<ConsumeBlockGoal>(InSeries, goal, *test.At(1, 0), 0u, takesOne);
    EXPECT_EQ(Play(queue), 0) << "Nobody waits for the pieces";
    // The flights last 0.2 s, or 12 frames, and go on after the queue is over.
    Step(20);
    EXPECT_EQ(label->Text(), "3");
    Queue &reset = Written();
    // With an empty text and a field key the label goes back to the field's value on the block,
    // which is still 5 because the arrivals changed only what is shown.
    reset.Enqueue<SetBlockText>(InSeries, goal, 0u, "", BlockDataField::Key::DisplayGoalCount, 0);
    Play(reset);
    EXPECT_EQ(label->Text(), "5");
    EXPECT_EQ(goal.GetDataField(BlockDataField::Key::DisplayGoalCount, false), 5) << "The rules keep theirs";
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("There is no Font")));
}

TEST_F(HandlerTest, BlocksSpringBack) {
    UseHandler("BlockSpringDynamics");
    // The spring moves this inner transform, so its motion adds to that of the view instead of
    // competing with it. Setting it on the prototype gives it to the views made by Start.
    Transform *inner = SceneObject::New("Inner", pieceView->GetTransform())->GetTransform();
    pieceView->dynamicsTransform = inner;
    Start({"RGB"});
    // The cast is allowed because Tween makes an object that isn't const and merely returns it as
    // such.
    const BlockSpringDynamicsData data{.dynamicsTween = const_cast<Norvex::TweenDefinition *>(Tween(0.3f)),
                                       .range = 2,
                                       .rotationMagnitude = 1,
                                       .returnToOriginalPositionSpeed = 10,
                                       .returnToOriginalOrientationSpeed = 10};
    Queue &queue = Written();
    // Enqueue returns the queued command, so the keys can still be filled in before the queue is
    // played.
    queue.Enqueue<BlockSpringDynamics>(InSeries, data, *test.At(0, 0), 0u)->blockKeys = {test.At(1, 0)->key};
    EXPECT_EQ(Play(queue), 0);
    const Transform &moved = *ViewAt(1, 0)->dynamicsTransform;
    float furthest = 0;
    for (int i = 0; i < 20; i++) {
        // Lowers the view by 0.1 in each frame, down to -1.9, while the spring is at work. The
        // inner position is relative to the view, so it stays small only if the picture comes
        // along; left behind, it would be off by up to 1.9.
        ViewAt(1, 0)->SetLocalPosition({1, -0.1f * i, 0});
        Step();
        // Keeps the largest distance, since the spring may already be on its way back when the
        // loop ends.
        furthest = std::max(furthest, moved.LocalPosition().Magnitude());
    }
    EXPECT_GT(furthest, 0.01f);
    EXPECT_LT(furthest, 0.3f) << "A falling block takes its picture along";
    Step(120);
    EXPECT_LT(moved.LocalPosition().Magnitude(), 0.002f);
    // The helper object of the tween must be gone once the blocks are at rest.
    EXPECT_EQ(board->View().GetTransform()->Find("BlockSpringDynamicsTweenTarget"), nullptr);
}

}
