#pragma once

#include <string_view>

namespace Tarrowby {

// A key of the Sessions. It is set from the first counted start until the player has got the reward for new players, so
// that nothing is lost if the first start ends too soon.
constexpr std::string_view INSTALL_REWARD_DUE = "installRewardDue";
// Another key of the Sessions: the version that an update has brought, until the player has been given the reward for
// it.
constexpr std::string_view UPDATE_REWARD_DUE = "updateRewardDue";

}
