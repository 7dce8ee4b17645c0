#pragma once

#include "LeaderboardsSdk/Leaderboard.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Tarrowby {

// The pages of the ranking that were loaded last, by their ids. Ranks count from 0.
class BattleLeaderboardGemLeaderboardPageProvider final {
public:
    using LeaderboardEntry = Kelvane::LeaderboardsSdk::LeaderboardEntry;
    struct Page {
        std::vector<LeaderboardEntry> Entries;
    };

    static constexpr std::string_view TOP = "top";
    static constexpr std::string_view CURRENT_BOTTOM = "current_bottom";
    static constexpr std::string_view PAST_BOTTOM = "past_bottom";
    static constexpr std::string_view CURRENT = "current";
    static constexpr std::string_view FALLBACK = "fallback";
    // Whether the page shows the ranks around the elimination threshold.
    static bool IsBottom(std::string_view pageId) { return pageId == CURRENT_BOTTOM || pageId == PAST_BOTTOM; }

    BattleLeaderboardGemLeaderboardPageProvider();

    void Clear();
    // Ignores a page with an unknown id.
    void StorePage(std::string_view pageId, std::vector<LeaderboardEntry> entries);
    // Null for an unknown page.
    const Page *TryGetPage(std::string_view pageId) const;

    // Looks only at entries that rank better than maxThresholdRank. Returns false if there are none.
    bool TryGetMinAndMaxScoreForPage(std::string_view pageId, int32_t maxThresholdRank, int64_t &min,
                                     int64_t &max) const;
    bool TryGetMinAndMaxRankForPage(std::string_view pageId, int32_t maxThresholdRank, int32_t &min,
                                    int32_t &max) const;
    // Finds the player closest to the threshold, on the given side of it or right on it. Gives an empty id if there is
    // nobody. False for an unknown or empty page.
    bool TryGetPlayerIdNearZone(std::string_view pageId, int32_t thresholdRank, bool isAboveZone,
                                std::string &playerId) const;

private:
    std::map<std::string, Page, std::less<>> pages;
};

}
