#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"

namespace Tarrowby {

// The picture of the task that the player is at.
class StandardizedTasksProgressBadge : public BaseQuestProgressBadge {
public:
    void Refresh() override;

    static void Describe(TypeDescription<StandardizedTasksProgressBadge> type);

private:
    Ref<Hostside::Image> iconImage;
    // By the task.
    std::vector<WeakReference> iconSpriteGuids;
};

}
