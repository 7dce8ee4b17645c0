/*
 * Keeps what one store visit knows, partly in a dictionary and partly in plain fields. Getters for
 * dictionary values go through GetOrAdd, so reading a missing key also writes its default. Setting
 * a new target clears the flag that belonged to the old one.
 */
#include "Game/Store/StoreContext.h"

namespace Tarrowby {

const Value &StoreContext::GetOrAdd(std::string_view key, const Value &missing) const {
    if (!data.Has(key))
        data.Set(key, missing);
    return data[key];
}

std::string StoreContext::Text(std::string_view key, const Value &missing) const {
    const Value &value = GetOrAdd(key, missing);
    return value.IsText() ? std::string(value.AsText()) : std::string();
}

StoreContext::Reward StoreContext::TargetReward() const {
    return GetOrAdd(TARGET_REWARD, {}).UnboxShared<Norvex::RewardModel>();
}

void StoreContext::SetTargetSectionToShow(const std::string &value) {
    data.Set(TARGET_SECTION, value);
    showMoreButton = false;
}

void StoreContext::SetTargetReward(Reward value) {
    // A null reward is stored as an empty Value, so the key exists even when there is no target.
    data.Set(TARGET_REWARD, value ? Value::Box(std::move(value)) : Value());
    targetRewardBought = false;
}

void StoreContext::OnComplete() {
    // Goes through a copy, since an action may add another one.
    for (const Action &action : std::vector(contextCompleteActions))
        action();
}

void StoreContext::Reset() {
    data.Clear();
    cancelStoreFlow = targetRewardBought = showMoreButton = false;
    contextCompleteActions.clear();
}

}
