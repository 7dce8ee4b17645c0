#pragma once

#include "Game/Achievements/IAchievementModel.h"

namespace Tarrowby {

class IInviteFlowModel : public virtual IAchievementModel {
public:
    virtual bool IsValid() const = 0;
    virtual bool CanShowProfilePip() const = 0;
    virtual bool CanShowInviteReceivedOnMapEntry() = 0;
    virtual bool CanShowWelcomeOnMapEntry() = 0;
    // When the player is out of lives.
    virtual bool CanShowWelcomeOnOOL() = 0;
};

}
