/*
 * Turns an invitation link into a friendship: it reads the inviter and the invitation's id from
 * the link, drops invitations that can't apply, and accepts the rest through the social graph
 * client.
 */
#include "Game/Friends/DeepLinkFriendHelper.h"

#include "Game/Events/SocialEvents.h"
#include "Game/Friends/DeepLinkInviteHelper.h"
#include "Game/Friends/InviteTracking.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Engine/Links/DeepLinkService.h"
#include "Engine/Services/EventService.h"

namespace Tarrowby {

// Reads a parameter from the link's own query, or else from that of the link inside it.
static std::string InviteParameter(std::string_view url, const std::string &key) {
    auto own = Norvex::DeepLinkService::ParseQueryString(url);
    if (!own[key].empty())
        return own[key];
    // For "link=L" without the key, L is parsed as a link of its own. If "deep_link_id" is set, it
    // is used instead of "link".
    return Norvex::DeepLinkService::ParseQueryString(own[own["deep_link_id"].empty() ? "link" : "deep_link_id"])[key];
}

void DeepLinkFriendHelper::TryAddFriendFromDeeplink(std::string_view url, std::string_view channel,
                                                    Action successCallback) {
    const std::string inviter = InviteParameter(url, std::string(DeepLinkInviteHelper::INVITER_KEY));
    const std::string inviteId = InviteParameter(url, "id");
    const SocialGraphClient client;
    if (!client || inviter.empty() || inviteId.empty() || inviter == PlayerProfileUtil::LocalPlayerId())
        return;
    const SocialRecordPtr record = client->MySocialRecord();
    if (std::ranges::count(record->Friends, inviter) > 0)
        return;
    // One received invitation with INSTALL_CHANNEL is enough to change the channel, whatever the
    // caller asked for.
    if (std::ranges::any_of(record->InvitesReceived,
                            [](const auto &invite) { return invite.second.Channel == INSTALL_CHANNEL; }))
        channel = CHANNEL;
    // Captures copies, since the answer may come after this method has returned. The callback runs
    // only once the invitation is accepted.
    client->AcceptInvite(inviter, std::string(channel), inviteId)->Then([=] {
        InviteTracking::DispatchInviteOpenedAnalytics(inviteId, inviter);
        successCallback();
        Norvex::Services::Event()->Dispatch<AcceptedDeepLinkFriendship>();
    });
}

}
