/*
 * Ties the fields of the social record and of its change requests to the keys they have outside
 * the program. The member pointers are checked by the compiler but the key strings are not, so a
 * misspelt key shows up only at run time.
 */
#include "WendalSocialGraphSdk/SocialRecord.h"

#include "Foundation/Describe.h"

namespace Kelvane::WendalSocialGraphSdk {

void InviteRecord::Describe(TypeDescription<InviteRecord> type) {
    type.Field<&InviteRecord::InviteId>("inviteId")
        .Field<&InviteRecord::PlayerId>("playerId")
        .Field<&InviteRecord::Accepted>("accepted")
        .Field<&InviteRecord::Channel>("channel")
        .Field<&InviteRecord::CreatedAt>("createdAt")
        .Field<&InviteRecord::UpdatedAt>("updatedAt");
}

// This type is both the body of the service's answers and what the local file holds, so a changed
// key concerns records stored earlier as well.
void SocialRecord::Describe(TypeDescription<SocialRecord> type) {
    type.Field<&SocialRecord::Id>("id")
        .Field<&SocialRecord::Friends>("friends")
        .Field<&SocialRecord::Unfriended>("unfriended")
        .Field<&SocialRecord::Blocked>("blocked")
        .Field<&SocialRecord::InvitesSent>("invitesSent")
        .Field<&SocialRecord::InvitesReceived>("invitesReceived")
        .Field<&SocialRecord::InvitesAccepted>("invitesAccepted")
        .Field<&SocialRecord::Rank>("rank")
        .Field<&SocialRecord::Data>("data")
        .Field<&SocialRecord::CreatedAt>("createdAt")
        .Field<&SocialRecord::UpdatedAt>("updatedAt");
}

void UpdateDataRequest::Describe(TypeDescription<UpdateDataRequest> type) {
    type.Field<&UpdateDataRequest::Cas>("cas").Field<&UpdateDataRequest::Data>("data");
}

// Names the other player in the body, because the path of this request is just "rank".
void UpdateRankRequest::Describe(TypeDescription<UpdateRankRequest> type) {
    type.Field<&UpdateRankRequest::Cas>("cas")
        .Field<&UpdateRankRequest::PlayerId>("playerId")
        .Field<&UpdateRankRequest::Rank>("rank");
}

void RemoveFriendsRequest::Describe(TypeDescription<RemoveFriendsRequest> type) {
    type.Field<&RemoveFriendsRequest::Ids>("ids");
}

// Has the same shape as RemoveFriendsRequest but another kind of id: these come from the social
// network, those are player ids.
void PopulateFriendsRequest::Describe(TypeDescription<PopulateFriendsRequest> type) {
    type.Field<&PopulateFriendsRequest::Ids>("ids");
}

// Carries no player id, since the path {"invite", playerId} already has it.
void InviteRequest::Describe(TypeDescription<InviteRequest> type) {
    type.Field<&InviteRequest::Channel>("channel").Field<&InviteRequest::InviteId>("inviteId");
}

}
