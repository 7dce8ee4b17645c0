#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"

namespace Tarrowby {

// Shows what a win would add to the player's score in a ranking. Appears before and during a level, not after it.
class RankingProgressBadge : public BaseEventProgressBadge {
protected:
    // Whether the event is still running, and a win in this level would bring points.
    virtual bool IsWorthPlaying(Norvex::IEventModel &model) const = 0;

    bool CanShowContextAchievements(Norvex::IEventModel &) override { return false; }
    bool CanShowContextDesperateBuy(Norvex::IEventModel &model) override { return IsWorthPlaying(model); }
    bool CanShowContextQuitLevel(Norvex::IEventModel &model) override { return IsWorthPlaying(model); }
    bool CanShowContextCollectionShelf(Norvex::IEventModel &model) override { return IsWorthPlaying(model); }
    bool CanShowContextPreGameSlider(Norvex::IEventModel &model) override { return IsWorthPlaying(model); }
};

}
