/*
 * Gives each popup of the event its own configuration type, told apart by the CanvasViewType in
 * the template argument. Popups without settings of their own are mere aliases, so two aliases
 * with the same view type would be one and the same type.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

/* A struct instead of an alias, because it adds a setting to what the template holds. */
struct NewMechanicsRevealInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_INFO_POPUP> {
    static void Describe(TypeDescription<NewMechanicsRevealInfoPopupConfig> type);

    /* Stays false unless the popup's creator or its described data sets it. */
    bool ShouldTriggerEventScreenOnClose = false;
};

using NewMechanicsRevealStartPopupConfig = PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_START_POPUP>;
using NewMechanicsRevealProgressPopupConfig =
    PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_PROGRESS_POPUP>;
using NewMechanicsRevealEndPopupConfig = PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_END_POPUP>;
using NewMechanicsRevealOpenPortalInfoPopupConfig =
    PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_OPEN_PORTAL_POPUP>;
using NewMechanicsRevealPortalOpeningAnimationPopupConfig =
    PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_PORTAL_OPENING_POPUP>;
using NewMechanicsRevealPortalOpeningCompleteAnimationPopupConfig =
    PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_PORTAL_COMPLETE_OPENING_ANIMATION_POPUP>;
using NewMechanicsRevealPortalClosingCompleteAnimationPopupConfig =
    PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_PORTAL_COMPLETE_CLOSING_ANIMATION_POPUP>;

}
