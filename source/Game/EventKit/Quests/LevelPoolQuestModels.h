#pragma once

#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"

namespace Tarrowby {

// The base of quests with levels of their own: "levelPool1" to "levelPool5" in the definition's "data" list them for
// each tier.
class BaseLevelPoolQuestModel : public BaseTBQuestModel, public virtual ILevelPoolQuestModel {
public:
    static constexpr std::string_view COMPLETION_COUNT = "completionCount";
    static constexpr std::string_view LEVEL_POOL_1 = "levelPool1";
    static constexpr std::string_view LEVEL_POOL_2 = "levelPool2";
    static constexpr std::string_view LEVEL_POOL_3 = "levelPool3";
    static constexpr std::string_view LEVEL_POOL_4 = "levelPool4";
    static constexpr std::string_view LEVEL_POOL_5 = "levelPool5";

    // Null if the definition doesn't have this pool.
    List LevelPool1() const { return ConfigData<List>(LEVEL_POOL_1, nullptr); }
    List LevelPool2() const { return ConfigData<List>(LEVEL_POOL_2, nullptr); }
    List LevelPool3() const { return ConfigData<List>(LEVEL_POOL_3, nullptr); }
    List LevelPool4() const { return ConfigData<List>(LEVEL_POOL_4, nullptr); }
    List LevelPool5() const { return ConfigData<List>(LEVEL_POOL_5, nullptr); }
    List GetLevelPool(int32_t tier) const override { return ConfigData<List>(PoolKey(tier), nullptr); }

    int32_t CompletionCount() const override { return GetStateData<int32_t>(COMPLETION_COUNT, 0); }
    void SetCompletionCount(int32_t value) { Remember(COMPLETION_COUNT, value); }
    // Increases the count, and saves the player's state.
    void IncreaseCompletionCount();

    Dictionary Config() const override { return BaseTBQuestModel::Config(); }

    static void Describe(TypeDescription<BaseLevelPoolQuestModel> type);

protected:
    // The key of the tier's pool; for tiers other than 1 to 5, that of the first pool.
    static std::string_view PoolKey(int32_t tier);
    // Changes the quest's state like SetStateData, but doesn't save it yet.
    void Remember(std::string_view key, const Value &value) const;
};

// Draws the level of a tier from those of its pool that have not been played yet, and keeps that level until another
// tier is asked for.
class BaseRandomLevelPoolQuestModel : public BaseLevelPoolQuestModel, public IRandomLevelPoolQuestModel {
public:
    static constexpr std::string_view LEVELS_USED = "levelsUsed";
    static constexpr std::string_view CURRENT_RANDOM_LEVEL = "currentRandomLevel";
    static constexpr std::string_view CURRENT_TIER = "currentTier";

    std::string CurrentRandomLevel() const { return GetStateData<std::string>(CURRENT_RANDOM_LEVEL, ""); }
    void SetCurrentRandomLevel(std::string_view value) { Remember(CURRENT_RANDOM_LEVEL, value); }
    int32_t CurrentTier() const { return GetStateData<int32_t>(CURRENT_TIER, 0); }
    void SetCurrentTier(int32_t value) { Remember(CURRENT_TIER, value); }

    List LevelsUsedLevelPool1() const { return GetLevelPoolUsedLevels(1); }
    List LevelsUsedLevelPool2() const { return GetLevelPoolUsedLevels(2); }
    List LevelsUsedLevelPool3() const { return GetLevelPoolUsedLevels(3); }
    List LevelsUsedLevelPool4() const { return GetLevelPoolUsedLevels(4); }
    List LevelsUsedLevelPool5() const { return GetLevelPoolUsedLevels(5); }
    void SetLevelsUsedLevelPool1(const List &value) { SetLevelPoolUsedLevels(1, value); }
    void SetLevelsUsedLevelPool2(const List &value) { SetLevelPoolUsedLevels(2, value); }
    void SetLevelsUsedLevelPool3(const List &value) { SetLevelPoolUsedLevels(3, value); }
    void SetLevelsUsedLevelPool4(const List &value) { SetLevelPoolUsedLevels(4, value); }
    void SetLevelsUsedLevelPool5(const List &value) { SetLevelPoolUsedLevels(5, value); }

    std::string GetLevelBundleName(int32_t tier) override;
    std::string GetLevelForTier(int32_t tier) const { return tier == CurrentTier() ? CurrentRandomLevel() : ""; }
    // Draws a level of the tier's pool that hasn't been played. When all have been played, they can be drawn again.
    std::string GetRandomUnusedLevel(int32_t tier);

    // An empty list if no level of the tier has been used.
    List GetLevelPoolUsedLevels(int32_t tier) const;
    // These do nothing for tiers other than 1 to 5.
    void ResetLevelPoolUsedLevels(int32_t tier) { SetLevelPoolUsedLevels(tier, List()); }
    void AddLevelToLevelPoolUsedLevels(int32_t tier, std::string_view level);

    static void Describe(TypeDescription<BaseRandomLevelPoolQuestModel> type);

private:
    void SetLevelPoolUsedLevels(int32_t tier, const List &value);
};

}
