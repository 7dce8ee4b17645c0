#pragma once

#include <string_view>

namespace Tarrowby {

// A key of the Sessions. It is set from the first counted start until the player has got the reward for new players, so
// that nothing is lost if the first start ends too soon.
constexpr std::string_view INSTALL_REWARD_DUE = "installRewardDue";
// A key of the Sessions. After an update, it holds the new version until the player has got the reward for updating.
constexpr std::string_view UPDATE_REWARD_DUE = "updateRewardDue";

}
