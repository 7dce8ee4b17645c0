#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(DadavUvoriPopupConfig, DONUT_BREAK_PROGRESS_POPUP)
PLAIN_EVENT_POPUP(DadavUvoriEndPopupConfig, DONUT_BREAK_END_POPUP)
PLAIN_EVENT_POPUP(DadavUvoriInfoPopupConfig, DONUT_BREAK_INFO_POPUP)
PLAIN_EVENT_POPUP(DadavUvoriOptInPopupConfig, DONUT_BREAK_OPT_IN_POPUP)

}
