/*
 * Ties the members of the profile types to the field names used when they are written or read.
 */
#include "WendalPlayerProfileSdk/Player.h"

#include "Foundation/Describe.h"

namespace Kelvane::WendalPlayerProfileSdk {

// The strings are the format: a member may be renamed freely, a string may not. A new member needs
// its own entry here to be part of the described data.
void Player::Describe(TypeDescription<Player> type) {
    type.Field<&Player::Id>("id")
        .Field<&Player::DisplayName>("displayName")
        .Field<&Player::NickName>("nickName")
        .Field<&Player::RealName>("realName")
        .Field<&Player::Avatar>("avatar")
        .Field<&Player::Picture>("picture")
        .Field<&Player::Level>("level")
        .Field<&Player::InstallDate>("installDate")
        .Field<&Player::NumFriends>("numFriends")
        .Field<&Player::FrameId>("frameId")
        .Field<&Player::ClubId>("clubId")
        .Field<&Player::WinStreak>("winStreak")
        .Field<&Player::Data>("data");
}

void GetPlayersRequest::Describe(TypeDescription<GetPlayersRequest> type) {
    type.Field<&GetPlayersRequest::Ids>("ids");
}

void PlayerProfilesResponse::Describe(TypeDescription<PlayerProfilesResponse> type) {
    type.Field<&PlayerProfilesResponse::Players>("players");
}

}
