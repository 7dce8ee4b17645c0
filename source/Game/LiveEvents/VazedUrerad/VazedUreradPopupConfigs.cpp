/*
 * Defines the popup configs of the sprint event, for its start, main, end and all-races-complete
 * popups, each with its own popup constant.
 */
#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(VazedUreradV2AllRacesCompletePopupConfig, SUGAR_SPRINT_V2_ALL_RACES_COMPLETE_POPUP)
PLAIN_EVENT_POPUP(VazedUreradV2EndPopupConfig, SUGAR_SPRINT_V2_END_POPUP)
PLAIN_EVENT_POPUP(VazedUreradV2MainPopupConfig, SUGAR_SPRINT_V2_MAIN_POPUP)
PLAIN_EVENT_POPUP(VazedUreradV2StartPopupConfig, SUGAR_SPRINT_V2_START_POPUP)

}
