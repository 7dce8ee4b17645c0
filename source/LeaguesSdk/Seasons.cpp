/*
 * Ties the members of the season types to the field names under which their data is exchanged. The
 * types nest: UserSeasons holds seasons, a season may hold a group, a group holds teams, and a
 * team holds its participants, so each Describe names just its own level. The quoted names are
 * independent of the C++ names, so a member can be renamed but its string can't.
 */
#include "LeaguesSdk/Seasons.h"

#include "Foundation/Describe.h"

namespace Kelvane::LeaguesSdk {

void TierAttributes::Describe(TypeDescription<TierAttributes> type) {
    // Here the tier goes by "position", whereas SeasonTeam and LeagueGroup use "tier" for theirs.
    type.Field<&TierAttributes::Tier>("position").Field<&TierAttributes::TierName>("name");
}

void LeagueParticipantData::Describe(TypeDescription<LeagueParticipantData> type) {
    type.Field<&LeagueParticipantData::Score>("score");
}

void SeasonTeam::Describe(TypeDescription<SeasonTeam> type) {
    type.Field<&SeasonTeam::TeamId>("teamId")
        .Field<&SeasonTeam::Tier>("tier")
        .Field<&SeasonTeam::GroupId>("groupId")
        .Field<&SeasonTeam::SeasonId>("seasonId")
        .Field<&SeasonTeam::TotalScore>("totalScore")
        .Field<&SeasonTeam::LeagueTeamParticipants>("participants");
}

void LeagueGroup::Describe(TypeDescription<LeagueGroup> type) {
    type.Field<&LeagueGroup::SeasonId>("seasonId")
        .Field<&LeagueGroup::Tier>("tier")
        .Field<&LeagueGroup::Teams>("teams");
}

void LeagueGroupConfig::Describe(TypeDescription<LeagueGroupConfig> type) {
    type.Field<&LeagueGroupConfig::Size>("groupSize")
        .Field<&LeagueGroupConfig::PromotionZoneSize>("promoteSize")
        .Field<&LeagueGroupConfig::DemotionZoneSize>("demoteSize");
}

void SeasonAttributes::Describe(TypeDescription<SeasonAttributes> type) {
    // The stored user data is named "blob" here, like the parameter of SetUserData.
    type.Field<&SeasonAttributes::SeasonId>("seasonId")
        .Field<&SeasonAttributes::LeagueConfigId>("leagueConfigId")
        .Field<&SeasonAttributes::StartDateMs>("startDateMs")
        .Field<&SeasonAttributes::EndDateMs>("endDateMs")
        .Field<&SeasonAttributes::BufferTimeMs>("bufferTimeMs")
        .Field<&SeasonAttributes::LeagueGroupConfig>("groupConfig")
        .Field<&SeasonAttributes::LeagueMaxPointsPerUpdate>("maxPointsPerUpdate")
        .Field<&SeasonAttributes::LeagueGroup>("group")
        .Field<&SeasonAttributes::Data>("blob");
}

void UserSeasons::Describe(TypeDescription<UserSeasons> type) {
    type.Field<&UserSeasons::NextSeason>("nextSeason")
        .Field<&UserSeasons::CurrentSeason>("currentSeason")
        .Field<&UserSeasons::PreviousSeasons>("previousSeasons");
}

}
