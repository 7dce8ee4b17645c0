#pragma once

#include "Game/Accounts/ISocialHelper.h"
#include "Game/Profile/PlayerRecord.h"

#include "Engine/Services/Bootable.h"
#include "Foundation/Time.h"

#include <optional>

namespace Tarrowby {

struct EnterGameControllerState;

// The player's friends: it reads the social record, loads their profiles, and then sends FriendsListUpdated. Both are
// read again when the map is entered, at most once a minute. It is a service too, under its class and its interface.
class SocialHelper final : public Norvex::AbstractBootableObject, public ISocialHelper {
public:
    // Starts the client of the social graph, and binds it as IWendalSocialGraph.
    static void StartClient();

    void Initialize() override;

    // In the order of the record, as far as their profiles have come.
    static std::vector<PlayerPtr> GetAllFriends();
    std::vector<PlayerPtr> GetVisibleFriends() const override;
    NoFriends WhyNone() const override;
    static bool InstalledFromMyInvite(const std::string &playerId);

    void UpdateFriendsListFromRecord();

    static void Describe(TypeDescription<SocialHelper> type);

private:
    void OnSignedIn();
    void OnEnterState(EnterGameControllerState &event);
    void ReadRecord();
    void OnRecordSet();
    void OnRecordRequestOver();
    void ImportFriends();

    // By the monotonic clock.
    std::optional<TimeSpan> lastRead;
    bool areProfilesStale = false;
    // Requests that may bring friends.
    int32_t awaited = 0;
    bool importsWithNextRecord = false;
};

}
