/*
 * Registers the climb's popup configurations with the type system. Only the start popup adds a
 * field, so only it has its own Describe here and a list of names for its enum; for the aliases of
 * the plain template the macro is enough.
 */
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BiscaneClimbStartPopupConfig::Describe(TypeDescription<BiscaneClimbStartPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&BiscaneClimbStartPopupConfig::uiFlowSource>();
}
// A value added to UiFlowSource needs an entry in the enum's list below to be described by name.
DESCRIBED_EVENT_POPUP(BiscaneClimbStartPopupConfig)
DESCRIBED_ENUM(BiscaneClimbStartPopupConfig::UiFlowSource, "Tarrowby.BiscaneClimbStartPopupConfig.UiFlowSource",
               {"Badge", BiscaneClimbStartPopupConfig::UiFlowSource::Badge},
               {"MapProgressEvent", BiscaneClimbStartPopupConfig::UiFlowSource::MapProgressEvent})

DESCRIBED_EVENT_POPUP(BiscaneClimbChampionAdPopupConfig)
DESCRIBED_EVENT_POPUP(BiscaneClimbInfoPopupConfig)
DESCRIBED_EVENT_POPUP(BiscaneClimbChampionLockedPopupConfig)
DESCRIBED_EVENT_POPUP(BiscaneClimbChampionUnlockedPopupConfig)
DESCRIBED_EVENT_POPUP(BiscaneClimbClaimRewardsPopupConfig)
DESCRIBED_EVENT_POPUP(BiscaneClimbEndPopupConfig)
DESCRIBED_EVENT_POPUP(BiscaneClimbFindingPlayersPopupConfig)
DESCRIBED_EVENT_POPUP(BiscaneClimbMainPopupConfig)

}
