/*
 * Most commands here are served by free functions that InstantHandlerDefinition turns into
 * handlers. Some of them receive the block's view, while others receive the board and look up what
 * they need. None of them sees the completion callback. AnimateBlockHandler is a class because it
 * may hand that callback to an animation and so finish later, and SeekerDetachHandler because it
 * has described fields of its own.
 */
#include "MatchGame/Presentation/Handlers/InstantHandler.h"
#include "MatchGame/Presentation/Views/BlockCounters.h"
#include "MatchGame/Presentation/Views/BoardEffects.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "MatchGame/Commands/ViewStateCommands.h"

#include "Engine/Services/EventBroker.h"
#include "Foundation/Format.h"
#include "Hostside/Drawing/SortingLayerName.h"

// Handlers of commands that show, hide or animate a view, or change its text or sorting order.
namespace MatchGame {

namespace {

void ControlAnimator(const AnimatorControl &command, BlockView &view) {
    if (command.enable)
        view.EnableAnimator();
    else
        view.DisableAnimator();
}

void SetParameter(const SetAnimatorParam &command, BlockView &view) {
    view.SetAnimatorParameter(command.param, command.value);
}

void OpenPortal(const AnimatePortal &, BlockView &view) {
    // A block without a portal effect among its components is left as it is.
    if (auto *portal = view.GetComponentInChildren<PortalEffectComponent>())
        portal->PlayOpenAnimation();
}

// Restoring the cached layer excludes everything else: the command's other fields are then
// ignored.
void ChangeSortingLayer(const SetSortingLayer &command, BlockView &view) {
    if (command.useCachedSortingLayer)
        return view.UseCachedSortingLayer();
    // Caching must come before the change, or the new layer would be remembered instead of the old
    // one.
    if (command.cacheSortingLayer)
        view.CacheCurrentSortingLayer();
    // A nonzero id takes precedence over sortingLayer; 0 means that no id was given.
    if (command.sortingLayerId != 0)
        view.SetSortingLayer(command.sortingLayerId);
    else
        view.SetSortingLayer(command.sortingLayer);
}

void ChangeSortingOrder(const SetSortingOrder &command, BlockView &view) {
    if (command.useCachedSortingOrder)
        return view.UseCachedSortingOrder();
    // The order is cached before it is overwritten. If the view is at 5 and the command says 20, 5
    // is cached and 20 is set, so that a later command with useCachedSortingOrder can return to 5.
    if (command.cacheSortingOrder)
        view.CacheCurrentSortingOrder();
    view.SetSortingOrder(command.sortingOrder);
}

void SetVisibility(const ViewVisibility &command, BlockView &view) { view.Host()->SetActive(command.visible); }

// Sets a fixed text directly, or leaves a number to the board's BlockCounters. Without a view or a
// label inside it, the command has no effect.
void ChangeText(const SetBlockText &command, BoardController &board) {
    const BlockView *view = board.TryGetBlockView(command.key);
    Label *label = view ? view->GetComponentInChildren<Label>() : nullptr;
    if (!label)
        return;
    // A fixed text wins: the counters aren't touched, and intField and its change are ignored.
    if (!command.text.empty())
        return label->SetText(command.text);
    auto &counters = board.Part<BlockCounters>();
    // A command without text must carry a blockModel, as it is dereferenced here. Begin comes
    // before Add for the same field, and its last argument is true only for a change of 0; a
    // change of -1 passes false.
    counters.Begin(*command.blockModel, command.intField, command.intFieldChange == 0);
    counters.Add(*view, command.key, command.intField, command.intFieldChange);
}

void TriggerBlocks(const SetBlockViewParameter &command, BoardController &board) {
    for (const auto &[key, trigger] : command.pairs) {
        // A key without a view is logged, and the remaining pairs are still triggered.
        if (BlockView *view = board.TryGetBlockView(key))
            view->TriggerAnimation(trigger);
        else
            board.LogError("SetBlockViewParameter", Format("Key: {0} has no BlockView", key));
    }
}

void PlayOnTile(const AnimateTileCommand &command, BoardController &board) {
    // The tile is addressed by its own key through the TileSetController, not through a block
    // view.
    if (command.clip)
        board.Part<TileSetController>().Play(command.tileKey, *command.clip);
}

}

// Triggers an animation on a block and completes the command either at once or through the
// animation.
class AnimateBlockHandler final : public Handler<AnimateBlock> {
public:
    static void Describe(TypeDescription<AnimateBlockHandler>) {}

protected:
    void Handle(AnimateBlock &command, BoardController &board, const Action &onComplete) override {
        BlockView *view = board.TryGetBlockView(command.key);
        // Exactly one side gets onComplete: the view if the command waits, otherwise this method.
        // Without a view there is no animation to wait for, so the command completes here even if
        // waitForAnimComplete is set.
        const bool waits = view && command.waitForAnimComplete;
        if (view)
            view->TriggerAnimation(command.animKey, waits ? onComplete : Action());
        if (!waits)
            onComplete();
    }
};

// A seeker hovers over the board before it flies.
class SeekerDetachHandler final : public Handler<SeekerDetach> {
public:
    static void Describe(TypeDescription<SeekerDetachHandler> type) {
        type.Fields<&SeekerDetachHandler::hoverEvent, &SeekerDetachHandler::sortingLayer>();
    }

protected:
    void Handle(SeekerDetach &command, BoardController &board, const Action &onComplete) override {
        // The view gets its new layer and leaves sprite masking before the hover event goes out,
        // so whatever reacts to the event finds it prepared.
        if (BlockView *view = board.GetBlockView(command.key)) {
            view->SetSortingLayer(sortingLayer);
            view->SetMask(SpriteMaskInteraction::None);
            auto *broker = view->GetComponent<Norvex::IEventBroker>();
            // The event is optional, and so is a broker on the view; without either, the steps
            // above still apply.
            if (hoverEvent && broker)
                broker->HandleEvent(*hoverEvent);
        }
        // Completes without waiting for the hover, and also when the block has no view.
        onComplete();
    }

private:
    Ref<Norvex::EventDefinition> hoverEvent;
    SortingLayerName sortingLayer;
};

DESCRIBED_TYPE(HandlerDefinitionOf<AnimateBlockHandler>, "MatchGame.AnimateBlockHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<SeekerDetachHandler>, "MatchGame.SeekerDetachHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&ControlAnimator>, "MatchGame.AnimatorControlHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&SetParameter>, "MatchGame.SetAnimatorParamHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&OpenPortal>, "MatchGame.AnimatePortalHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&PlayOnTile>, "MatchGame.AnimateTileCommandHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&ChangeSortingLayer>, "MatchGame.SetSortingLayerHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&ChangeSortingOrder>, "MatchGame.SetSortingOrderHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&ChangeText>, "MatchGame.SetBlockTextHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&TriggerBlocks>, "MatchGame.SetBlockViewParameterHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&SetVisibility>, "MatchGame.ViewVisibilityHandlerDefinition")

}
