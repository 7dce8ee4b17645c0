/*
 * Defines a seasonal rewards popup configuration with the shared PLAIN_EVENT_POPUP macro.
 */
#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(SeasonalRewardsPopupConfig, SEASONAL_REWARDS)

}
