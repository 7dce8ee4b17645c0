/*
 * Runs a board in ticks and keeps its cells, blocks and components in step. Initialize() empties
 * the board and prepares the components, and FinalBoardSetup() finishes once the cells and blocks
 * are in. Tick() then drives the block mover, the scheduler and the ticking components in turn.
 * Callbacks from the board space and the mover go out as events, and a block that changes its cell
 * comes back through OnBlockCellChanged(), which updates the occupants.
 */
#include "SecondEngine/Core/BoardSimulator.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

// --- Components ---

void SimulatedComponent::Describe(TypeDescription<SimulatedComponent> type) {
    type.Base<Component>().Abstract().Fields<&SimulatedComponent::boardSimulator>();
}
DESCRIBED_TYPE(SimulatedComponent, "PuzzleGame.SimulatedComponent")

void SimulatedComponent::SetSimulator(BoardSimulator &simulator) { boardSimulator = &simulator; }

void Mechanic::Describe(TypeDescription<Mechanic> type) { type.Base<SimulatedComponent>().Abstract(); }
DESCRIBED_TYPE(Mechanic, "PuzzleGame.Mechanic")

const BoardSpace::Bounds &Mechanic::BoardBounds() const { return Simulator().BoardSpace().BoardBounds(); }

// --- Loading and ticks ---

void BoardSimulator::Describe(TypeDescription<BoardSimulator> type) {
    type.Base<Component>()
        .Fields<&BoardSimulator::bigBlockFilter, &BoardSimulator::simulatedComponents,
                &BoardSimulator::furtherComponents, &BoardSimulator::targetSelectMechanic,
                &BoardSimulator::breakMechanic, &BoardSimulator::onCellBecameAvailable, &BoardSimulator::onCellAdded,
                &BoardSimulator::onCellRemove, &BoardSimulator::onCellRemoved, &BoardSimulator::onBlockAdded,
                &BoardSimulator::onBlockChangedCells, &BoardSimulator::onBlockArrived, &BoardSimulator::onBlockUnlocked,
                &BoardSimulator::goalControllers>()
        .Mark(Handlers<&BoardSimulator::Tick, &BoardSimulator::AddCell, &BoardSimulator::RemoveCell,
                       &BoardSimulator::AddBlock, &BoardSimulator::RemoveBlock,
                       &BoardSimulator::OnBlockCompletelyBroken, &BoardSimulator::HandlePassOutBlockBreak>());
}
DESCRIBED_TYPE(BoardSimulator, "PuzzleGame.BoardSimulator")

BoardSimulator::BoardSimulator()
    : boardSpace([this](const Vector3Int &cell) { onCellBecameAvailable.Invoke(cell); },
                 [this](const Block &block) { onBlockUnlocked.Invoke(block); }),
      blockMover(boardSpace, [this](const Block &block) { onBlockArrived.Invoke(block); }) {}

BoardSimulator::~BoardSimulator() { EndLife(); }

void BoardSimulator::AddSimulatedComponent(SimulatedComponent &component) { simulatedComponents.push_back(&component); }

void BoardSimulator::Initialize(int32_t seed) {
    boardSpace.Initialize();
    blockMover.Initialize();
    blocks.Clear();
    std::ranges::fill(blocksByNumber, Block());
    randomizer.SetSeed(seed);
    scheduler.Initialize();
    boardSpace.Clear();
    cellsTraits.clear();
    cellTraitsPlaces.clear();
    bigBlockFilter.Initialize(blockMover, boardSpace);
    quietTicks = 2;

    // Moves the further components over and leaves their list empty, so that a second load doesn't
    // append them again.
    std::ranges::copy(std::exchange(furtherComponents, {}), std::back_inserter(simulatedComponents));
    std::erase(simulatedComponents, nullptr);
    tickers.clear();
    for (const Ref<SimulatedComponent> &component : simulatedComponents) {
        if (component->boardSimulator == nullptr)
            component->SetSimulator(*this);
        // The cast is done once per load, so Tick() needs none. The component is kept beside it,
        // because Tick() asks it whether it is enabled.
        if (const auto ticker = dynamic_cast<ITicker *>(component.Get()))
            tickers.push_back({ticker, component.Get()});
    }
    // A loop of its own, so that every component has its simulator and can find the others before
    // the first InitialSetup() runs.
    for (const Ref<SimulatedComponent> &component : simulatedComponents) {
        if (const auto prepared = dynamic_cast<IInitialSetup *>(component.Get()))
            prepared->InitialSetup();
    }
}

void BoardSimulator::FinalBoardSetup() {
    // Runs before the empty cells are announced below, so a component may still reserve cells here
    // or subscribe to onCellBecameAvailable, which Unreserve() raises for each of them.
    for (const Ref<SimulatedComponent> &component : simulatedComponents) {
        if (const auto prepared = dynamic_cast<IFinalSetup *>(component.Get()))
            prepared->FinalSetup();
    }
    for (const Vector3Int &cell : Cells()) {
        // Adds the empty cells to UnreservedCells(), so that gravity also finds them later.
        if (!boardSpace.IsReserved(cell))
            boardSpace.Unreserve(cell, {});
    }
}

void BoardSimulator::Tick(const PuzzleGame::Tick &tick) {
    // IsBusy() counts the tick under way as quiet: with quietTicks at 1, a component that asks
    // during the tick gets 1 + 1 = 2, which means rest unless something moves or waits.
    isTicking = true;
    // Works in its destructor, so the flag is reset and the count updated even if a handler
    // throws. wasBusy is read before the mover runs, so a tick in which the last move ends still
    // counts as busy.
    const struct Ending {
        BoardSimulator &simulator;
        bool wasBusy;
        ~Ending() {
            simulator.isTicking = false;
            // Example: a move ends in one tick, which gives 0. The next quiet tick gives 1, and
            // IsBusy() stays true after it. The one after that gives 2, which is rest.
            simulator.quietTicks = wasBusy || simulator.IsBusyNow() ? 0 : std::min(simulator.quietTicks + 1, 2);
        }
    } ending{*this, IsBusyNow()};
    blockMover.Tick(tick);
    scheduler.Tick(tick);
    for (const Ticker &ticker : tickers) {
        if (ticker.component->IsActiveAndEnabled())
            ticker.ticker->Tick(tick);
    }
}

// --- Cells ---

void BoardSimulator::AddCell(const Vector3Int &cell) {
    boardSpace.Add(cell);
    onCellAdded.Invoke(cell);
}

void BoardSimulator::RemoveCell(const Vector3Int &cell) {
    // A copy, because handlers may change the list that the caller's reference points into.
    const Vector3Int kept = cell;
    onCellRemove.Invoke(kept);
    boardSpace.Remove(kept);
    onCellRemoved.Invoke(kept);
}

void BoardSimulator::SetCellsTraits(std::vector<TraitsOfCell> traits) {
    cellsTraits = std::move(traits);
    cellTraitsPlaces.clear();
    // Example: entries for the cells numbered 4 and 2 give the places 0, 0, 2, 0, 1. If a cell is
    // listed twice, the later entry counts.
    for (size_t place = 0; place < cellsTraits.size(); ++place) {
        const size_t number = size_t(boardSpace.RequireNumber(cellsTraits[place].cell));
        if (number >= cellTraitsPlaces.size())
            cellTraitsPlaces.resize(number + 1);
        cellTraitsPlaces[number] = int32_t(place) + 1;
    }
}

// --- Blocks ---

void BoardSimulator::AddBlock(const Block &block) {
    const Block added = block;
    if (!bigBlockFilter.AddBlock(added))
        boardSpace.Reserve(added.Cell(), added);
    const size_t number = size_t(NumberOf(added));
    if (number >= blocksByNumber.size())
        blocksByNumber.resize(number + 1);
    blocksByNumber[number] = added;
    blocks.Add(int32_t(number));
    // A block that comes back to the board still has its handler, and must not get a second one.
    if (const Delegate handler(this, &BoardSimulator::OnBlockCellChanged); !added.OnCellChanged().Has(handler))
        added.OnCellChanged().Add(handler);
    added.SetPosition(GetCellCenter(added.Cell()));
    onBlockAdded.Invoke(added);
}

void BoardSimulator::RemoveBlock(const Block &block) {
    const Block removed = block;
    bigBlockFilter.UnReserve(removed);
    // A block that was never added may have a number beyond the end of blocksByNumber, so the slot
    // is touched only if the block was listed.
    if (blocks.Remove(NumberOf(removed)))
        blocksByNumber[size_t(NumberOf(removed))] = nullptr;
}

void BoardSimulator::OnBlockCellChanged(const Block &block) {
    // If the block above has already entered the prior cell, RemoveOccupant() leaves that newcomer
    // alone, so falling blocks may report in either order.
    if (block.PriorCell())
        boardSpace.RemoveOccupant(*block.PriorCell(), block);
    boardSpace.AddOccupant(block.Cell(), block);
    onBlockChangedCells.Invoke(block);
}

std::vector<Block>
BoardSimulator::GetShuffledBlocksMatchingDefinitions(std::span<const Ref<BlockDefinition>> definitions) {
    std::vector<Block> matching;
    if (definitions.empty())
        return matching;
    for (const Block &block : Blocks()) {
        if (std::ranges::count(definitions, block.Definition()) > 0)
            matching.push_back(block);
    }
    randomizer.ShuffleList(matching);
    return matching;
}

// --- Targets, hits and goals ---

bool BoardSimulator::TryGetPowerTargetWithCustomRules(std::span<const Ref<TargetRule>> rules, Vector3Int &target) {
    target = {};
    // The mechanic that is found is kept for later calls. If there is none, each call searches
    // again.
    if (!targetSelectMechanic)
        targetSelectMechanic = TryGetSimulatedComponent<ITargetSelector>();
    return targetSelectMechanic && targetSelectMechanic->TryGetTarget(rules, target);
}

bool BoardSimulator::TryBreakAt(const Vector3Int &cell) {
    if (!breakMechanic)
        breakMechanic = TryGetSimulatedComponent<ICellBreaker>();
    if (!breakMechanic)
        return false;
    breakMechanic->TryBreakAt(cell);
    return true;
}

std::vector<IBlockGoal *> BoardSimulator::GetIBlockGoalList() const {
    std::vector<IBlockGoal *> goals;
    for (const Ref<IBlockGoal> &controller : goalControllers) {
        if (controller)
            goals.push_back(controller.Get());
    }
    return goals;
}

bool BoardSimulator::Equals(const BoardSimulator &other) const {
    // Cells that are occupied on one board only are passed over, so an empty board equals any
    // other.
    for (const Vector3Int &cell : other.OccupiedCells()) {
        const Block &own = boardSpace.TryGetOccupant(cell);
        if (own && !own.Equals(other.boardSpace.TryGetOccupant(cell)))
            return false;
    }
    return true;
}

}
