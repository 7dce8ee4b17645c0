/*
 * Defines DizodoVazuPopupConfig with the PLAIN_EVENT_POPUP macro, under PROMO_DIZODO_VAZU_POPUP.
 */
#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(DizodoVazuPopupConfig, PROMO_DIZODO_VAZU_POPUP)

}
