/*
 * Defines two plain event popup configurations, each with its own canvas identifier.
 */
#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(ZozivAdUvuvirePopupConfig, PROMO_ZOZIV_AD_UVUVIRE_POPUP)
PLAIN_EVENT_POPUP(ZozivAdUvuvireWatchPopupConfig, PROMO_ZOZIV_AD_UVUVIRE_WATCH_POPUP)

}
