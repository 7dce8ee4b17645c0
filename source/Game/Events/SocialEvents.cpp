/*
 * Describes the events of the inbox, gifts, friends, team guides and profile editor under their
 * text names. Two families stand side by side: SocialEventBase carries an inbox message, while
 * SocialGiftBaseEvent carries a gift's amount and currency for analytics. Sent gifts and sent
 * requests share a further base with the recipient and the request id. Events such as
 * InboxUpdateEvent add no fields, so their type alone says what has happened.
 */
#include "Game/Events/SocialEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The two families don't derive from each other, although both have a GiftId: a
// SentSocialGiftEvent is not a SocialEventSent.
DESCRIBED_TYPE(SocialEventBase, "Tarrowby.SocialEventBase")
DESCRIBED_TYPE(SocialEventReceived, "Tarrowby.SocialEventReceived")
DESCRIBED_TYPE(SocialEventSent, "Tarrowby.SocialEventSent")
DESCRIBED_TYPE(SocialGiftBaseEvent, "Tarrowby.SocialGiftBaseEvent")
DESCRIBED_TYPE(ReceivedSocialGiftEvent, "Tarrowby.ReceivedSocialGiftEvent")
DESCRIBED_TYPE(SentSocialGiftBaseEvent, "Tarrowby.SentSocialGiftBaseEvent")
DESCRIBED_TYPE(SentSocialGiftEvent, "Tarrowby.SentSocialGiftEvent")
DESCRIBED_TYPE(SentSocialGiftRequestEvent, "Tarrowby.SentSocialGiftRequestEvent")
DESCRIBED_TYPE(InboxMessagesSentEvent, "Tarrowby.InboxMessagesSentEvent")
DESCRIBED_TYPE(InboxPersistenceRecoveryEvent, "Tarrowby.InboxPersistenceRecoveryEvent")
DESCRIBED_TYPE(InboxUpdateEvent, "Tarrowby.InboxUpdateEvent")
DESCRIBED_TYPE(InviteUpdateEvent, "Tarrowby.InviteUpdateEvent")
DESCRIBED_TYPE(AcceptedDeepLinkFriendship, "Tarrowby.AcceptedDeepLinkFriendship")
DESCRIBED_TYPE(RequestPopulateFriends, "Tarrowby.RequestPopulateFriends")
DESCRIBED_TYPE(GameFriendsHandlerProcessed, "Tarrowby.GameFriendsHandlerProcessed")
DESCRIBED_TYPE(TeamsFTUEForceCompleteEvent, "Tarrowby.TeamsFTUEForceCompleteEvent")
DESCRIBED_TYPE(TeamsFTUEPopupCloseEvent, "Tarrowby.TeamsFTUEPopupCloseEvent")
DESCRIBED_TYPE(TeamsLeaguesFTUEForceCompleteEvent, "Tarrowby.TeamsLeaguesFTUEForceCompleteEvent")
DESCRIBED_TYPE(TeamsLeaguesFTUEPopupCloseEvent, "Tarrowby.TeamsLeaguesFTUEPopupCloseEvent")
DESCRIBED_TYPE(PlayerAvatarPreviewSelected, "Tarrowby.PlayerAvatarPreviewSelected")
DESCRIBED_TYPE(PlayerFbImagePreviewSelected, "Tarrowby.PlayerFbImagePreviewSelected")
DESCRIBED_TYPE(PlayerFramePreviewSelected, "Tarrowby.PlayerFramePreviewSelected")
DESCRIBED_TYPE(PlayerProfileDisplayEdited, "Tarrowby.PlayerProfileDisplayEdited")

}
