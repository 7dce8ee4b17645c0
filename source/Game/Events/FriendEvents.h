#pragma once

#include "Game/Events/FlowEvent.h"

#include <memory>

// Who the player's friends are.
namespace Tarrowby {

class SocialRecord;

// Those of the social network have been written into the player's record.
struct FacebookFriendsSyncedToSocialRecord : FlowEvent<FacebookFriendsSyncedToSocialRecord> {
    std::shared_ptr<SocialRecord> NewRecord;
};
// The list has been made anew from that record.
struct FriendsListUpdated : FlowEvent<FriendsListUpdated> {};

}
