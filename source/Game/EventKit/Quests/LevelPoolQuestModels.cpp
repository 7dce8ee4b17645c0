/*
 * Picks levels for quests with five tiers, each with its own pool, and repeats none until the
 * tier's pool is used up. GetLevelBundleName keeps a tier's current level if there is one and
 * otherwise has GetRandomUnusedLevel draw one, mark it as used and make it current. Used levels
 * are kept per tier in the quest's state record.
 */
#include "Game/EventKit/Quests/LevelPoolQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Player/User.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Random.h"

#include <algorithm>

namespace Tarrowby {

using Kelvane::CommonSdk::Data;

std::string_view BaseLevelPoolQuestModel::PoolKey(int32_t tier) {
    constexpr std::string_view keys[] = {LEVEL_POOL_1, LEVEL_POOL_2, LEVEL_POOL_3, LEVEL_POOL_4, LEVEL_POOL_5};
    // Tier 3 gives index 2 and so LEVEL_POOL_3. Tiers outside 1 to 5 fall back to the first pool,
    // so code that writes must check the range itself.
    return keys[tier >= 2 && tier <= 5 ? tier - 1 : 0];
}

void BaseLevelPoolQuestModel::Remember(std::string_view key, const Value &value) const {
    // Without a state record, the value is silently not kept.
    if (const Dictionary record = StateObject())
        Data::SetPath(Value(record), value, DATA_PATH, key);
}

void BaseLevelPoolQuestModel::IncreaseCompletionCount() {
    // The new count is set first, so that it is among the changes applied.
    SetCompletionCount(CompletionCount() + 1);
    user->ApplyChanges();
}

std::string BaseRandomLevelPoolQuestModel::GetLevelBundleName(int32_t tier) {
    // While the tier has a level, repeated calls return it and don't use up the pool.
    const std::string current = GetLevelForTier(tier);
    return current.empty() ? GetRandomUnusedLevel(tier) : current;
}

std::string BaseRandomLevelPoolQuestModel::GetRandomUnusedLevel(int32_t tier) {
    const List pool = GetLevelPool(tier), used = GetLevelPoolUsedLevels(tier);
    List candidates;
    const auto isIn = [](const List &levels, const Value &level) {
        return std::ranges::count(levels.Items(), level) > 0;
    };
    // A level listed twice is added once, so it isn't more likely than others. A pool of A, A, B
    // with B used leaves just A.
    for (const Value &level : pool ? pool : List())
        if (!isIn(used, level) && !isIn(candidates, level))
            candidates.Add(level);
    // Once A, B and C are all used, the used list is reset and the whole pool is open again,
    // including the level drawn last. An empty pool also gets here and stays empty.
    if (candidates.IsEmpty()) {
        ResetLevelPoolUsedLevels(tier);
        candidates = pool ? pool : List();
    }

    const auto count = int32_t(candidates.Count());
    // A single candidate is taken without drawing a number from the shared generator.
    const int32_t index = count > 1 ? SharedRandom().NextInt(0, count) : 0;
    const std::string level = count > 0 ? Convert<std::string>(candidates[size_t(index)]) : "";
    // Reached if the pool is empty or the chosen entry is. The fallback level is neither marked as
    // used nor made current, so the next call tries again.
    if (level.empty()) {
        Norvex::Services::GetLogger<BaseRandomLevelPoolQuestModel>().Error(
            "GetRandomUnusedLevel failed for level: {0}, used levels: {1}, unused levels: {2}", tier,
            Json::Stringify(used), Json::Stringify(candidates));
        return "bw1_1";
    }
    // This reads the used list afresh, because the one above was read before a possible reset.
    AddLevelToLevelPoolUsedLevels(tier, level);
    SetCurrentTier(tier);
    SetCurrentRandomLevel(level);
    return level;
}

List BaseRandomLevelPoolQuestModel::GetLevelPoolUsedLevels(int32_t tier) const {
    return GetStateDataAtPath<List>(PoolKey(tier), List(), {LEVELS_USED});
}

void BaseRandomLevelPoolQuestModel::AddLevelToLevelPoolUsedLevels(int32_t tier, std::string_view level) {
    // Only tiers 1 to 5 have a list. For others, GetLevelPoolUsedLevels returns tier 1's, which mustn't change.
    if (tier < 1 || tier > 5)
        return;
    // For a tier's first level this can be the default list, which isn't part of the record, so it
    // has to be stored afterwards.
    const List used = GetLevelPoolUsedLevels(tier);
    used.Add(level);
    SetLevelPoolUsedLevels(tier, used);
}

void BaseRandomLevelPoolQuestModel::SetLevelPoolUsedLevels(int32_t tier, const List &value) {
    const Dictionary record = StateObject();
    // Without the range check, PoolKey would turn tier 7 into tier 1 and overwrite that tier's
    // list.
    if (record && tier >= 1 && tier <= 5)
        Data::SetPath(Value(record), Value(value), DATA_PATH, LEVELS_USED, PoolKey(tier));
}

void BaseLevelPoolQuestModel::Describe(TypeDescription<BaseLevelPoolQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings()
            .Has<List>("levelPool1", "levelPool2", "levelPool3", "levelPool4", "levelPool5")
            .Has<Dictionary>("levelMapping"));
}
DESCRIBED_TYPE(BaseLevelPoolQuestModel, "Tarrowby.BaseLevelPoolQuestModel")

void BaseRandomLevelPoolQuestModel::Describe(TypeDescription<BaseRandomLevelPoolQuestModel> type) {
    type.Base<BaseLevelPoolQuestModel>();
}
DESCRIBED_TYPE(BaseRandomLevelPoolQuestModel, "Tarrowby.BaseRandomLevelPoolQuestModel")

}
