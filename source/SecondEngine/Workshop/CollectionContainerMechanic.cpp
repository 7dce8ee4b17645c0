/*
 * Keeps a small store of slots for each container block and manages what lies in it, from the
 * first filling to the collection. A container gets its state first and can then be filled at
 * random; the final setup places and announces the contents. A transfer takes a block out of one
 * container, puts it into another and checks whether that one is complete. The slots hold no
 * blocks themselves: a block's own cell tells which slot it fills. A second mechanic, independent
 * of the containers, watches the cells of collectors.
 */
#include "SecondEngine/Workshop/CollectionContainerMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/SpawnMechanic.h"

#include <algorithm>

namespace PuzzleGame {

using State = CollectionContainerMechanic::ContainerSimulatorState;

void CollectionContainerMechanic::Describe(TypeDescription<CollectionContainerMechanic> type) {
    using Self = CollectionContainerMechanic;
    type.Base<Mechanic>()
        .Fields<&Self::spawnMechanic, &Self::containerBlockDefinition, &Self::colorTrait, &Self::hitPointsTrait,
                &Self::containerBlockRemoveContainerBlockControllerRaiseParameter, &Self::minSpawnContent,
                &Self::maxSpawnContent, &Self::containerBlockFactoryDict, &Self::OnSimulatorStateCreated,
                &Self::OnContainerBlockRemove, &Self::onExistingBlockFinalize>()
        .Mark(Handlers<&Self::TryCreateContainerSimulatorState, &Self::RandomlyAddCollectBlock, &Self::BoardFinalSetup,
                       &Self::ExecuteCollect>());
}
DESCRIBED_TYPE(CollectionContainerMechanic, "PuzzleGame.CollectionContainerMechanic")
void CollectionContainerMechanic::ContentFactory::Describe(TypeDescription<ContentFactory> type) {
    type.Fields<&ContentFactory::container, &ContentFactory::factory>();
}
void CollectorMechanic::Describe(TypeDescription<CollectorMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&CollectorMechanic::collector, &CollectorMechanic::collectible, &CollectorMechanic::breakable,
                &CollectorMechanic::depth, &CollectorMechanic::breakCollectible>();
}
DESCRIBED_TYPE(CollectorMechanic, "PuzzleGame.CollectorMechanic")

// --- What a container holds ---

bool State::TileExists(const Vector3Int &cell) const { return std::ranges::count(Cells, cell) > 0; }

Block State::GetBlock(const Vector3Int &cell) const {
    const auto found = std::ranges::find(blocks, cell, [](const Block &block) { return block.Cell(); });
    return found != blocks.end() ? *found : Block();
}

// The slot follows from the block's own cell, so the block has to be placed before this call.
void State::AddBlock(const Block &block) {
    if (!CanReserve(block.Cell()))
        return;
    block.SetPosition(BoardSimulator::GetCellCenter(block.Cell()));
    blocks.push_back(block);
}

// The copy is needed because the argument may refer to an element of the list, whose elements move
// while erasing.
void State::RemoveBlock(const Block &block) { std::erase(blocks, Block(block)); }

std::vector<Vector3Int> State::GetNonOccupiedCellList() const {
    std::vector<Vector3Int> free;
    std::ranges::copy_if(Cells, std::back_inserter(free), [this](const Vector3Int &cell) { return !GetBlock(cell); });
    return free;
}

// --- Containers ---

void CollectionContainerMechanic::InitialSetup() {
    FindRule(spawnMechanic);
    containers.clear();
    areFactoriesReady = false;
}

// Each state lives behind a pointer of its own, so the result stays valid when the list of
// containers grows, until this container is removed or InitialSetup runs again.
State *CollectionContainerMechanic::GetSimulatorState(const Block &block) const {
    const auto found = std::ranges::find(containers, block, &Container::block);
    return found != containers.end() ? found->state.get() : nullptr;
}

State &CollectionContainerMechanic::Require(const Block &container) const {
    if (State *state = GetSimulatorState(container))
        return *state;
    throw MissingKeyError(ToText(container) + " is no container");
}

void CollectionContainerMechanic::TryCreateContainerSimulatorState(const Block &block) {
    if (block.Definition() != containerBlockDefinition || GetSimulatorState(block))
        return;
    // Stored before the event, so that its handlers can already find the state.
    containers.push_back({block, std::make_unique<State>()});
    OnSimulatorStateCreated.Invoke(Block(block));
}

// Needs the state from TryCreateContainerSimulatorState; without it nothing is added. The
// factories are initialized at the first call after InitialSetup.
void CollectionContainerMechanic::RandomlyAddCollectBlock(const Block &block) {
    if (!std::exchange(areFactoriesReady, true)) {
        for (ContentFactory &content : containerBlockFactoryDict)
            content.factory.Initialize(Simulator().Randomizer(), spawnMechanic->DefaultBoardTraits);
    }
    const auto content =
        std::ranges::find(containerBlockFactoryDict, containerBlockDefinition, &ContentFactory::container);
    State *state = GetSimulatorState(block);
    if (content == containerBlockFactoryDict.end() || !state)
        return;
    constexpr int32_t slotCount = int32_t(State::Cells.size());
    Norvex::Randomizer &randomizer = Simulator().Randomizer();
    // The upper bound is exclusive, hence the + 1: limits of 1 and 2 give one or two blocks. The
    // clamp lets the loop below end, since more than three slots can't be chosen.
    const int32_t count = std::clamp(randomizer.CreateInt(minSpawnContent, maxSpawnContent + 1), 0, slotCount);
    std::array<bool, State::Cells.size()> isChosen{};
    while (std::ranges::count(isChosen, true) < count)
        isChosen[size_t(randomizer.CreateInt(0, slotCount))] = true;
    for (size_t i = 0; i < isChosen.size(); ++i) {
        if (!isChosen[i])
            continue;
        if (const Block created = content->factory.TryCreateBlock(State::Cells[i]))
            spawnMechanic->TryContentSpawnAt(State::Cells[i], created, *state, block);
    }
}

void CollectionContainerMechanic::BoardFinalSetup() {
    for (const Container &container : containers) {
        for (const Block &content : container.state->Blocks()) {
            content.SetPosition(BoardSimulator::GetCellCenter(content.Cell()));
            onExistingBlockFinalize.Invoke(container.block, content);
        }
    }
}

// --- Dragging ---

bool CollectionContainerMechanic::IfContainerHasSpace(const Block &container) const {
    const State *state = GetSimulatorState(container);
    return state && state->HasSpace();
}

void CollectionContainerMechanic::TransferContentBlockTo(const Block &from, const Block &to, const Block &content,
                                                         const Vector3Int &preferCell) {
    // Taken out first, so its old slot is free again if both containers are the same.
    RemoveCollectFrom(from, content);
    AddCollectTo(to, content, preferCell);
    ExecuteCollect(to);
}

void CollectionContainerMechanic::RemoveCollectFrom(const Block &container, const Block &collect) {
    if (State *state = GetSimulatorState(container))
        state->RemoveBlock(collect);
}

void CollectionContainerMechanic::AddCollectTo(const Block &container, const Block &collect,
                                               const Vector3Int &preferCell) {
    State &state = Require(container);
    std::vector<Vector3Int> free = state.GetNonOccupiedCellList();
    // The search takes the first of equally near cells, so the shuffle decides ties: from (1, 0,
    // 4) the slots at x = 0 and x = 2 are equally far.
    Simulator().Randomizer().ShuffleList(free);
    const auto nearest = std::ranges::min_element(free, {}, [&](const Vector3Int &cell) {
        const Vector3Int way = cell - preferCell;
        return way.x * way.x + way.y * way.y + way.z * way.z;
    });
    // Set before AddBlock, which finds the slot by the block's cell. Callers need a free slot
    // here, which IfContainerHasSpace tells.
    collect.SetPosition(BoardSimulator::GetCellCenter(nearest != free.end() ? *nearest : Vector3Int()));
    state.AddBlock(collect);
}

void CollectionContainerMechanic::ExecuteCollect(const Block &container) {
    const State &state = Require(container);
    // Only a full container is sure to have a first block to compare with, so the space is checked
    // first.
    if (state.HasSpace() || !std::ranges::all_of(state.Blocks(), [&](const Block &content) {
            return content.TraitEquals(state.Blocks().front(), colorTrait);
        }))
        return;
    // The argument may refer to an entry of the containers, which the erasing below destroys.
    const Block released = container;
    // Goes through a copy, because the list must not change under the loop if breaking a block
    // leads to its removal.
    for (const Block &content : std::vector<Block>(state.Blocks())) {
        content.IncrementTrait(hitPointsTrait, -1);
        content.Break({});
    }
    // Removed before the event, so its handlers no longer find a state for this container.
    std::erase_if(containers, [&](const Container &other) { return other.block == released; });
    OnContainerBlockRemove.Invoke(released);
    released.RaiseParameter(containerBlockRemoveContainerBlockControllerRaiseParameter);
}

// --- Collectors ---

void CollectorMechanic::FinalSetup() {
    // The cells are taken once, so later moves of a collector don't count. Only z is replaced: a
    // collector at (3, 0, 2) with a depth default of 1 gives (3, 0, 1).
    collectorCells.clear();
    for (const Block &block : Simulator().Blocks()) {
        if (block.Definition() == collector)
            collectorCells.push_back({block.Cell().x, block.Cell().y, depth ? depth->DefaultValue() : 0});
    }
}

void CollectorMechanic::Tick(const PuzzleGame::Tick &) {
    for (const Vector3Int &cell : collectorCells) {
        const Block block = Simulator().GetBlock(cell);
        if (!block || !block.GetTraitBool(collectible) || Simulator().IsMoving(block))
            continue;
        // Set before the event, so that its handlers meet a breakable block. A collectible block
        // that stays at rest here raises the event again in the next tick.
        block.SetTrait(breakable, 1);
        breakCollectible.Invoke(block.Cell());
    }
}

}
