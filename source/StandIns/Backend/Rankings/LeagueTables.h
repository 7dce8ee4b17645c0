#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Where the teams stand in the leagues. A season is a week from Monday 00:00 UTC, and is known by its number.
//
// A team gets its group when it is first needed in a season. A new group is filled up with rivals: teams of the seed
// that no real player has joined. A team's tier follows from its result in the last season in which it had a group.
//
// The rivals gain points evenly through the season, more in higher tiers. About 75 points lift a team out of tier 0.
class LeagueTables : public Service {
public:
    static constexpr int32_t TierCount = 11;
    static constexpr int32_t GroupSize = 10;
    // How many ranks at the top of a group rise a tier, and how many at its end fall.
    static constexpr int32_t ZoneSize = 3;
    static constexpr int32_t MaxPointsPerUpdate = 10'000;

    struct Standing {
        std::string team;
        int32_t total = 0;
        // The scores of everybody who was a member in that season.
        std::map<std::string, int32_t> scores;
    };
    struct Group {
        std::string id;
        int32_t tier = 0;
        // The best first.
        std::vector<Standing> standings;
    };

    explicit LeagueTables(Frame &frame);

    int64_t CurrentSeason();
    static int64_t StartOf(int64_t season);

    // The tier of the team in the running season.
    int32_t TierOf(const std::string &team);
    // Has the team and all its members take part in the running season.
    void Enter(const std::string &team);
    // The player's total in the running season. It never falls, and rises by MaxPointsPerUpdate at most.
    void SetScore(const std::string &team, const std::string &player, int32_t score);
    std::optional<Group> GroupOf(int64_t season, const std::string &team);

    // The past seasons that the player spent in this team, the latest first. If `team` is empty, those that he spent in
    // any team.
    std::vector<int64_t> PastSeasonsOf(const std::string &player, const std::string &team, int32_t limit);
    // The team that the player joined last in that season, or empty.
    std::string TeamIn(int64_t season, const std::string &player);

    // Whether a team with this total rises (1), falls (-1) or stays (0) among all totals of its group. Equal totals
    // share a rank; a team without points falls.
    static int32_t Motion(int32_t total, std::vector<int32_t> totals);

private:
    bool HasGroup(const std::string &team);
    bool AreMadeUp(const std::vector<std::string> &players);
    void FoundGroup(const std::string &team, int32_t tier);
    std::vector<std::string> IdleMadeUpTeams(int32_t nearTier);
    void Seat(const std::string &team, int32_t tier, const std::string &group);
    void EnrolMembers(const std::string &team);
    // The points that the rival with this number in its group has by now.
    int32_t PointsOfRival(int32_t rival, int64_t season, int32_t tier);
    Standing StandingOf(const std::string &team, int64_t season);
};

}
