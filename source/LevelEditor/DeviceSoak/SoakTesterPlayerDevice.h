#pragma once

#include "LevelEditor/Soak/SoakTesterPlayer.h"

namespace LevelEditor {

// Runs a session in the game itself. The levels come from a search, and are those that the game would load; there is
// one scenario, and the game doesn't restart for it.
class SoakTesterPlayerDevice final : public SoakTesterPlayer {
public:
    static constexpr std::string_view SEARCH_STRING_ALL = "All";
    static constexpr std::string_view LEVEL_ASSET_BUNDLE_PATH = "content/levels";
    static constexpr std::string_view LEVEL_ASSET_TYPE = "t:LevelDefinition";
    static constexpr char LEVEL_RANGE_DELIMITER = '>';
    // The most parts in which a bundle is delivered.
    static constexpr int32_t MAX_BUNDLE_BUCKETS = 5;

    // Chooses the levels by a text: "lv5|lv8" are two levels, "lv10>lv20" eleven, "epid3" an episode, "lv12d-b" the
    // variant of that name, and whatever contains "all" is all. Without clear, a session of all levels moves on to the
    // next one. Returns false if there is no level.
    bool SetLevelsToPlay(const std::string &newSearchStr, bool clear);
    bool PlayingAllLevels() const { return LastLevelWhenPlayingAll > 0; }
    // The number of levels if all are played, otherwise 0.
    int32_t LastLevelWhenPlayingAll = 0;

    // Returns the first number in the text; 0 if there is none, or if it is too long.
    static int32_t GetNumberFromString(std::string_view text);

    bool IsEditorSoak() const override { return false; }
    void LoadLevel(SoakTesterLevelLoadInfo &levelLoadInfo, const std::function<void(bool)> &onLevelLoaded) override;
    void SetNextScenario(bool initialUse, const SoakSession::ScenarioCallback &onScenarioSet) override;
    int32_t GetNextLevelIndex(bool &cycleEnded) override;

    static void Describe(TypeDescription<SoakTesterPlayerDevice> type);

private:
    void AddTerm(const std::string &term, std::vector<int32_t> &levels);
    void GatherAllLevelBundleNames();
    std::vector<std::string> AvailableLevels() const;
    void TryAddNextLevelWhilePlayingAll(std::vector<SoakTesterLevelLoadInfo> &levels);
    // Shuffles the list. The same seed gives the same order.
    template <typename T>
    void ShuffleLevels(std::vector<T> &list) const;

    // While all levels are played, these are the levels still to come. Otherwise they are the levels that the search
    // names in full.
    std::vector<std::string> levelsNotPlayed;
    std::string searchStr;
};

}
