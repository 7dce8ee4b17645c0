#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

namespace Tarrowby {

// The badge of an event with a task that comes again and again. After a won level, it is shown only if that win has
// counted.
class RecurringTaskProgressBadge : public BaseQuestProgressBadge {
protected:
    bool CanShowContextAchievements(Norvex::IEventModel &model) override {
        const auto *task = dynamic_cast<const RecurringTaskBonusQuestModel *>(&model);
        return task && task->HasProgressedThisLevel() && BaseQuestProgressBadge::CanShowContextAchievements(model);
    }
};

}
