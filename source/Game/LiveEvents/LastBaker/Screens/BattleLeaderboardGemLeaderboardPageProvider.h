#pragma once

#include "LeaderboardsSdk/Leaderboard.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Tarrowby {

// The parts of the ranking that were loaded last, each with an id. Ranks count from 0.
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
    // Its page ends with those who are out.
    static bool IsBottom(std::string_view pageId) { return pageId == CURRENT_BOTTOM || pageId == PAST_BOTTOM; }

    BattleLeaderboardGemLeaderboardPageProvider();

    void Clear();
    // An unknown page is ignored.
    void StorePage(std::string_view pageId, std::vector<LeaderboardEntry> entries);
    // None for an unknown one.
    const Page *TryGetPage(std::string_view pageId) const;

    // Over the entries that rank before the threshold. False where there are none.
    bool TryGetMinAndMaxScoreForPage(std::string_view pageId, int32_t maxThresholdRank, int64_t &min,
                                     int64_t &max) const;
    bool TryGetMinAndMaxRankForPage(std::string_view pageId, int32_t maxThresholdRank, int32_t &min,
                                    int32_t &max) const;
    // Who stands closest to the threshold, on that side of it or right on it. Empty where nobody does; false for an
    // unknown or empty page.
    bool TryGetPlayerIdNearZone(std::string_view pageId, int32_t thresholdRank, bool isAboveZone,
                                std::string &playerId) const;

private:
    std::map<std::string, Page, std::less<>> pages;
};

}
