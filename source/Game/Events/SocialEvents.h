#pragma once

#include "Game/Events/FlowEvent.h"

#include <memory>
#include <string>
#include <vector>

// Events about the inbox, friends, teams and the player's profile.
namespace Tarrowby {

struct Message;

// A message of the inbox has come, or has gone out.
struct SocialEventBase : FlowEvent<SocialEventBase> {
    std::shared_ptr<Tarrowby::Message> Message;
    std::string Sender;
    std::string GiftId;
};
struct SocialEventReceived : FlowEvent<SocialEventReceived, SocialEventBase>,
                             Tells<SocialEventReceived, Norvex::IAmountEvent> {
    int32_t Amount = 0;
};
struct SocialEventSent : FlowEvent<SocialEventSent, SocialEventBase> {
    std::vector<std::string> FriendIds;
    int32_t RequestId = 0;
};

// For analytics: lives were sent or asked for. There is one event for each friend.
struct SocialGiftBaseEvent : FlowEvent<SocialGiftBaseEvent>,
                             Tells<SocialGiftBaseEvent, Norvex::IAmountEvent, Norvex::ICurrencyEvent> {
    std::string GiftId;
    int32_t Amount = 0;
    std::string Currency;
};
struct ReceivedSocialGiftEvent : FlowEvent<ReceivedSocialGiftEvent, SocialGiftBaseEvent> {
    std::string Sender;
};
struct SentSocialGiftBaseEvent : FlowEvent<SentSocialGiftBaseEvent, SocialGiftBaseEvent> {
    std::string RecipientId;
    int32_t RequestId = 0;
};
struct SentSocialGiftEvent : FlowEvent<SentSocialGiftEvent, SentSocialGiftBaseEvent> {};
struct SentSocialGiftRequestEvent : FlowEvent<SentSocialGiftRequestEvent, SentSocialGiftBaseEvent> {};

struct InboxMessagesSentEvent : FlowEvent<InboxMessagesSentEvent> {};
struct InboxPersistenceRecoveryEvent : FlowEvent<InboxPersistenceRecoveryEvent> {};
struct InboxUpdateEvent : FlowEvent<InboxUpdateEvent> {};

struct InviteUpdateEvent : FlowEvent<InviteUpdateEvent> {};
struct AcceptedDeepLinkFriendship : FlowEvent<AcceptedDeepLinkFriendship> {};
// Asks to load these friends, together with their progress in these quests.
struct RequestPopulateFriends : FlowEvent<RequestPopulateFriends> {
    std::vector<std::string> FriendIds;
    std::vector<std::string> QuestsIds;
};
struct GameFriendsHandlerProcessed : FlowEvent<GameFriendsHandlerProcessed> {};

// The events of the guides to teams and to leagues.
struct TeamsFTUEForceCompleteEvent : FlowEvent<TeamsFTUEForceCompleteEvent> {};
struct TeamsFTUEPopupCloseEvent : FlowEvent<TeamsFTUEPopupCloseEvent> {
    bool ShouldScrollToTeams = false;
};
struct TeamsLeaguesFTUEForceCompleteEvent : FlowEvent<TeamsLeaguesFTUEForceCompleteEvent> {};
struct TeamsLeaguesFTUEPopupCloseEvent : FlowEvent<TeamsLeaguesFTUEPopupCloseEvent> {};

// The player has picked an avatar, picture or frame in the editor of his profile, and not saved it yet.
struct PlayerAvatarPreviewSelected : FlowEvent<PlayerAvatarPreviewSelected> {
    std::string AvatarId;
};
struct PlayerFbImagePreviewSelected : FlowEvent<PlayerFbImagePreviewSelected> {};
struct PlayerFramePreviewSelected : FlowEvent<PlayerFramePreviewSelected> {
    std::string FrameId;
};
struct PlayerProfileDisplayEdited : FlowEvent<PlayerProfileDisplayEdited> {};

}
