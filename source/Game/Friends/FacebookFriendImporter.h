#pragma once

#include "Game/Friends/SocialGraphClient.h"

namespace Tarrowby {

// Makes the player's friends in the social network his friends in the game.
struct FacebookFriendImporter {
    // Calls back with the new record, then sends FacebookFriendsSyncedToSocialRecord; does neither after a failure.
    // Returns the request, or null if no account is linked or the network has not told its friends.
    static Kelvane::CommonSdk::FuturePtr<SocialRecordPtr>
    SyncFacebookFriends(Delegate<void(const SocialRecordPtr &record)> callback = {});
};

}
