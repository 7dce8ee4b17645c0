#pragma once

#include <string_view>

namespace Tarrowby {

// In the dictionary of the Sessions, from the first start that was counted until the player has been given what a new
// one begins with: a first start that ends too soon loses nothing.
constexpr std::string_view INSTALL_REWARD_DUE = "installRewardDue";
// There too: the version that an update has brought, until the player has been given what that one pays.
constexpr std::string_view UPDATE_REWARD_DUE = "updateRewardDue";

}
