#pragma once

#include "LeaderboardsSdk/Leaderboard.h"

namespace Tarrowby {

// The model of an event that runs on the leaderboards service.
class ILeaderboardsServiceEvent {
public:
    virtual ~ILeaderboardsServiceEvent() = default;

    // The id of the model, not of the leaderboard event.
    virtual std::optional<std::string> Id() const = 0;
    virtual const Kelvane::LeaderboardsSdk::LeaderboardEvent &LeaderboardEvent() const = 0;
};

}
