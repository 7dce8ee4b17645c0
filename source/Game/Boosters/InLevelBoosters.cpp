/*
 * Checks the targets of four boosters and carries the boosters out on the board. Each Apply first
 * calls TakeTarget, which uses up the player's input and validates it against the current board;
 * without a usable target it returns false and queues nothing. Otherwise it fills the shared
 * context with cells, blocks and delays, announces it through InvokeOnBoosterEvent, and puts the
 * effects into the queue. The rolling pin and the pastry bag share LineBooster and differ only in
 * the Sweep they pass. Tiles can redirect a hit to another layer of a cell, so the searches ask
 * for the depth cell by cell.
 */
#include "Game/Boosters/InLevelBoosters.h"

#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;
using BoosterKey = Properties::Key;

namespace {

// Returns which layer of the cell takes the hits: the tile's InterceptDepth, or `otherwise` if it sets none.
int32_t InterceptDepth(const BoardModel &board, const Vector3Int &cubeKey, int32_t otherwise) {
    // A negative value means that the tile sets no depth; 0 is a valid layer.
    const int32_t depth = board.GetIntFromTileModel(cubeKey, BoosterKey::InterceptDepth);
    return depth >= 0 ? depth : otherwise;
}

// Returns the block at `cubeKey`. If there is none, the tile can name another layer of the cell to look in.
BlockModel *FindBlock(const BoardModel &board, const Vector3Int &cubeKey) {
    return board.TryGetBlockModel(board.InterceptEmptyCubeKey(cubeKey));
}

// The two overloads let TakeTarget treat a target of one cell and a target of two alike.
void SetCells(std::vector<Vector2Int> &cells, const Vector2Int &target) { cells.assign(1, target); }
void SetCells(std::vector<Vector2Int> &cells, const DualVector2 &target) {
    cells.assign({target.vector0, target.vector1});
}

}

// --- Targets ---

bool BaseSingleTapInput::IsValid(const std::vector<Vector2Int> &cells, const BoardModel &board) const {
    // The count is tested first, as front() needs a cell.
    if (cells.size() != 1 || !board.TryGetTileModel(cells.front()))
        return false;
    Vector3Int cubeKey(cells.front(), DepthOf(depthId));
    // Looks for the block as the wooden spoon does: first the tile's depth, then the other layer
    // if that one is empty.
    if (checkInterceptor) {
        cubeKey.z = InterceptDepth(board, cubeKey, cubeKey.z);
        cubeKey = board.InterceptEmptyCubeKey(cubeKey);
    }
    BlockModel *block = board.TryGetBlockModel(cubeKey);
    return block && board.GetBool(*block, propertyCheck);
}

bool OvenMittInput::IsValid(const std::vector<Vector2Int> &cells, const BoardModel &board) const {
    // One cell is accepted as well as two, so a first choice can be checked alone.
    if (cells.empty() || cells.size() > 2)
        return false;
    const BlockModel *first = nullptr;
    for (const Vector2Int &cell : cells) {
        BlockModel *block = board.TryGetBlockModel(Vector3Int(cell, DepthOf(depthId)));
        // A block that covers both cells is refused, since it can't be swapped with itself. Both
        // blocks must be movable.
        if (!block || block == first || !board.GetBool(*block, BoosterKey::Movable))
            return false;
        first = block;
    }
    return true;
}

// Returns the target if it is still valid, and empties the input in either case, so one input is
// never used twice.
template <typename T>
std::optional<T> BoosterOf<T>::TakeTarget() {
    if (!this->InputValue())
        return std::nullopt;
    // A copy, since the input is cleared before the target is returned.
    const T target = *this->InputValue();
    SetCells(cells, target);
    const bool isValid = this->input->IsValid(cells, Board());
    this->input->Clear();
    return isValid ? std::optional(target) : std::nullopt;
}

// --- The oven mitt ---

bool OvenMitt::Apply(Queue &queue) {
    const std::optional<DualVector2> target = TakeTarget();
    BlockModel *block0 = target ? Board().GetBlockModel(target->vector0, Depth()) : nullptr;
    BlockModel *block1 = target ? Board().GetBlockModel(target->vector1, Depth()) : nullptr;
    if (!block0 || !block1)
        return false;

    Queue &group = simulator->NewQueue(Queue::Order::Parallel);
    // Recorded before the swap, so these are the cells that the blocks leave.
    context.TargetCubeKeys.assign({block0->cubeKey, block1->cubeKey});
    context.Targets.assign({block0, block1});
    // One entry for each target: the swap breaks neither block.
    context.BreakBlocks.assign(2, false);
    context.PerTargetDelay = settings.ovenMittHandler ? settings.ovenMittHandler->prototype.swapTime : 0;
    // Must come before SwapBlocks, so that whoever handles the event sees the blocks in their old
    // places.
    simulator->InvokeOnBoosterEvent(context, group);

    // The board changes at once, while the command for the two blocks waits in the queue.
    Board().SwapBlocks(*block0, *block1, true);
    group.Enqueue<Commands::OvenMitt>(InSeries, block0->key, block1->key, 0u);
    queue.Enqueue(group, InSeries);
    return true;
}

// --- Line boosters ---

bool LineBooster::Apply(const Sweep &sweep, Queue &queue) {
    // The input is used up here, even if there turns out to be no effector or no block to hit.
    const std::optional<Vector2Int> tapped = TakeTarget();
    Vector3Int start;
    BlockModel *source = tapped && sweep.effector ? FindStart(sweep, *tapped, start) : nullptr;
    if (!source)
        return false;
    const Vector3Int end = FindEnd(sweep, start);
    ShowViews(sweep, *source, start, end, queue);

    Queue &group = simulator->NewQueue(Queue::Order::Parallel);
    FillContext(sweep, start, end);
    // If the views come first, the event's commands follow them in the queue, ahead of the group.
    // Otherwise they run in the group, together with the effect.
    simulator->InvokeOnBoosterEvent(context, sweep.viewsComeFirst ? queue : group);
    // Leads from the block's own grid key to the cell that was hit, with y reversed. A block at
    // (3, 4) that is hit at (3, 5) gives (0, -1).
    const Vector2Int offset(start.x - source->GridKey().x, source->GridKey().y - start.y);
    const bool didEffect = sweep.effector->Apply(*simulator, *source, group, {.gridOffset = offset});
    queue.Enqueue(group, InSeries);
    // The views and the group are queued by now, even if this is false.
    return didEffect;
}

// Returns the first block that the booster hits on its line through the tapped cell, or null. Sets `start` to the cell
// where it hits the block. A tile can change the depth of the search, for itself and the cells behind it.
BlockModel *LineBooster::FindStart(const Sweep &sweep, const Vector2Int &tapped, Vector3Int &start) const {
    // Sets the coordinate along the direction to 0, so the search starts at the edge: a tap on (3,
    // 5) starts at (0, 5) for a row and at (3, 0) for a column.
    start = Vector3Int(tapped - tapped * sweep.direction, Depth());
    for (; Board().HasKey(start); start += sweep.direction) {
        start.z = InterceptDepth(Board(), start, start.z);
        if (BlockModel *block = FindBlock(Board(), start))
            return block;
    }
    return nullptr;
}

// Returns the last cell on the line that holds a block, searching back from the far edge. On a 9
// by 9 board, a start at (2, 5) in a row begins the search at (8, 5). It stops at the start cell
// at the latest, so the loop ends.
Vector3Int LineBooster::FindEnd(const Sweep &sweep, const Vector3Int &start) const {
    const Vector2Int last = Board().GridSize() - Vector2Int::One;
    Vector3Int end(start.XY() + (last - start.XY()) * sweep.direction, Depth());
    for (;; end -= sweep.direction) {
        // Begins from the booster's own depth for each cell, unlike FindStart, which carries a
        // changed depth along.
        end.z = InterceptDepth(Board(), end, Depth());
        end = Board().InterceptEmptyCubeKey(end);
        if (end.XY() == start.XY() || Board().HasBlockModel(end))
            return end;
    }
}

void LineBooster::ShowViews(const Sweep &sweep, const BlockModel &source, const Vector3Int &start,
                            const Vector3Int &end, Queue &queue) const {
    // Views that come first are queued in series and each waits for its animation; the others run
    // in parallel.
    sweep.effector->ForEachController([&](const EffectorControllerDefinition &view) {
        queue.Enqueue<ShowEffectorView>(
            sweep.viewsComeFirst ? InSeries : InParallel, &view, source.VariantIndex(), start, 0u,
            ShowEffectorView::Options{
                .destKey = end, .depthOffset = sweep.depthOffset, .waitForAnimComplete = sweep.viewsComeFirst});
    });
}

void LineBooster::FillContext(const Sweep &sweep, const Vector3Int &start, const Vector3Int &end) {
    // The context is kept between uses, so the old targets must go first.
    context.TargetCubeKeys.clear();
    context.Targets.clear();
    // Walks from start to end, both included, at the booster's own depth. The end must lie on the
    // line and not before the start, or the loop wouldn't stop.
    for (Vector3Int cell(start.XY(), Depth());; cell += sweep.direction) {
        context.TargetCubeKeys.push_back(cell);
        BlockModel *block = Board().GetBlockModel(cell);
        // A block that covers several cells is listed once. Four cells with a block two cells wide
        // and two single blocks give four keys but three targets, so the lists can differ in
        // length.
        if (block && std::ranges::find(context.Targets, block) == context.Targets.end())
            context.Targets.push_back(block);
        if (cell.XY() == end.XY())
            break;
    }
    // Sized by the blocks, not by the cells.
    context.BreakBlocks.assign(context.Targets.size(), true);
    context.PerTargetDelay = sweep.perTargetDelay;
}

bool RollingPin::Apply(Queue &queue) {
    const ShapeEffectorDefinition *effector = settings.effectorDefinition.Get();
    // Sweeps along the row. The effector is tested here because its delay is read before
    // LineBooster::Apply rejects a null one.
    return LineBooster::Apply({.effector = effector,
                               .direction = {1, 0},
                               .depthOffset = settings.depthOffset,
                               .perTargetDelay = effector ? effector->delayInterval : 0,
                               .viewsComeFirst = false},
                              queue);
}

bool PastryBag::Apply(Queue &queue) {
    // Sweeps along the column. Its views finish before the effect's group starts, and the targets
    // get no delay between them.
    return LineBooster::Apply({.effector = settings.effectorDefinition.Get(),
                               .direction = {0, 1},
                               .depthOffset = settings.depthOffset,
                               .perTargetDelay = 0,
                               .viewsComeFirst = true},
                              queue);
}

// --- The wooden spoon ---

bool WoodenSpoon::Apply(Queue &queue) {
    const std::optional<Vector2Int> tapped = TakeTarget();
    if (!tapped)
        return false;
    Vector3Int cubeKey(*tapped, Depth());
    cubeKey.z = InterceptDepth(Board(), cubeKey, Depth());
    BlockModel *target = FindBlock(Board(), cubeKey);
    if (!target)
        return false;

    // The tapped cell at the tile's depth, which can differ from the block's own cubeKey.
    context.TargetCubeKeys.assign(1, cubeKey);
    context.Targets.assign(1, target);
    context.BreakBlocks.assign(1, true);
    // Adds the effector's delay and the view's time: 0.1 and 0.5 give 0.6. A missing definition
    // counts as 0.
    context.InitialDelay = (settings.effectorDefinition ? settings.effectorDefinition->delayInterval : 0) +
                           (settings.effectorViewDefinition ? settings.effectorViewDefinition->time : 0);
    // Invoked before Hit, so commands that the event adds to the queue stand ahead of the hit.
    simulator->InvokeOnBoosterEvent(context, queue);
    Hit(*target, queue);
    return true;
}

void WoodenSpoon::Hit(BlockModel &target, Queue &queue) {
    if (settings.effectorDefinition)
        settings.effectorDefinition->EffectorVibrate(queue, 0);
    // Shown at the block's own key and shifted to the centre of its area, so a large block is hit
    // in the middle whichever cell was tapped.
    queue.Enqueue<ShowEffectorView>(
        InParallel, settings.effectorViewDefinition.Get(), target.VariantIndex(), target.cubeKey, 0u,
        ShowEffectorView::Options{.offset = BoardModel::GridSizeCenterOffset(target.GridSize()),
                                  .depthOffset = settings.depthOffset});
    // Queued while still empty; the effect fills it afterwards. Without an effect definition it
    // stays empty, and Apply still returns true.
    Queue &group = simulator->NewQueue(Queue::Order::Parallel);
    queue.Enqueue(group, InSeries);
    if (settings.effectDefinition)
        settings.effectDefinition->Apply(*simulator, target.cubeKey, group, {.parentDelay = settings.delayBreak});
}

// --- Descriptions ---

void OvenMittSettings::Describe(TypeDescription<OvenMittSettings> type) {
    type.Base<MechanicSettings>().Fields<&OvenMittSettings::ovenMittHandler>();
}
// Without an effectorDefinition, the rolling pin does nothing but use up the input; the same holds
// for the pastry bag below.
void RollingPinSettings::Describe(TypeDescription<RollingPinSettings> type) {
    type.Base<MechanicSettings>().Fields<&RollingPinSettings::effectorDefinition, &RollingPinSettings::depthOffset>();
}
void PastryBagSettings::Describe(TypeDescription<PastryBagSettings> type) {
    type.Base<MechanicSettings>().Fields<&PastryBagSettings::effectorDefinition, &PastryBagSettings::depthOffset>();
}
void WoodenSpoonSettings::Describe(TypeDescription<WoodenSpoonSettings> type) {
    // effectorDefinition and effectDefinition may be null: Hit then leaves out the vibration or
    // the effect.
    type.Base<MechanicSettings>()
        .Fields<&WoodenSpoonSettings::effectorDefinition, &WoodenSpoonSettings::effectorViewDefinition,
                &WoodenSpoonSettings::effectDefinition, &WoodenSpoonSettings::delayBreak,
                &WoodenSpoonSettings::depthOffset>();
}

// The registered names are written out because they don't follow from the C++ types:
// MechanicDefinitionOf with OvenMitt is known as OvenMittDefinition. A new booster needs an entry
// here for its mechanic and one for its input.
DESCRIBED_TYPE(MechanicDefinitionOf<OvenMitt>, "Tarrowby.OvenMittDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<PastryBag>, "Tarrowby.PastryBagDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<RollingPin>, "Tarrowby.RollingPinDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<WoodenSpoon>, "Tarrowby.WoodenSpoonDefinition")
DESCRIBED_TYPE(BoosterInputDefinitionOf<OvenMittInput>, "Tarrowby.OvenMittInputDefinition")
DESCRIBED_TYPE(BoosterInputDefinitionOf<PastryBagInput>, "Tarrowby.PastryBagInputDefinition")
DESCRIBED_TYPE(BoosterInputDefinitionOf<RollingPinInput>, "Tarrowby.RollingPinInputDefinition")
DESCRIBED_TYPE(BoosterInputDefinitionOf<WoodenSpoonInput>, "Tarrowby.WoodenSpoonInputDefinition")

}
