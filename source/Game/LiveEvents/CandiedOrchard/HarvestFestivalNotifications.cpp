#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestSeasonMainQuestModel.h"
#include "Game/Notifications/Kinds/Reminder.h"

#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

// Reminds the player when fruit is ripe, unless the event is over by then.
REMINDER(HarvestRipeNotification) {
    const auto *harvest = FindFirstActiveQuest<HarvestSeasonMainQuestModel>();
    if (!harvest || harvest->CurrentTaskState() != HarvestSeasonMainQuestModel::TaskState::Ripening)
        return {};
    const int64_t wait = harvest->NextHarvestTime() - Norvex::TimeFormat::NowCached();
    return wait * 1000 < harvest->TimeLeft() ? Seconds(wait) : std::nullopt;
}

}
