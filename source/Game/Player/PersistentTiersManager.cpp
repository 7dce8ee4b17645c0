/*
 * Keeps a small dictionary for each tier id, in which the tier lies under `tierKey` beside the
 * feature's own values, so tier changes are also written through SetCustomData.
 */
#include "Game/Player/PersistentTiersManager.h"

#include "Engine/State/StorageModule.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {

static std::string TextOfCustomValue(const Value &value) {
    return TryConvert<std::string>(value).value_or(Json::Stringify(value));
}

std::vector<std::string> PersistentTiersManager::TierIds() const {
    std::vector<std::string> ids;
    for (const auto &[id, data] : dict)
        ids.emplace_back(id);
    return ids;
}

void PersistentTiersManager::SetCustomData(std::string_view tierId, std::string_view key, Value value) const {
    Norvex::UntypedDictionaryHelper::SetAtPath(dict, tierId, key, std::move(value));
    user.ApplyChanges();
}

std::string PersistentTiersManager::GetCustomDataReadout(std::string_view tierId) const {
    const Dictionary data = GetSubDictionary(tierId, false);
    if (!data)
        return {};
    std::string lines;
    // Leaves out the tier, so a feature that has stored nothing else gives an empty text, as an
    // unknown one does.
    for (const auto &[key, value] : data)
        if (key != tierKey)
            lines += (lines.empty() ? "" : "\n") + Format("{0}: {1}", key, TextOfCustomValue(value));
    return lines;
}

void PersistentTiersManager::Move(std::string_view tierId, int64_t step, int32_t maxTier, int32_t minTier) const {
    // std::clamp has undefined behaviour if its bounds are swapped.
    if (maxTier < minTier)
        throw ArgumentError("The highest tier is below the lowest");
    // A stored tier outside the bounds is pulled in too: with bounds 1 to 5, demoting from 9 gives
    // 5, not 8.
    SetTier(tierId, int32_t(std::clamp<int64_t>(GetTier(tierId) + step, minTier, maxTier)));
}

}
