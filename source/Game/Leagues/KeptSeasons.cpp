/*
 * Keeps the player's league seasons in a JSON file and looks up the player's team and score in
 * them. Find yields a season, TeamIn the team within it, and the score methods build on both; a
 * null from one step is accepted by the next. Changes stay in memory until Save is called.
 */
#include "Game/Leagues/KeptSeasons.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Files.h"
#include "Hostside/Device/Folders.h"

#include <algorithm>

namespace Tarrowby {

using Kelvane::LeaguesSdk::SeasonAttributes;
using Kelvane::LeaguesSdk::SeasonTeam;

static std::filesystem::path SeasonsFile() { return Folders::PersistentData() / "leagues" / "seasons.json"; }

KeptSeasons KeptSeasons::Load() {
    try {
        // A missing file is normal and gives an empty record without a warning. One that cannot be
        // read or parsed gives the same, but is logged.
        if (exists(SeasonsFile()))
            return Kelvane::CommonSdk::FromJson<KeptSeasons>(ReadFile(SeasonsFile()));
    } catch (const std::exception &) {
        Norvex::CaughtExceptionLogger::Warning<KeptSeasons>();
    }
    return {};
}

void KeptSeasons::Save() const {
    try {
        WriteFile(SeasonsFile(), Kelvane::CommonSdk::ToJson(*this));
    } catch (const FileError &) {
        // Only file errors are held back here; any other exception reaches the caller.
        Norvex::CaughtExceptionLogger::Warning<KeptSeasons>();
    }
}

// The pointer leads into this object's own data, so it must not be kept after the seasons are
// replaced.
SeasonAttributes *KeptSeasons::Find(std::string_view seasonId) {
    if (seasons.CurrentSeason && seasons.CurrentSeason->SeasonId == seasonId)
        return &*seasons.CurrentSeason;
    const auto found = std::ranges::find(seasons.PreviousSeasons, seasonId, &SeasonAttributes::SeasonId);
    return found == seasons.PreviousSeasons.end() ? nullptr : &*found;
}

const SeasonTeam *KeptSeasons::TeamIn(const SeasonAttributes *season) const {
    if (!season || !season->LeagueGroup)
        return nullptr;
    const auto found = std::ranges::find(season->LeagueGroup->Teams, teamId, &SeasonTeam::TeamId);
    return found == season->LeagueGroup->Teams.end() ? nullptr : &*found;
}

int32_t KeptSeasons::OwnScoreIn(const SeasonAttributes *season) const {
    const SeasonTeam *team = TeamIn(season);
    // Checks first, as at() throws for an unknown player. Someone who takes no part scores 0.
    return team && team->LeagueTeamParticipants.contains(playerId) ? team->LeagueTeamParticipants.at(playerId).Score
                                                                   : 0;
}

void KeptSeasons::RaiseOwnScore(std::string_view seasonId, int32_t score) {
    // Casting const away is allowed, as the team lies in this object, which is not const here.
    SeasonTeam *team = const_cast<SeasonTeam *>(TeamIn(Find(seasonId)));
    if (!team)
        return;
    // Adds an entry for the player if the team has none.
    int32_t &share = team->LeagueTeamParticipants[playerId].Score;
    // Raises the total by the difference only: with a share of 30 in a total of 100, a score of 50
    // gives 120. A lower or equal score changes neither.
    if (score > share)
        team->TotalScore += score - std::exchange(share, score);
}

void KeptSeasons::Describe(TypeDescription<KeptSeasons> type) {
    type.Field<&KeptSeasons::playerId>("playerId")
        .Field<&KeptSeasons::teamId>("teamId")
        .Field<&KeptSeasons::seasons>("seasons");
}
DESCRIBED_TYPE(KeptSeasons, "Tarrowby.KeptSeasons")

}
