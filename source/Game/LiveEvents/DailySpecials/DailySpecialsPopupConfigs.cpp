/*
 * Defines two plain event popup configs, each paired with its own canvas view.
 */
#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(DailySpecialRewardFlowPopupConfig, DAILY_SPECIALS_REWARD_FLOW)
PLAIN_EVENT_POPUP(DailySpecialsV2PopupConfig, DAILY_SPECIALS_V2)

}
