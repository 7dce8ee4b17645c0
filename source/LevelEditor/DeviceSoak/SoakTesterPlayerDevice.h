#pragma once

#include "LevelEditor/Soak/SoakTesterPlayer.h"

namespace LevelEditor {

// Plays test games without the workbench, with levels loaded as in the real game. Ignores the configOverrides and
// deviceGroupMarking of a SessionScenario, so the game never has to restart.
class SoakTesterPlayerDevice final : public SoakTesterPlayer {
public:
    static constexpr std::string_view SEARCH_STRING_ALL = "All";
    static constexpr std::string_view LEVEL_ASSET_BUNDLE_PATH = "content/levels";
    static constexpr std::string_view LEVEL_ASSET_TYPE = "t:LevelDefinition";
    static constexpr char LEVEL_RANGE_DELIMITER = '>';
    // The highest number at the end of a bundle's name, if the bundle is split into several.
    static constexpr int32_t MAX_BUNDLE_BUCKETS = 5;

    // Chooses the levels by a text: "lv5|lv8" are two levels, "lv10>lv20" eleven, "epid3" an episode, "lv12d-b" the
    // variant of that name, and whatever contains "all" is all. If all levels are being played and `clear` is false,
    // moves on to the next level. Returns false if there is no level.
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

    // If all levels are played, those still to come. Otherwise just the levels in searchStr that have a special name,
    // such as "lv12d-b".
    std::vector<std::string> levelsNotPlayed;
    std::string searchStr;
};

}
