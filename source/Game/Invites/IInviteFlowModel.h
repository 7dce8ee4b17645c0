#pragma once

#include "Game/Achievements/IAchievementModel.h"

namespace Kelvane::WendalPlayerProfileSdk {
struct Player;
}

namespace Tarrowby {

class IInviteFlowModel : public virtual IAchievementModel {
public:
    virtual bool IsValid() const = 0;
    virtual bool CanShowProfilePip() const = 0;
    virtual bool CanShowInviteReceivedOnMapEntry() = 0;
    virtual bool CanShowWelcomeOnMapEntry() = 0;
    // When the player is out of lives.
    virtual bool CanShowWelcomeOnOOL() = 0;
    // Of two whom an install has made friends, neither sees the other until the new one has come far enough.
    virtual bool ShouldHideFriend(const Kelvane::WendalPlayerProfileSdk::Player &player) const = 0;
};

}
