#pragma once

#include "MatchGame/Simulator/Simulator.h"

#include "Engine/UI/Binding/ComponentSet.h"

namespace MatchGame {

// One board of a level: its start position, where it lies in the level, and the simulator that runs it.
class BoardSimulatorComponent : public Norvex::DefinedComponent {
public:
    Ref<BoardStateDefinition> boardStateDefinition;
    // Where the board's first tile lies in the level.
    Vector2Int offset;
    bool enforceDirectionWhenHarvesting = false;
    BlockGoalSet blockGoalSet;
    // If false, the goals of the board state are added to blockGoalSet.
    bool ignoreBoardGoals = false;
    // Moves that the level gains when play moves on from this board.
    int32_t extraMoves = 0;

    // The running board; null in a prototype, from which Create() makes boards.
    std::shared_ptr<Simulator> simulator;
    std::shared_ptr<BlockGoalSet> goals;
    int32_t initialBlockGoalTotal = 0;

    // Creates a board to play from this prototype.
    BoardSimulatorComponent Create(BoardInit init) const;
    // Signals of the running board.
    auto &OnMoveConsumed() const { return simulator->onMoveIncrement; }
    auto &OnScoreDelta() const { return simulator->onScoreDelta; }
    // Applies a server's changes to colour weights and goals.
    void ApplyDelta(const Tuning::BoardDelta &delta);
    // In a level whose boards form one field: lets the edge tiles be refilled from the previous board.
    void BuildHarvestFactories(bool isContiguous, const BoardSimulatorComponent &prior);

    static void Describe(TypeDescription<BoardSimulatorComponent> type);
};
using BoardSimulatorComponentDefinition = Norvex::ComponentDefinitionOf<BoardSimulatorComponent>;

class BlockGoalSetComponent final : public BlockGoalSet,
                                    public Norvex::DefinedComponent,
                                    public Norvex::IBoundComponent {
public:
    Ref<DataAsset> BindingKey() const override { return bindingKey; }
    static void Describe(TypeDescription<BlockGoalSetComponent> type);
};
using BlockGoalSetComponentDefinition = Norvex::ComponentDefinitionOf<BlockGoalSetComponent>;

}
