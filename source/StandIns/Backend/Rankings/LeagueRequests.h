#pragma once

#include "StandIns/Backend/Rankings/LeagueTables.h"

namespace StandIns {

// The leagues service as clients see it: answers requests from the LeagueTables, and checks the signatures of those
// that change something.
class LeagueRequests : public Service {
public:
    explicit LeagueRequests(Frame &frame);

private:
    Answer GetTier(const Request &request);
    Answer GetSeason(const Request &request);
    Answer GetSeasons(const Request &request);
    Answer SetScore(const Request &request);
    Answer SetBlob(const Request &request);

    // Returns the caller. Refuses the request if its path names another player.
    std::string NamedCaller(const Request &request);
    // The running season, which the path must name.
    int64_t RunningSeason(const Request &request);
    // The player's team, which then takes part in the running season; or empty.
    std::string EnterTeamOf(const std::string &player);
    // The season, with the team's group if the team is in one.
    Dictionary SeasonOf(int64_t season, const std::string &player, const std::string &team);
    Value GroupOf(int64_t season, const std::string &team);

    LeagueTables &tables;
};

}
