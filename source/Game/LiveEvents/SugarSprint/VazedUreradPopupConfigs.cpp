/*
 * Describes the sprint's four popup configs, which are aliases of one template and differ in their
 * view type.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_EVENT_POPUP(VazedUreradV2AllRacesCompletePopupConfig)
DESCRIBED_EVENT_POPUP(VazedUreradV2EndPopupConfig)
DESCRIBED_EVENT_POPUP(VazedUreradV2MainPopupConfig)
DESCRIBED_EVENT_POPUP(VazedUreradV2StartPopupConfig)

}
