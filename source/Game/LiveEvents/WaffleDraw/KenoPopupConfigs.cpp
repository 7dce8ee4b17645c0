/*
 * Registers the event's popup configs under their type names, with the plain ones going through a
 * shared macro.
 */
#include "Game/LiveEvents/WaffleDraw/KenoPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void KenoJackpotPopupConfig::Describe(TypeDescription<KenoJackpotPopupConfig> type) {
    // The flag is the only field registered as state here; JackpotWinners is not part of the
    // description.
    type.Base<EventPopupConfig>().State<&KenoJackpotPopupConfig::WonJackpot>("WonJackpot");
}
DESCRIBED_TYPE(KenoJackpotPopupConfig, "Tarrowby.KenoJackpotPopupConfig")

void KenoCardResultsPopupConfig::Describe(TypeDescription<KenoCardResultsPopupConfig> type) {
    type.Base<EventPopupConfig>();
}
DESCRIBED_TYPE(KenoCardResultsPopupConfig, "Tarrowby.KenoCardResultsPopupConfig")

DESCRIBED_EVENT_POPUP(KenoDrawingPopupConfig)
DESCRIBED_EVENT_POPUP(KenoEventResultsPopupConfig)
DESCRIBED_EVENT_POPUP(KenoInfoPopupConfig)
DESCRIBED_EVENT_POPUP(KenoMainPopupConfig)
DESCRIBED_EVENT_POPUP(KenoStartPopupConfig)

}
