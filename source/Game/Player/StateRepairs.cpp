/*
 * Tidies a player's state in place, with functions that don't depend on each other. Each first
 * checks whether there is anything to do, so repeated calls do little. Lookups that only check
 * pass false, so that they don't create the dictionaries they look for.
 */
#include "Game/Player/StateRepairs.h"

#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/LevelStars.h"

#include "Engine/Services/Services.h"
#include "Engine/State/UntypedDictionaryHelper.h"

#include <vector>

namespace Tarrowby::StateRepairs {

using DictionaryHelper = Norvex::UntypedDictionaryHelper;

void PruneLevelRecords(const Dictionary &state, int32_t firstLevelToKeep) {
    constexpr size_t alwaysKept = 20, mostAtATime = 500;
    const Dictionary levels = DictionaryHelper::GetSubDictionary(state, "levels", false);
    // This is a threshold, not a number that remains: if 21 records are all old enough, all 21 go.
    if (!levels || levels.Count() <= alwaysKept)
        return;
    // The keys are collected first, because removing records while iterating over them could break
    // the iteration.
    std::vector<std::string> keys;
    for (auto record = levels.begin(); record != levels.end() && keys.size() < mostAtATime; ++record)
        keys.emplace_back((*record).key);
    const LevelStars stars(state);
    for (const std::string &key : keys) {
        // A key that isn't a number counts as level 0.
        const int32_t level = TryParse<int32_t>(key).value_or(0);
        if (level >= firstLevelToKeep)
            continue;
        // The results have to be saved while the record still exists.
        stars.Keep(level);
        levels.Remove(key);
    }
}

void CatchUpOnPets(const Dictionary &state, int32_t unlockedLevel) {
    constexpr int32_t levelWithAllPets = 92;
    constexpr size_t fewEntries = 4;
    // A missing dictionary counts as hardly any pets.
    const Dictionary unlocked = DictionaryHelper::GetSubSubDictionary(state, "pets", "unlocked", false, false);
    if (unlockedLevel < levelWithAllPets || (unlocked && unlocked.Count() > fewEntries))
        return;
    const Norvex::ServiceRef<IPetAvatarManager> pets;
    if (auto *unlocks = pets ? pets->GetModule<IPetUnlockModule>() : nullptr)
        unlocks->UnlockAllPets(true, -1);
}

// Follows the path one key per call. A missing or null value on the way is fine, as nothing was
// stored, but anything else that isn't a dictionary makes the time unreadable.
static bool IsReadableTime(const Value &value, std::span<const std::string_view> path) {
    if (value.IsNull())
        return true;
    if (path.empty())
        return TryConvert<int64_t>(value).has_value();
    if (!value.IsDictionary())
        return false;
    const Value *inner = value.AsDictionary().Find(path.front());
    return !inner || IsReadableTime(*inner, path.subspan(1));
}

void ResetUnreadableLapse(const Dictionary &state) {
    constexpr std::string_view start[] = {"achievements", "lapsedUser", "startTimestampSeconds"};
    if (IsReadableTime(state, start))
        return;
    // Here the dictionaries are created where needed, since the path itself may be what was
    // broken.
    const Dictionary lapse = DictionaryHelper::GetSubSubDictionary(state, start[0], start[1], true, true);
    lapse.Set(start[2], int64_t(0));
    lapse.Set("lastRewardTimestampSeconds", int64_t(0));
}

void RemoveFormerKeys(const Dictionary &state) {
    // These are keys at the top of the state. Those of the same name inside components, such as
    // "sessionsPerDay" under "sessions", stay.
    for (const std::string_view key :
         {"user", "", "purchaseStats", "adViews", "activityIndex", "sessionsPerDay", "events"})
        state.Remove(key);
    if (const Dictionary purchases =
            DictionaryHelper::GetSubSubDictionary(state, "stats", "purchaseStats", false, false))
        purchases.Remove("purchaseLog");
}

}
