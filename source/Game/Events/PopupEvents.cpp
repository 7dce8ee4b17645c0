/*
 * Describes the events of popups and sequences. EnqueuePopupForSequencer shares ownership of its
 * PopupConfig, while ShowPopupComplete carries a plain pointer to the view.
 */
#include "Game/Events/PopupEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(ShowPopupComplete, "Tarrowby.ShowPopupComplete")
DESCRIBED_TYPE(EnqueuePopupForSequencer, "Tarrowby.EnqueuePopupForSequencer")
DESCRIBED_TYPE(TerminateCurrentPopupSequence, "Tarrowby.TerminateCurrentPopupSequence")
DESCRIBED_TYPE(PopupSequenceComplete, "Tarrowby.PopupSequenceComplete")
DESCRIBED_TYPE(UnifiedRewardPopupDisplayed, "Tarrowby.UnifiedRewardPopupDisplayed")
DESCRIBED_TYPE(UnifiedRewardPopupCompleteEvent, "Tarrowby.UnifiedRewardPopupCompleteEvent")

}
