#pragma once

#include "Game/Achievements/IAchievementModel.h"

#include "Engine/Rewards/RewardModel.h"

namespace Kelvane::WendalPlayerProfileSdk {
struct Player;
}

namespace Tarrowby {

// The rewards for friends whom the player has brought to the game.
class IInviteFlowModel : public virtual IAchievementModel {
public:
    virtual bool CanShowProfilePip() const = 0;
    virtual bool CanShowInviteReceivedOnMapEntry() = 0;
    virtual bool CanShowWelcomeOnMapEntry() = 0;
    // Whether the welcome popup may be shown to a player who is out of lives.
    virtual bool CanShowWelcomeOnOOL() = 0;
    // True for a friendship that began with an invitation to install the game, until the newcomer has reached the
    // required level.
    virtual bool ShouldHideFriend(const Kelvane::WendalPlayerProfileSdk::Player &player) const = 0;

    // The tier that is being filled, and how many friends count towards it.
    virtual int32_t CurrentTier() const = 0;
    virtual int32_t FulfilledInvites() const = 0;
    // How many of the FulfilledInvites() the player has already seen.
    virtual int32_t PipLastSeenFulfilledInvites() const = 0;
    virtual void MarkProgressBarSeen() = 0;
    // -1 for an unknown tier.
    virtual int32_t GetTierInvitesReq(int32_t tier) const = 0;
    virtual Norvex::RewardModels GetTierRewards(int32_t tier) const = 0;

    bool HasTierToFill() const {
        return GetTierInvitesReq(CurrentTier()) > 0 && !GetTierRewards(CurrentTier()).empty();
    }
};

}
