/*
 * Decides from the player's own social record whether a friend is to be hidden, and has the
 * friends list updated when an account is linked or unlinked. Both paths first ask the same
 * setting, so without a configuration nothing is hidden and link changes cause no update.
 */
#include "Game/Friends/FriendAttributionChecker.h"

#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Friends/SocialGraphClient.h"
#include "Game/Friends/SocialHelper.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

static bool HidesUnattributedFriends() {
    const auto config = Norvex::Services::Config()->Get<WendalSmallFeatureConfig>();
    return config && config->hideUnattributedFriends;
}

FriendAttributionChecker::FriendAttributionChecker() {
    Norvex::EventService &events = *Norvex::Services::Event();
    events.AddEventHandler<AuthLinkResultEvent>(this, &FriendAttributionChecker::OnLinksChanged);
    events.AddEventHandler<AuthUnlinkResultEvent>(this, &FriendAttributionChecker::OnLinksChanged);
}

bool FriendAttributionChecker::ShouldHideFriend(const std::string &playerId) const {
    // Once the player has linked the account, nobody is hidden and the record isn't read.
    if (!HidesUnattributedFriends() || PlayerInfoHelper::HasConnectedWith(Kelvane::AuthSdk::AccountType::Facebook))
        return false;
    const SocialRecordPtr record = OwnSocialRecord();
    const auto received = record->InvitesReceived.find(playerId);
    // An invitation from this friend counts only once it is accepted; one that is merely received
    // leaves him hidden.
    const bool hasInvitedMe = received != record->InvitesReceived.end() && received->second.Accepted;
    // One direction is enough: a friend with no accepted invitation from him still shows if
    // InvitesAccepted has his id.
    return !hasInvitedMe && !record->InvitesAccepted.contains(playerId);
}

void FriendAttributionChecker::OnLinksChanged() {
    if (const Norvex::ServiceRef<SocialHelper> social; social && HidesUnattributedFriends())
        social->UpdateFriendsListFromRecord();
}

void FriendAttributionChecker::Describe(TypeDescription<FriendAttributionChecker> type) { type.Constructor<>(); }
DESCRIBED_TYPE(FriendAttributionChecker, "Tarrowby.FriendAttributionChecker")

}
