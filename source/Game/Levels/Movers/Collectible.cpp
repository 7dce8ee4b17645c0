/*
 * Supplies a board with collectibles and takes them off once they share a cell with a collector.
 * Finalize sums up what the goals need and trims the layout to numStart; TrySpawnBlock later
 * offers the refill a new collectible; CheckBreak, reached from Apply and from the breaking of
 * other blocks, does the collecting. The needs tie these together: a collection lowers the need of
 * its variant, and a new collectible comes only for a variant that is needed more often than the
 * board has it. Blocks are remembered by id and looked up when used.
 */
#include "Game/Levels/Movers/Collectible.h"

#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;

// --- Initialisation ---

void Collectible::Initialize() {
    state = {.config = Board().TryGetDefinitionOfType<CollectibleConfigDefinition>(),
             .enableSpecialAnim = simulator->Configuration().gameplay.enableCollectibleSpecialAnim};
    isEnabled = state.config && settings.collectibleBlockDefinition && settings.defaultBlockDefinition;
    // Fills the id lists, from which Finalize takes the spawn positions.
    OnDirtyBoard();
}

void Collectible::OnDirtyBoard() {
    // Both lists are rebuilt from the board, so an index into them may not fit any more after this
    // has run.
    const auto gather = [&](const Ref<BlockDefinition> &kind, BlockList &list) {
        list.clear();
        for (const BlockModel *block : Board().GetBlocksWithName(IdOf(kind)))
            list.push_back(block->Id());
    };
    gather(settings.collectibleBlockDefinition, state.activeCollectibles);
    gather(settings.collectorBlockDefinition, state.activeCollectors);
}

void Collectible::CountNeeds() {
    // Without goals goalsNeeded stays empty, and then no new collectibles come.
    if (!simulator->GetBlockGoalSet())
        return;
    for (const BlockGoal &goal : simulator->GetBlockGoalSet()->Goals()) {
        if (!goal.blockDetector) {
            simulator->Services().LogError("Collectible", "Finalize",
                                           "CollectibleDefinition: goal has no blockDetector");
            continue;
        }
        for (const BlockDetector::Block &wanted : goal.blockDetector->blocks) {
            if (!wanted.definition || wanted.definition != settings.collectibleBlockDefinition)
                continue;
            // Needs for the same variant are added up: goals of 2 and 3 give one need of 5. A goal
            // that names two variants adds its full count to both.
            if (CollectibleState::Need *need = NeedOf(wanted.variantIndex))
                need->count += goal.count;
            else
                state.goalsNeeded.push_back({wanted.variantIndex, goal.count});
        }
    }
}

CollectibleState::Need *Collectible::NeedOf(int32_t variantIndex) {
    // The pointer leads into goalsNeeded, so it must not be kept across a push_back.
    const auto need = std::ranges::find(state.goalsNeeded, variantIndex, &CollectibleState::Need::variantIndex);
    return need != state.goalsNeeded.end() ? &*need : nullptr;
}

void Collectible::Finalize(Queue &) {
    if (!isEnabled || !state.config)
        return;
    // Has to come before GetNextCollectibleId, which finds no candidates while goalsNeeded is
    // empty.
    CountNeeds();
    BlockList &active = state.activeCollectibles;
    // Surplus collectibles are still in the list here, so their cells can bring new ones later.
    for (const BlockId id : active)
        state.spawnPositions.push_back(Board().Find(id)->GridKey());
    ShuffleList(active, Board().random);
    // The last id is dropped only after the body has used it to find the cell. What is left in the
    // list are the collectibles that stay.
    for (; std::ssize(active) > std::max(0, state.config->numStart); active.pop_back()) {
        BlockModel &piece = settings.defaultBlockDefinition->CreateModel(Board().GetRandomColorIndex(false), Board());
        Board().SetBlockModel(Board().Find(active.back())->cubeKey, &piece);
    }
    // The choice counts the variants of the whole list, including those still as laid out, so each
    // change affects the next choice.
    for (const BlockId id : active) {
        BlockModel &collectible = *Board().Find(id);
        if (Variant *variant = collectible.TryGetPrimaryVariant())
            SetColor(Board(), collectible, *variant, GetNextCollectibleId());
    }
}

// --- New collectibles ---

int32_t Collectible::GetNextCollectibleId() {
    candidates.clear();
    const auto variantOf = [&](BlockId id) { return Board().Find(id)->VariantIndex(); };
    for (const auto &[variantIndex, count] : state.goalsNeeded) {
        // With a need of 3 and 2 on the board the variant is a candidate; with 3 on the board it
        // isn't. Each candidate is listed once, however much of it is lacking.
        if (count > std::ranges::count(state.activeCollectibles, variantIndex, variantOf))
            candidates.push_back(variantIndex);
    }
    ShuffleList(candidates, Board().random);
    return candidates.empty() ? INVALID_COLLECTIBLE_ID : candidates.front();
}

BlockModel *Collectible::TrySpawnBlock(TileModel &tile, int distance) {
    // At most one collectible comes in a move. Both counters start at 0, so none comes before the
    // first move is counted.
    if (distance != 1 || !isEnabled || !state.config || state.move == state.lastSpawnedOnMove)
        return nullptr;
    // Lost collectibles would otherwise count as present, both in IsSpawnDue and in the choice of
    // a variant.
    ForgetLost();
    const auto isAtTile = [&](const Vector2Int &cell) {
        // A tile at (2, 8) serves the recorded cells (2, 8) and (2, 7).
        return cell == tile.gridKey || cell == tile.gridKey + Vector2Int::Down;
    };
    if (!IsSpawnDue() || std::ranges::none_of(state.spawnPositions, isAtTile))
        return nullptr;
    const int32_t variantIndex = GetNextCollectibleId();
    if (variantIndex == INVALID_COLLECTIBLE_ID) {
        // The goals need no more than the board has, so replacements that are still owed are
        // dropped.
        state.numCollected = 0;
        return nullptr;
    }
    BlockModel &collectible = settings.collectibleBlockDefinition->CreateModel(variantIndex, Board());
    state.activeCollectibles.push_back(collectible.Id());
    state.lastSpawnedOnMove = state.move;
    // Without spawnAfterCollect a collectible can come although none was collected, so the count
    // is held at 0.
    state.numCollected = std::max(0, state.numCollected - 1);
    return &collectible;
}

bool Collectible::IsSpawnDue() const {
    const CollectibleConfigDefinition &config = *state.config;
    if (config.spawnAfterCollect)
        return state.numCollected > 0;
    // An interval of 3 is due at moves 3, 6 and so on.
    if (config.spawnInterval >= 1)
        return state.move % config.spawnInterval == 0;
    // With numStart 0 there may still be one at a time.
    return std::ssize(state.activeCollectibles) < std::max(1, config.numStart);
}

// Forgets collectibles that something else has taken off the board.
void Collectible::ForgetLost() {
    // Relies on Find giving a model even for a block that has left the board.
    std::erase_if(state.activeCollectibles, [&](BlockId id) { return !Board().IsOnBoard(*Board().Find(id)); });
}

// --- Collecting ---

bool Collectible::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    CheckBreak(queue);
    // didBreak may have been set through OnBreakBlock since the last call, so those collections
    // are reported here too, and only once.
    return std::exchange(state.didBreak, false);
}

void Collectible::OnBreakBlock(BreakContext &context, uint32_t, Queue &queue) {
    // Breaks of collectibles are left out, as Collect itself causes them.
    if (isEnabled && !simulator->GetBoolData(Simulator::DataKey::GameOver) && context.target &&
        context.target->name != IdOf(settings.collectibleBlockDefinition))
        CheckBreak(queue);
}

void Collectible::CheckBreak(Queue &queue) {
    if (std::exchange(isChecking, true))
        return;
    ForgetLost();
    // Walks backwards, since entries are erased on the way. The list may also be rebuilt during
    // Collect, hence the limit on i: if it shrinks from 5 entries to 2 while i is 4, the next
    // index is 1.
    for (size_t i = state.activeCollectibles.size(); i-- > 0; i = std::min(i, state.activeCollectibles.size())) {
        BlockModel &collectible = *Board().Find(state.activeCollectibles[i]);
        if (!IsOnCollector(collectible) || !Collect(collectible, queue))
            continue;
        state.didBreak = true;
        state.numCollected++;
        // Erased by id, because the index may no longer fit after Collect.
        std::erase(state.activeCollectibles, collectible.Id());
        if (CollectibleState::Need *need = NeedOf(collectible.VariantIndex()))
            need->count = std::max(0, need->count - 1);
    }
    isChecking = false;
}

bool Collectible::IsOnCollector(const BlockModel &collectible) const {
    const auto cellOf = [&](BlockId id) { return Board().Find(id)->GridKey(); };
    // Even on a collector's cell, a collectible with a modifier or on a blocked tile has to wait.
    return std::ranges::count(state.activeCollectors, collectible.GridKey(), cellOf) > 0 &&
           !collectible.HasModifier() && !Board().GetBoolFromTileModel(collectible.cubeKey, Properties::Key::IsBlocked);
}

bool Collectible::Collect(BlockModel &collectible, Queue &queue) {
    BreakContext context;
    context.target = &collectible;
    // Damage equal to the hit points lets a single break finish it.
    context.damage = collectible.GetHp(true);
    // The commands gather in a queue of their own, which joins the caller's only after the break
    // has succeeded. A refused break thus shows nothing, not even the special animation queued
    // before it.
    Queue &collection = simulator->NewQueue(Queue::Order::Series);
    if (state.enableSpecialAnim)
        collection.Enqueue<AnimateBlock>(InSeries, collectible, 0u, settings.collectibleSpecial.Get(), true);
    if (!simulator->TryBreakBlock(context, 0, collection))
        return false;
    const Vector3Int below(collectible.GridKey(), DepthOf(settings.collectorDepthId));
    // If no block is found at that depth, the collection goes on without the collector's
    // animation.
    if (const BlockModel *collector = Board().TryGetBlockModel(below))
        collection.Enqueue<AnimateBlock>(InParallel, *collector, 0u, settings.collectorCollect.Get(), false);
    queue.Enqueue(collection, InParallel);
    return true;
}

void CollectibleConfigDefinition::Describe(TypeDescription<CollectibleConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>()
        .Fields<&CollectibleConfigDefinition::numStart, &CollectibleConfigDefinition::spawnInterval,
                &CollectibleConfigDefinition::spawnAfterCollect>();
}
DESCRIBED_TYPE(CollectibleConfigDefinition, "Tarrowby.CollectibleConfigDefinition")

void CollectibleSettings::Describe(TypeDescription<CollectibleSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&CollectibleSettings::collectibleBlockDefinition, &CollectibleSettings::collectorBlockDefinition,
                &CollectibleSettings::defaultBlockDefinition, &CollectibleSettings::collectorDepthId,
                &CollectibleSettings::collectorCollect, &CollectibleSettings::collectibleSpecial>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<Collectible>, "Tarrowby.CollectibleDefinition")

}
