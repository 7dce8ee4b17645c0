/*
 * Works out when the reminders for the two wheels are due. Each yields the seconds until then, or
 * nothing if it does not apply. The older wheel is judged by its timebox, the newer one by its
 * manager.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/DailySpinner/IDailySpinnerManager.h"
#include "Game/DailySpinner/IDailySpinnerV2Manager.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

REMINDER(DailySpinnerAvailableNotification) { return SecondsLeftOf(TimeboxEventType::DAILY_SPINNER_COOLDOWN); }
REMINDER(DailySpinnerForgotNotification) {
    const auto *wheel = FindService<IDailySpinnerManager>();
    // Due at once when the wheel is usable and its cooldown has no time left.
    const bool isForgotten =
        wheel && wheel->SpinnerEnabled() && !SecondsLeftOf(TimeboxEventType::DAILY_SPINNER_COOLDOWN);
    return isForgotten ? Seconds(0) : std::nullopt;
}

REMINDER(DailySpinnerV2AvailableNotification) {
    const auto *wheel = FindService<IDailySpinnerV2Manager>();
    // Complements the reminder below: for an enabled wheel, exactly one of the two applies.
    const bool isAwaited = wheel && wheel->Enabled() && !wheel->FreeSpinAvailable();
    return isAwaited ? Seconds(wheel->SecondsUntilNextFreeSpin()) : std::nullopt;
}
REMINDER(DailySpinnerV2ForgotNotification) {
    const auto *wheel = FindService<IDailySpinnerV2Manager>();
    return wheel && wheel->Enabled() && wheel->FreeSpinAvailable() ? Seconds(0) : std::nullopt;
}

}
