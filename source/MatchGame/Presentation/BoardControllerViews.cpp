/*
 * Keeps the views in step with the model, mostly through the board view's blockViewMap, which
 * leads from a block's key to its view. Creating a view fills the map; breaking, discarding and
 * unmapping take entries out. An entry can outlive its view and is then null, so loops and lookups
 * test for that. The functions that sync throw away what is shown and build it again from the
 * model, and those that place views differ in how they find a position, which Place then applies.
 */
#include "MatchGame/Presentation/BoardController.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Mechanics/Areas/Liquid.h"
#include "MatchGame/Presentation/Characters/CharacterEffectsController.h"
#include "MatchGame/Presentation/Views/BlockViews.h"
#include "MatchGame/Presentation/Views/BoardMask.h"
#include "MatchGame/Presentation/Views/GoalViews.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"

namespace MatchGame {

// --- Block views ---

BlockView *BoardController::CreateBlockView(const BlockModel &block, const Vector3Int &cubeKey,
                                            const Norvex::AnimatorViewParameter *animTrigger, const Action &onComplete,
                                            bool deparentChildrenInAnim) {
    BlockView *created = MatchGame::CreateBlockView(Definition(), block);
    if (!created) {
        LogError("CreateBlockView",
                 Format("CreateBlockView failed to create view. blockModel: {0} name: {1} variants "
                        "count: {2} modifiers count: {3}",
                        block.ToString(), block.name.Text(), block.variants.size(), block.modifiers.size()));
        onComplete();
        return nullptr;
    }
    // Only the first contained block is shown, however many there are.
    if (created->showContainedBlocks && !block.GetContainedBlocks().empty())
        AddContainedBlockPreview(*created, block.GetContainedBlocks()[0]);
    const bool isMasked = Board().GetProperties().GetBoolFromBlockName(block.name, Properties::Key::UseMasking);
    created->SetMask(isMasked ? SpriteMaskInteraction::VisibleInsideMask : SpriteMaskInteraction::None);
    // The new view takes over a key that is still mapped, where MapBlockView would throw.
    boardView->blockViewMap[block.key] = created;
    boardView->SetBlockPosition(*created, cubeKey);

    // Held as a Ref, because onComplete or the end of the animation may come when the view is
    // already gone.
    const Ref<BlockView> view = created;
    // A block with a modifier, or on a tile that disables idle animations, has its animator
    // switched off once it has appeared. HasKey is asked first, so no tile is looked up for a cell
    // that the board lacks.
    const bool rests =
        !block.modifiers.empty() ||
        (Board().HasKey(cubeKey) && Board().GetBoolFromTileModel(cubeKey, Properties::Key::IdleAnimsDisabled));
    if (!animTrigger) {
        if (rests)
            view->DisableAnimator();
        onComplete();
        return view.Get();
    }
    // The scale is read before it is set to 0, for the callback to restore. Children that are to
    // be taken out leave before that too, so that they don't shrink with the view.
    const Vector3 scale = view->GetTransform()->LocalScale();
    if (deparentChildrenInAnim)
        view->DeparentChildren();
    view->GetTransform()->SetLocalScale(Vector3::Zero);
    // The callback works on copies, since this function has returned by the time an animation
    // ends. It restores the scale before it takes the children back, and calls onComplete even if
    // the view is gone.
    view->TriggerAnimation(animTrigger, [view, scale, rests, deparentChildrenInAnim, onComplete] {
        if (view) {
            // Restores the scale in case the animation hasn't.
            if (view->GetTransform()->LocalScale() == Vector3::Zero)
                view->GetTransform()->SetLocalScale(scale);
            if (deparentChildrenInAnim)
                view->ReparentChildren();
            if (rests)
                view->DisableAnimator();
        }
        onComplete();
    });
    return view.Get();
}

void BoardController::AddContainedBlockPreview(BlockView &view, const BlockModel &block) {
    static const std::string PreviewName = "Contained block";
    Transform *parent = view.previewParent ? view.previewParent.Get()
                        : view.view        ? view.view.Get()
                                           : view.GetTransform();
    // The preview is found again by its name among the direct children, so a view shows one at a
    // time.
    const auto previous = std::ranges::find_if(
        parent->Children(), [](const Transform *child) { return child->Host()->Name() == PreviewName; });
    if (previous != parent->Children().end())
        DestroyImmediate((*previous)->Host());
    // The caches are reset twice because the hierarchy changes twice: here the old preview has
    // gone, and at the end the new one has come.
    view.ResetCaches();
    BlockView *preview = MatchGame::CreateBlockView(Definition(), block, parent);
    if (!preview)
        return;
    // The host is kept because preview is itself a block view and is destroyed below.
    SceneObject *host = preview->Host();
    host->SetName(PreviewName);
    for (Animator *animator : host->GetComponentsInChildren<Animator>(true))
        view.AddAnimatorToBlackList(*animator);
    // A preview consists of pictures alone, so its block views are removed.
    for (BlockView *part : host->GetComponentsInChildren<BlockView>(true))
        DestroyImmediate(part);
    view.ResetCaches();
}

void BoardController::MapBlockView(int32_t blockKey, BlockView &view) {
    // An entry counts as taken even if its view is gone. A refused call leaves the map as it was.
    if (!boardView->blockViewMap.emplace(blockKey, &view).second)
        throw DuplicateKeyError("There is a view for block " + std::to_string(blockKey));
}

BlockView *BoardController::UnmapBlockView(int32_t blockKey) {
    // GetBlockView reports a missing view. An entry whose view is gone gives null too, and stays
    // in the map.
    BlockView *view = GetBlockView(blockKey);
    if (view)
        boardView->blockViewMap.erase(blockKey);
    return view;
}

BlockView *BoardController::TryGetBlockView(int32_t blockKey) const {
    // Gives null without a report, both for an unknown key and for an entry whose view is gone.
    const auto found = boardView->blockViewMap.find(blockKey);
    return found != boardView->blockViewMap.end() ? found->second.Get() : nullptr;
}

BlockView *BoardController::GetBlockView(int32_t blockKey) const {
    // The two messages tell a key that isn't mapped from one whose view was destroyed while
    // mapped.
    const auto found = boardView->blockViewMap.find(blockKey);
    if (found == boardView->blockViewMap.end())
        LogError("GetBlockView", Format("GetBlockView: Block view not found for: {0}", blockKey));
    else if (!found->second)
        LogError("GetBlockView", Format("BlockView is null for key: {0}", blockKey));
    else
        return found->second.Get();
    return nullptr;
}

Vector3 BoardController::GetBlockPosition(int32_t blockKey) const {
    if (const BlockView *view = TryGetBlockView(blockKey))
        return view->GetTransform()->Position();
    // The result is then the origin, which can also be a real position. Callers that must tell the
    // two apart ask HasBlockView first.
    LogError("GetBlockPosition", Format("GetBlockPosition: Block view not found: {0}", blockKey));
    return {};
}

void BoardController::DiscardBlockView(int32_t blockKey) {
    if (BlockView *view = TryGetBlockView(blockKey))
        view->Discard();
    // Erases the entry even if its view is already gone, so that no null stays behind.
    boardView->blockViewMap.erase(blockKey);
}

bool BoardController::IfViewAlreadyProcessedWithOrder(int32_t blockKey, uint32_t viewOrderId) const {
    const auto found = processedViewOrders.find(blockKey);
    // An equal order counts as processed: after MarkProcessedWithOrder(7, 5), orders 4 and 5 of
    // block 7 are too late and 6 is not. A block without a mark is never too late.
    return found != processedViewOrders.end() && found->second >= viewOrderId;
}

void BoardController::SyncBlockViewsWithModel() {
    // The map is emptied before the loop, so nothing that happens while views are discarded can
    // disturb it, and the new views start from an empty map.
    for (const auto &[key, view] : std::exchange(boardView->blockViewMap, {})) {
        if (view)
            view->Discard();
    }
    for (const Vector3Int &cubeKey : CubeCells(Board().Size())) {
        const BlockModel *block = Board().GetBlockModel(cubeKey, true);
        // Blocks with a key of 0 or less get no view.
        if (block && block->key > 0)
            CreateBlockView(*block);
    }
}

void BoardController::SyncCharacterEffectsControllerWithModel() {
    // The old part has to go first, since Part would otherwise return it, still connected to the
    // former views.
    parts.erase(typeid(CharacterEffectsController));
    Part<CharacterEffectsController>();
}

void BoardController::HideBoardView() {
    for (const auto &[key, view] : boardView->blockViewMap) {
        if (view)
            view->Hide();
    }
    for (TileView *tile : boardView->GetComponentsInChildren<TileView>())
        tile->Host()->SetActive(false);
}

void BoardController::Resize(const Vector2Int &gridSize) {
    // With an unchanged size the block views stay. Otherwise they are destroyed and not made again
    // here; SyncBlockViewsWithModel does that once the model fits.
    if (gridSize == boardView->Dimensions().XY())
        return;
    for (const auto &[key, view] : std::exchange(boardView->blockViewMap, {})) {
        if (view)
            DestroyImmediate(view->Host());
    }
    boardView->SetDimensions({gridSize, boardView->Dimensions().z});
}

void BoardController::DisableBlockViewAnimators() {
    // EndResolve calls this after a turn that was shown. A null entry is reported and stays in the
    // map.
    for (const auto &[key, view] : boardView->blockViewMap) {
        if (view)
            view->DisableAnimator();
        else
            LogError("DisableBlockViewAnimators", "DisableBlockViewAnimators: BlockViewMap contains a null value");
    }
}

// --- Breaking ---

void BoardController::BreakBlockView(int32_t blockKey, const BreakContext &context, const BreakOptions &options,
                                     const Action &onComplete) {
    const Ref<BlockView> view = GetBlockView(blockKey);
    if (!view)
        return onComplete();
    // This can run twice for one break: at once if nobody waits, which frees the key for a new
    // view, and again at the end, where it finds nothing left to do. With effectsOnly it does
    // nothing. An entry that is null by then is erased too, as the view may have been discarded
    // just before.
    const auto unmap = [this, blockKey, view, staysMapped = options.effectsOnly] {
        const auto found = boardView->blockViewMap.find(blockKey);
        // Another view may have taken the key meanwhile.
        if (!staysMapped && found != boardView->blockViewMap.end() && (!found->second || found->second == view))
            boardView->blockViewMap.erase(found);
    };
    if (!options.waitForAnims)
        unmap();
    BreakBlockView(*view, context, options, Action(this, [unmap, onComplete] {
        unmap();
        onComplete();
    }));
}

void BoardController::BreakBlockView(BlockView &view, const BreakContext &context, const BreakOptions &options,
                                     const Action &onComplete) {
    PreBreak(view, context, options.completelyBroken);
    // A block that has only lost a layer is hidden at once, while a completely broken one stays
    // visible for its animation. With effectsOnly the view is left as it is.
    if (!options.effectsOnly)
        view.Host()->SetActive(options.completelyBroken);
    // The view is discarded when the effect ends, whether or not anyone waits. Only the call of
    // onComplete moves: with waitForAnims it comes from here, after the discard, otherwise
    // directly after the effect has started.
    const auto end = [broken = Ref<BlockView>(&view), options, onComplete] {
        if (!options.effectsOnly && broken)
            broken->Discard();
        if (options.waitForAnims)
            onComplete();
    };
    view.BreakWithEffect(options.animTrigger, context, options.completelyBroken, options.effectsOnly, end,
                         options.speed);
    if (!options.waitForAnims)
        onComplete();
}

void BoardController::PreBreak(BlockView &view, const BreakContext &context, bool completelyBroken) {
    if (completelyBroken && context.changeSortingOrder)
        view.SetSortingOrder(context.sortingOrder);
    if (context.vibrationDefinition)
        ExecuteCommand<Vibrate>({}, context.vibrationDefinition, 0u);

    // An override below -1 means the view's own sound, -1 means none, and 0 or more replaces it.
    // With breakSoundIndex 2 and finalBreakSoundIndex 4, an override of -2 gives 4 for a complete
    // break and 2 for a lost layer. If finalBreakSoundIndex is -1, a complete break falls back to
    // 2.
    int32_t sound = context.overrideBreakSoundIndex;
    if (sound < -1)
        sound = completelyBroken && view.finalBreakSoundIndex != -1 ? view.finalBreakSoundIndex : view.breakSoundIndex;
    PlayAudio(sound);
    // The additional sounds are played even if the override has silenced the main one. Those for
    // the final break need a complete break, the others don't, and no sound waits for another.
    if (completelyBroken) {
        for (int32_t further : view.additionalFinalBreakSoundIndex)
            PlayAudio(further);
    }
    for (int32_t further : view.additionalBreakSoundIndex)
        PlayAudio(further);
}

// --- Placing other views ---

void BoardController::PlaceView(Norvex::View &view, int32_t blockKey, const Vector2 &offset, int32_t depthOffset,
                                bool rescale) {
    // The view becomes a sibling of the block's view, not its child, so it doesn't follow the
    // block when that moves later. Without a block view nothing is placed, and GetBlockView
    // reports it.
    if (BlockView *block = GetBlockView(blockKey)) {
        const Transform &place = *block->GetTransform();
        Place(view, place.Parent(), place.LocalPosition() + Vector3(offset) + DepthStep(depthOffset), rescale);
    }
}

void BoardController::PlaceView(Norvex::View &view, const Vector3Int &cubeKey, const Vector2 &offset,
                                int32_t depthOffset, bool rescale) {
    const Vector3 position = boardView->GetLocalPosition(cubeKey) + Vector3(offset) + DepthStep(depthOffset);
    Place(view, boardView->GetTransform(), position, rescale);
}

void BoardController::PlaceViewCenter(Norvex::View &view, const Vector2 &offset, int32_t depthOffset, bool rescale) {
    const Vector3 position = boardView->GetCenterPosition(depthOffset) + Vector3(offset) + DepthStep(depthOffset);
    Place(view, boardView->GetTransform(), position, rescale);
}

void BoardController::PlaceViewInParent(Norvex::View &view, Transform &parent, const Vector2 &offset, bool rescale) {
    // No depth step is added here, unlike in the other functions that place views.
    Place(view, &parent, offset, rescale);
}

void BoardController::Place(Norvex::View &view, Transform *parent, const Vector3 &position, bool rescale) {
    Transform &transform = *view.GetTransform();
    // A change of parent keeps the size on the screen by adapting the local scale; rescale puts
    // the old local scale back. Moved from a parent of scale 1 to one of scale 2, a view of scale
    // 1 gets 0.5 and looks the same, or with rescale keeps 1 and looks twice as large. Rotation
    // and position are set last, because the change of parent adapts them too.
    const Vector3 scale = transform.LocalScale();
    transform.SetParent(parent);
    if (rescale)
        transform.SetLocalScale(scale);
    transform.SetLocalRotation({});
    transform.SetLocalPosition(position);
}

Vector3 BoardController::DepthStep(int32_t depthOffset) const {
    // The half step puts the view between two layers: with a zInterval of 2, a depthOffset of 1
    // gives 1 and a depthOffset of 0 gives -1.
    return {0, 0, boardView->zInterval * (depthOffset - 0.5f)};
}

void BoardController::MountBoardView(Transform &root) {
    boardView->GetTransform()->SetParent(&root, false);
    // With a local scale of 1 the board takes its size from root.
    boardView->GetTransform()->SetLocalScale(Vector3::One);
}

// --- The liquid ---

void BoardController::SyncLiquidViewWithModel() {
    // The old controller goes even if no liquid is shown afterwards. A new one is made only if the
    // simulator has the mechanic and the board definition has a liquid's configuration.
    parts.erase(typeid(LiquidController));
    const Liquid *liquid = simulator->GetMechanic<Liquid>();
    if (LiquidController *controller = liquid ? GetLiquidController() : nullptr)
        controller->Show(liquid->LiquidLevel(), simulator->BoardIndex(), false);
}

LiquidController *BoardController::GetLiquidController() {
    return Board().TryGetDefinitionOfType<LiquidConfigDefinition>() ? &Part<LiquidController>() : nullptr;
}

// --- Goals ---

void BoardController::InitializeBlockGoalViews() {
    const BlockGoalSet *goals = simulator->GetBlockGoalSet();
    for (const Ref<BlockGoalViewSet> &set : blockGoalViewSets) {
        if (!set || !goals)
            continue;
        // Sets are reset first, so goals shown earlier don't remain. Without goals in the
        // simulator they are left untouched.
        set->Reset();
        set->ShowGoals(*goals);
        set->InitializeTotalGoal(*simulator);
    }
}

void BoardController::SyncGoalViewsWithModel() {
    const BlockGoalSet *goals = simulator->GetBlockGoalSet();
    for (const Ref<BlockGoalViewSet> &set : blockGoalViewSets) {
        if (!set || !goals)
            continue;
        const std::vector<GoalView *> views = set->GoalViews();
        // Views and goals are matched by their position in the two lists. With 3 views and 2
        // goals, the third view keeps its number.
        for (size_t i = 0; i < std::min(views.size(), goals->Goals().size()); i++)
            views[i]->SetCount(goals->Goals()[i].count);
    }
}
}
