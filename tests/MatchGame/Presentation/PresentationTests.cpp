/*
 * Plays simulator commands and turns on a presented board and checks when things happen, mostly
 * through a log whose entries read "what at seconds". Timed commands log their id as they start
 * and then last for the given time, so each expected list can be worked out from the durations.
 * Tests first set up rules and blocks, then call Start, and then step frames. The later tests look
 * at the views themselves: their layers, rims, positions and animations.
 */
#include "MatchGame/PresentedBoard.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Presentation/Views/TileViews.h"

using namespace MatchGame;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// --- Playing commands ---

TEST_F(PresentedBoardTest, QueuesPlayInSeriesAndInParallel) {
    Start({"R"});
    Queue &queue = Written();
    Queue &together = test.simulator->Commands().Get<Queue>().Set(Queue::Order::Parallel, 0);
    Queue &inOrder = test.simulator->Commands().Get<Queue>().Set(Queue::Order::Series, 0);
    queue.Enqueue<Timed>(InSeries, 1, 0.2f, 900u);
    queue.Enqueue(together, InSeries);
    together.Enqueue<Timed>(InSeries, 2, 0.1f, 500u);
    together.Enqueue(inOrder, InSeries);
    inOrder.Enqueue<Timed>(InSeries, 3, 0.0f);
    inOrder.Enqueue<Timed>(InSeries, 4, 0.3f);
    inOrder.Enqueue<Timed>(InSeries, 5, 0.0f);
    queue.Enqueue<Timed>(InSeries, 6, 0.0f);
    board->Commands().Resolve(queue, Log("over"));
    Step(12, TimeSpan::FromSeconds(0.1));
    EXPECT_THAT(TakeLog(),
                ElementsAre("1 at 0.0", "3 at 0.2", "4 at 0.2", "5 at 0.5", "2 at 0.7", "6 at 0.8", "over at 0.8"))
        << "Delays count only within a parallel queue";
}

TEST_F(PresentedBoardTest, BatchesWaitOnlyForThoseOnTheirCells) {
    Start({"R"});
    using BatchType = CommandBatchManager::BatchType;
    struct Batch {
        BatchType type;
        std::vector<int32_t> cells;
        float seconds;
    };
    // Batches 1 and 2 share cell 5 with batch 0 and start when it ends at 0.3; a break and a shape
    // effector do not wait for each other. Both drops wait for batch 2, until 0.8, but not for one
    // another although they share cell 6. Batch 5 is alone on cell 9 and starts at once. The first
    // drop takes 0.4, which gives the end at 1.2.
    const std::vector<Batch> batches{
        {BatchType::MATCH, {5}, 0.3f},   {BatchType::BREAK, {5}, 0.2f},   {BatchType::SHAPE_EFFECTOR, {5, 6}, 0.5f},
        {BatchType::DROP, {5, 6}, 0.4f}, {BatchType::DROP, {6, 7}, 0.1f}, {BatchType::MATCH, {9}, 0.1f}};
    Queue &queue = Written();
    CommandStore &store = queue.Store();
    // The batches are marked while the group is open, and the group is closed before the queue is
    // resolved.
    queue.commandBatchGroup = store.batchManager.StartGroup();
    Queue *previous = nullptr;
    for (size_t i = 0; i < batches.size(); i++) {
        Queue &batch = store.Get<Queue>().Set(Queue::Order::Series, 0);
        batch.Enqueue<Timed>(InSeries, static_cast<int>(i), batches[i].seconds);
        batch.dependencyKeys = batches[i].cells;
        batch.MarkAsBatch(batches[i].type);
        // Each batch lies inside the previous one. That must not affect when it starts.
        (previous ? *previous : queue).Enqueue(batch, InSeries);
        previous = &batch;
    }
    store.batchManager.EndGroup();
    board->Commands().Resolve(queue, Log("over"));
    Step(15, TimeSpan::FromSeconds(0.1));
    EXPECT_THAT(TakeLog(),
                ElementsAre("0 at 0.0", "5 at 0.0", "1 at 0.3", "2 at 0.3", "3 at 0.8", "4 at 0.8", "over at 1.2"));
}

TEST_F(PresentedBoardTest, EveryCommandComesToItsEndOnce) {
    // Each index is another way to treat onComplete: failing before it is called, calling it
    // twice, passing it to a view that hides later, or dropping it. The queue must count one end
    // for each.
    struct Fickle : Handler<PlayAudio> {
        void Handle(PlayAudio &command, BoardController &board, const Action &onComplete) override {
            if (command.index == 1)
                throw ArgumentError("No such sound");
            if (command.index == 2) {
                onComplete();
                onComplete();
            }
            if (command.index == 3)
                board.View().blockViewMap.begin()->second->OnHidden().Set(onComplete);
            // For the sound with index 4, onComplete is never called.
        }
    };
    AddHandler<Fickle>();
    Start({"R"});
    Queue &queue = Written();
    // The four sounds run side by side, and Timed 1 can start only when all of them have ended.
    for (int32_t sound : {1, 2, 3, 4})
        queue.Enqueue<PlayAudio>(InParallel, sound, 0u);
    queue.Enqueue<Timed>(InSeries, 1, 0.2f);
    queue.Enqueue<Vibrate>(InSeries, nullptr, 0u);
    queue.Enqueue<Timed>(InSeries, 2, 0.0f);
    // Without next() the handler for Timed 2 never runs, so it logs nothing. The queue still gets
    // past it.
    board->Commands().SetPreProcessor<Timed>([](Timed &command, BoardController &, const Action &next) {
        if (command.id != 2)
            next();
    });
    board->Commands().Resolve(queue, Log("over"));
    Step(1, TimeSpan::FromSeconds(0.1));
    // Sound 3 is still waiting for its view. The doubled call of sound 2 has not been counted in
    // its place.
    EXPECT_THAT(TakeLog(), IsEmpty());
    // Destroying the view releases sound 3. Timed 1 then starts at 0.3 and takes 0.2, which gives
    // the end at 0.5.
    Destroy(ViewAt(0, 0)->Host());
    Step(5, TimeSpan::FromSeconds(0.1));
    EXPECT_THAT(TakeLog(), ElementsAre("1 at 0.3", "over at 0.5"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("No such sound")));
}

// --- Turns ---

TEST_F(PresentedBoardTest, TurnsEndInOrderAndMayStartTheNext) {
    int passes = 0;
    // Each pass queues one command. An odd pass asks for a break, so that its command is shown
    // before the rule runs again; an even pass reports no change and lets the turn end. A turn
    // therefore takes two passes of 0.1 seconds each.
    test.AddRule("Pauses", [&](Simulator &simulator, Queue &queue) {
        queue.Enqueue<Timed>(InSeries, ++passes, 0.1f);
        return passes % 2 == 1 && simulator.TryBreakMechanicProcessing(false);
    });
    Start({"R"});
    // The listeners on onResolve hear of a turn after its own callback, so "heard" follows
    // everything that the callback starts at 0.2.
    board->onResolve.Add([&](bool) { Log("heard")(); });
    board->Resolve("First", [&](bool) {
        Log("first")();
        board->Resolve("Second", [&](bool) { Log("second")(); });
        // This command must not replace the ones that are still waiting.
        board->ExecuteCommand<Timed>({}, 9, 0.0f);
        // Only "Second" counts here: the turn whose callback is running has already been taken
        // off.
        EXPECT_EQ(board->ResolveCount(), 1);
    });
    EXPECT_EQ(board->ResolveCount(), 1);
    EXPECT_EQ(test.simulator->StateLogger().Context, "First(1)");
    Step(6, TimeSpan::FromSeconds(0.1));
    EXPECT_THAT(TakeLog(), ElementsAre("1 at 0.0", "2 at 0.1", "first at 0.2", "3 at 0.2", "9 at 0.2", "heard at 0.2",
                                       "4 at 0.3", "second at 0.4", "heard at 0.4"));
    EXPECT_EQ(board->ResolveCount(), 0);
}

TEST_F(PresentedBoardTest, ATurnTellsWhetherTheBoardHasChanged) {
    bool changes = true;
    // Reports a change once and then none until `changes` is set again. It queues no commands, so
    // the answers arrive without stepping a frame.
    test.AddRule("Changes", [&](Simulator &, Queue &) { return std::exchange(changes, false); });
    Start({"R"});
    std::vector<int> answers;
    const auto tell = [&](bool didChange) { answers.push_back(didChange); };
    board->Resolve("Without commands", tell, false);
    board->Resolve("Nothing left to change", tell);
    changes = true;
    // A skipped turn answers false without running the rules, which is why `changes` is still true
    // at the end.
    board->forceSkipResolve = true;
    board->Resolve("Another engine plays", tell);
    EXPECT_THAT(answers, ElementsAre(1, 0, 0));
    EXPECT_TRUE(changes);
    EXPECT_EQ(board->ResolveCount(), 0);
}

// When a rule throws, the turn still calls its listener once, with false. The listener's own
// exception ends up among the errors, and the count of turns returns to zero all the same.
TEST_F(PresentedBoardTest, AFailingTurnOrListenerLeavesTheBoardFree) {
    test.AddRule("Fails", [](Simulator &, Queue &) -> bool { throw InvalidOperationError("Broken rule"); });
    Start({"R"});
    int calls = 0;
    board->Resolve("Fails", [&](bool didChange) {
        calls++;
        EXPECT_FALSE(didChange);
        throw InvalidOperationError("Broken listener");
    });
    Step();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(board->ResolveCount(), 0);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Broken listener")));
}

TEST_F(PresentedBoardTest, TheEndOfATurnMayEndTheLevel) {
    MechanicDefinition &power = test.DefineRule("Power", [](Simulator &, Queue &queue) {
        queue.Enqueue<Timed>(InSeries, 1, 0.2f);
        return true;
    });
    Start({"R"});
    // Destroys the board from inside its own callback. Nothing may touch the board after that,
    // neither the onResolve listeners nor the callback of a mechanic that is still waiting.
    const auto end = [&](bool) { board.reset(); };
    const std::vector<std::function<void()>> ways{
        [&] { board->Resolve("Wins", end); },
        [&] {
            // The mechanic that joins is answered before the one it joined, so its callback ends
            // the level while "First" is still open.
            board->ResolveMechanic("First", [](bool) { ADD_FAILURE() << "It has ended before"; }, power);
            board->ResolveMechanic("Joins", end, power);
        }};
    for (const auto &way : ways) {
        // The previous way has left `board` null, so each one needs a new board, and the listener
        // has to be added to it again.
        Present();
        board->onResolve.Add([](bool) { ADD_FAILURE() << "There is no board left"; });
        way();
        Step(4, TimeSpan::FromSeconds(0.1));
        EXPECT_EQ(board, nullptr);
    }
}

TEST_F(PresentedBoardTest, SingleMechanicsJoinTheOneBeingShown) {
    int applied = 0;
    MechanicDefinition &power = test.DefineRule("Power", [&](Simulator &, Queue &queue) {
        queue.Enqueue<Timed>(InSeries, ++applied, 0.2f);
        return true;
    });
    Start({"R"});
    const auto use = [&](std::string name, bool shows = true) {
        board->ResolveMechanic(
            "Power", [this, name](bool didChange) { Log(name + (didChange ? "" : " in vain"))(); }, power, shows);
    };
    // "first" shows command 1 until 0.2. "joins" is applied at once, as command 2, but is answered
    // and shown only when command 1 is over, and "first" is answered when command 2 ends at 0.4.
    // "unseen" is answered immediately and its command is never shown.
    use("first");
    Step(1, TimeSpan::FromSeconds(0.1));
    use("joins");
    use("unseen", false);
    // "first" and "joins" are still open, while "unseen" has already been answered.
    EXPECT_EQ(board->ResolveCount(), 2);
    Step(6, TimeSpan::FromSeconds(0.1));
    EXPECT_THAT(TakeLog(), ElementsAre("1 at 0.0", "unseen at 0.1", "joins at 0.2", "2 at 0.2", "first at 0.4"));
    EXPECT_EQ(board->ResolveCount(), 0);
}

// --- Views ---

TEST_F(PresentedBoardTest, ViewsFollowTheBoard) {
    test.DefineBlock('W', "Wall");
    // The rows are given from the top down, so R is at (0, 1), G at (1, 1) and the wall at (0, 0).
    Start({"RG", "W."});
    EXPECT_EQ(board->View().blockViewMap.size(), 2u) << "Walls have no look";
    EXPECT_THAT(test.LetterOf(test.At(1, 1)), 'G');
    EXPECT_EQ(ViewAt(1, 1)->GetTransform()->LocalPosition().XY(), Vector2(1, 1));
    const int32_t key = test.At(0, 1)->key;
    int completed = 0;
    const auto count = [&] { completed++; };

    BreakContext context;
    // A Ref turns false once its object is destroyed, so it can still be tested after the view is
    // gone.
    const Ref<BlockView> view = ViewAt(0, 1);
    // With effectsOnly the view stays on the board. A complete break takes it off the map at once,
    // while its object is gone only after a frame. Both calls complete.
    board->BreakBlockView(key, context, {.effectsOnly = true}, count);
    EXPECT_TRUE(board->HasBlockView(key));
    board->BreakBlockView(key, context, {.completelyBroken = true, .waitForAnims = true}, count);
    EXPECT_FALSE(board->HasBlockView(key));
    Step();
    EXPECT_FALSE(view);
    EXPECT_EQ(completed, 2);

    // The order is kept by key, so it can be marked and asked for though the view no longer
    // exists.
    board->MarkProcessedWithOrder(key, 5);
    EXPECT_TRUE(board->IfViewAlreadyProcessedWithOrder(key, 5));
    EXPECT_FALSE(board->IfViewAlreadyProcessedWithOrder(key, 6));
    // An index of -1 still completes, and does so within the call.
    board->PlayAudio(-1, count);
    EXPECT_EQ(completed, 3);
}

TEST_F(PresentedBoardTest, LayersShowWhatIsLeftOfABlock) {
    BlockDefinition &crate = test.DefineBlock('C', "Crate", {}, 3);
    VariantDefinition &layers = *crate.variants[0];
    layers.baseView = SceneObject::New("Base")->AddComponent<BlockView>();
    for (int i = 0; i < 3; i++)
        layers.data[i].view = SceneObject::New(std::to_string(i))->AddComponent<BlockView>();
    Start({"C"});
    test.At(0, 0)->variants[0].SetDisplay(0b111);
    struct Case {
        DisplayType type;
        int32_t hp;
        std::string expected;
    };
    // Expected is the base, B, followed by the layers shown. Serial shows only layer hp - 1, so 3
    // gives layer 2. Parallel shows all the layers below hp. ParallelInverse shows as many layers
    // as have been lost: none at 3, and layers 0 and 1 when hp is 1.
    const std::vector<Case> cases{{DisplayType::Serial, 3, "B2"},         {DisplayType::Serial, 1, "B0"},
                                  {DisplayType::Parallel, 3, "B012"},     {DisplayType::Parallel, 1, "B0"},
                                  {DisplayType::ParallelInverse, 3, "B"}, {DisplayType::ParallelInverse, 1, "B01"}};
    for (const Case &each : cases) {
        layers.displayType = each.type;
        test.At(0, 0)->variants[0].hp = each.hp;
        std::string shown;
        for (const BlockView *part : board->CreateBlockView(*test.At(0, 0))->GetComponentsInChildren<BlockView>())
            shown += part->Name()[0];
        EXPECT_EQ(shown, each.expected) << int(each.type) << " with " << each.hp;
    }
}

TEST_F(PresentedBoardTest, TilesHaveARim) {
    // Finds the pieces of the rim at gridKey. `rows` shows the tiles from the top down, with '.' for none.
    const auto pieces = [](const std::vector<std::string> &rows, const Vector2Int &gridKey) {
        const Vector2Int size(rows[0].size(), rows.size());
        // The predicate says where there is no tile. IsInside has to come first, as keys beyond
        // the edge would index outside `rows`; they count as empty. Rows are counted from the top
        // and y from the bottom, hence the flip.
        return TileBorderBuilder::FindPieces(gridKey, [&](const Vector2Int &key) {
            return !IsInside(key, size) || rows[size.y - 1 - key.y][key.x] == '.';
        });
    };
    const std::vector<std::string> ring{"xxx", "x.x", "xxx"};
    EXPECT_THAT(pieces(ring, {0, 1}), ElementsAre(8, 56));
    EXPECT_THAT(pieces(ring, {1, 0}), ElementsAre(193, 4));
    EXPECT_THAT(pieces(ring, {0, 0}), ElementsAre(260, 2056));
    // The middle of the ring is a hole, and an empty cell gets no rim of its own.
    EXPECT_THAT(pieces(ring, {1, 1}), IsEmpty());
    EXPECT_THAT(pieces({"x"}, {0, 0}), ElementsAre(769, 770, 3076, 3080));
    EXPECT_THAT(pieces({"x.", "xx"}, {0, 1}), ElementsAre(769, 1032, 1064));

    Start({"RG"});
    board->View().darkTile = SceneObject::New("Dark")->AddComponent<TileView>();
    board->View().lightTile = SceneObject::New("Light")->AddComponent<TileView>();
    auto &tiles = board->Part<TileSetController>();
    // Syncing twice must not double the tiles: two cells still have two views after the frame.
    tiles.Sync();
    tiles.Sync();
    Step();
    EXPECT_EQ(board->View().GetComponentsInChildren<TileView>().size(), 2u);
    EXPECT_EQ(tiles.GetTileView({1, 0})->Name(), "Tile(1, 0)");
    EXPECT_TRUE(tiles.Owns(*tiles.GetTileView({0, 0})));
    EXPECT_EQ(tiles.GetTileView({2, 0}), nullptr);
}

TEST_F(PresentedBoardTest, AMissingViewStillCompletes) {
    struct ToConsole : BoardServices {
        // Sends the board's errors to the console, where TakeErrors finds them.
        void LogError(std::string_view, std::string_view, const std::string &message) const override {
            Console::Error(message);
        }
    } services;
    test.init.services = &services;
    test.DefineBlock('W', "Wall");
    Start({"R"});
    // Drops whatever starting the board has reported, so that the list below holds only the errors
    // of this test.
    TakeErrors();
    int completed = 0;
    const auto count = [&] { completed++; };
    // No view has the key 77, yet the break completes. The next call succeeds and reports nothing,
    // and the last one fails for want of a base view but completes too.
    board->BreakBlockView(77, {}, {.waitForAnims = true}, count);
    board->CreateBlockView(*test.At(0, 0), {0, 0, 0}, nullptr, count);
    test.piece.baseView = nullptr;
    board->CreateBlockView(*test.At(0, 0), {0, 0, 0}, nullptr, count);
    EXPECT_EQ(completed, 3);
    EXPECT_EQ(board->GetBlockPosition(77), Vector3::Zero);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Block view not found for: 77"), HasSubstr("failed to create view"),
                                          HasSubstr("Block view not found: 77")));
}

TEST_F(PresentedBoardTest, PlacesOtherViews) {
    Start({"RG", "BY"});
    board->View().zInterval = 2;
    auto *effect = SceneObject::New("Effect")->AddComponent<Norvex::View>();
    // With an interval of 2, the effect lies 1 lower in z than the block, which is half an
    // interval, besides the given offset of 0.5 in x.
    board->PlaceView(*effect, test.At(1, 0)->key, {0.5f, 0}, 0, true);
    EXPECT_EQ(effect->GetTransform()->Parent(), board->View().GetTransform());
    const Vector3 block = ViewAt(1, 0)->GetTransform()->LocalPosition();
    EXPECT_EQ(effect->GetTransform()->LocalPosition(), block + Vector3(0.5f, 0, -1));
    // With no cells named, the centre is that of the whole board: cells 0 and 1 in both directions
    // give 0.5.
    board->PlaceViewCenter(*effect, {}, 1, true);
    EXPECT_EQ(effect->GetTransform()->LocalPosition().XY(), Vector2(0.5f, 0.5f));
    board->View().CenterAt({3, 3, 7});
    EXPECT_EQ(board->View().WorldCenterPosition().XY(), Vector2(3, 3));
}

// Gives the piece an animator whose Break state plays a clip of 0.5 seconds and then returns to
// Idle. The clip is written before the controller that names it is loaded, and the animator is
// added before Start creates the view from the piece.
struct BlockAnimationTest : PresentedBoardTest {
    BlockAnimationTest() {
        Write("Break", R"({"type": "Norvex.TriggerAnimatorViewParameter"})");
        Write("Half", R"({"type": "AnimationClip", "length": 0.5})");
        controller = Load<AnimatorController>("Block", R"({"type": "AnimatorController",
            "parameters": {"Break": "trigger"},
            "states": [{"name": "Idle"}, {"name": "Break", "clip": "Half", "to": {"Idle": "end"},
                "behaviours": [{"type": "MatchGame.FlowStateBehavior", "trigger": "Break"}]}],
            "any": {"Break": "Break"}})");
        trigger = ContentLoader::Current().Load<Norvex::AnimatorViewParameter>("Break").Get();
        pieceView->AddComponent<Animator>()->SetController(controller);
        Start({"R"});
        view = ViewAt(0, 0);
    }

    AnimatorController *controller;
    const Norvex::AnimatorViewParameter *trigger;
    Ref<BlockView> view;
};

TEST_F(BlockAnimationTest, EndsOnceWithTheLastAnimator) {
    auto *layer = SceneObject::New("Layer", view->GetTransform())->AddComponent<Animator>();
    layer->SetController(controller);
    // The layer's animator was added after the view had been created, so anything the view has
    // cached about its animators is out of date.
    view->ResetCaches();
    view->TriggerAnimation(trigger, Log("over"));
    Step(1, TimeSpan::FromSeconds(0.1));
    EXPECT_TRUE(view->IsAnimationActive(*trigger));
    // Break is already playing, so this request is answered at once and does not disturb the first
    // one.
    view->TriggerAnimation(trigger, Log("plays already"));
    // At half speed the clip takes 1 second instead of 0.5. Begun in the frame at 0.1, it ends at
    // 1.1, and "over" waits for it although the view's own animator finishes earlier.
    layer->SetSpeed(0.5f);
    view->Discard();
    Step(12, TimeSpan::FromSeconds(0.1));
    EXPECT_THAT(TakeLog(), ElementsAre("plays already at 0.1", "over at 1.1"));
    EXPECT_FALSE(view) << "It is discarded after its animations";
}

TEST_F(BlockAnimationTest, NobodyWaitsForAnAnimationThatCannotEnd) {
    view->TriggerAnimation(trigger, Log("replaced"));
    // The first request has not begun to play yet, so the new one takes its place and the old
    // callback is called right away.
    view->TriggerAnimation(trigger, Log("switched off"));
    Step(1, TimeSpan::FromSeconds(0.1));
    // A disabled animator would never reach the end of the clip, so switching it off answers the
    // waiting request.
    view->GetComponent<Animator>()->SetEnabled(false);
    EXPECT_THAT(TakeLog(), ElementsAre("replaced at 0.0", "switched off at 0.1"));
}

TEST_F(BlockAnimationTest, NewViewsAppearWithTheirAnimation) {
    const BlockModel &block = *test.At(0, 0);
    BlockView *created = board->CreateBlockView(block, block.cubeKey, trigger, Log("there"));
    // The view stays at zero scale until its animation plays, so it cannot flash up in its resting
    // pose. The clip begins at 0.1 and ends at 0.6, when the callback comes.
    EXPECT_EQ(created->GetTransform()->LocalScale(), Vector3::Zero);
    Step(7, TimeSpan::FromSeconds(0.1));
    EXPECT_EQ(created->GetTransform()->LocalScale(), Vector3::One) << "Though the clip does not touch it";
    EXPECT_THAT(TakeLog(), ElementsAre("there at 0.6"));
}

}
