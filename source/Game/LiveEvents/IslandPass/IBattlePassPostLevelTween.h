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

    // Returns whether a flight has begun. Its routine is stored in portrait or landscape, depending on the layout that
    // has the badge.
    virtual bool TryPlay(Hostside::Transform &target, Routine &portrait, Routine &landscape) = 0;
};

}
