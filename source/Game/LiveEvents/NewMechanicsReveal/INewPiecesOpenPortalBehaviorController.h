#pragma once

namespace Tarrowby {

// Tells whether the levels behind the portal are played in place of the usual ones.
class INewPiecesOpenPortalBehaviorController {
public:
    virtual ~INewPiecesOpenPortalBehaviorController() = default;
    virtual bool IsNewMechanicsActiveThroughPortal() const = 0;
};

}
