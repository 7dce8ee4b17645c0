/*
 * Turns a designed board into a running one. Create works on a copy of the prototype, gives it a
 * goal set of its own and builds the simulator with that set. BuildHarvestFactories and ApplyDelta
 * then change this simulator, so they need a board that came from Create. The prototype itself
 * stays unchanged and can yield further boards.
 */
#include "MatchGame/Levels/BoardSimulatorComponent.h"

#include "MatchGame/Board/RandomBlockModelFactory.h"

#include "Foundation/Describe.h"

namespace MatchGame {

BoardSimulatorComponent BoardSimulatorComponent::Create(BoardInit init) const {
    BoardSimulatorComponent board = *this;
    // A new set for each board, so that counting down during play leaves the prototype's
    // blockGoalSet as designed.
    board.goals = std::make_shared<BlockGoalSet>(blockGoalSet);
    if (!ignoreBoardGoals)
        board.goals->UnionWith(boardStateDefinition->blockGoalSet);
    init.blockGoalSet = board.goals;
    board.simulator = boardStateDefinition->CreateSimulator(init);
    // Read after the simulator exists, as some mechanics set the count of a goal themselves.
    board.initialBlockGoalTotal = board.goals->TotalGoalCount();
    return board;
}

// Counts are matched to goals by index, and a surplus on either side is ignored. Signs are
// dropped: with three goals and the counts 4 and -6, the first two become 4 and 6 and the third
// keeps its count. Without objectiveCounts, just the colour weights change.
void BoardSimulatorComponent::ApplyDelta(const Tuning::BoardDelta &delta) {
    SetColorWeights(simulator->Board(), delta.colorFactory, delta.colorFactoryDcw);
    if (BlockGoalSet *boardGoals = delta.objectiveCounts ? simulator->GetBlockGoalSet() : nullptr) {
        for (size_t i = 0; i < std::min(boardGoals->Goals().size(), delta.objectiveCounts->size()); i++)
            boardGoals->Goals()[i].count = std::abs((*delta.objectiveCounts)[i]);
    }
}

void BoardSimulatorComponent::BuildHarvestFactories(bool isContiguous, const BoardSimulatorComponent &prior) {
    if (!isContiguous)
        return;
    BoardModel &board = simulator->Board();
    // The board receives a plain pointer into the prior simulator, so that simulator must outlive
    // its use here. Moving the component is harmless, because the simulator stays where it is
    // behind its shared_ptr.
    board.SetPriorBoard(&prior.simulator->Board());
    for (const TileModel &tile : board.Tiles()) {
        const bool facesNeighbor =
            tile.spawnerDirection == Directions::Key::N || tile.spawnerDirection == Directions::Key::S;
        // Boards join along the N-S axis here: a tile needs a spawner that points N or S, besides
        // a factory and canHarvest, to get an override.
        if (tile.spawnerFactory && tile.canHarvest && facesNeighbor)
            simulator->tileFactoryOverrides.emplace_back(
                board, Vector3Int(tile.gridKey, board.Definition().DefaultBoardDepth()), offset, prior.offset,
                tile.spawnerDirection, enforceDirectionWhenHarvesting);
    }
}

void BoardSimulatorComponent::Describe(TypeDescription<BoardSimulatorComponent> type) {
    type.Fields<&BoardSimulatorComponent::boardStateDefinition, &BoardSimulatorComponent::offset,
                &BoardSimulatorComponent::enforceDirectionWhenHarvesting, &BoardSimulatorComponent::blockGoalSet,
                &BoardSimulatorComponent::ignoreBoardGoals, &BoardSimulatorComponent::extraMoves>();
}
DESCRIBED_TYPE(BoardSimulatorComponentDefinition, "MatchGame.BoardSimulatorComponentDefinition")

void BlockGoalSetComponent::Describe(TypeDescription<BlockGoalSetComponent> type) { type.Base<BlockGoalSet>(); }
DESCRIBED_TYPE(BlockGoalSetComponentDefinition, "MatchGame.BlockGoalSetComponentDefinition")

}
