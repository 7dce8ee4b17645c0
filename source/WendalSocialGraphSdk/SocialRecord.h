#pragma once

#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <map>
#include <memory>
#include <vector>

// What the social graph knows of one player, and the requests that change it. Times are as the service gives them.
namespace Kelvane::WendalSocialGraphSdk {

struct InviteRecord {
    std::string InviteId;
    // The other player.
    std::string PlayerId;
    bool Accepted = false;
    std::string Channel;
    int64_t CreatedAt = 0;
    int64_t UpdatedAt = 0;

    static void Describe(TypeDescription<InviteRecord> type);
};

struct SocialRecord {
    // The keys are the ids of the other players.
    using Invites = std::map<std::string, InviteRecord>;

    std::string Id;
    std::vector<std::string> Friends;
    std::vector<std::string> Unfriended;
    std::vector<std::string> Blocked;
    Invites InvitesSent;
    Invites InvitesReceived;
    // This player's invitations that others have accepted.
    Invites InvitesAccepted;
    Dictionary Rank;
    Dictionary Data;
    int64_t CreatedAt = 0;
    int64_t UpdatedAt = 0;

    static void Describe(TypeDescription<SocialRecord> type);
};
using SocialRecordPtr = std::shared_ptr<const SocialRecord>;

struct UpdateDataRequest {
    // The version that the change is based on.
    int64_t Cas = 0;
    Dictionary Data;
    static void Describe(TypeDescription<UpdateDataRequest> type);
};

struct UpdateRankRequest {
    int64_t Cas = 0;
    std::string PlayerId;
    int64_t Rank = 0;
    static void Describe(TypeDescription<UpdateRankRequest> type);
};

struct RemoveFriendsRequest {
    std::vector<std::string> Ids;
    static void Describe(TypeDescription<RemoveFriendsRequest> type);
};

struct PopulateFriendsRequest {
    std::vector<std::string> Ids;
    static void Describe(TypeDescription<PopulateFriendsRequest> type);
};

struct InviteRequest {
    std::string Channel;
    std::string InviteId;
    static void Describe(TypeDescription<InviteRequest> type);
};

}
