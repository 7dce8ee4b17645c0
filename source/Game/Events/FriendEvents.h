#pragma once

#include "Game/Events/FlowEvent.h"

#include "Foundation/Value.h"

#include <memory>

namespace Kelvane::WendalSocialGraphSdk {
struct SocialRecord;
}

// Events about who the player's friends are, and about what they see of him.
namespace Tarrowby {

// Friends of the social network have been written into the player's record.
struct FacebookFriendsSyncedToSocialRecord : FlowEvent<FacebookFriendsSyncedToSocialRecord> {
    std::shared_ptr<const Kelvane::WendalSocialGraphSdk::SocialRecord> NewRecord;
};
// The list of friends has been made anew from the player's record.
struct FriendsListUpdated : FlowEvent<FriendsListUpdated> {};
// Asks the profile's page to show its tab with friends.
struct RequestFriendsTab : FlowEvent<RequestFriendsTab> {};

// For analytics only.
struct FriendRemovedEvent : FlowEvent<FriendRemovedEvent> {
    std::string FriendId;
    std::string FriendName;
};
// For analytics: a link has been made or followed.
struct DeeplinkEvent : FlowEvent<DeeplinkEvent> {
    std::string LinkId;
    Dictionary ProducerId = nullptr;
    std::string LinkType;
    std::string DataType;
    std::string InteractionType;
    std::string ExecutionResult;
    bool FirstDispatch = true;
    bool Complete = false;
};
// For analytics: the player has looked at his profile, or has changed it.
struct PlayerProfileManageEvent : FlowEvent<PlayerProfileManageEvent> {
    std::string ManagementType;
    std::string PlayerName;
    std::string AvatarImage;
    Dictionary PlayerStats = nullptr;
};

}
