/*
 * Turns the scores and ranks that a subclass supplies into the figures for analytics.
 * GetNonPlayerData pairs the score and rank of each rival by index, and the distances and the
 * detail list are built from these pairs. A score below 0 or a rank below 1 is reported as no
 * value. Nothing is stored here between calls, so each figure is worked out from the model again.
 */
#include "Game/EventKit/Rivals/LeaderboardQuestTracking.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

std::vector<LeaderboardQuestTracking::Rival> LeaderboardQuestTracking::GetNonPlayerData(IEventModel &model) const {
    const Entities entities = NonPlayerLeaderboardEntities(model);
    const std::vector<int32_t> ranks = NonPlayerLeaderboardRanks(model);
    // A mismatch is only logged. The loop below stops at the shorter list, so 4 entities with 3
    // ranks give 3 rivals.
    if (entities.size() != ranks.size())
        Services::GetLogger<LeaderboardQuestTracking>().Error(
            "Non-player count and non-player rank count are different. Counts are expected to be the same");
    std::vector<Rival> rivals;
    for (size_t i = 0; i < std::min(entities.size(), ranks.size()); ++i)
        rivals.push_back({entities[i]->ScoreRoundedDown(), ranks[i]});
    return rivals;
}

std::optional<int32_t> LeaderboardQuestTracking::GetLeaderboardScore(IEventModel &model) const {
    const int32_t score = LeaderboardPlayerScore(model);
    return score >= 0 ? std::optional(score) : std::nullopt;
}
std::optional<int32_t> LeaderboardQuestTracking::GetLeaderboardPosition(IEventModel &model) const {
    const int32_t rank = LeaderboardPlayerRank(model);
    return rank >= 1 ? std::optional(rank) : std::nullopt;
}

std::optional<int32_t> LeaderboardQuestTracking::GetDistanceFromTop(IEventModel &model) const {
    const std::optional<int32_t> position = GetLeaderboardPosition(model);
    if (!position || *position == 1)
        return position ? std::optional(0) : std::nullopt;
    const std::vector<Rival> rivals = GetNonPlayerData(model);
    // If several rivals share rank 1, the first one listed is taken. Without a rival at rank 1
    // there is no distance.
    const auto first = std::ranges::find(rivals, 1, &Rival::rank);
    return first == rivals.end() ? std::nullopt : std::optional(first->score - LeaderboardPlayerScore(model));
}

std::optional<int32_t> LeaderboardQuestTracking::GetDistanceFromNext(IEventModel &model) const {
    const std::optional<int32_t> position = GetLeaderboardPosition(model);
    if (!position || *position == 1)
        return position ? std::optional(0) : std::nullopt;
    std::vector<Rival> better = GetNonPlayerData(model);
    // Keeps only rivals strictly ahead, so one who shares the player's place is dropped. For a
    // player at 4 and rivals at 1, 2, 4 and 5, ranks 1 and 2 remain and the highest, 2, is the
    // next to catch.
    std::erase_if(better, [&](const Rival &rival) { return rival.rank >= *position; });
    const auto next = std::ranges::max_element(better, {}, &Rival::rank);
    return next == better.end() ? std::nullopt : std::optional(next->score - LeaderboardPlayerScore(model));
}

std::vector<LeaderboardQuestTracking::Details>
LeaderboardQuestTracking::GetLeaderboardDetail(IEventModel &model) const {
    std::vector<std::pair<int32_t, Details>> entries;
    const auto add = [&](const Rival &one, const std::string &name) {
        entries.emplace_back(one.rank,
                             Details{{"score", ToText(one.score)}, {"position", ToText(one.rank)}, {"player", name}});
    };
    // The player must be added before the rivals: the names below count on one extra entry. With 1
    // entry present the index is 0, which by default gives "bot1".
    add({LeaderboardPlayerScore(model), LeaderboardPlayerRank(model)}, "player");
    for (const Rival &rival : GetNonPlayerData(model))
        add(rival, LeaderboardEntityName(int32_t(entries.size()) - 1));
    // Being stable, the sort leaves the player before rivals of the same rank.
    std::ranges::stable_sort(entries, {}, &std::pair<int32_t, Details>::first);
    std::vector<Details> details;
    for (auto &[rank, entry] : entries)
        details.push_back(std::move(entry));
    return details;
}

void LeaderboardQuestTracking::Describe(TypeDescription<LeaderboardQuestTracking> type) {
    type.Base<BaseQuestTracking>().Abstract();
}
DESCRIBED_TYPE(LeaderboardQuestTracking, "Tarrowby.LeaderboardQuestTracking")

}
