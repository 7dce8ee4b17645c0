#pragma once

#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <memory>
#include <vector>

namespace Kelvane::WendalPlayerProfileSdk {

// What others see of a player.
struct Player {
    std::string Id;
    std::string DisplayName;
    std::string NickName;
    std::string RealName;
    std::string Avatar;
    // The address of the player's picture at the social network.
    std::string Picture;
    int32_t Level = 1;
    // In Unix seconds.
    int64_t InstallDate = 0;
    int32_t NumFriends = 0;
    std::string FrameId;
    std::string ClubId;
    int32_t WinStreak = 0;
    Dictionary Data;

    static void Describe(TypeDescription<Player> type);
};
using PlayerPtr = std::shared_ptr<const Player>;

struct GetPlayersRequest {
    std::vector<std::string> Ids;
    static void Describe(TypeDescription<GetPlayersRequest> type);
};

struct PlayerProfilesResponse {
    // Players whom the service doesn't know are left out.
    std::vector<Player> Players;
    static void Describe(TypeDescription<PlayerProfilesResponse> type);
};

}
