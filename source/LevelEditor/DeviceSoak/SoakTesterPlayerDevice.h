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
    // So many parts has a bundle that is delivered in several.
    static constexpr int32_t MAX_BUNDLE_BUCKETS = 5;

    // "lv5|lv8" are two levels, "lv10>lv20" eleven, "epid3" an episode, "lv12d-b" the variant of that name, and
    // whatever contains "all" is all. Without clearing, a session of all levels goes on by one. False where there is
    // none.
    bool SetLevelsToPlay(const std::string &newSearchStr, bool clear);
    bool PlayingAllLevels() const { return LastLevelWhenPlayingAll > 0; }
    // How many there are; 0 where only some are played.
    int32_t LastLevelWhenPlayingAll = 0;

    // The first run of digits; 0 without one, or where it is too long.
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
    // The same seed gives the same order.
    template <typename T>
    void ShuffleLevels(std::vector<T> &list) const;

    // Names that are still to come while all are played, and else those that the search gives as they are.
    std::vector<std::string> levelsNotPlayed;
    std::string searchStr;
};

}
