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
    // Else the goals of the board state are added.
    bool ignoreBoardGoals = false;
    // What the level gains when play moves on from this board.
    int32_t extraMoves = 0;

    // The running board. A definition's prototype has none.
    std::shared_ptr<Simulator> simulator;
    std::shared_ptr<BlockGoalSet> goals;
    int32_t initialBlockGoalTotal = 0;

    // A board to play, made from this prototype.
    BoardSimulatorComponent Create(BoardInit init) const;
    // Those of the running board.
    auto &OnMoveConsumed() const { return simulator->onMoveIncrement; }
    auto &OnScoreDelta() const { return simulator->onScoreDelta; }
    // A server's changes to weights and goals.
    void ApplyDelta(const Tuning::BoardDelta &delta);
    // Lets the edge tiles be refilled from the board before, in a level whose boards form one field.
    void BuildHarvestFactories(bool isContiguous, const BoardSimulatorComponent &prior);

    static void Describe(TypeDescription<BoardSimulatorComponent> type);
};
using BoardSimulatorComponentDefinition = Norvex::ComponentDefinitionOf<BoardSimulatorComponent>;

// Goals as a part of a component set.
class BlockGoalSetComponent final : public BlockGoalSet,
                                    public Norvex::DefinedComponent,
                                    public Norvex::IBoundComponent {
public:
    Ref<DataAsset> BindingKey() const override { return bindingKey; }
    static void Describe(TypeDescription<BlockGoalSetComponent> type);
};
using BlockGoalSetComponentDefinition = Norvex::ComponentDefinitionOf<BlockGoalSetComponent>;

}
