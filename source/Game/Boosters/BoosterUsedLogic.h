#pragma once

#include "MatchGame/Mechanics/MechanicList.h"

namespace Tarrowby {

struct BoosterUsedState {
    // Whether the booster had a target when the turn began, and whether it has acted since.
    bool isAimed = false;
    bool wasUsed = false;
};

// A list of mechanics that runs once after each use of one in-level booster. The booster's input must name this list
// among its subscribers. Among the board's mechanics, the list must stand somewhere after the booster.
class BoosterUsedLogic final
    : public MatchGame::MechanicOf<MatchGame::MechanicListSettings, BoosterUsedState, MatchGame::MechanicList>,
      public MatchGame::IInputHandler<Vector2Int>,
      public MatchGame::IInputHandler<MatchGame::DualVector2>,
      public MatchGame::Mechanic::IResolveStartObserver,
      public MatchGame::Mechanic::IBoosterObserver {
public:
    using MechanicOf::MechanicOf;

    void OnResolveStart() override;
    void OnBooster(MatchGame::Queue &, BoosterContext &) override { state.wasUsed |= state.isAimed; }

protected:
    bool ShouldApply() override { return std::exchange(state.wasUsed, false); }
};

}
