/*
 * Reminds the player of a running happy hour from which no boosters have been bought. With a delay
 * of 600, 900 seconds left yield zero, but 600 yield no reminder.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

REMINDER(HappyHourNotification) {
    const Seconds left = secondsUntilOver = SecondsLeftOf(TimeboxEventType::HAPPY_HOUR);
    const auto *happyHour = FindService<IHappyHourHelper>();
    const bool isUnused = happyHour && happyHour->IsHappyHourActive() && !happyHour->PurchasedHHBoostersThisSession;
    return left && isUnused && delayInSeconds < *left ? Seconds(0) : std::nullopt;
}

}
