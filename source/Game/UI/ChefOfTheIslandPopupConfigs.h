#pragma once

#include "Game/UI/PopupConfigs.h"

// The best players of an earlier island, and of the one that the player is on.
namespace Tarrowby {

using ChefOfTheIslandScoresPopupConfig = PlainPopupConfig<CanvasViewType::CHEF_OF_THE_ISLAND_SCORES>;
using ChefOfTheIslandTopScorePopupConfig = PlainPopupConfig<CanvasViewType::CHEF_OF_THE_ISLAND_TOP_SCORE>;
using ChefOfTheIslandFTUEPopupConfig = PlainPopupConfig<CanvasViewType::CHEF_OF_THE_ISLAND_FTUE>;
using PassedAFriendPopupConfig = PlainPopupConfig<CanvasViewType::PASSED_A_FRIEND>;

}
