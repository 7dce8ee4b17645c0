/*
 * Describes the climb's popup configs to the type system. The start popup lists a field of its
 * own, and each value of its enum is registered under a text name. The other popups take a single
 * macro line each.
 */
#include "Game/LiveEvents/BiscaneClimb/BiscaneClimbPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BiscaneClimbStartPopupConfig::Describe(TypeDescription<BiscaneClimbStartPopupConfig> type) {
    // The struct derives directly from the PlainEventPopupConfig template, but the base named in
    // the description is EventPopupConfig.
    type.Base<EventPopupConfig>().Fields<&BiscaneClimbStartPopupConfig::uiFlowSource>();
}
DESCRIBED_EVENT_POPUP(BiscaneClimbStartPopupConfig)
DESCRIBED_ENUM(BiscaneClimbStartPopupConfig::UiFlowSource, "Tarrowby.BiscaneClimbStartPopupConfig.UiFlowSource",
               {"Badge", BiscaneClimbStartPopupConfig::UiFlowSource::Badge},
               {"MapProgressEvent", BiscaneClimbStartPopupConfig::UiFlowSource::MapProgressEvent})

DESCRIBED_EVENT_POPUP(BiscaneClimbChampionAdPopupConfig)
DESCRIBED_EVENT_POPUP(BiscaneClimbInfoPopupConfig)
PLAIN_EVENT_POPUP(BiscaneClimbChampionLockedPopupConfig, BISCANE_CLIMB_CHAMPION_LOCKED_POPUP)
PLAIN_EVENT_POPUP(BiscaneClimbChampionUnlockedPopupConfig, BISCANE_CLIMB_CHAMPION_UNLOCKED_POPUP)
PLAIN_EVENT_POPUP(BiscaneClimbClaimRewardsPopupConfig, BISCANE_CLIMB_CLAIM_REWARDS_POPUP)
PLAIN_EVENT_POPUP(BiscaneClimbEndPopupConfig, BISCANE_CLIMB_END_POPUP)
PLAIN_EVENT_POPUP(BiscaneClimbFindingPlayersPopupConfig, BISCANE_CLIMB_FINDING_PLAYERS_POPUP)
PLAIN_EVENT_POPUP(BiscaneClimbMainPopupConfig, BISCANE_CLIMB_MAIN_POPUP)

}
