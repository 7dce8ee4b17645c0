#pragma once

#include "Game/EventKit/Components/GemModelHolder.h"

#include "Engine/Services/Configuration/ConfigRoot.h"

#include <set>

namespace Tarrowby {

// The levels of one tier: { "stageKey": "easy", "levels": ["levels/012", "levels/014"] }. A level that is listed twice
// comes twice as often.
struct LevelPoolEntry final : Norvex::IFromObject {
    std::string Key;
    std::vector<std::string> Levels;

    void FromObject(const Value &value) override;
};

// Picks an event's levels at random. None comes again before all levels of its tier have been played. Level names can't
// contain commas, which separate them in the event's state.
class RandomLevelPoolComponent final : public DataAsset, public GemModelHolder {
public:
    static constexpr std::string_view LEVEL_HISTORY_KEY = "randomLevelPool_history";

    // Only the first call counts.
    void Initialize(const std::vector<LevelPoolEntry> &entries);
    // Empty if the tier has no levels. The level only counts as played after MarkLevelAsPlayed.
    std::string GetRandomLevelFromTier(std::string_view tierKey);
    void MarkLevelAsPlayed(const std::string &levelName);
    void ResetHistory();

    std::vector<std::string> GetTierKeys() const;
    std::vector<std::string> GetLevelsInTier(std::string_view tierKey) const;
    int32_t GetUnplayedCountInTier(std::string_view tierKey) const;
    bool HasLevelBeenPlayed(const std::string &levelName) const { return playedLevels.contains(levelName); }
    int32_t GetTotalLevelCount() const;
    int32_t GetPlayedLevelCount() const { return int32_t(playedLevels.size()); }

    static void Describe(TypeDescription<RandomLevelPoolComponent> type);

private:
    const LevelPoolEntry *FindTier(std::string_view tierKey) const;
    std::vector<std::string> UnplayedLevels(const LevelPoolEntry &tier) const;
    void LoadHistory();
    void SaveHistory();

    std::vector<LevelPoolEntry> levelPool;
    // The played levels of all tiers.
    std::set<std::string> playedLevels;
    bool isInitialized = false;
};

}
