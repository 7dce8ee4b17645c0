/*
 * Sends the ids of the player's friends in the social network to the social graph client and
 * announces the record that comes back. Nothing is requested unless there is a client, access to
 * the name, a linked user and a list of friends.
 */
#include "Game/Friends/FacebookFriendImporter.h"

#include "Game/Events/FriendEvents.h"
#include "Game/Profile/FacebookProfileHelper.h"

#include "Engine/Services/EventService.h"

namespace Tarrowby {

Kelvane::CommonSdk::FuturePtr<SocialRecordPtr>
FacebookFriendImporter::SyncFacebookFriends(Delegate<void(const SocialRecordPtr &record)> callback) {
    const SocialGraphClient client;
    if (!client || !FacebookProfileHelper::HasFbNameAccess() || !FacebookProfileHelper::LinkedUser())
        return nullptr;
    const auto friends = Norvex::ServiceRef<Norvex::IFacebookProfileService>()->Friends();
    if (!friends)
        return nullptr;
    const auto request = client->PopulateFriends(friends->IDs());
    // The caller's callback runs before the event goes out, so it sees the record ahead of the
    // event's listeners.
    request->Then([callback](const SocialRecordPtr &record) {
        callback(record);
        FacebookFriendsSyncedToSocialRecord synced;
        synced.NewRecord = record;
        Norvex::Services::Event()->Dispatch(synced);
    });
    return request;
}

}
