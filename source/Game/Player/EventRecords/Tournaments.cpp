/*
 * Keeps the time of each league's intro under a key of its own, and works out the player's league
 * from his promotions and demotions.
 */
#include "Game/Player/EventRecords/Tournaments.h"

namespace Tarrowby {

static std::string IntroKey(int32_t leagueRank, bool lastEvent) {
    // Rank 3 gives "introSeenAt3", or "finalIntroSeenAt3" for the last event.
    return (lastEvent ? "finalIntroSeenAt" : "introSeenAt") + std::to_string(leagueRank);
}

int64_t TournamentData::GetIntroSeenAt(int32_t leagueRank, bool lastEvent) const {
    return ReadStored<int64_t>(dict, IntroKey(leagueRank, lastEvent), 0, IfMissing::WriteBack);
}

void TournamentData::SetIntroSeenAt(int32_t leagueRank, int64_t value, bool lastEvent) const {
    WriteStored<int64_t>(dict, IntroKey(leagueRank, lastEvent), value);
}

int32_t TournamentData::LeagueRank(int32_t promoteCountDelta, int32_t demoteCountDelta) const {
    // With 4 promotions, 1 demotion and deltas of 1 and 0, this is (4 - 1) - (1 - 0) = 2.
    const int32_t rank = (PromotionCount() - promoteCountDelta) - (DemotionCount() - demoteCountDelta);
    return std::clamp(rank, Tournaments::MIN_LEAGUE, Tournaments::MAX_LEAGUE);
}

std::vector<std::string> Tournaments::Keys() const {
    std::vector<std::string> ids;
    for (const auto &[id, record] : dict)
        ids.emplace_back(id);
    return ids;
}

}
