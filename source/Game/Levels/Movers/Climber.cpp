/*
 * Moves climbers up the board by swapping them with the pieces above, and turns those at the top
 * into another block. Finalize remembers where the layout had climbers, and Spawn later picks from
 * these cells. Apply gathers the climbers afresh, lets the movable ones climb and then adds at
 * most one new climber, if the interval and the limit allow. The board's model changes at once,
 * while the queued commands show the change later; shownIteration links the two, so that a swap
 * isn't shown before an earlier one that it builds on.
 */
#include "Game/Levels/Movers/Climber.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Mechanics/StableSort.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;

void Climber::Initialize() {
    // Assigning a whole new state also clears the spawn positions and the move count.
    state = {.config = Board().TryGetDefinitionOfType<ClimberConfigDefinition>()};
    // The three block definitions are dereferenced later on, so the mechanic stays off if one is
    // missing.
    isEnabled = state.config && settings.climberBlockDefinition && settings.spawnOutBlockDefinition &&
                settings.defaultBlockDefinition;
}

void Climber::GatherClimbers() {
    // The list holds plain pointers to the board's blocks, so it is filled again before each use
    // and not relied on between calls.
    activeClimbers.clear();
    Board().GetBlocksWithName(IdOf(settings.climberBlockDefinition), activeClimbers);
}

// Returns the index of the climber's colour. "Any colour" counts as the first one.
static int32_t ColorOf(const BlockModel &climber) {
    const Variant *color = climber.TryGetPrimaryVariant();
    return color && color->name.Text() == VariantDefinition::ANY_VARIANT ? 0 : climber.VariantIndex();
}

void Climber::Finalize(Queue &) {
    if (!isEnabled || !state.config)
        return;
    // The positions are taken before the surplus goes. A layout of 6 climbers with 2 kept still
    // leaves 6 cells for later ones.
    GatherClimbers();
    for (const BlockModel *climber : activeClimbers)
        state.spawnPositions.push_back({climber->GridKey(), ColorOf(*climber)});
    ShuffleList(activeClimbers, Board().random);
    // With numStart 5 and maxActive 3, three stay. A negative setting counts as 0, which also
    // keeps pop_back off an empty list.
    const int32_t kept = std::max(0, std::min(state.config->numStart, state.config->maxActive));
    for (; std::ssize(activeClimbers) > kept; activeClimbers.pop_back()) {
        const BlockModel &surplus = *activeClimbers.back();
        Board().SetBlockModel(Vector3Int(surplus.GridKey(), Depth()),
                              &settings.defaultBlockDefinition->CreateModel(ColorOf(surplus), Board()));
    }
}

bool Climber::Apply(Queue &queue) {
    if (!state.config || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    GatherClimbers();
    // Sorted by rising y and walked backwards, so the highest climber goes first. With climbers at
    // y 2 and 3 under a piece at 4, the upper one swaps to 4, which brings the piece to 3, and the
    // lower one can then swap to 3. In the other order the lower one would meet a climber, with
    // which it can't swap.
    StableSortBy(activeClimbers, [](const BlockModel *climber) { return climber->cubeKey.y; });
    ShowAfterEarlierChanges(queue);
    bool changed = false;
    auto active = std::ssize(activeClimbers);
    for (auto climber = activeClimbers.rbegin(); climber != activeClimbers.rend(); ++climber) {
        // A climber that is skipped here still counts towards maxActive.
        if (!Board().GetBool(**climber, Properties::Key::Movable) ||
            Board().GetBool(**climber, Properties::Key::HasModifier))
            continue;
        changed = true;
        // A climber that leaves makes room for a new one in this same call.
        if (!Climb(**climber, queue))
            active--;
    }
    // The test for 0 comes first, as a remainder by 0 is undefined. An interval of 3 is due at
    // moves 3, 6 and so on.
    const bool isDue = state.config->spawnInterval == 0 || state.move % state.config->spawnInterval == 0;
    if (isDue && active < state.config->maxActive)
        changed |= Spawn(queue);
    return changed;
}

void Climber::ShowAfterEarlierChanges(Queue &queue) {
    queue.ClearParallel();
    shownIteration = Board().NextChangeIteration();
}

bool Climber::Climb(BlockModel &climber, Queue &queue) {
    bool isAtTop = true;
    // Empty tiles are gaps and are skipped, and the search goes on past blocks marked PassThrough.
    // A cell without a block, or a block that can neither be swapped nor passed, ends it. If there
    // are only empty tiles above, the climber is at the top.
    for (Vector2Int cell = climber.GridKey() + Vector2Int::Up; cell.y < Board().Size().y; cell.y++) {
        if (Board().GetTileModel(cell).isEmpty)
            continue;
        isAtTop = false;
        BlockModel *above = Board().GetBlockModel(cell, Depth());
        if (above && above->name != climber.name && Board().GetBool(*above, Properties::Key::Movable)) {
            // This tile has changed since the last wait, for instance through the swap of a higher
            // climber, so that change must be shown first. Swaps that don't build on each other
            // stay parallel.
            if (Board().GetTileModel(cell).changeIteration > shownIteration)
                ShowAfterEarlierChanges(queue);
            Board().SwapBlocks(climber, *above, true);
            queue.Enqueue<Commands::SwapBlocks>(InParallel, climber.key, above->key, settings.swapDuration, 0u,
                                                settings.animClimb.Get());
            break;
        }
        if (!above || !Board().GetBool(*above, Properties::Key::PassThrough))
            break;
    }
    if (isAtTop)
        Replace(climber, settings.spawnOutBlockDefinition->CreateModel(climber.VariantIndex(), Board()), queue);
    // A blocked climber also gives true, since it is still on the board.
    return !isAtTop;
}

bool Climber::Spawn(Queue &queue) {
    ShuffleList(state.spawnPositions, Board().random);
    for (const auto &[gridKey, variantIndex] : state.spawnPositions) {
        BlockModel *old = Board().GetBlockModel(gridKey, Depth());
        if (!old || !CanBecomeClimber(*old))
            continue;
        BlockModel &climber = settings.climberBlockDefinition->CreateModel(variantIndex, Board());
        // A climber without a fixed colour gets a real one before it is put on the board.
        if (Board().GetBoolFromBlock(climber, Properties::Key::VariantAny) ||
            Board().GetBoolFromBlock(climber, Properties::Key::VariantRandom)) {
            const int32_t color = Board().GetRandomColorIndex(false);
            if (Variant *variant = climber.TryGetPrimaryVariant())
                SetColor(Board(), climber, *variant, color);
        }
        ShowAfterEarlierChanges(queue);
        Replace(*old, climber, queue);
        if (settings.spawnSoundIndex != -1)
            queue.Enqueue<PlayAudio>(InParallel, settings.spawnSoundIndex, 0u);
        return true;
    }
    return false;
}

// Only plain pieces, which the refill brings again, become climbers: nothing that the player has made or must gather is
// lost.
bool Climber::CanBecomeClimber(BlockModel &block) const {
    return block.name == settings.defaultBlockDefinition->Id() && Board().GetBool(block, Properties::Key::Movable) &&
           Board().GetBool(block, Properties::Key::Breakable);
}

void Climber::Replace(const BlockModel &old, BlockModel &block, Queue &queue) {
    Board().SetBlockModel(old.cubeKey, &block);
    simulator->AddProtectedBlockKey(block, false, false);
    queue.Enqueue<MorphBlock>(InParallel, old, block, MorphBlock::Options{.effectView = settings.effectView.Get()}, 0u);
}

void ClimberConfigDefinition::Describe(TypeDescription<ClimberConfigDefinition> type) {
    using Self = ClimberConfigDefinition;
    type.Base<AbstractMechanicsConfigDefinition>().Fields<&Self::numStart, &Self::maxActive, &Self::spawnInterval>();
}
// The type is registered under this string, which doesn't follow a renaming of the class.
DESCRIBED_TYPE(ClimberConfigDefinition, "Tarrowby.ClimberConfigDefinition")

void ClimberSettings::Describe(TypeDescription<ClimberSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&ClimberSettings::climberBlockDefinition, &ClimberSettings::spawnOutBlockDefinition,
                &ClimberSettings::defaultBlockDefinition, &ClimberSettings::effectView, &ClimberSettings::swapDuration,
                &ClimberSettings::animClimb, &ClimberSettings::spawnSoundIndex>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<Climber>, "Tarrowby.ClimberDefinition")

}
