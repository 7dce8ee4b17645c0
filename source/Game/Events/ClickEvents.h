#pragma once

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Game/Events/FlowEvent.h"

#include <string>

// What the player has seen and touched, for analytics.
namespace Tarrowby {

struct BaseBadgeSliderEvent : FlowEvent<BaseBadgeSliderEvent>, Norvex::IItemIDEvent, Norvex::ICategoryAndStateProvider {
    std::string ItemID() const override { return itemID; }
    std::string Category() const override { return category; }
    std::string State() const override { return state; }

    std::string itemID;
    std::string category;
    std::string state;
};
// A notice has slid out of a badge.
struct BadgeSliderDisplayedEvent : FlowEvent<BadgeSliderDisplayedEvent, BaseBadgeSliderEvent> {};

struct MapBadgeClickedEvent : FlowEvent<MapBadgeClickedEvent, Norvex::AppItemClickedEvent> {
    void Reset() override {
        AppItemClickedEvent::Reset();
        RecentSliderIdPlayed.clear();
    }

    // The id of the notice that last slid out of the badge.
    std::string RecentSliderIdPlayed;
};

struct GameSocialClickEvent : FlowEvent<GameSocialClickEvent, Norvex::SocialClickEvent> {};

// A page or tab within a popup is shown.
struct PopupSubViewDisplayedEvent : FlowEvent<PopupSubViewDisplayedEvent>, Norvex::IItemIDEvent {
    std::string ItemID() const override { return itemID; }

    std::string itemID;
};

}
