/*
 * Guards recursion with a stack of keys that the caller owns and that each taken step extends by
 * one.
 */
#include "Engine/Rewards/RewardPath.h"

#include "Engine/Rewards/RewardService.h"
#include "Engine/Services/Logging/TypedLogger.h"

#include <algorithm>

namespace Norvex {

RewardPathStep::RewardPathStep(std::vector<std::string> &path, const std::string &key)
    : path(path), isTaken(std::ranges::find(path, key) == path.end()) {
    if (isTaken)
        path.push_back(key);
    else
        ReportCycle(key);
}

// Removes the last key, whichever it is, so steps on one path must end in reverse order.
RewardPathStep::~RewardPathStep() {
    if (isTaken)
        path.pop_back();
}

void RewardPathStep::ReportCycle(const std::string &key) {
    Services::GetLogger<RewardService>().Error("Reward '{0}' leads back to itself and is stopped there!", key);
}

}
