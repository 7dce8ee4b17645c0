/*
 * Applies the plain event popup macro to the BISCANE_TIME view.
 */
#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(BiscaneTimePopupConfig, BISCANE_TIME)

}
