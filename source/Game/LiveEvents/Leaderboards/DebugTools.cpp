/*
 * Adds a debug menu page for the rainbow cake leaderboard that shows its id and can switch whether
 * its start popup was seen and its start reward claimed.
 */
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

MENU_TOOL(RainbowCakeLeaderboardWidget, "Gem/RainbowCakeLeaderboard") {
    using Race = RainbowCakeLeaderboardGemPvpModel;
    const auto race = page.First<Race>("No active RCL config found.");
    race.Text("Id: {0}", &Race::Id);
    race.Switch("StartPopup Seen", &Race::StartPopupSeen, &Race::SetStartPopupSeen);
    race.Switch("StartReward claimed", &Race::StartRewardClaimed, &Race::SetStartRewardClaimed);
}

}
