#pragma once

#include "Game/Levels/Sources/WorldLevels.h"

#include "Foundation/Asset.h"

namespace Tarrowby {

// The levels of an island. The player's progression tells which asset each level number stands for.
class IslandLevels final : public WorldLevels {
public:
    // Also loads the board of the second engine if the level is a prototype. Even if loading fails, an earlier level is
    // no longer held.
    Routine LoadLevel(int32_t unlockedLevelId) override;
    bool HasLoadedLevelDefinition() const override;
    // Returns the level that was loaded last, and ignores levelId.
    LevelDefinition *GetLevelDefinition(int32_t levelId) const override;
    DataAsset *GetPrototypeBoardState() const { return prototypeBoardState.Get(); }

    const std::map<int32_t, LevelHeaderData> &LevelHeaderDataCache() const override { return levelHeaderDataCache; }
    void LoadLevelsForHeaderData(const std::vector<int32_t> &levels, const HeaderCallback &callback) override;

    static void Describe(TypeDescription<IslandLevels> type);

private:
    void Keep(int32_t level, LevelDefinition &definition);
    void LoadHeader(int32_t level, const HeaderCallback &callback);

    // The bundle name of the level that LoadLevel was last asked for.
    std::string wantedName;
    Ref<LevelDefinition> levelDefinition;
    Ref<DataAsset> prototypeBoardState;
    std::map<int32_t, LevelHeaderData> levelHeaderDataCache;
};

}
