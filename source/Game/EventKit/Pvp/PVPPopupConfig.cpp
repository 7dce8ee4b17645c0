/*
 * Applies the macro for described event popups to PVPPopupConfig.
 */
#include "Game/EventKit/Pvp/PVPPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_EVENT_POPUP(PVPPopupConfig)

}
