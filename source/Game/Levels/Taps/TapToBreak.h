#pragma once

#include "MatchGame/Mechanics/MechanicMap.h"

namespace Tarrowby {

struct TapToBreakSettings : MatchGame::MechanicSettings {
    // A block at these depths shields the cell, unless it can be tapped as well.
    std::vector<Ref<MatchGame::BoardDepthId>> blockingDepths;
    // Set on the view of a tapped block that has layers left: the view stays, and must show the damage by itself.
    Ref<Norvex::AnimatorViewParameter> animHit;
    static void Describe(TypeDescription<TapToBreakSettings> type);
};

// A tap hits a block that has the property BreakableTap, and costs a move. A tap is a swap of a cell with itself; real
// swaps are left to the rules after this one.
class TapToBreak final : public MatchGame::MechanicOf<TapToBreakSettings>,
                         public MatchGame::IInputHandler<MatchGame::DualVector2> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(MatchGame::Queue &queue) override;

private:
    // Null if the tap is refused.
    MatchGame::BlockModel *FindTarget(const Vector2Int &cell) const;
};

}
