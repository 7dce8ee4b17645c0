#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class INewMechanicsRevealQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool IsPortalOpen() const = 0;
    // The player has seen it open.
    virtual bool IsPortalVisuallyOpen() const = 0;
    virtual bool PortalWasOpenOnBeginningOfTheLastLevelPlayed() const = 0;
    virtual std::string OpenPortalBehaviorKey() const = 0;
    virtual bool CanAutoPopProgressPopup() const = 0;
};

}
