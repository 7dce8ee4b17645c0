#pragma once

#include "Game/Friends/SocialGraphClient.h"

namespace Tarrowby {

// Tells analytics how an invitation fares.
struct InviteTracking {
    static void DispatchInviteCreatedAnalytics(const std::string &inviteId, const std::string &inviterId);
    static void DispatchInviteOpenedAnalytics(const std::string &inviteId, const std::string &inviterId);
    // Called when the player reaches the level at which his inviter is rewarded.
    static void DispatchInviteCompletedAnalytics(const InviteRecord &received);
};

}
