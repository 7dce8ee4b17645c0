/*
 * Names the analytics events about badges, social clicks and popup pages. BaseBadgeSliderEvent
 * holds the fields that BadgeSliderDisplayedEvent reports under its own name.
 */
#include "Game/Events/ClickEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(BaseBadgeSliderEvent, "Tarrowby.BaseBadgeSliderEvent")
DESCRIBED_TYPE(BadgeSliderDisplayedEvent, "Tarrowby.BadgeSliderDisplayedEvent")
DESCRIBED_TYPE(MapBadgeClickedEvent, "Tarrowby.MapBadgeClickedEvent")
DESCRIBED_TYPE(GameSocialClickEvent, "Tarrowby.GameSocialClickEvent")
DESCRIBED_TYPE(PopupSubViewDisplayedEvent, "Tarrowby.PopupSubViewDisplayedEvent")

}
