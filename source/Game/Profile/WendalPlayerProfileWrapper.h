#pragma once

#include "Game/Profile/PlayerRecord.h"
#include "Game/UI/Templates/SimpleFuture.h"

#include <map>
#include <set>

namespace Tarrowby {

// Keeps the profiles of all players who were shown. Profiles that are asked for in the same frame are fetched together.
class WendalPlayerProfileWrapper final : public Target {
public:
    using ProfileFuture = std::shared_ptr<SimpleFuture<PlayerPtr>>;

    WendalPlayerProfileWrapper();
    static void Describe(TypeDescription<WendalPlayerProfileWrapper> type);

    // Null for an empty id. If there is no profile, the future gets a temporary one that has only the id.
    ProfileFuture TryGetPlayer(const std::string &playerId, bool forceUpdate = false);
    // Null until the real profile has come. Fetches nothing.
    PlayerPtr TryGetPlayerInstant(const std::string &playerId) const;
    // Fetches the profiles of these players. Calls back when none of them is being fetched any more, which may be at
    // once.
    void LoadPlayers(const std::vector<std::string> &playerIds, bool forceUpdate, Action onDone);
    void Remember(const PlayerPtr &player);

private:
    struct Entry {
        ProfileFuture future = std::make_shared<SimpleFuture<PlayerPtr>>();
        bool isLoaded = false;
        bool isBeingFetched = false;
    };
    struct Waiter {
        std::vector<std::string> playerIds;
        Action onDone;
    };

    void Queue(const std::string &playerId);
    void FetchQueued();
    void OnFetched(const std::vector<std::string> &asked, const std::vector<PlayerProfile> &players);
    void CallWaiters();
    void RetryFailed();

    std::map<std::string, Entry> entries;
    std::vector<std::string> queued;
    // The players whose request has failed. They are asked for again when the network is back.
    std::set<std::string> failed;
    std::vector<Waiter> waiters;
};

}
