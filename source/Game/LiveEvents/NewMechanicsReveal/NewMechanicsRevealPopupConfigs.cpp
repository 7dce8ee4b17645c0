/*
 * Registers the configurations of the event's popups. The info popup has a field of its own and is
 * described by hand; the others differ just by their view type, so a macro line suffices.
 */
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void NewMechanicsRevealInfoPopupConfig::Describe(TypeDescription<NewMechanicsRevealInfoPopupConfig> type) {
    // A new field must be added to this list too, or the description won't know it.
    type.Base<EventPopupConfig>().Fields<&NewMechanicsRevealInfoPopupConfig::ShouldTriggerEventScreenOnClose>();
}
DESCRIBED_EVENT_POPUP(NewMechanicsRevealInfoPopupConfig)

PLAIN_EVENT_POPUP(NewMechanicsRevealEndPopupConfig, NEW_MECHANICS_REVEAL_END_POPUP)
PLAIN_EVENT_POPUP(NewMechanicsRevealOpenPortalInfoPopupConfig, NEW_MECHANICS_REVEAL_OPEN_PORTAL_POPUP)
PLAIN_EVENT_POPUP(NewMechanicsRevealPortalClosingCompleteAnimationPopupConfig,
                  NEW_MECHANICS_REVEAL_PORTAL_COMPLETE_CLOSING_ANIMATION_POPUP)
PLAIN_EVENT_POPUP(NewMechanicsRevealPortalOpeningAnimationPopupConfig, NEW_MECHANICS_REVEAL_PORTAL_OPENING_POPUP)
PLAIN_EVENT_POPUP(NewMechanicsRevealPortalOpeningCompleteAnimationPopupConfig,
                  NEW_MECHANICS_REVEAL_PORTAL_COMPLETE_OPENING_ANIMATION_POPUP)
PLAIN_EVENT_POPUP(NewMechanicsRevealProgressPopupConfig, NEW_MECHANICS_REVEAL_PROGRESS_POPUP)
PLAIN_EVENT_POPUP(NewMechanicsRevealStartPopupConfig, NEW_MECHANICS_REVEAL_START_POPUP)

}
