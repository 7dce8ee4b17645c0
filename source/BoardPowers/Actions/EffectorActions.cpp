/*
 * Turns a power's current cells into board changes in two phases. Start hands the cells and the
 * action itself to the board's PowerInput through AskFor and completes; Apply then works on them
 * with the board model, the simulator and the command queue. The effect actions differ in how they
 * spread from the cells they get, and share Hit and a Firing that is made anew for each Apply and
 * supplies its result. SwapBlocksAction is the exception: it fills the board's SwapInput and has
 * no Apply here.
 */
#include "BoardPowers/Actions/EffectorActions.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/Modules/GridKeysModule.h"
#include "BoardPowers/PowersMechanic.h"

#include "Foundation/Describe.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/MoveCommands.h"

namespace BoardPowers {

using MatchGame::BoardModel;
using MatchGame::InParallel;
using MatchGame::InSeries;
using MatchGame::Queue;
using MatchGame::Simulator;

// Without a board communicator or a PowerInput the request is dropped. The callers complete all
// the same, so the tree goes on.
void BoardChangeAction::AskFor(GridKeys gridKeys) {
    const IPowersBoardCommunicator *board = BoardCommunicator();
    if (PowerInput *input = board ? board->GetInput<PowerInput>() : nullptr)
        input->AddAction({.gridKeys = std::move(gridKeys), .action = this});
}

// --- Effects ---

void EffectorAction::Start() {
    // Asks for a single cell. The line and shape actions inherit this Start and widen the cell to
    // their full area in Apply.
    if (const auto *keys = GetPowerModule<GridKeysModule>())
        AskFor({keys->GetCurrent()});
    Complete();
}

void EffectorAction::Hit(const Vector3Int &cubeKey, uint32_t delay, Firing &firing) const {
    // The |= doesn't short-circuit, so the effect is still applied after an earlier hit has
    // succeeded. The memory belongs to the Firing: hits of one Apply share it, and the next Apply
    // begins with a fresh one.
    if (definition.effectDefinition)
        firing.hasHit |= definition.effectDefinition->Apply(firing.simulator, cubeKey, firing.queue,
                                                            {.parentDelay = delay, .memory = &firing.memory});
}

// Hits without delay. The line action calls Hit directly instead, so its effect is also applied to
// cells that hold no block.
void EffectorAction::HitBlock(const Vector3Int &cubeKey, Firing &firing) const {
    if (firing.simulator.Board().HasBlockModel(cubeKey))
        Hit(cubeKey, 0, firing);
}

bool EffectorAction::Apply(const GridKeys &gridKeys, BoardModel &, Simulator &simulator, Queue &queue) {
    Firing firing{simulator, queue};
    for (const Vector2Int &gridKey : gridKeys)
        HitBlock({gridKey, Depth()}, firing);
    return firing.HasChanged();
}

namespace {

struct LineEnd {
    Vector2Int cell;
    int32_t steps = 0;
};

// Returns the last cell in this direction that isn't a gap, and the number of steps to it, gaps included.
LineEnd FindLineEnd(const BoardModel &board, const Vector2Int &origin, const Vector2Int &direction) {
    // If no usable tile follows, the origin itself is the end, with 0 steps.
    LineEnd end{origin};
    int32_t steps = 0;
    // Tests the cell before stepping on, so the walk stops one step after leaving the tiles. A gap
    // still has a tile model and is passed: from x = 2, with tiles at 3, 4 (empty) and 5, the end
    // is 5 after 3 steps. A zero direction would never leave the origin and loop forever, so the
    // caller must rule it out.
    for (Vector2Int cell = origin; board.TryGetTileModel(cell);) {
        cell += direction;
        ++steps;
        const MatchGame::TileModel *tile = board.TryGetTileModel(cell);
        if (tile && !tile->isEmpty)
            end = {cell, steps};
    }
    return end;
}

}

bool LineEffectorAction::Apply(const GridKeys &gridKeys, BoardModel &board, Simulator &simulator, Queue &queue) {
    Firing firing{simulator, queue};
    if (gridKeys.empty())
        return firing.HasChanged();
    const Vector2Int &direction = definition.direction;
    // Only the first cell counts. With a zero direction, start and end both stay on it and the
    // loop below stops after one hit.
    LineEnd start{gridKeys.front()}, end = start;
    if (direction != Vector2Int::Zero) {
        if (definition.fullLine)
            start = FindLineEnd(board, gridKeys.front(), Vector2Int::Zero - direction);
        end = FindLineEnd(board, gridKeys.front(), direction);
    }
    const int depth = Depth();
    if (definition.fireworkIndex >= 0) {
        const Vector2Int &offset = definition.fireworkStartOffset;
        // Counts the cells from start to end, gaps included, plus half the offset's extent,
        // rounded down. With 2 steps back, 3 steps forward and offset (-3, 0) this is 1 + 2 + 3 +
        // 1 = 7; at an interval of 50 ms the firework flies for 0.35 s.
        const int32_t length = 1 + start.steps + end.steps + (std::abs(offset.x) + std::abs(offset.y)) / 2;
        const float seconds = static_cast<float>(definition.delayInterval) * static_cast<float>(length) / 1000;
        queue.Enqueue<MatchGame::ShowFirework>(InParallel, definition.fireworkIndex,
                                               Vector3Int(start.cell + offset, depth), Vector2(),
                                               Vector3Int(end.cell, depth), 0u, seconds, 0.0f, -1, 1.0f);
    }
    uint32_t delay = 0;
    for (Vector2Int cell = start.cell; board.HasKey({cell, depth}); cell += direction) {
        // Added before the hit, so even the first cell waits one interval: at 50 ms the hits come
        // after 50, 100 and 150 ms. Gaps take up an interval too, as they do in the firework's
        // length.
        delay += definition.delayInterval;
        Hit({cell, depth}, delay, firing);
        if (cell == end.cell)
            break;
    }
    return firing.HasChanged();
}

bool ShapeEffectorAction::Apply(const GridKeys &gridKeys, BoardModel &, Simulator &simulator, Queue &queue) {
    Firing firing{simulator, queue};
    for (const Vector2Int &gridKey : gridKeys) {
        // Queued once for each requested cell, not for each root, and whether or not a block is
        // hit.
        if (definition.viewIndex != -1)
            queue.Enqueue<MatchGame::ShowView>(InParallel, definition.viewDelay, definition.viewIndex,
                                               Vector3Int(gridKey, Depth()), definition.viewOffset,
                                               definition.centerView, definition.waitForAnimationComplete);
        // Root positions are offsets from the requested cell: for cell (3, 4), root (-1, 0) hits
        // (2, 4).
        for (const MatchGame::ShapeModel::Root &root : definition.shape.roots)
            HitBlock({gridKey + root.position, Depth()}, firing);
    }
    return firing.HasChanged();
}

// --- Swaps ---

void SwapBlocksAction::Start() {
    const auto *keys = GetPowerModule<GridKeysModule>();
    const IPowersBoardCommunicator *board = BoardCommunicator();
    if (auto *input = keys && board ? board->GetInput<MatchGame::SwapInput>() : nullptr) {
        input->SetValue({keys->GetCurrent(0), keys->GetCurrent(1)});
        input->context = "SwapBlocksAction.Start()";
    }
    Complete();
}

void ViewSwapAction::Start() {
    const auto *keys = GetPowerModule<GridKeysModule>();
    // A swap needs two cells. With fewer, nothing is asked for and the action still completes.
    if (keys && keys->Count() > 1)
        AskFor({keys->GetCurrent(0), keys->GetCurrent(1)});
    Complete();
}

bool ViewSwapAction::Apply(const GridKeys &gridKeys, BoardModel &board, Simulator &, Queue &queue) {
    if (gridKeys.size() < 2)
        return false;
    const int depth = MatchGame::DepthOf(definition.depthId);
    MatchGame::BlockModel *block0 = board.TryGetBlockModel({gridKeys[0], depth});
    MatchGame::BlockModel *block1 = board.TryGetBlockModel({gridKeys[1], depth});
    // The same block comes up twice if, for example, both keys are equal, and then there is
    // nothing to swap. These checks come before anything is queued or changed, so false means an
    // untouched board.
    if (!block0 || !block1 || block0 == block1)
        return false;
    // Must come before SwapBlocks, so that the command is given the cells the blocks held before
    // the swap.
    queue.Enqueue<MatchGame::ViewSwapBlocks>(InSeries, definition.viewIndex, block0->cubeKey, block0->key,
                                             block1->cubeKey, block1->key, 0, 0u);
    board.SwapBlocks(*block0, *block1, true);
    return true;
}

// --- Definitions ---

std::unique_ptr<IPowerAction> EffectorActionDefinition::CreatePowerAction() const {
    return std::make_unique<EffectorAction>(*this);
}
void EffectorActionDefinition::Describe(TypeDescription<EffectorActionDefinition> type) {
    type.Base<PowerActionDefinition>()
        .Fields<&EffectorActionDefinition::depthId, &EffectorActionDefinition::effectDefinition>();
}
DESCRIBED_TYPE(EffectorActionDefinition, "BoardPowers.EffectorActionDefinition")

std::unique_ptr<IPowerAction> LineEffectorActionDefinition::CreatePowerAction() const {
    return std::make_unique<LineEffectorAction>(*this);
}
void LineEffectorActionDefinition::Describe(TypeDescription<LineEffectorActionDefinition> type) {
    // The base contributes the depth and the effect, so only the line's own fields are listed.
    type.Base<EffectorActionDefinition>()
        .Fields<&LineEffectorActionDefinition::direction, &LineEffectorActionDefinition::fireworkIndex,
                &LineEffectorActionDefinition::fireworkStartOffset, &LineEffectorActionDefinition::delayInterval,
                &LineEffectorActionDefinition::fullLine>();
}
DESCRIBED_TYPE(LineEffectorActionDefinition, "BoardPowers.LineEffectorActionDefinition")

std::unique_ptr<IPowerAction> ShapeEffectorActionDefinition::CreatePowerAction() const {
    return std::make_unique<ShapeEffectorAction>(*this);
}
void ShapeEffectorActionDefinition::Describe(TypeDescription<ShapeEffectorActionDefinition> type) {
    using Self = ShapeEffectorActionDefinition;
    type.Base<EffectorActionDefinition>()
        .Fields<&Self::shape, &Self::viewIndex, &Self::viewOffset, &Self::centerView, &Self::waitForAnimationComplete,
                &Self::viewDelay>();
}
DESCRIBED_TYPE(ShapeEffectorActionDefinition, "BoardPowers.ShapeEffectorActionDefinition")

DESCRIBED_TYPE(PlainPowerActionDefinition<SwapBlocksAction>, "BoardPowers.SwapBlocksActionDefinition")

std::unique_ptr<IPowerAction> ViewSwapActionDefinition::CreatePowerAction() const {
    return std::make_unique<ViewSwapAction>(*this);
}
void ViewSwapActionDefinition::Describe(TypeDescription<ViewSwapActionDefinition> type) {
    type.Base<PowerActionDefinition>()
        .Fields<&ViewSwapActionDefinition::viewIndex, &ViewSwapActionDefinition::depthId>();
}
DESCRIBED_TYPE(ViewSwapActionDefinition, "BoardPowers.ViewSwapActionDefinition")

}
