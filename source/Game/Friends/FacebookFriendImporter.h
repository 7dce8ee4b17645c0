#pragma once

#include "Game/Friends/SocialGraphClient.h"

namespace Tarrowby {

// Makes the player's friends in the social network his friends in the game.
struct FacebookFriendImporter {
    // With the new record it calls back, and then sends FacebookFriendsSyncedToSocialRecord. Nothing happens unless the
    // network has told the friends of an account that is linked to the player, nor after a failure. Gives the request,
    // if there is any.
    static Kelvane::CommonSdk::FuturePtr<SocialRecordPtr>
    SyncFacebookFriends(Delegate<void(const SocialRecordPtr &record)> callback = {});
};

}
