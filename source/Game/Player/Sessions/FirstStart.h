#pragma once

#include <string_view>

namespace Tarrowby {

// In the dictionary of the Sessions, from the first start that was counted until the player has been given what a new
// one begins with: a first start that ends too soon loses nothing.
constexpr std::string_view INSTALL_REWARD_DUE = "installRewardDue";

}
