#pragma once

namespace Tarrowby {

// Tells whether the portal to levels with new pieces is open in the player's current world.
class INewPiecesOpenPortalBehaviorController {
public:
    virtual ~INewPiecesOpenPortalBehaviorController() = default;
    virtual bool IsNewMechanicsActiveThroughPortal() const = 0;
};

}
