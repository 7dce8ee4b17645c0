/*
 * Sends an analytics event with a snapshot of the local player's profile, built afresh at each
 * call. Both public methods go through one helper and differ only in the word that names the
 * action.
 */
#include "Game/Profile/PlayerProfileTracking.h"

#include "Game/Events/FriendEvents.h"
#include "Game/Profile/PlayerProfileBuilder.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

static void TrackProfileManagement(std::string managementType) {
    // Built once, with every field below read from it, so that one event can't mix two states of
    // the player.
    const PlayerPtr player = PlayerProfileBuilder::BuildUpdatedPlayerProfile();
    PlayerProfileManageEvent event;
    event.ManagementType = std::move(managementType);
    event.PlayerName = player->DisplayName;
    event.AvatarImage = player->Avatar;
    event.PlayerStats = {{"FrameId", player->FrameId},     {"ClubId", player->ClubId},
                         {"Level", player->Level},         {"InstallDate", player->InstallDate},
                         {"WinStreak", player->WinStreak}, {"NumFriends", player->NumFriends}};
    Norvex::Services::Event()->Dispatch(event);
}

void PlayerProfileTracking::TrackCheckProfile() { TrackProfileManagement("Check"); }
void PlayerProfileTracking::TrackUpdateProfile() { TrackProfileManagement("Update"); }

}
