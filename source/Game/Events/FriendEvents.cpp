/*
 * Names the events about friends, links and the player's profile. Some drive the friends' list and
 * its tab, while others only feed analytics.
 */
#include "Game/Events/FriendEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(FacebookFriendsSyncedToSocialRecord, "Tarrowby.FacebookFriendsSyncedToSocialRecord")
DESCRIBED_TYPE(FriendsListUpdated, "Tarrowby.FriendsListUpdated")
DESCRIBED_TYPE(RequestFriendsTab, "Tarrowby.RequestFriendsTab")
DESCRIBED_TYPE(FriendRemovedEvent, "Tarrowby.FriendRemovedEvent")
DESCRIBED_TYPE(DeeplinkEvent, "Tarrowby.DeeplinkEvent")
DESCRIBED_TYPE(PlayerProfileManageEvent, "Tarrowby.PlayerProfileManageEvent")

}
