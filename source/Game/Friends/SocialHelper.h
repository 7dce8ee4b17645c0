#pragma once

#include "Game/Accounts/ISocialHelper.h"
#include "Game/Profile/PlayerRecord.h"

#include "Engine/Services/Bootable.h"
#include "Foundation/Time.h"

#include <optional>

namespace Tarrowby {

struct EnterGameControllerState;

// Fetches the player's social record and his friends' profiles, and then sends FriendsListUpdated. Does so at login,
// and again when the map is entered, at most once a minute. A service, found as SocialHelper and as ISocialHelper.
class SocialHelper final : public Norvex::AbstractBootableObject, public ISocialHelper {
public:
    // Starts the client of the social graph, and binds it as IWendalSocialGraph.
    static void StartClient();

    void Initialize() override;

    // The friends whose profiles are loaded, in the order of the player's social record.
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

    // When the friends were last read, by the monotonic clock.
    std::optional<TimeSpan> lastRead;
    bool areProfilesStale = false;
    // The number of running requests that may bring friends.
    int32_t awaited = 0;
    bool importsWithNextRecord = false;
};

}
