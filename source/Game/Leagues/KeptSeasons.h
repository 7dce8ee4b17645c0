#pragma once

#include "LeaguesSdk/Seasons.h"

namespace Tarrowby {

// The seasons of one player in one team, as the leagues service last told of them. The device keeps them, so that the
// tier's perks hold and points count while there is no connection.
struct KeptSeasons {
    std::string playerId;
    std::string teamId;
    Kelvane::LeaguesSdk::UserSeasons seasons;

    // Empty if there are no kept seasons, or damaged ones.
    static KeptSeasons Load();
    void Save() const;

    // Null for an unknown season.
    Kelvane::LeaguesSdk::SeasonAttributes *Find(std::string_view seasonId);
    // The player's team in the season's group. Null if the season, the group or the team is missing.
    const Kelvane::LeaguesSdk::SeasonTeam *TeamIn(const Kelvane::LeaguesSdk::SeasonAttributes *season) const;
    int32_t OwnScoreIn(const Kelvane::LeaguesSdk::SeasonAttributes *season) const;
    // Raises the player's share to this score, and the team's total with it.
    void RaiseOwnScore(std::string_view seasonId, int32_t score);

    static void Describe(TypeDescription<KeptSeasons> type);
};

}
