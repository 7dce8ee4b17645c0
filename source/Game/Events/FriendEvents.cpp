#include "Game/Events/FriendEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(FacebookFriendsSyncedToSocialRecord, "Tarrowby.FacebookFriendsSyncedToSocialRecord")
DESCRIBED_TYPE(FriendsListUpdated, "Tarrowby.FriendsListUpdated")

}
