/*
 * Gathers the profile from the user's components, the social network and the stored profile, and
 * tells whether anything that counts has changed.
 */
#include "Game/Profile/PlayerProfileBuilder.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/ISocialHelper.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Profile/FacebookProfileHelper.h"
#include "Game/Profile/PlayerProfileUtil.h"

namespace Tarrowby {

PlayerPtr PlayerProfileBuilder::BuildUpdatedPlayerProfile() {
    User &user = *Norvex::ServiceRef<User>();
    const Norvex::ServiceRef<ISocialHelper> social;
    // A copy, so the stored profile stays as it was for the comparison below. Fields that aren't
    // set here keep their stored values.
    PlayerProfile player = *PlayerProfileUtil::StoredProfile();
    if (player.Id.empty())
        player.Id = PlayerProfileUtil::LocalPlayerId();
    player.RealName = FacebookProfileHelper::LocalFirstName();
    // The user's own name is left out if he is known to be under age. It then falls back to
    // RealName, just as a missing name does.
    player.DisplayName = IAgeGateService::IsKnownToBeUnderAge() ? "" : user.Name();
    if (player.DisplayName.empty())
        player.DisplayName = player.RealName;
    player.Picture = FacebookProfileHelper::LocalPictureUrl();
    player.Avatar = user.GetComponent<UserIcon>()->SelectedAvatar();
    player.FrameId = user.GetComponent<UserIcon>()->SelectedFrame();
    player.ClubId = user.GetComponent<Teams>()->ClubId().value_or("");
    player.WinStreak = user.GetComponent<Stats>()->CurrentWinStreak();
    player.NumFriends = social ? int32_t(social->GetVisibleFriends().size()) : 0;
    player.InstallDate = user.Sessions().InstallDate();
    player.Level = user.UnlockedLevel();
    return std::make_shared<const PlayerProfile>(std::move(player));
}

bool PlayerProfileBuilder::BuildUpdatedPlayerProfile(PlayerPtr &player) {
    const auto shown = [](const PlayerProfile &of) {
        // A new field of the profile must be added here too, or a change in it alone goes
        // unnoticed.
        return std::tie(of.Id, of.DisplayName, of.RealName, of.Avatar, of.Picture, of.FrameId, of.ClubId, of.WinStreak,
                        of.NumFriends, of.InstallDate, of.Level);
    };
    // The caller gets the new profile even if the result is false.
    player = BuildUpdatedPlayerProfile();
    return shown(*player) != shown(*PlayerProfileUtil::StoredProfile());
}

}
