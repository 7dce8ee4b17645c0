#pragma once

#include "Hostside/Frames/Routine.h"

namespace Hostside {
class Transform;
}

namespace Tarrowby {

// A component that lets the points for the season pass fly from a level that was won to the pass's badge.
class IBattlePassPostLevelTween {
public:
    virtual ~IBattlePassPostLevelTween() = default;

    // Whether a flight has begun. Each layout of the screen that shows the badge gets one.
    virtual bool TryPlay(Hostside::Transform &target, Routine &portrait, Routine &landscape) = 0;
};

}
