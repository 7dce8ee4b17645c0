/*
 * Turns the steps of an invitation into DeeplinkEvents and dispatches them. The public methods
 * differ only in the step's name and in where the two ids come from; the shared function fills in
 * the rest.
 */
#include "Game/Friends/InviteTracking.h"

#include "Game/Events/FriendEvents.h"

#include "Engine/Services/EventService.h"

namespace Tarrowby {

static void TrackInviteStep(std::string_view step, const std::string &inviteId, const std::string &inviterId) {
    DeeplinkEvent event;
    event.LinkId = inviteId;
    event.ProducerId = {{"playerId", inviterId}};
    event.LinkType = "Invite";
    event.DataType = "Friend";
    event.InteractionType = step;
    event.ExecutionResult = "Success";
    // Derived from the step's name: "Create" and "Open" give false, "Complete" gives true.
    // Changing that word in one place only would break the flag.
    event.Complete = step == "Complete";
    Norvex::Services::Event()->Dispatch(event);
}

void InviteTracking::DispatchInviteCreatedAnalytics(const std::string &inviteId, const std::string &inviterId) {
    TrackInviteStep("Create", inviteId, inviterId);
}

void InviteTracking::DispatchInviteOpenedAnalytics(const std::string &inviteId, const std::string &inviterId) {
    TrackInviteStep("Open", inviteId, inviterId);
}

void InviteTracking::DispatchInviteCompletedAnalytics(const InviteRecord &received) {
    // The record's PlayerId is passed as the inviter.
    TrackInviteStep("Complete", received.InviteId, received.PlayerId);
}

}
