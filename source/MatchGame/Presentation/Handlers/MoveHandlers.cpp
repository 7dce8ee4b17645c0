/*
 * Plays the commands that move views: single moves, moves off the screen, swaps, teleports, the
 * shuffle and the level of the liquid. The block handlers look up views by key and work in the
 * local space of the board's view; a tweener, a mover or an animation then carries onComplete to
 * the end of the movement. If a handler lacks what it needs, it completes at once, so that the
 * commands after it aren't held up. The carrier swap and the shuffle have several steps and run as
 * routines, which go on after Handle has returned. They keep references to the command and the
 * board, so both must stay valid until onComplete is called.
 */
#include "MatchGame/Presentation/Characters/CharacterView.h"
#include "MatchGame/Presentation/Completion.h"
#include "MatchGame/Presentation/Motion/BoardTweener.h"
#include "MatchGame/Presentation/Motion/Mover.h"
#include "MatchGame/Presentation/Views/BoardMask.h"
#include "MatchGame/Presentation/Views/EffectorController.h"

#include "MatchGame/Commands/MoveCommands.h"

#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"

#include <deque>

// Views that move after their blocks have moved on the board. Falls are DropBlockHandler.cpp's part.
namespace MatchGame {

// Moves one block's view, with a tween or at once. While the tween runs, the view's
// currentMoveTween points to it, and ShowFireworkHandler can copy it from there.
class MoveBlockHandler final : public Handler<MoveBlock> {
public:
    static void Describe(TypeDescription<MoveBlockHandler> type) { type.Fields<&MoveBlockHandler::tweener>(); }

protected:
    void Handle(MoveBlock &command, BoardController &board, const Action &onComplete) override {
        const MoveBlock::Options &options = command.options;
        // Held as a Ref, since `end` has to find out whether the view still exists when the tween
        // is over.
        const Ref<BlockView> view = board.GetBlockView(command.key);
        if (!view)
            return onComplete();
        const BoardView &places = board.View();
        // The center takes precedence over `dest`, and `dest` over the command's cell. `dest` is
        // in cell coordinates like cubeKey, but can lie between cells. The center keeps the depth
        // of the command's cell.
        const Vector3 destination = options.moveToCenter
                                        ? places.GetCenterPosition(command.cubeKey.z)
                                        : places.GetLocalPosition(options.dest.value_or(Vector3(command.cubeKey)));
        // Without a tween the block jumps. The option's own callback still runs before the command
        // completes, as it does after a tween.
        if (!options.tweenPrototype) {
            view->SetLocalPosition(destination);
            options.onComplete(*view);
            return onComplete();
        }
        const Vector3 origin =
            options.origin ? places.GetLocalPosition(*options.origin) : view->GetTransform()->LocalPosition();
        // `end` doesn't undo this, unlike the changes of mask and sorting order.
        if (options.disableAnimator)
            view->DisableAnimator();
        const Action restoreLook = ChangeLook(options, *view);
        const std::shared_ptr<Norvex::Tween> tween = options.tweenPrototype->CreateTween();
        // Both speeds shorten the move: a duration of 0.6 with a tweenSpeed of 2 and a speed of
        // 1.5 becomes 0.6 / 3 = 0.2. Neither may be 0.
        tween->duration /= options.tweenSpeed * options.speed;
        // Clears the tween and restores the look before onArrival, which so finds the view in its
        // normal state. restoreLook holds a plain reference to the view and may only run inside
        // this check. onComplete runs even if the view is gone.
        const auto end = [view, restoreLook, onArrival = options.onComplete, onComplete] {
            if (view) {
                view->currentMoveTween = nullptr;
                restoreLook();
                onArrival(*view);
            }
            onComplete();
        };
        tweener.On(board).Activate(tween, *view, origin, destination, {.onComplete = end});
        // Activate may already have finished the tween and called `end`. Storing it then would
        // leave the view marked as moving for good.
        if (tween->IsActive())
            view->currentMoveTween = tween;
    }

private:
    // Changes mask and sorting order, and returns an action that restores them.
    static Action ChangeLook(const MoveBlock::Options &options, BlockView &view) {
        // Stays empty if the command keeps the mask; the same goes for restoreOrder. The returned
        // action calls both either way.
        Action restoreMask;
        if (options.maskInteraction) {
            // The capture reads the old mask before the next line replaces it, so these two lines
            // can't change places.
            restoreMask = [&view, mask = view.GetMask()] { view.SetMask(mask); };
            view.SetMask(static_cast<SpriteMaskInteraction>(*options.maskInteraction));
        }
        Action restoreOrder;
        // A negative order means no change.
        if (options.sortingOrder >= 0) {
            restoreOrder = [&view, order = view.GetSortingOrder()] { view.SetSortingOrder(order); };
            view.SetSortingOrder(options.sortingOrder);
        }
        return [restoreMask, restoreOrder] {
            restoreMask();
            restoreOrder();
        };
    }

    BoardTweener tweener;
};

// Moves a block to the edge of the screen, and beyond.
class MoveBlockOffscreenHandler final : public Handler<MoveBlockOffscreen> {
public:
    static void Describe(TypeDescription<MoveBlockOffscreenHandler> type) {
        type.Fields<&MoveBlockOffscreenHandler::tweener>();
    }

protected:
    void Handle(MoveBlockOffscreen &command, BoardController &board, const Action &onComplete) override {
        const Camera *camera = Norvex::ICameraService::Main();
        BlockView *view = board.GetBlockView(command.key);
        const auto sideCount = static_cast<int32_t>(command.validOffScreenSides.size());
        // The edge of the screen can't be found without a camera, nor a direction without a side.
        if (!camera || !view || sideCount == 0)
            return onComplete();
        RandomGenerator &random = SharedRandom();
        // Without `randomize`, the first side in the list is taken.
        const Vector2 side =
            Directions::GetVector(command.validOffScreenSides[command.randomize ? random.NextInt(0, sideCount) : 0]);
        // The block leaves the screen straight ahead or, with `randomize`, at a random point of that side.
        Vector3 edge = camera->WorldToViewportPoint(view->GetTransform()->Position());
        // Viewport coordinates run from 0 to 1. Both get the same random number, and the next line
        // replaces the one across the chosen edge. For side (1, 0) and 0.3, the edge is (1, 0.3);
        // for side (0, -1), it is (0.3, 0). The z value isn't touched, which keeps the block's
        // distance from the camera.
        if (command.randomize)
            edge.x = edge.y = random.NextFloat();
        (side.x != 0 ? edge.x : edge.y) = side.Sum() > 0 ? 1.0f : 0.0f;
        const Vector3 place = camera->ViewportToWorldPoint(edge);
        // The tween works in local space, so the world point is converted first. The offset then
        // pushes the block past the edge: side (1, 0) with an offset of 2 adds 2 to x.
        const Vector3 destination =
            board.View().GetTransform()->InverseTransformPoint(place) + Vector3(side * command.offScreenBlockOffset);
        if (command.tweenPrototype) {
            tweener.On(board).Activate(command.tweenPrototype->Prototype(), *view, destination,
                                       {.onComplete = onComplete});
        } else {
            // Without a tween, the block is put beyond the edge at once.
            view->SetLocalPosition(destination);
            onComplete();
        }
    }

private:
    BoardTweener tweener;
};

// Lets two blocks slide to each other's place or, with swapWithNoBlock, one block to destCubeKey.
class SwapBlockHandler final : public Handler<Commands::SwapBlocks> {
public:
    static void Describe(TypeDescription<SwapBlockHandler> type) { type.Fields<&SwapBlockHandler::mover>(); }

protected:
    void Handle(Commands::SwapBlocks &command, BoardController &board, const Action &onComplete) override {
        BlockView *view0 = board.GetBlockView(command.blockKey0);
        BlockView *view1 = command.swapWithNoBlock ? nullptr : board.GetBlockView(command.blockKey1);
        // A missing second view is only accepted with swapWithNoBlock; otherwise neither block
        // moves.
        if (!view0 || (!view1 && !command.swapWithNoBlock))
            return onComplete();
        // Read before view0 starts to slide. With a second block, its present position counts and
        // not its cell.
        const Vector3 place1 =
            view1 ? view1->GetTransform()->LocalPosition() : board.View().GetLocalPosition(command.destCubeKey);
        // Completes when both blocks have arrived, so that what follows finds both on their cells.
        const Action arrive = [onComplete, underWay = std::make_shared<int>(view1 ? 2 : 1)] {
            // The counter is shared because each slide gets its own copy of this action. With two
            // blocks it goes from 2 to 1 to 0, and only the last arrival completes the command.
            if (--*underWay == 0)
                onComplete();
        };
        view0->Slide(mover, place1.XY(), command.duration, arrive);
        view0->TriggerAnimation(command.trigger0);
        if (view1) {
            view1->Slide(mover, view0->GetTransform()->LocalPosition().XY(), command.duration, arrive);
            view1->TriggerAnimation(command.trigger1);
        }
    }

private:
    // Only the mover's curves are used.
    Mover mover;
};

// A carrier takes one block to the other's cell, and brings the other one back.
class ViewSwapBlockHandler final : public Handler<ViewSwapBlocks>, private RoutineOwner {
public:
    static void Describe(TypeDescription<ViewSwapBlockHandler> type) {
        type.Fields<&ViewSwapBlockHandler::viewPrototypes, &ViewSwapBlockHandler::tweener>();
    }

protected:
    void Handle(ViewSwapBlocks &command, BoardController &board, const Action &onComplete) override {
        const Norvex::View *prototype = EntryAt(viewPrototypes, command.viewIndex);
        const Ref<BlockView> view0 = board.GetBlockView(command.blockKey0);
        const Ref<BlockView> view1 = board.GetBlockView(command.blockKey1);
        // Checked before the carrier is created, so that none is left behind when a block is
        // missing.
        if (!prototype || !view0 || !view1)
            return onComplete();
        const Ref<Norvex::View> carrier = Instantiate(prototype);
        StartRoutine(Play(command, board, carrier, view0, view1, onComplete));
    }

private:
    // Shares only its name with Handler::Play, whose parameters differ. The Refs and onComplete
    // are taken by value because the routine outlives the call in Handle.
    Routine Play(const ViewSwapBlocks &command, BoardController &board, Ref<Norvex::View> carrier, Ref<BlockView> view0,
                 Ref<BlockView> view1, Action onComplete) {
        carrier->Show();
        board.PlaceView(*carrier, command.blockGridKey0, {}, 0, false);
        // The carrier starts at the first cell, takes view0 to the second, and brings view1 back
        // from there, so it ends where it began.
        co_await Carry(board, carrier, view0, command.blockGridKey0, command.blockGridKey1, command.audioVariant);
        co_await Carry(board, carrier, view1, command.blockGridKey1, command.blockGridKey0, command.audioVariant);
        // Carry plays the sound at each pickup; this one marks the end of the second trip.
        board.PlayAudio(command.audioVariant);
        // The carrier may have gone while the routine was waiting. The command doesn't wait for it
        // to hide.
        if (carrier)
            carrier->Hide(Delegate(carrier.Get(), &Norvex::View::Discard));
        onComplete();
    }

    // Carries one block from cell to cell, and returns when the carrier has arrived. If the
    // carrier or the block is gone, the trip is skipped and Play goes on.
    Routine Carry(BoardController &board, Ref<Norvex::View> carrier, Ref<BlockView> block, Vector3Int from,
                  Vector3Int to, int32_t sound) {
        if (!carrier || !block)
            co_return;
        // As a child of the carrier, the block follows it without a tween of its own.
        block->GetTransform()->SetParent(carrier->GetTransform(), false);
        // Slightly in front of the carrier, on the same side as InFront's negative depth.
        block->SetLocalPosition({0, 0, -0.1f});
        board.PlayAudio(sound);
        // Turns the tween's callback into something that the routine can wait for.
        Completion arrived;
        Norvex::TweenEvents events;
        events.onComplete = arrived.Callback();
        tweener.On(board).Activate(*carrier, InFront(board, from), InFront(board, to), std::move(events));
        co_await arrived;
        // Checked again, as the block may have been removed during the trip.
        if (block)
            board.View().SetBlockPosition(*block, to);
    }

    // Takes x and y from the cell, but a depth of -1 for any cell, so both ends of a trip have the
    // same depth.
    static Vector3 InFront(const BoardController &board, const Vector3Int &cubeKey) {
        return {board.View().GetLocalPosition(cubeKey).XY(), -1};
    }

    std::vector<Ref<Norvex::View>> viewPrototypes;
    BoardTweener tweener;
};

// One half of a teleport: a block vanishes, or it appears in its new cell.
class TeleportBlockHandler final : public Handler<TeleportBlock> {
public:
    static void Describe(TypeDescription<TeleportBlockHandler> type) {
        type.Fields<&TeleportBlockHandler::animTeleportIn, &TeleportBlockHandler::animTeleportOut,
                    &TeleportBlockHandler::animTeleportInCharacter, &TeleportBlockHandler::animTeleportOutCharacter>();
    }

protected:
    void Handle(TeleportBlock &command, BoardController &board, const Action &onComplete) override {
        BlockView *view = board.GetBlockView(command.key);
        if (!view)
            return onComplete();
        // Only a block that appears is moved. One that vanishes plays its animation where it
        // stands.
        if (!command.teleportOut)
            view->SetLocalPosition(board.View().GetLocalPosition(command.cubeKey));
        // The block's animation takes over onComplete, so nothing below may run as well.
        if (!command.characterAnim)
            return view->TriggerAnimation((command.teleportOut ? animTeleportOut : animTeleportIn).Get(), onComplete);
        const auto &trigger = command.teleportOut ? animTeleportOutCharacter : animTeleportInCharacter;
        // With characterAnim set, the block's own triggers aren't used as a fallback: without a
        // character or a trigger for it, the command just completes.
        if (!view->characterView || !trigger)
            return onComplete();
        view->characterView->TriggerCharacterAnimation(*trigger, onComplete);
    }

private:
    // `In` belongs to the half where the block appears, `Out` to the half where it vanishes.
    Ref<Norvex::AnimatorViewParameter> animTeleportIn;
    Ref<Norvex::AnimatorViewParameter> animTeleportOut;
    // The same pair for commands with characterAnim; either may be left empty.
    Ref<Norvex::AnimatorViewParameter> animTeleportInCharacter;
    Ref<Norvex::AnimatorViewParameter> animTeleportOutCharacter;
};

// The blocks gather in the middle of the board, and fly to their new cells from there.
class ShuffleHandler final : public Handler<Commands::Shuffle>, private RoutineOwner {
public:
    static void Describe(TypeDescription<ShuffleHandler> type) {
        type.Fields<&ShuffleHandler::tweenerIn, &ShuffleHandler::tweenerOut>();
    }

protected:
    void Handle(Commands::Shuffle &command, BoardController &board, const Action &onComplete) override {
        const auto *definition = command.effectorViewDefinition;
        // Without a definition or without blocks, no effector is made, and then the blocks don't
        // fly either.
        const std::shared_ptr<EffectorController> effect =
            definition && !command.blockKeys.empty() ? definition->CreateEffectorView({.board = &board}) : nullptr;
        if (!effect)
            return onComplete();
        // The routine alone completes the command. The effector runs beside it, and its callback
        // only keeps it alive until it can be disposed of.
        StartRoutine(Play(command, board, onComplete));
        board.PlaceViewCenter(*effect->View(), {}, 0, false);
        effect->Show([effect] { effect->Dispose(); });
    }

private:
    Routine Play(const Commands::Shuffle &command, BoardController &board, Action onComplete) {
        std::vector<Ref<BlockView>> views;
        std::vector<SpriteMaskInteraction> masks;
        // views, masks and the command's cubeKeys share their indices. A missing view is therefore
        // added as null rather than skipped, and cubeKeys must have an entry for each block key.
        for (int32_t key : command.blockKeys) {
            BlockView *view = board.TryGetBlockView(key);
            views.push_back(view);
            masks.push_back(view ? view->GetMask() : SpriteMaskInteraction::None);
            if (view)
                view->SetMask(SpriteMaskInteraction::None);
        }
        const Vector3 center = board.View().GetCenterPosition(0);
        // One copy of the center per view, so that Fly can use the same index for both lists. Fly
        // takes the lists by reference; they live in this routine, which is suspended while it
        // waits.
        const std::vector<Vector3> middle(views.size(), center);
        co_await Fly(tweenerIn.On(board), views, middle);
        std::vector<Vector3> places;
        for (const Vector3Int &cubeKey : command.cubeKeys)
            places.push_back(board.View().GetLocalPosition(cubeKey));
        co_await Fly(tweenerOut.On(board), views, places);
        // The masks stay off during both flights and come back only when the blocks are on their
        // new cells.
        for (size_t i = 0; i < views.size(); i++) {
            if (views[i])
                views[i]->SetMask(masks[i]);
        }
        onComplete();
    }

    // Moves the views, each at its own depth, until the last one has arrived.
    static Routine Fly(Norvex::Tweener &tweener, const std::vector<Ref<BlockView>> &views,
                       const std::vector<Vector3> &places) {
        // A deque doesn't move its elements when it grows at the end. A vector could, while tweens
        // already hold callbacks of earlier entries.
        std::deque<Completion> arrivals;
        for (size_t i = 0; i < views.size(); i++) {
            if (!views[i])
                continue;
            // Only x and y come from the list; the depth of the destination isn't used.
            const Vector3 destination(places[i].XY(), views[i]->GetTransform()->LocalPosition().z);
            tweener.Activate(*views[i], destination, {.onComplete = arrivals.emplace_back().Callback()});
        }
        // The order of arrival doesn't matter: the loop can't end before each tween has reported.
        for (const Completion &arrival : arrivals)
            co_await arrival;
    }

    // Separate settings for the way to the middle and the way out.
    BoardTweener tweenerIn;
    BoardTweener tweenerOut;
};

// Passes the new level on to the board's LiquidController, which also receives onComplete, so this
// handler doesn't complete the command itself.
class MoveLiquidHandler final : public Handler<MoveLiquid> {
public:
    static void Describe(TypeDescription<MoveLiquidHandler>) {}

protected:
    void Handle(MoveLiquid &command, BoardController &board, const Action &onComplete) override {
        board.Part<LiquidController>().SetDepth(command.level, true, onComplete, command.timeScale);
    }
};

// Each board's copy of a handler takes the tweeners, mover and lists from the definition's
// prototype.
DESCRIBED_TYPE(HandlerDefinitionOf<MoveBlockHandler>, "MatchGame.MoveBlockHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<MoveBlockOffscreenHandler>, "MatchGame.MoveBlockOffscreenHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<SwapBlockHandler>, "MatchGame.SwapBlockHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<ViewSwapBlockHandler>, "MatchGame.ViewSwapBlockHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<TeleportBlockHandler>, "MatchGame.TeleportBlockHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<ShuffleHandler>, "MatchGame.ShuffleHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<MoveLiquidHandler>, "MatchGame.MoveLiquidHandlerDefinition")

}
