#pragma once

#include "CommonSdk/Executor/Future.h"
#include "LeaderboardsSdk/Leaderboard.h"

namespace Tarrowby {

// Where the player stands on a leaderboard. Ranks count from 0.
struct LeaderboardEventPlayerSnapshot {
    bool HasCurrent = false;
    int32_t Rank = 0;
    int64_t Score = 0;

    static LeaderboardEventPlayerSnapshot Empty() { return {}; }
    bool operator==(const LeaderboardEventPlayerSnapshot &) const = default;
};

// The error if the service doesn't know the event, which may be long over.
class LeaderboardEventNotFound final : public Error {
    using Error::Error;
};

// The requests that models of live events make to the leaderboards service. Each calls either "success" or "fail".
class LeaderboardsServiceWrapper final {
public:
    using LeaderboardEvent = Kelvane::LeaderboardsSdk::LeaderboardEvent;
    template <typename T>
    using Success = Delegate<void(const T &)>;
    using Fail = Delegate<void(const std::exception_ptr &error)>;
    using Done = Kelvane::CommonSdk::FuturePtr<>;

    static void Describe(TypeDescription<LeaderboardsServiceWrapper> type);

    void GetLeaderboardEvent(const std::string &leaderboardId, const std::string &leaderboardEventId,
                             Success<LeaderboardEvent> success, Fail fail);
    void GetInProgressLeaderboardEvent(const std::string &leaderboardId, Success<LeaderboardEvent> success, Fail fail);
    // Passes the player's position to "success", or an empty snapshot if he has no score.
    void GetCurrentPlayerData(const LeaderboardEvent &leaderboardEvent, const std::optional<std::string> &segment,
                              Success<LeaderboardEventPlayerSnapshot> success, Fail fail);

    // --- For testers. bearerToken is an administrator's, and the whole value of the "Authorization" header. ---

    // Adds the players in the body, such as {"scores": [{"score": 40}]}.
    Done AddFakePlayersToLeaderboardEvent(const std::string &bearerToken, const std::string &leaderboardId,
                                          const std::string &leaderboardEventId, const Dictionary &body);
    Done ModifyFakePlayerScoreInLeaderboardEvent(const std::string &bearerToken, const std::string &leaderboardId,
                                                 const std::string &leaderboardEventId, const std::string &fakePlayerId,
                                                 int32_t newScore);
    Done DeletePlayerFromLeaderboardEvent(const std::string &bearerToken, const std::string &leaderboardId,
                                          const std::string &leaderboardEventId, const std::string &playerId);
};

}
