/*
 * Creates the views of a board, one tile for each visible cell and one pooled controller for each
 * block that has a prototype. Load clears the old views, fills the simulator and only then builds
 * the new ones; after that, handlers add and remove single views. The table "shown" is indexed by
 * the block's number and holds the controller together with the pool that it must return to.
 * PuzzleGameHelperObject, at the top, holds back a break callback until there is a simulator to
 * take it.
 */
#include "SecondEngine/Presentation/BoardController.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Breaking/ConsumeRemainingMovesMechanic.h"
#include "SecondEngine/Core/Clock.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void PuzzleGameHelperObject::AddOnBlockBreak(const BlockBreakCallback &onBlockBreak) {
    if (BoardSimulator *simulator = Simulator())
        simulator->OnBlockBreakPassOut.Add(onBlockBreak);
    else
        cachedOnBlockBreak = onBlockBreak;
}

void PuzzleGameHelperObject::RemoveOnBlockBreak(const BlockBreakCallback &onBlockBreak) {
    if (BoardSimulator *simulator = Simulator())
        simulator->OnBlockBreakPassOut.Remove(onBlockBreak);
}

void PuzzleGameHelperObject::AddOnBlockBreakToCache() {
    // Passes the cached callback on to the simulator, so it has to be called once that exists.
    // Before then it does nothing and the callback stays cached.
    BoardSimulator *simulator = Simulator();
    if (simulator && cachedOnBlockBreak)
        simulator->OnBlockBreakPassOut.Add(cachedOnBlockBreak);
}

}

namespace PuzzleGame::Reference {

void TileView::Describe(TypeDescription<TileView> type) { type.Base<Component>().Fields<&TileView::view>(); }
DESCRIBED_TYPE(TileView, "Reference.TileView")

void BoardController::Describe(TypeDescription<BoardController> type) {
    using Self = BoardController;
    // The cast at the end picks the overload that takes references to both controllers, since the
    // bare name of an overloaded method would be ambiguous there.
    type.Base<Component>()
        .Fields<&Self::visibleTileTraits, &Self::darkTilePrototype, &Self::lightTilePrototype, &Self::boardSimulator,
                &Self::simulatorComponentList, &Self::blockSmoothTime, &Self::viewParent,
                &Self::blockControllerPrototypes, &Self::enablePool, &Self::poolCollectionCheck,
                &Self::poolDefaultCapacity, &Self::poolMaxSize, &Self::consumeRemainingMovesMechanic,
                &Self::onTileViewAdded, &Self::blockControllersCreated, &Self::initialSetup,
                &Self::createdBlockController, &Self::releaseBlockController>()
        .Mark(Handlers<&Self::SpawnBlock, &Self::CreateContentController, &Self::AddTileView, &Self::RemoveTileView,
                       static_cast<void (Self::*)(const Ref<BlockController> &, const Ref<BlockController> &)>(
                           &Self::MoveBlockControllerInto)>());
}
DESCRIBED_TYPE(BoardController, "Reference.BoardController")

TileView &TileView::Clone(const Vector2Int &key) const {
    TileView &clone = *Instantiate(this);
    clone.GridKey = key;
    return clone;
}

void BoardController::ShowBoard(bool isShown) {
    if (viewParent)
        viewParent->Host()->SetActive(isShown);
}

// --- Loading ---

void BoardController::Load(BoardState &boardState) {
    // The order matters: the old views must go before the state brings new blocks, and FinalSetup
    // reads the cells and blocks that the state has put on the board.
    InitialSetup(boardState);
    boardState.DeserializeTo(*boardSimulator);
    boardSimulator->FinalBoardSetup();
    FinalSetup();
    if (Clock *clock = boardSimulator->GetComponentInChildren<Clock>(true))
        clock->Reset();
}

void BoardController::InitialSetup(BoardState &boardState) {
    boardSimulator->Initialize(0);
    for (const Ref<Component> &component : simulatorComponentList) {
        // Components that don't implement IInitialSetup are passed over. The simulator is
        // initialized before them, so they can already use it.
        if (const auto prepared = dynamic_cast<IInitialSetup *>(component.Get()))
            prepared->InitialSetup();
    }
    for (const auto &[key, tile] : std::exchange(tileViews, {})) {
        if (tile)
            Destroy(tile->Host());
    }
    // Release leads to ReleaseBlockController, which empties entries of "shown". The loop
    // therefore runs over a separate list.
    for (BlockController *controller : ActiveBlockControllers())
        controller->Release();
    initialSetup.Invoke(&boardState);
}

void BoardController::FinalSetup() {
    // Without both prototypes the board has no tiles at all, rather than half of a pattern.
    if (darkTilePrototype && lightTilePrototype) {
        for (const Vector3Int &cell : boardSimulator->Cells()) {
            const TraitSet *traits = boardSimulator->CellTraits(cell);
            // A cell without traits counts as visible; the filter is asked only about cells that
            // have some.
            if (!traits || visibleTileTraits.DidPass(*traits))
                AddTileViewInit(cell);
        }
        // Done once after the loop, which is why AddTileViewInit leaves the bounds to its callers.
        CalculateVisibleTileBounds();
    }
    for (const Block &block : boardSimulator->Blocks()) {
        // A block may have got its view while the state was loaded, through SpawnBlock, and must
        // not get a second one.
        if (!ControllerOf(block))
            CreateBlockController(block, viewParent.Get());
    }
    blockControllersCreated.Invoke();
}

// --- Tiles ---

void BoardController::AddTileViewInit(const Vector3Int &cell) {
    // Gives a chequered pattern: (2,3) has the odd sum 5 and is dark, (1,3) has the even sum 4 and
    // is light.
    const Ref<TileView> &prototype =
        (std::abs(cell.x) + std::abs(cell.y)) % 2 != 0 ? darkTilePrototype : lightTilePrototype;
    // A cell that already has a tile keeps it, so adding it again changes nothing.
    if (!IsActiveAndEnabled() || !prototype || TryGetTileView(cell))
        return;
    const Vector2Int key{cell.x, cell.y};
    TileView &tile = prototype->Clone(key);
    Transform &place = *tile.GetTransform();
    place.SetParent(viewParent.Get());
    place.SetLocalScale(Vector3::One);
    place.SetLocalPosition(BoardSimulator::GetCellCenter(cell).ToVector3());
    tileViews[{key.x, key.y}] = &tile;
    onTileViewAdded.Invoke(key, &tile);
}

void BoardController::AddTileView(const Vector3Int &cell) {
    AddTileViewInit(cell);
    CalculateVisibleTileBounds();
}

void BoardController::RemoveTileView(const Vector3Int &cell) {
    TileView *tile = TryGetTileView(cell);
    if (!tile)
        return;
    // The entry must be gone before the bounds are calculated, or the removed tile would still
    // count.
    tileViews.erase({cell.x, cell.y});
    Destroy(tile->Host());
    CalculateVisibleTileBounds();
}

TileView *BoardController::TryGetTileView(const Vector3Int &cell) const {
    const auto found = tileViews.find({cell.x, cell.y});
    return found != tileViews.end() ? found->second.Get() : nullptr;
}

void BoardController::CalculateVisibleTileBounds() {
    // Starts from new bounds each time, because a removed tile can make them smaller, which
    // Encapsulate alone can't do.
    BoardSpace::Bounds bounds;
    for (const auto &[key, tile] : tileViews)
        bounds.Encapsulate({key.first, key.second, 0});
    visibleTileMin = {bounds.min.x, bounds.min.y};
    visibleTileMax = {bounds.max.x, bounds.max.y};
}

Vector2Int BoardController::VisibleSize() const {
    // Both bounds are cells that belong to the area, hence the added one: tiles from x = 0 to x =
    // 6 give a width of 7. With fewer than two tiles, the size of the whole board is used.
    if (tileViews.size() > 1)
        return visibleTileMax - visibleTileMin + Vector2Int::One;
    const Vector3Int size = boardSimulator->BoardSpace().BoardBounds().Size();
    return {size.x, size.y};
}

// --- Blocks ---

void BoardController::SpawnBlock(const Block &block) { CreateBlockController(block, viewParent.Get()); }

BlockController *BoardController::CreateBlockController(const Block &block, Transform *parent) {
    const Block created = block;
    Ref<BlockController> prototype;
    // The search doesn't stop at the first match, so the last prototype for the definition
    // decides, even if it gives null.
    for (const Ref<BlockPrototype> &candidate : blockControllerPrototypes) {
        if (candidate->Definition() == created.Definition())
            prototype = candidate->GetBlockController(created);
    }
    if (!prototype)
        return nullptr;
    Pool &pool = PoolOf(prototype);
    BlockController &controller = pool.Get();
    // Added each time a view leaves its pool, since ReleaseBlockController removes it again.
    controller.onRelease.Add(Delegate(this, &BoardController::ReleaseBlockController));
    controller.GetTransform()->SetParent(parent);
    controller.GetTransform()->SetLocalScale(Vector3::One);
    const size_t number = size_t(NumberOf(created));
    // The table grows to fit the number: block 12 makes a table of 10 entries grow to 13, and
    // those in between stay empty until their blocks get a view.
    if (number >= shown.size())
        shown.resize(number + 1);
    // Entered before Initialize and the event, so their handlers can already find the view by its
    // block.
    shown[number] = {&controller, &pool};
    controller.Initialize(created, blockSmoothTime);
    createdBlockController.Invoke(&controller);
    return &controller;
}

void BoardController::CreateContentController(const Block &container, const Block &block) {
    // Nothing is created if the container has no view, or one that can't hold content.
    if (const auto *view = dynamic_cast<ContainerBlockController *>(ControllerOf(container)))
        CreateBlockController(block, view->ContentView()->GetTransform());
}

void BoardController::MoveBlockControllerInto(ContainerBlockController &container, BlockController &controller) {
    controller.GetTransform()->SetParent(container.ContentView()->GetTransform(), false);
}

void BoardController::MoveBlockControllerInto(const Ref<BlockController> &container,
                                              const Ref<BlockController> &controller) {
    // The cast gives null for a null container as well as for a view of another kind, so one test
    // covers both.
    if (auto *target = dynamic_cast<ContainerBlockController *>(container.Get()); target && controller)
        MoveBlockControllerInto(*target, *controller);
}

void BoardController::ReleaseBlockController(BlockController &controller) {
    controller.onRelease.Remove(Delegate(this, &BoardController::ReleaseBlockController));
    // Only the view that is registered for its block goes back to a pool. One that has been
    // replaced in the table is left alone.
    if (ControllerOf(controller.Block()) != &controller)
        return;
    // The entry is emptied while the view still knows its block.
    // BlockController::OnActionOnRelease forgets the block, and the number couldn't be found
    // afterwards.
    Pool *const pool = std::exchange(shown[size_t(NumberOf(controller.Block()))], {}).pool;
    releaseBlockController.Invoke(&controller);
    pool->Release(controller);
}

BoardController::Pool &BoardController::PoolOf(const Ref<BlockController> &prototype) {
    // There is one pool for each prototype. The pools are held by pointer so that they stay where
    // they are when the vector grows, because "shown" keeps their addresses.
    const auto found = std::ranges::find(pools, prototype, [](const auto &pool) { return pool->Template(); });
    if (found != pools.end())
        return **found;
    return *pools.emplace_back(std::make_unique<Pool>(
        prototype, PoolSettings{enablePool, poolCollectionCheck, poolDefaultCapacity, poolMaxSize}));
}

BlockController *BoardController::ControllerOf(const Block &block) const {
    // A null block gets the first number past the end, so the range check below turns it into
    // null.
    const size_t number = block ? size_t(NumberOf(block)) : shown.size();
    return number < shown.size() ? shown[number].controller.Get() : nullptr;
}

BlockController *BoardController::TryGetBlockController(const Vector3Int &cell) const {
    return ControllerOf(boardSimulator->GetBlock(cell));
}

std::vector<BlockController *> BoardController::ActiveBlockControllers() const {
    // Returns a list of its own, so a caller can release views while going through it.
    std::vector<BlockController *> active;
    for (const Shown &one : shown) {
        if (one.controller)
            active.push_back(one.controller.Get());
    }
    return active;
}

Vector3 BoardController::GetWorldPosition(const Vector3Int &cell) const {
    // Without a viewParent the result is the zero vector, whatever the cell.
    return viewParent ? viewParent->TransformPoint(BoardSimulator::GetCellCenter(cell).ToVector3()) : Vector3();
}

// --- The end of a level ---

Transform *BoardController::TransformOf(const Block &block) const {
    const BlockController *controller = TryGetBlockController(block);
    return controller ? controller->GetTransform() : nullptr;
}

void BoardController::ConsumeRemainingMoves(int32_t remainingMoves,
                                            const Delegate<void(int32_t, Transform *, const Action &)> &consumeMove,
                                            const Action &onComplete) {
    // Without the mechanic no move is consumed, and completion is reported at once so that the end
    // of the level doesn't wait for it.
    if (consumeRemainingMovesMechanic)
        consumeRemainingMovesMechanic->ConsumeRemainingMoves(
            remainingMoves, Delegate(this, &BoardController::TransformOf), consumeMove, onComplete);
    else
        onComplete.TryCall();
}

}
