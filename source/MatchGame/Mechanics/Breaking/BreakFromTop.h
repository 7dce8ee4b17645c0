#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakFromTopSettings : MechanicSettings {
    Ref<BlockDefinition> blockDefinition;
    // A property that the block on top must have.
    Properties::Key checkProperty = Properties::Key::Matchable;
    bool variantMustMatch = false;
    // Works only where gravity has this direction.
    Directions::Key gravity = Directions::Key::S;
    int32_t breakEffectViewIndex = -1;
    int32_t damage = 0;
    static void Describe(TypeDescription<BreakFromTopSettings> type);
};

struct BreakFromTopState {
    BlockList activeTargets;
    void Visit(KeptBlocks &kept) { kept(activeTargets); }
};

// Hits blocks of one kind when another block comes to lie on them, and destroys that other block.
class BreakFromTop final : public MechanicOf<BreakFromTopSettings, BreakFromTopState>,
                           public Mechanic::IDirtyBoardObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override { OnDirtyBoard(); }
    bool Apply(Queue &queue) override;
    void OnDirtyBoard() override;

private:
    BlockModel *GetTopBlock(const BlockModel &target) const;
    bool Hit(BlockModel &target, BlockModel &top, Queue &queue);
};

}
