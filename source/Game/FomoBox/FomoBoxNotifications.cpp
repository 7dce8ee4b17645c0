/*
 * Defines two reminders for boxes; each asks the box service for its delay in seconds, and gives
 * no value if the service is absent or does not allow it.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/FomoBox/IFomoBoxService.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

REMINDER(FomoBoxChooseNotification) {
    auto *boxes = FindService<IFomoBoxService>();
    return boxes && boxes->CanQueueChooseNotification() ? Seconds(boxes->ChooseNotificationDelay()) : std::nullopt;
}
REMINDER(FomoBoxReadyNotification) {
    const auto *boxes = FindService<IFomoBoxService>();
    return boxes && boxes->CanQueueReadyNotification() ? Seconds(boxes->ReadyNotificationDelay()) : std::nullopt;
}

}
