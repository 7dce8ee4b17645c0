/*
 * Turns commands about single blocks into changes of their views: breaking, creating, morphing and
 * discarding them, showing effects over them and attaching further views. The handlers reach the
 * views through the BoardController and either call onComplete themselves or pass it on to an
 * animation. Where a view is replaced, the old one is unmapped from its key first, then the new
 * one is created and takes over its components, and only then is the old one discarded or broken.
 * Breaking and morphing both consult the board's record of view orders, so that a view isn't
 * treated twice for one order.
 */
#include "MatchGame/Presentation/Handlers/InstantHandler.h"

#include "MatchGame/Commands/BlockCommands.h"

#include "Hostside/Scene/Instantiate.h"

#include <map>

// Handlers of what happens to a single block's view.
namespace MatchGame {

namespace {

// The depthOffset of effects: 1.5 layers below their block, as PlaceView subtracts another 0.5. To show over the block,
// they need a higher sorting order.
constexpr int32_t EffectDepth = -1;

// The effect needs a block view to lie over. Without one, or without a prototype, nothing is shown
// and the caller simply goes on.
void ShowOverBlock(BoardController &board, const Norvex::View *prototype, const SimpleBlock &block) {
    if (!prototype || !board.HasBlockView(block.key))
        return;
    Norvex::View *effect = Instantiate(prototype);
    board.PlaceView(*effect, block.key, BoardModel::GridSizeCenterOffset(block.gridSize), EffectDepth, true);
    effect->ShowOnce();
}

// Ends within the call, so it needs no callback and no handler class of its own.
void Discard(const DiscardBlockView &command, BoardController &board) { board.DiscardBlockView(command.key); }

// Returns the chosen parameter, or by default the handler's own.
const Norvex::AnimatorViewParameter *Or(const Norvex::AnimatorViewParameter *chosen,
                                        const Ref<Norvex::AnimatorViewParameter> &usual) {
    return chosen ? chosen : usual.Get();
}

}

// A block breaks, or loses a layer.
class BreakBlockHandler final : public Handler<BreakBlock> {
public:
    static void Describe(TypeDescription<BreakBlockHandler> type) {
        type.Fields<&BreakBlockHandler::animDefaultBreak, &BreakBlockHandler::animDefaultRecreate>();
    }

protected:
    void Handle(BreakBlock &command, BoardController &board, const Action &onComplete) override {
        const BlockModel &block = *command.block;
        const BreakContext &context = command.breakContext;
        // Of several commands with the same order for one block, the first changes the view and
        // the others complete at once. The check has to come before the mark, or a command would
        // meet its own mark and show nothing.
        if (board.IfViewAlreadyProcessedWithOrder(block.key, context.viewOrderId))
            return onComplete();
        board.MarkProcessedWithOrder(block.key, context.viewOrderId);

        BoardController::BreakOptions options{.completelyBroken = command.completelyBroken,
                                              .animTrigger = Or(context.animKeyBreak, animDefaultBreak),
                                              .waitForAnims = context.waitForBreakAnim};
        // The order of cases matters. A block that only loses a layer gets a new view if
        // recreateBlock is set, and otherwise keeps its view and shows effects only. A complete
        // break ignores recreateBlock. In turn, discardImmediately counts for a complete break
        // alone: a block that merely loses a layer still goes on to BreakBlockView.
        if (!command.completelyBroken && context.recreateBlock)
            return Recreate(block, context, options, board, onComplete);
        if (command.completelyBroken && context.discardImmediately) {
            board.DiscardBlockView(block.key);
            return onComplete();
        }
        if (command.completelyBroken) {
            // Has to happen before BreakBlockView, which looks the view up by key and so breaks
            // the fresh view that shows just the last layer.
            if (ShowsLayersTogether(block, context))
                ShowLastLayer(block, board);
            options.speed = board.GetSimulator().Configuration().blocks.breakBlockAnimSpeed;
        } else {
            options.effectsOnly = true;
        }
        board.BreakBlockView(block.key, context, options, onComplete);
    }

private:
    // False as well when the block has no primary variant or the context has no target definition,
    // since both are needed to decide.
    static bool ShowsLayersTogether(const BlockModel &block, const BreakContext &context) {
        const Variant *variant = block.TryGetPrimaryVariant();
        if (!variant || !context.targetDefinition ||
            context.targetDefinition->variantType == BlockDefinition::VariantType::Content)
            return false;
        const DisplayType displayType = variant->Definition()->displayType;
        return displayType == DisplayType::Parallel || displayType == DisplayType::ParallelInverse;
    }

    // Uses a new view, so that layers which broke before don't break again.
    static void ShowLastLayer(const BlockModel &block, BoardController &board) {
        // The key must be free before the new view is created under it. The old view is discarded
        // last, because its components are still needed for the move. If there was no old view,
        // the new one is created all the same.
        BlockView *old = board.UnmapBlockView(block.key);
        BlockView *fresh = board.CreateBlockView(block);
        if (!old)
            return;
        if (fresh)
            old->MoveComponentsTo(*fresh);
        old->Discard();
    }

    // For a while two views exist: the old one, which no longer belongs to the key, plays the
    // break, while the fresh one appears in its place. The command's end depends on the old view
    // alone; if there is none, nothing breaks and onComplete is called at once.
    void Recreate(const BlockModel &block, const BreakContext &context, const BoardController::BreakOptions &options,
                  BoardController &board, const Action &onComplete) const {
        BlockView *old = board.UnmapBlockView(block.key);
        BlockView *fresh =
            board.CreateBlockView(block, block.cubeKey, Or(context.animKeyRecreate, animDefaultRecreate));
        if (old && fresh)
            old->MoveComponentsTo(*fresh);
        // Passes the view itself and not the key, since the key now leads to the fresh view, which
        // would break instead.
        if (old)
            board.BreakBlockView(*old, context, options, onComplete);
        else
            onComplete();
        if (fresh)
            fresh->TriggerAnimation(context.animRecreate);
    }

    // Used when the context brings no animKeyBreak or animKeyRecreate of its own.
    Ref<Norvex::AnimatorViewParameter> animDefaultBreak;
    Ref<Norvex::AnimatorViewParameter> animDefaultRecreate;
};

// The effects that are shown over breaking blocks, found by BreakContext::viewIndex. Some colours have effects of their
// own.
class BreakBlockEffectViews final : public DataAsset {
public:
    struct OverrideColorViews {
        // An entry applies when the view chosen so far is this very prototype, so it is compared
        // by identity and not by viewIndex.
        Ref<Norvex::View> originalView;
        // By the index of the colour.
        std::vector<Ref<Norvex::View>> overrideViews;
        static void Describe(TypeDescription<OverrideColorViews> type) {
            type.Fields<&OverrideColorViews::originalView, &OverrideColorViews::overrideViews>();
        }
    };

    const Norvex::View *Find(int32_t viewIndex) const { return EntryAt(effectPrototypes, viewIndex); }
    // Goes through all overrides, since a later one may replace the view that an earlier one has chosen.
    const Norvex::View *Find(int32_t viewIndex, int32_t color) const {
        const Norvex::View *view = Find(viewIndex);
        for (const OverrideColorViews &entry : colorEffectOverrides) {
            // A colour outside the list changes nothing: with three overrideViews, colour 2 takes
            // the last of them and colour 3 keeps the view chosen so far. If the list holds null
            // for the colour, the view becomes null, no later entry can match, and no effect is
            // shown.
            if (view && entry.originalView == view && IsInside(color, static_cast<int>(entry.overrideViews.size())))
                view = entry.overrideViews[color].Get();
        }
        return view;
    }

    static void Describe(TypeDescription<BreakBlockEffectViews> type) {
        type.Base<DataAsset>()
            .Fields<&BreakBlockEffectViews::effectPrototypes, &BreakBlockEffectViews::colorEffectOverrides>();
    }

private:
    std::vector<Ref<Norvex::View>> effectPrototypes;
    std::vector<OverrideColorViews> colorEffectOverrides;
};
DESCRIBED_TYPE(BreakBlockEffectViews, "MatchGame.BreakBlockEffectViews")

// Shows an effect over a block that breaks: the one that the block's view has for this instigator, else the one that
// BreakContext::viewIndex names.
class BreakBlockEffectHandler final : public Handler<BreakBlockEffect> {
public:
    static void Describe(TypeDescription<BreakBlockEffectHandler> type) {
        type.Fields<&BreakBlockEffectHandler::effectViews>();
    }

protected:
    void Handle(BreakBlockEffect &command, BoardController &board, const Action &onComplete) override {
        const BlockModel &block = *command.block;
        if (const Norvex::View *prototype = ChooseEffect(block, command.breakContext, board)) {
            Norvex::View *effect = Instantiate(prototype);
            board.PlaceView(*effect, block.cubeKey, BoardModel::GridSizeCenterOffset(block.GridSize()), EffectDepth,
                            true);
            effect->ShowOnce();
        }
        // Doesn't wait for the effect to end, so the next command of a series can start while it
        // is still visible.
        onComplete();
    }

private:
    const Norvex::View *ChooseEffect(const BlockModel &block, const BreakContext &context,
                                     const BoardController &board) const {
        const BlockView *view = board.TryGetBlockView(block.key);
        // The block's view may be gone already. The effect is then chosen from effectViews, as it
        // is placed by the block's cell and needs no view.
        if (const Norvex::View *own = view ? view->TryGetInstigatorPrototype(context.instigator.name) : nullptr)
            return own;
        // A block without a colour skips the overrides and takes the effect at viewIndex as it is.
        if (!effectViews || !block.HasColor())
            return effectViews ? effectViews->Find(context.viewIndex) : nullptr;
        // A negative effectVariant stands for the block's own variant. With effectVariant -1 and
        // VariantIndex() 3 the colour is 3; with effectVariant 0 it is 0, whatever the block's
        // variant.
        const int32_t color = context.effectVariant < 0 ? block.VariantIndex() : context.effectVariant;
        return effectViews->Find(context.viewIndex, color);
    }

    Ref<BreakBlockEffectViews> effectViews;
};

// Shows an effect over a block that the command itself describes, without a BlockModel. The effect
// is found by viewIndex alone, so the overrides for colours play no part here.
class ShowBreakBlockViewHandler final : public Handler<ShowBreakBlockView> {
public:
    static void Describe(TypeDescription<ShowBreakBlockViewHandler> type) {
        type.Fields<&ShowBreakBlockViewHandler::effectViews>();
    }

protected:
    void Handle(ShowBreakBlockView &command, BoardController &board, const Action &onComplete) override {
        if (effectViews)
            ShowOverBlock(board, effectViews->Find(command.breakContext.viewIndex), command);
        onComplete();
    }

private:
    Ref<BreakBlockEffectViews> effectViews;
};

class CreateBlockHandler final : public Handler<CreateBlock> {
public:
    static void Describe(TypeDescription<CreateBlockHandler>) {}

protected:
    void Handle(CreateBlock &command, BoardController &board, const Action &onComplete) override {
        // Without an offset the view appears in the block's own cell. A block at (3, 4, 1) with
        // the offset (0, 2) gets its view at (3, 6, 1), while the block's cubeKey stays as it is.
        const Vector3Int cubeKey = command.block->cubeKey + Vector3Int(command.offset.value_or(Vector2Int::Zero));
        // Waiting needs an animation that can end. Without a trigger nobody would call back, so
        // the command then completes here. The callback goes either to the view or is called
        // below, but not both.
        const bool waits = command.waitForAnimComplete && command.animTrigger;
        board.CreateBlockView(*command.block, cubeKey, command.animTrigger, waits ? onComplete : Action());
        if (!waits)
            onComplete();
    }
};

// A block's view becomes another one.
class MorphBlockHandler final : public Handler<MorphBlock> {
public:
    static void Describe(TypeDescription<MorphBlockHandler>) {}

protected:
    void Handle(MorphBlock &command, BoardController &board, const Action &onComplete) override {
        // Commands without viewOrderCheck neither look at the record nor leave a mark in it, so
        // they morph the view in any case.
        if (command.viewOrderCheck) {
            if (board.IfViewAlreadyProcessedWithOrder(command.key, command.viewOrderId))
                return onComplete();
            board.MarkProcessedWithOrder(command.key, command.viewOrderId);
        }
        const MorphBlock::Options &options = command.options;
        ShowOverBlock(board, options.effectView, command);
        BlockView *view = board.TryGetBlockView(command.key);
        // With nothing to play, or no view to play it on, the swap happens at once. Otherwise
        // Morph runs when the out animation calls back, and onComplete follows from there.
        if (!options.animOut || !view)
            return Morph(command, board, onComplete);
        if (options.deparentChildrenInAnim)
            view->DeparentChildren();
        // The lambda may refer to the command, which exists until onComplete is called.
        view->TriggerAnimation(
            options.animOut, Action(this, [this, &command, &board, onComplete] { Morph(command, board, onComplete); }));
    }

private:
    static void Morph(const MorphBlock &command, BoardController &board, const Action &onComplete) {
        const MorphBlock::Options &options = command.options;
        const bool waits = options.animIn && options.waitForAnimComplete;
        // Looked up anew, since the view may have disappeared while the out animation was playing.
        // The new view is created even then.
        const Ref<BlockView> old = board.HasBlockView(command.key) ? board.UnmapBlockView(command.key) : nullptr;
        // The new view goes to the cell of newBlock, which needn't be the one where the old view
        // was.
        BlockView *fresh = board.CreateBlockView(*command.newBlock, command.newBlock->cubeKey, options.animIn,
                                                 waits ? onComplete : Action(), options.deparentChildrenInAnim);
        if (old && fresh) {
            // Both steps read from the old view, so it must not be discarded before them.
            fresh->SyncWith(*old);
            old->MoveComponentsTo(*fresh);
        }
        if (old)
            old->Discard();
        if (!waits)
            onComplete();
    }
};

// Attaches a view to a block, or removes it again.
class AttachViewToBlockHandler final : public Handler<AttachViewToBlock> {
public:
    static void Describe(TypeDescription<AttachViewToBlockHandler>) {}

protected:
    void Handle(AttachViewToBlock &command, BoardController &board, const Action &onComplete) override {
        // A removal goes by the guid alone, so it also works when the block's view no longer
        // exists.
        if (command.remove)
            Remove(command);
        else if (const BlockView *block = command.viewPrototype ? board.TryGetBlockView(command.targetKey) : nullptr)
            Attach(command, *block);
        onComplete();
    }

private:
    void Remove(const AttachViewToBlock &command) {
        const auto found = command.guid ? views.find(*command.guid) : views.end();
        if (found == views.end())
            return;
        // The attached view may have gone before its entry. The entry is erased either way.
        if (found->second)
            found->second->Discard();
        views.erase(found);
    }

    void Attach(const AttachViewToBlock &command, const BlockView &block) {
        // Removes an earlier view with the same guid, since no later command could remove it.
        Remove(command);
        const Transform *place = block.GetTransform();
        // With local set, the view becomes a child of the block's view, sits at its origin and
        // moves along with it. Otherwise it becomes a sibling at the place where the block is now,
        // and stays there when the block moves on.
        Norvex::View *view = Instantiate(command.viewPrototype, command.local ? block.GetTransform() : place->Parent());
        // A view without a guid isn't remembered, so no later command can remove it.
        if (command.guid)
            views[*command.guid] = view;
        view->SetLocalPosition(command.local ? Vector3::Zero : place->LocalPosition());
        view->GetTransform()->SetLocalScale(Vector3::One);
        view->Host()->SetActive(true);
        view->Show();
    }

    // Outlives the single command, because attaching and removing come as two commands that share
    // nothing but the guid.
    std::map<AttachViewToBlock::Identifier, Ref<Norvex::View>> views;
};

DESCRIBED_TYPE(HandlerDefinitionOf<BreakBlockHandler>, "MatchGame.BreakBlockHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<BreakBlockEffectHandler>, "MatchGame.BreakBlockEffectHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<ShowBreakBlockViewHandler>, "MatchGame.ShowBreakBlockViewHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<CreateBlockHandler>, "MatchGame.CreateBlockHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<MorphBlockHandler>, "MatchGame.MorphBlockHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&Discard>, "MatchGame.DiscardBlockViewHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<AttachViewToBlockHandler>, "MatchGame.AttachViewToBlockHandlerDefinition")

}
