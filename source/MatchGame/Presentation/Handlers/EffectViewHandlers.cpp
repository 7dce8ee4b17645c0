/*
 * Plays the commands that put temporary views on the board: views picked from a list, block
 * effects, effectors, fireworks and an overlay. The handlers find a prototype or definition,
 * create a view from it, place it through the BoardController and then show it; with nothing to
 * show, they complete at once. Each path hands on onComplete once, either directly or through the
 * view's own end, because the command isn't over until it is called. Only the overlay handler
 * keeps a view from one command to the next.
 */
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/BlockViews.h"
#include "MatchGame/Presentation/Views/BoardEffects.h"
#include "MatchGame/Presentation/Views/EffectorController.h"

#include "MatchGame/Commands/EffectViewCommands.h"

#include "Engine/UI/Motion/TweenViews.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

// Short-lived effects over the board.
namespace MatchGame {

// Shows a view from the list once, at the center of the board or at the command's cell.
class ShowViewHandler final : public Handler<ShowView> {
public:
    static void Describe(TypeDescription<ShowViewHandler> type) { type.Fields<&ShowViewHandler::viewPrototypes>(); }

protected:
    void Handle(ShowView &command, BoardController &board, const Action &onComplete) override {
        // EntryAt compares the index as an unsigned number, so -1 becomes 4294967295 and counts as
        // outside the list. Such an index, like an empty entry, ends the command without a view.
        const Norvex::View *prototype = EntryAt(viewPrototypes, command.viewIndex);
        if (!prototype)
            return onComplete();
        Norvex::View *view = Instantiate(prototype);
        if (command.center)
            board.PlaceViewCenter(*view, command.offset, 0, false);
        else
            board.PlaceView(*view, command.cubeKey, command.offset, 0, false);
        // Either the view's end or the check below reports completion, not both: a command that
        // doesn't wait gives ShowOnce an empty Action. The copy in `waits` spares another look at
        // the command after ShowOnce.
        const bool waits = command.waitForAnimComplete;
        view->ShowOnce(waits ? onComplete : Action());
        if (!waits)
            onComplete();
    }

private:
    // Commands refer to entries by position, so a new order changes what existing indices show.
    std::vector<Ref<Norvex::View>> viewPrototypes;
};

// Shows the effect that belongs to the command's kind of block, if there is one.
class ShowBlockEffectViewHandler final : public Handler<ShowBlockEffectView> {
public:
    // Ties a kind of block to its effect. An entry without an effectView is passed over.
    struct BlockEffectView {
        Ref<BlockDefinition> blockDefinition;
        Ref<Norvex::View> effectView;
        static void Describe(TypeDescription<BlockEffectView> type) {
            type.Fields<&BlockEffectView::blockDefinition, &BlockEffectView::effectView>();
        }
    };

    static void Describe(TypeDescription<ShowBlockEffectViewHandler> type) {
        type.Fields<&ShowBlockEffectViewHandler::blockEffects>();
    }

protected:
    void Handle(ShowBlockEffectView &command, BoardController &board, const Action &onComplete) override {
        // Tests effectView too, so that an entry without an effect doesn't hide a later one for
        // the same definition.
        const auto isWanted = [&](const BlockEffectView &entry) {
            return entry.effectView && entry.blockDefinition == command.blockDefinition;
        };
        const auto found = std::ranges::find_if(blockEffects, isWanted);
        if (found != blockEffects.end()) {
            Norvex::View *effect = Instantiate(found->effectView);
            // The offset goes in without TileSize, unlike in ConsumeBlockGoalHandler, which adds
            // it to a local position.
            board.PlaceView(*effect, command.cubeKey, BoardModel::GridSizeCenterOffset(command.gridSize),
                            command.depthOffset, true);
            // Gets no callback: the command completes below, whether or not the effect is still
            // playing.
            effect->ShowOnce();
        }
        onComplete();
    }

private:
    // The first usable entry for a definition wins, so the order matters if a definition occurs
    // twice.
    std::vector<BlockEffectView> blockEffects;
};

// Shows a view that an EffectorController drives. The command's definition creates the controller;
// this handler places and adjusts its view before Show, and cleans up when the controller reports
// its end.
class ShowEffectorViewHandler final : public Handler<ShowEffectorView> {
public:
    static void Describe(TypeDescription<ShowEffectorViewHandler> type) {
        type.Fields<&ShowEffectorViewHandler::speedParameter>();
    }

protected:
    void Handle(ShowEffectorView &command, BoardController &board, const Action &onComplete) override {
        const ShowEffectorView::Options &options = command.options;
        const std::shared_ptr<EffectorController> effector = CreateEffector(command, board);
        // A missing definition, controller or view all end here, before anything is placed.
        if (!effector || !effector->View())
            return onComplete();
        Norvex::View &view = *effector->View();
        Place(view, command, board);
        // A negative order keeps the sprites' own orders; 0 is a real order and is applied. The
        // loop runs before ShowBlockInside, so it doesn't reach the sprites of the copied block.
        if (options.sortingOrder >= 0) {
            for (SpriteRenderer *sprite : view.GetComponentsInChildren<SpriteRenderer>(true))
                sprite->SetSortingOrder(options.sortingOrder);
        }
        if (options.copyBlockView)
            ShowBlockInside(view, *options.copyBlockView, board);
        // The speed only takes effect on an AnimatorView that has an animator, and only if
        // speedParameter is set.
        const auto *animatorView = dynamic_cast<Norvex::AnimatorView *>(&view);
        if (Animator *animator = animatorView && speedParameter ? animatorView->Animator() : nullptr)
            speedParameter->ApplyTo(*animator, options.speed);

        const bool waits = options.waitForAnimComplete;
        // The callback shares ownership of the controller, which would otherwise lose its last
        // owner here when Handle returns. Completion comes first, then the cleanup: the controller
        // is either disposed of at once, or its view is hidden and discarded after that. View() is
        // asked again, as the view may be gone by then.
        effector->Show([effector, whenShown = waits ? onComplete : Action(), isDone = options.disposeOnShown] {
            whenShown();
            if (isDone)
                effector->Dispose();
            else if (Norvex::View *shown = effector->View())
                shown->Hide(Delegate(shown, &Norvex::View::Discard));
        });
        if (!waits)
            onComplete();
    }

private:
    // Returns null without a definition, which Handle treats like a definition that creates
    // nothing.
    static std::shared_ptr<EffectorController> CreateEffector(const ShowEffectorView &command, BoardController &board) {
        if (!command.effectorViewDefinition)
            return nullptr;
        return command.effectorViewDefinition->CreateEffectorView({.board = &board,
                                                                   .cubeKey = command.cubeKey,
                                                                   .destKey = command.options.destKey,
                                                                   .offset = command.options.offset,
                                                                   .variantIndex = command.variantIndex});
    }

    // The first match wins: a parent block, then the center, then the command's cell. A parentKey
    // without a view on the board falls through to the other two. Under a parent, depthOffset
    // isn't used.
    static void Place(Norvex::View &view, const ShowEffectorView &command, BoardController &board) {
        const ShowEffectorView::Options &options = command.options;
        if (const BlockView *parent = board.TryGetBlockView(options.parentKey))
            board.PlaceViewInParent(view, *parent->GetTransform(), options.offset, true);
        else if (options.center)
            board.PlaceViewCenter(view, options.offset, options.depthOffset, true);
        else
            board.PlaceView(view, command.cubeKey, options.offset, options.depthOffset, true);
    }

    // Puts a block's look into the frame that the effector's view provides. A view without a
    // frame, or a frame without a parent, is shown without the block.
    static void ShowBlockInside(const Norvex::View &view, const BlockModel &block, const BoardController &board) {
        const auto *frame = view.GetComponentInChildren<BlockViewForEffectorComponent>(true);
        if (!frame || !frame->parent)
            return;
        // Builds the copy from the model, so the block's own view on the board stays as it is.
        BlockView *copy = CreateBlockView(board.Definition(), block, frame->parent.Get());
        if (!copy)
            return;
        // Disables the copy's own animators, so that it only moves with the effector's view.
        for (Animator *animator : copy->GetComponentsInChildren<Animator>(true))
            copy->AddAnimatorToBlackList(*animator);
        copy->SetSortingLayer(frame->sortingLayerName);
    }

    // Optional; without it, the command's speed is ignored.
    Ref<Norvex::FloatAnimatorViewParameter> speedParameter;
};

// Shows something that flies from one cell to another.
class ShowFireworkHandler final : public Handler<ShowFirework> {
public:
    static void Describe(TypeDescription<ShowFireworkHandler> type) {
        type.Fields<&ShowFireworkHandler::viewPrototypes>();
    }

protected:
    void Handle(ShowFirework &command, BoardController &board, const Action &onComplete) override {
        const Norvex::TweenView *prototype = EntryAt(viewPrototypes, command.viewIndex);
        if (!prototype)
            return onComplete();
        Norvex::TweenView *firework = Instantiate(prototype);
        board.PlaceView(*firework, command.origin, {}, 0, true);
        // The command is over once the firework is shown, while the view itself lives until it is
        // hidden. Both callbacks are set before Show, so that neither is missed if the tween ends
        // at once.
        firework->OnShown().Set(onComplete);
        firework->OnHidden().Set(Delegate(firework, &Norvex::TweenView::Discard));

        const BoardView &places = board.View();
        // Origin and destination must be in the same space as the tween, so one flag decides for
        // both.
        const bool isLocal = firework->LocalSpace();
        const auto placeOf = [&](const Vector3Int &cubeKey) {
            return isLocal ? places.GetLocalPosition(cubeKey) : places.GetWorldPosition(cubeKey);
        };
        // A higher speed shortens both times alike: a duration of 0.6 at speed 2 becomes 0.3. The
        // speed must not be 0.
        firework->Show({.origin = placeOf(command.origin),
                        .destination = placeOf(command.destination),
                        .duration = command.duration / command.speed,
                        .durationAdjustment = command.durationAdjustment / command.speed,
                        .tweenOverride = MoveOf(command.syncTweensWith, board)});
    }

private:
    // Returns a copy of the block's movement; null if it isn't moving.
    static std::shared_ptr<Norvex::Tween> MoveOf(int32_t blockKey, const BoardController &board) {
        const BlockView *view = board.TryGetBlockView(blockKey);
        // MoveBlockHandler sets currentMoveTween for the time of a move. The clone lets the
        // firework follow the same movement without sharing the block's running tween.
        return view && view->currentMoveTween ? view->currentMoveTween->Clone() : nullptr;
    }

    std::vector<Ref<Norvex::TweenView>> viewPrototypes;
};

// Creates the overlay with the first command and uses it again for later ones, which only call
// Display with their own period.
class DisplayBoardOverlayHandler final : public Handler<DisplayBoardOverlay> {
public:
    static void Describe(TypeDescription<DisplayBoardOverlayHandler> type) {
        type.Fields<&DisplayBoardOverlayHandler::boardOverlay>();
    }

protected:
    void Handle(DisplayBoardOverlay &command, BoardController &board, const Action &onComplete) override {
        // Without a boardOverlay in the settings nothing is created, and the command just
        // completes.
        if (!runningBoardOverlay && boardOverlay) {
            runningBoardOverlay = Instantiate(boardOverlay, board.View().GetTransform());
            // The overlay is a child of the board's view, so the center is set as a local
            // position.
            runningBoardOverlay->GetTransform()->SetLocalPosition(board.View().GetCenterPosition(0));
        }
        if (runningBoardOverlay)
            runningBoardOverlay->Display(command.period);
        // Doesn't wait for the period to pass.
        onComplete();
    }

private:
    Ref<BoardOverlay> boardOverlay;
    // Left out of Describe because it is running state, not a setting.
    Ref<BoardOverlay> runningBoardOverlay;
};

// CreateHandler copies the prototype, so each board has its own runningBoardOverlay.
DESCRIBED_TYPE(HandlerDefinitionOf<ShowViewHandler>, "MatchGame.ShowViewHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<ShowBlockEffectViewHandler>, "MatchGame.ShowBlockEffectViewHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<ShowEffectorViewHandler>, "MatchGame.ShowEffectorViewHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<ShowFireworkHandler>, "MatchGame.ShowFireworkHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<DisplayBoardOverlayHandler>, "MatchGame.DisplayBoardOverlayHandlerDefinition")

}
