#include "Game/Friends/FacebookFriendImporter.h"

#include "Game/Events/FriendEvents.h"
#include "Game/Profile/FacebookProfileHelper.h"

#include "Engine/Services/EventService.h"

namespace Tarrowby {

void FacebookFriendImporter::SyncFacebookFriends(Delegate<void(const SocialRecordPtr &record)> callback) {
    const SocialGraphClient client;
    if (!client || !FacebookProfileHelper::HasFbNameAccess() || !FacebookProfileHelper::LinkedUser())
        return;
    const auto friends = Norvex::ServiceRef<Norvex::IFacebookProfileService>()->Friends();
    if (!friends)
        return;
    client->PopulateFriends(friends->IDs())->Then([callback](const SocialRecordPtr &record) {
        callback(record);
        FacebookFriendsSyncedToSocialRecord synced;
        synced.NewRecord = record;
        Norvex::Services::Event()->Dispatch(synced);
    });
}

}
