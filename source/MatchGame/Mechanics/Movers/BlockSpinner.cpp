/*
 * Rotates the blocks around spinner blocks by a quarter turn each time Apply runs. OnDirtyBoard
 * keeps the ids of the spinners on the board, and Apply goes through them one after another. For
 * each it first collects the riders of all four cells, and only then lets Spin move them, so the
 * riders member is only meaningful between these two steps. Spin changes the board model itself
 * and queues the commands that show the turn.
 */
#include "MatchGame/Mechanics/Movers/BlockSpinner.h"

#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// The cells whose blocks are turned, clockwise from the spinner's own cell.
constexpr std::array<Vector2Int, 4> spinnerSquare{Vector2Int(0, 0), {1, 0}, {1, -1}, {0, -1}};

}

void BlockSpinner::OnDirtyBoard() {
    state.activeSpinners.clear();
    for (const Ref<BlockDefinition> &kind : settings.blockSpinners) {
        for (const BlockModel *spinner : Board().GetBlocksWithName(IdOf(kind)))
            state.activeSpinners.push_back(spinner->Id());
    }
    isEnabled = !state.activeSpinners.empty();
}

bool BlockSpinner::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    bool changed = false;
    // A later spinner sees the board as the earlier ones left it, so a block in two overlapping
    // squares can be turned twice.
    for (const BlockId id : state.activeSpinners) {
        BlockModel &spinner = *Board().Find(id);
        if ((settings.spinOnlyWhenFull && SpinnerHasEmptyGrid(spinner.GridKey())) || !GatherRiders(spinner.GridKey()))
            continue;
        Spin(spinner, queue);
        changed = true;
    }
    return changed;
}

// A cell that doesn't exist counts as empty, so with spinOnlyWhenFull a spinner whose square
// reaches past the edge of the board doesn't turn.
bool BlockSpinner::SpinnerHasEmptyGrid(const Vector2Int &gridKey) const {
    return std::ranges::any_of(spinnerSquare, [&](const Vector2Int &offset) {
        const Vector3Int cubeKey(gridKey + offset, Depth());
        return !Board().HasKey(cubeKey) || !Board().GetBlockModel(cubeKey, true);
    });
}

// After a failure, the lists of the remaining corners still hold blocks of an earlier square, so
// riders may only be used when this returns true.
bool BlockSpinner::GatherRiders(const Vector2Int &gridKey) {
    for (size_t corner = 0; corner < spinnerSquare.size(); corner++) {
        riders[corner].clear();
        for (const Ref<BoardDepthId> &depthId : settings.moveDepthIds) {
            if (depthId &&
                !ProcessPosition(Vector3Int(gridKey + spinnerSquare[corner], depthId->depth), riders[corner]))
                return false;
        }
    }
    return true;
}

bool BlockSpinner::ProcessPosition(const Vector3Int &cubeKey, Blocks &list) const {
    if (!Board().TryGetTileModel(cubeKey.XY()) ||
        !Board().GetBoolFromTileModel(cubeKey, Properties::Key::MovableObjectMovers))
        return false;
    BlockModel *block = Board().TryGetBlockModel(cubeKey);
    // A block that covers several cells is only listed at its own cubeKey, so that it isn't moved
    // more than once. An empty cell doesn't stop the turn.
    if (block && block->cubeKey == cubeKey)
        list.push_back(block);
    return !block || Board().CanMoveOnObjectMovers(*block);
}

void BlockSpinner::Spin(BlockModel &spinner, Queue &queue) {
    const bool isClockwise =
        Directions::Key(Board().GetInt(spinner, Properties::Key::Direction)) != Directions::Key::CCW;
    const auto &animation = isClockwise ? settings.animClockwise : settings.animCounterClockwise;
    queue.Enqueue<AnimateBlock>(InParallel, spinner, 0u, animation.Get(), false);
    // Copied before the loop, so that the targets stay fixed even if the spinner itself is among
    // the riders.
    const Vector2Int origin = spinner.GridKey();
    for (size_t corner = 0; corner < spinnerSquare.size(); corner++) {
        // Three steps forward in a ring of four are one step back. From corner 0 at (0, 0), a
        // clockwise turn leads to index 1, which is (1, 0), and a counterclockwise one to index 3,
        // which is (0, -1).
        const Vector2Int target = origin + spinnerSquare[(corner + (isClockwise ? 1 : 3)) % spinnerSquare.size()];
        for (BlockModel *block : riders[corner]) {
            Board().SetBlockModel(Vector3Int(target, block->Depth()), block);
            queue.Enqueue<MoveBlock>(InParallel, *block, 0u,
                                     MoveBlock::Options{.tweenPrototype = settings.blockTween.Get()});
        }
    }
}

void BlockSpinnerSettings::Describe(TypeDescription<BlockSpinnerSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&BlockSpinnerSettings::blockSpinners, &BlockSpinnerSettings::moveDepthIds,
                &BlockSpinnerSettings::spinOnlyWhenFull, &BlockSpinnerSettings::blockTween,
                &BlockSpinnerSettings::animClockwise, &BlockSpinnerSettings::animCounterClockwise>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BlockSpinner>, "MatchGame.BlockSpinnerDefinition")

}
