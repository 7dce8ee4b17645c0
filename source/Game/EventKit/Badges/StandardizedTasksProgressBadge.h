#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"

namespace Tarrowby {

// Shows the icon of the player's current task.
class StandardizedTasksProgressBadge : public BaseQuestProgressBadge {
public:
    void Refresh() override;

    static void Describe(TypeDescription<StandardizedTasksProgressBadge> type);

private:
    Ref<Hostside::Image> iconImage;
    // The icons, by the indices of their tasks.
    std::vector<WeakReference> iconSpriteGuids;
};

}
