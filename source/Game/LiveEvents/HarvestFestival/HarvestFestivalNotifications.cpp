/*
 * Times a reminder by the seconds from now to the next harvest, and yields none unless the active
 * quest's current task is ripening.
 */
#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/HarvestFestival/HarvestSeasonMainQuestModel.h"
#include "Game/Notifications/Kinds/Reminder.h"

#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

// When the fruit is ripe.
REMINDER(HarvestRipeNotification) {
    const auto *harvest = FindFirstActiveQuest<HarvestSeasonMainQuestModel>();
    if (!harvest || harvest->CurrentTaskState() != HarvestSeasonMainQuestModel::TaskState::Ripening)
        return {};
    // A harvest at 5000 and a clock at 4400 give 600.
    return harvest->NextHarvestTime() - Norvex::TimeFormat::NowCached();
}

}
