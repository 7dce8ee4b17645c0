#pragma once

namespace gs::leaderboard {

// Rankings of players.
class LeaderboardManager {
public:
    virtual ~LeaderboardManager() = default;
};

}
