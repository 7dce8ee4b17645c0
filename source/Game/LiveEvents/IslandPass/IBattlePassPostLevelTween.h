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

    // Starts the flight from target to the badge, or returns false. The flight's routine is stored in portrait or
    // landscape, depending on which layout shows the badge.
    virtual bool TryPlay(Hostside::Transform &target, Routine &portrait, Routine &landscape) = 0;
};

}
