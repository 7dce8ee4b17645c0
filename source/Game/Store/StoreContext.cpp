#include "Game/Store/StoreContext.h"

namespace Tarrowby {

std::string StoreContext::Text(std::string_view key) const {
    const Value *value = data.Find(key);
    return value ? std::string(value->AsText()) : std::string();
}

void StoreContext::SetTargetSectionToShow(const std::string &value) {
    data.Set(TARGET_SECTION, value);
    showMoreButton = false;
}

void StoreContext::SetTargetReward(Reward value) {
    targetReward = std::move(value);
    targetRewardBought = false;
}

void StoreContext::OnComplete() {
    // An action may add another, for the next visit.
    for (const Action &action : std::vector(contextCompleteActions))
        action();
}

void StoreContext::Reset() {
    data.Clear();
    targetReward = nullptr;
    cancelStoreFlow = targetRewardBought = showMoreButton = false;
    contextCompleteActions.clear();
}

}
