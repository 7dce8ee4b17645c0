#pragma once

#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <map>
#include <optional>
#include <vector>

// Teams compete in seasons. In each season, a team is in one group of a tier, and the points of its members are added
// up.
namespace Kelvane::LeaguesSdk {

struct TierAttributes {
    // The lowest is 0.
    int32_t Tier = 0;
    std::string TierName;

    static void Describe(TypeDescription<TierAttributes> type);
};

struct LeagueParticipantData {
    int32_t Score = 0;

    static void Describe(TypeDescription<LeagueParticipantData> type);
};

struct SeasonTeam {
    std::string TeamId;
    int32_t Tier = 0;
    std::string GroupId;
    std::string SeasonId;
    int32_t TotalScore = 0;
    // The keys are the ids of the players.
    std::map<std::string, LeagueParticipantData> LeagueTeamParticipants;

    static void Describe(TypeDescription<SeasonTeam> type);
};

struct LeagueGroup {
    std::string SeasonId;
    int32_t Tier = 0;
    std::vector<SeasonTeam> Teams;

    static void Describe(TypeDescription<LeagueGroup> type);
};

// The size of a group and of its zones, in teams.
struct LeagueGroupConfig {
    int32_t Size = 0;
    int32_t PromotionZoneSize = 0;
    int32_t DemotionZoneSize = 0;

    static void Describe(TypeDescription<LeagueGroupConfig> type);
};

struct SeasonAttributes {
    std::string SeasonId;
    std::string LeagueConfigId;
    // Since the Unix epoch.
    int64_t StartDateMs = 0;
    int64_t EndDateMs = 0;
    int32_t BufferTimeMs = 0;
    std::optional<LeaguesSdk::LeagueGroupConfig> LeagueGroupConfig;
    int64_t LeagueMaxPointsPerUpdate = 0;
    // The group of the player's team.
    std::optional<LeaguesSdk::LeagueGroup> LeagueGroup;
    // What the player has stored in the season; may be null.
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<SeasonAttributes> type);
};

struct UserSeasons {
    std::optional<SeasonAttributes> NextSeason;
    std::optional<SeasonAttributes> CurrentSeason;
    std::vector<SeasonAttributes> PreviousSeasons;

    static void Describe(TypeDescription<UserSeasons> type);
};

}
