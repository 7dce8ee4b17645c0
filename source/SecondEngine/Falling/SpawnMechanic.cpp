/*
 * Puts new blocks on the board: from spawners, from matches that create a special block, and from
 * a queue of help blocks. Apart from child blocks, they all go through TrySpawnAt, which places,
 * locks and announces them. A block whose cell is taken waits in deferredBlocks until a spawn is
 * tried for that cell. Spawning is a reaction to events, and Tick mainly retries spawners whose
 * origin was still occupied. A spawner has two places: its cell, where blocks enter the column,
 * and its origin, where they are created.
 */
#include "SecondEngine/Falling/SpawnMechanic.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/PassThroughMechanic.h"
#include "SecondEngine/Falling/SettleMechanic.h"

#include <algorithm>

namespace PuzzleGame {

void SpawnMechanic::Describe(TypeDescription<SpawnMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&SpawnMechanic::passThroughMechanic, &SpawnMechanic::createBreakers, &SpawnMechanic::debugTick,
                &SpawnMechanic::color, &SpawnMechanic::inheritsColor, &SpawnMechanic::spawnTrait,
                &SpawnMechanic::morphIn, &SpawnMechanic::defaultOrigin, &SpawnMechanic::onSpawn,
                &SpawnMechanic::onSpawned, &SpawnMechanic::onChildSpawn>()
        .State<&SpawnMechanic::SpawnersEnabled>("SpawnersEnabled")
        .Mark(Handlers<&SpawnMechanic::TrySpawn, &SpawnMechanic::Spawn, &SpawnMechanic::OnBlocksMatched,
                       &SpawnMechanic::Remove>());
}
DESCRIBED_TYPE(SpawnMechanic, "PuzzleGame.SpawnMechanic")

// --- Spawners ---

void SpawnMechanic::InitialSetup() {
    FindRule(passThroughMechanic);
    FindRule(settleMechanic);
    spawnerCells.Clear();
    origins.Clear();
    spawners.clear();
    validColorIndices.clear();
    lateSpawners.Clear();
    deferredBlocks.Clear();
    queuedHelpBlocks.Clear();
    SpawnersEnabled = true;
}

void SpawnMechanic::Add(const Vector3Int &cell, const std::shared_ptr<BlockFactory> &factory,
                        const Vector3Int &offset) {
    BoardSpace &space = Simulator().BoardSpace();
    // An offset of zero stands for defaultOrigin. With an offset of (0, 1, 0), a spawner at (4, 8,
    // 0) creates its blocks at (4, 9, 0).
    const Vector3Int used = offset == Vector3Int::Zero ? defaultOrigin : offset;
    const int32_t number = space.RequireNumber(cell), origin = space.RequireNumber(cell + used);
    // Both places must be unused. The test comes before any change, so a refused spawner leaves
    // nothing behind.
    if (spawnerCells.Contains(number) || origins.Contains(origin))
        throw DuplicateKeyError("There is a spawner already at " + ToText(cell));
    spawnerCells.Add(number);
    origins.Add(origin);
    // Spawners are stored by cell number, and spawnersByOrigin leads from an origin's number to
    // that index. The arrays only grow: number 12 makes a size of 5 into 13, while number 3 then
    // leaves it at 13.
    spawners.resize(std::max(spawners.size(), size_t(number) + 1));
    spawners[size_t(number)] = {cell, used, factory};
    spawnersByOrigin.resize(std::max(spawnersByOrigin.size(), size_t(origin) + 1));
    spawnersByOrigin[size_t(origin)] = number;
}

void SpawnMechanic::Remove(const Vector3Int &cell) {
    const Spawner *spawner = SpawnerAt(cell);
    if (!spawner)
        return;
    const BoardSpace &space = Simulator().BoardSpace();
    // Only the two sets are updated. The array entries stay, so any lookup has to ask the sets
    // first, as SpawnerAt and SpawnerOf do.
    origins.Remove(space.NumberOf(spawner->cell + spawner->offset));
    spawnerCells.Remove(space.NumberOf(spawner->cell));
}

void SpawnMechanic::AddFactoryColors(BlockFactory &factory) {
    for (const int32_t value : factory.GetTraitValues(color)) {
        // Keeps each color once, in the order of first appearance: a list of 2, 5 and a factory
        // with 5, 7 give 2, 5, 7.
        if (std::ranges::count(validColorIndices, value) == 0)
            validColorIndices.push_back(value);
    }
}

const SpawnMechanic::Spawner *SpawnMechanic::SpawnerAt(const Vector3Int &cell) const {
    const int32_t number = Simulator().BoardSpace().NumberOf(cell);
    return spawnerCells.Contains(number) ? &spawners[size_t(number)] : nullptr;
}

const SpawnMechanic::Spawner *SpawnMechanic::SpawnerOf(const Vector3Int &origin) const {
    const int32_t number = Simulator().BoardSpace().NumberOf(origin);
    return origins.Contains(number) ? &spawners[size_t(spawnersByOrigin[size_t(number)])] : nullptr;
}

bool SpawnMechanic::HasSpawner(const Vector3Int &cell) const { return IsActiveAndEnabled() && SpawnerAt(cell); }

bool SpawnMechanic::IsSpawnerOrigin(const Vector3Int &origin, Vector3Int &spawner) const {
    const Spawner *found = IsActiveAndEnabled() ? SpawnerOf(origin) : nullptr;
    // `spawner` is set even when the result is false, either to (0, 0, 0) or to the cell of a
    // spawner whose column is full.
    spawner = found ? found->cell : Vector3Int();
    return found && (!passThroughMechanic || passThroughMechanic->HasFreeSpace(spawner));
}

bool SpawnMechanic::IsDeferred(const Vector3Int &cell) const {
    for (size_t i = 0; i < deferredBlocks.Count(); ++i) {
        if (deferredBlocks[i].Cell() == cell)
            return true;
    }
    return false;
}

// --- Placing ---

bool SpawnMechanic::TrySpawnAt(const Vector3Int &cell, const Block &block) {
    BoardSimulator &simulator = Simulator();
    // Copies keep the block and the cell the same until the end, even if a handler changes what
    // the caller's references point to.
    const Block placed = block;
    const Vector3Int place = cell;
    // This is the only way to get false, and nothing has been changed by then.
    if (!IsActiveAndEnabled() || !simulator.CanReserve(place))
        return false;
    placed.Initialize(place);
    simulator.AddBlock(placed);
    // The block and its cell stay locked while onSpawn and the trait message run, so
    // SettleMechanic can't start the block's fall during them. onSpawned comes after both are
    // unlocked.
    if (!simulator.TryLock(placed, this))
        throw InvalidOperationError(Format("{0} was already locked", ToText(placed)));
    if (!simulator.TryLock(place, this))
        throw InvalidOperationError(Format("{0} was already locked", ToText(place)));
    onSpawn.Invoke(placed);
    placed.RaiseParameter(placed.GetTraitBool(morphIn) ? morphIn : spawnTrait);
    simulator.Unlock(placed, this);
    simulator.Unlock(place, this);
    onSpawned.Invoke(placed);
    return true;
}

// While SpawnersEnabled is off, deferred blocks wait too, because TrySpawnFor is what places them.
// Spawn doesn't look at this switch.
bool SpawnMechanic::TrySpawn(const Vector3Int &cell) { return SpawnersEnabled && TrySpawnFor(cell); }

bool SpawnMechanic::TrySpawnDeferred(const Vector3Int &cell) {
    // Goes round the queue at most once, putting back each block that doesn't fit. If nothing
    // fits, the order is as before. If B fits in A, B, C, then A has moved to the back and C, A
    // remain.
    for (size_t count = deferredBlocks.Count(); count > 0; --count) {
        const Block block = deferredBlocks.Pop();
        if (block.Cell() == cell && TrySpawnAt(cell, block))
            return true;
        deferredBlocks.Push(block);
    }
    return false;
}

bool SpawnMechanic::TrySpawnFor(Vector3Int cell) {
    BoardSimulator &simulator = Simulator();
    if (!IsActiveAndEnabled() || !simulator.CanReserve(cell))
        return false;
    // Deferred blocks already belong to this cell, so they come before anything a spawner could
    // make.
    if (TrySpawnDeferred(cell))
        return true;

    // Goes up from the free cell through all pieces that blocks fall through, to find the spawner above them.
    if (passThroughMechanic && settleMechanic) {
        const LinkedCells &links = settleMechanic->LinkedCells();
        // If the free cell has no spawner and the two cells above it are pass-through, with a
        // spawner on the upper one, `cell` moves up twice and stops there. An ordinary cell above
        // ends the climb, since its own blocks fall down by themselves.
        for (Vector3Int origin; !SpawnerAt(cell) && links.TryGetPrimaryOrigin(cell, origin) &&
                                passThroughMechanic->AnyPassThrough(origin, true);)
            cell = origin;
    }
    // Looks for a spawner first: most cells have none, and HasFreeSpace goes through the whole column.
    const Spawner *spawner = SpawnerAt(cell);
    // `cell` may have moved up since the first CanReserve, so it is tested again.
    if (!spawner || !simulator.CanReserve(cell) || (passThroughMechanic && !passThroughMechanic->HasFreeSpace(cell)))
        return false;
    const Vector3Int origin = cell + spawner->offset;
    if (simulator.GetBlock(origin) || !simulator.CanReserve(origin)) {
        // The new block's cell isn't free yet. The spawner tries again in each tick, since no event tells when a block
        // has slid away from that cell.
        lateSpawners.Add(simulator.BoardSpace().NumberOf(cell));
        return false;
    }
    // Help blocks go first, to whichever spawner gets here next. The origin has just been tested,
    // so a block taken from the queue isn't lost to an occupied cell.
    if (!queuedHelpBlocks.IsEmpty())
        return TrySpawnAt(origin, queuedHelpBlocks.Pop());
    const std::shared_ptr<BlockFactory> factory = spawner->factory;
    // The factory is given the spawner's cell, while the block is placed on the origin. A spawner
    // without a factory creates nothing of its own.
    const Block block = factory ? factory->TryCreateBlock(cell) : Block();
    return block && TrySpawnAt(origin, block);
}

void SpawnMechanic::Spawn(const Block &block) {
    if (!IsActiveAndEnabled())
        return;
    const Block placed = block;
    placed.SetTraits(DefaultBoardTraits);
    // The cell may still be occupied, for instance by the matched block that this one replaces.
    // The block then waits for a later TrySpawn on the same cell.
    if (!TrySpawnAt(placed.Cell(), placed))
        deferredBlocks.Push(placed);
}

void SpawnMechanic::OnBlocksMatched(const Match &match) {
    if (!createBreakers || !match.spawnBlockDefinition)
        return;
    const Block special = match.spawnBlockDefinition->CreateBlock(match.instigator.Cell());
    special.SetTraits(match.spawnBlockDefinition->traits);
    // The color comes from the block that set off the match, and is set after the definition's
    // traits so that they don't replace it.
    if (special.GetTraitBool(inheritsColor))
        special.SetTrait(color, match.instigator.GetTraitValue(color));
    Spawn(special);
}

void SpawnMechanic::QueueHelpBlock(const Ref<BlockDefinition> &blockDefinition, const TraitSet &customTraits) {
    // The cell is not known yet. TrySpawnAt sets it when a spawner takes the block. The default
    // board traits are added here because this path doesn't go through Spawn.
    const Block block = blockDefinition->CreateBlock({});
    block.SetTraits(blockDefinition->traits);
    block.SetTraits(customTraits);
    block.SetTraits(DefaultBoardTraits);
    queuedHelpBlocks.Push(block);
}

bool SpawnMechanic::TryContentSpawnAt(const Vector3Int &cell, const Block &spawnedBlock,
                                      ISimulatorState &simulatorState, const Block &parentBlock) {
    // Works on the given state instead of the rule's own simulator, and takes no locks. Listeners
    // get onChildSpawn with the parent, not onSpawn or onSpawned.
    if (!simulatorState.CanReserve(cell))
        return false;
    spawnedBlock.Initialize(cell);
    simulatorState.AddBlock(spawnedBlock);
    onChildSpawn.Invoke(parentBlock, spawnedBlock);
    return true;
}

void SpawnMechanic::Tick(const PuzzleGame::Tick &) {
    for (const int32_t number : lateSpawners) {
        const Vector3Int cell = Simulator().BoardSpace().CellAt(number);
        // A spawner leaves the list once its cell is taken or a block has been placed. If the
        // origin is still occupied, TrySpawn adds the same number again, so the list must allow
        // both that and the removal of the current number during the loop.
        if (!Simulator().CanReserve(cell) || TrySpawn(cell))
            lateSpawners.Remove(number);
    }
    if (!debugTick)
        return;
    // This check spawns for real: a block it reports is already on the board.
    for (const Spawner &spawner : Spawners()) {
        if (TrySpawnFor(spawner.cell))
            Console::Error(Format("Spawner spawned a block on tick, this should never happen, it should happen as a "
                                  "reaction. {0}",
                                  ToText(spawner.cell)));
    }
}

}
