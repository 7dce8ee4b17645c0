/*
 * Defines the places on screens that can be filled with bindable components, and two events about
 * them. One event names a location whose slots must be filled again, the other carries a container
 * and the components concerned.
 */
#pragma once

#include "Game/Events/FlowEvent.h"

#include <vector>

namespace Norvex {
class BindableComponentContainer;
class IBindableComponent;
}

// The slots on screens where live events show their badges, timers and the like.
namespace Tarrowby {

// The values are implicit up to 11, so a new entry in the middle renumbers those after it.
enum class BindableObjectLocation : int32_t {
    PRE_LEVEL_BADGE,
    PLAY_BUTTON_DEFAULT,
    PLAY_BUTTON_BISCANE_WALK,
    PLAY_BUTTON_TIER_CHALLENGE,
    PLAY_BUTTON_RAINBOW_CHALLENGE,
    CONTINUE_BUTTON_WIN_LEVEL,
    CONTINUE_BUTTON_WIN_LEVEL_RC,
    PLAY_BUTTON_MAP_DEFAULT,
    PLAY_BUTTON_MAP_BISCANE_WALK,
    PLAY_BUTTON_MAP_TIER_CHALLENGE,
    DB_KEEP_PLAYING_DEFAULT,
    DB_KEEP_PLAYING_OPTIONAL_ADS,
    // Skips 12 to 14. Without the explicit 15 this would be 12, and all the later entries would
    // move down by three, such as LEVEL_CANVAS_LANDSCAPE_CHEF_METER from 29 to 26.
    TIER_CHALLENGE_START = 15,
    TIER_CHALLENGE_RETRY_FREE,
    TIER_CHALLENGE_RETRY_PAID,
    PLAY_BUTTON_SEQUENTIAL_ADS,
    LEVEL_CANVAS_PORTRAIT_EVENT_IN_LEVEL_TIMER,
    LEVEL_CANVAS_LANDSCAPE_EVENT_IN_LEVEL_TIMER,
    DB_BANNER,
    PRE_LEVEL_STAMP_CARD,
    STAMP_CARD_FTUE,
    WIN_CELEBRATION_STAMPCARD,
    STAMP_CARD_INFO,
    PLAY_BUTTON_ICON,
    PLAY_BUTTON_MAP_TRACKERS,
    LEVEL_CANVAS_PORTRAIT_CHEF_METER,
    LEVEL_CANVAS_LANDSCAPE_CHEF_METER,
};

// Every slot of this location is to be filled anew.
struct RefreshModelBindableObjectManagerEvent : FlowEvent<RefreshModelBindableObjectManagerEvent> {
    // The default is a real location, not a marker for "none", so a sender that forgets to set it
    // refreshes PRE_LEVEL_BADGE.
    BindableObjectLocation Location = BindableObjectLocation::PRE_LEVEL_BADGE;
};

enum class BindableComponentContainerEventContext : int32_t { Change };

struct BindableComponentContainerEvent : FlowEvent<BindableComponentContainerEvent> {
    // Plain pointers that the event doesn't own: Reset empties the list but deletes no component.
    std::vector<Norvex::IBindableComponent *> targetsComponents;
    BindableComponentContainerEventContext Context = BindableComponentContainerEventContext::Change;
    Norvex::BindableComponentContainer *target = nullptr;
};

}
