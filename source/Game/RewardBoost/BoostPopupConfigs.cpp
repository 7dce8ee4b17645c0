#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(BoostAMoveInfoPopupConfig, BOOST_A_MOVE_POPUP)
PLAIN_EVENT_POPUP(BoostATicketInfoPopupConfig, BOOST_A_TICKET_POPUP)

// Written out, because PLAIN_EVENT_POPUP would give the popup's asset another name.
using BoostACoindInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::BOOST_A_COIN_POPUP>;
DESCRIBED_TYPE(BoostACoindInfoPopupConfig, "Tarrowby.BoostACoindInfoPopupConfig")
DESCRIBED_TYPE(ScriptableEventPopupConfig<BoostACoindInfoPopupConfig>, "Tarrowby.ScriptableBoostACoinInfoPopupConfig")

}
