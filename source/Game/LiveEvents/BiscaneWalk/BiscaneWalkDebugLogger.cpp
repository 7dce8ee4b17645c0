/*
 * Adds a timebox event that lasts for the time the walk has left, carrying the walk's id as data.
 */
#include "Game/LiveEvents/BiscaneWalk/BiscaneWalkDebugLogger.h"

#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/LiveEvents/BiscaneWalk/BiscaneWalkQuestModel.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

void BiscaneWalkDebugLogger::StartTimeboxIfNeeded(const BiscaneWalkQuestModel &walk) {
    const Norvex::ServiceRef<Norvex::ITimeboxService> timeboxes;
    const std::string timer(TimeboxEventType::BISCANEWALK_TIMER);
    // The time left is divided by 1000 for the duration, so 90000 becomes 90.
    if (timeboxes && walk.IsActiveWithTimeLeft() && !timeboxes->GetEvent(timer)->IsActive())
        timeboxes->AddEvent({.Id = timer, .Duration = walk.TimeLeft() / 1000, .Data = {{"Id", walk.Id()}}});
}

}
