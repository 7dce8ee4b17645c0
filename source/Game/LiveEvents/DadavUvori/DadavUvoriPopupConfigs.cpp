/*
 * Registers the configs of the race's popups, so that each has its type description.
 */
#include "Game/LiveEvents/DadavUvori/DadavUvoriPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_EVENT_POPUP(DadavUvoriPopupConfig)
DESCRIBED_EVENT_POPUP(DadavUvoriEndPopupConfig)
DESCRIBED_EVENT_POPUP(DadavUvoriInfoPopupConfig)
DESCRIBED_EVENT_POPUP(DadavUvoriOptInPopupConfig)

}
