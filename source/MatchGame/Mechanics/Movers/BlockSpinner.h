#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BlockSpinnerSettings : MechanicSettings {
    // Spinners turn clockwise, unless their Direction is CCW.
    std::vector<Ref<BlockDefinition>> blockSpinners;
    // The depths whose blocks are turned.
    std::vector<Ref<BoardDepthId>> moveDepthIds;
    // Whether all four cells must hold a block at the mechanic's own depth.
    bool spinOnlyWhenFull = false;
    Ref<Norvex::TweenDefinition> blockTween;
    Ref<Norvex::AnimatorViewParameter> animClockwise;
    Ref<Norvex::AnimatorViewParameter> animCounterClockwise;
    static void Describe(TypeDescription<BlockSpinnerSettings> type);
};

struct BlockSpinnerState {
    BlockList activeSpinners;
    void Visit(KeptBlocks &kept) { kept.Same(activeSpinners); }
};

// Turns the blocks of a square of four cells by a quarter. The spinner stands in the square's north-west corner. One
// block that can't be moved stops the whole square.
class BlockSpinner final : public MechanicOf<BlockSpinnerSettings, BlockSpinnerState>,
                           public Mechanic::IDirtyBoardObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override { OnDirtyBoard(); }
    bool Apply(Queue &queue) override;
    void OnDirtyBoard() override;

private:
    bool SpinnerHasEmptyGrid(const Vector2Int &gridKey) const;
    // Collect the blocks that turn with the square. Both return false if something in it can't move.
    bool GatherRiders(const Vector2Int &gridKey);
    bool ProcessPosition(const Vector3Int &cubeKey, Blocks &list) const;
    void Spin(BlockModel &spinner, Queue &queue);

    // The blocks on each cell of the square, clockwise.
    std::array<Blocks, 4> riders;
};

}
