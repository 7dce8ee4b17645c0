/*
 * Works out when to remind the player of a timed bonus of the colour scramble event: as the next
 * bonus starts, and as the activated one runs low. Each reminder returns its delay in seconds, or
 * nullopt for none, and sets secondsUntilOver to the time until the bonus ends.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/EventKit/Components/MultiTimedEventBonusComponent.h"
#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/Cupcakes/IColorScrambleGemModel.h"

#include "Engine/LiveEvents/ILowTimeProvider.h"

namespace Tarrowby {

static const MultiTimedEventBonusComponent *ColorScrambleBonuses() {
    const auto *colors = FindFirstEvent<IColorScrambleGemModel>();
    return colors ? colors->TimedBonuses() : nullptr;
}

REMINDER(ColorScrambleBonusStartNotification) {
    const MultiTimedEventBonusComponent *bonuses = ColorScrambleBonuses();
    const auto next = bonuses ? bonuses->TryGetNextBonusTimeInfo() : std::nullopt;
    if (!next)
        return std::nullopt;
    secondsUntilOver = next->secondsLeft;
    // secondsLeft runs to the end of the bonus, so taking off its length gives the start: 5000 -
    // 3600 is 1400 seconds from now.
    return next->secondsLeft - next->durationSeconds;
}
// Reminds the player when the bonus has little time left.
REMINDER(ColorScrambleBonusEndNotification) {
    const MultiTimedEventBonusComponent *bonuses = ColorScrambleBonuses();
    const auto time = bonuses ? bonuses->TryGetActivatedBonusTimeInfo() : std::nullopt;
    if (!time || Norvex::ILowTimeProvider::IsOnLowTime(time->secondsLeft * 1000, time->durationSeconds * 1000))
        return std::nullopt;
    secondsUntilOver = time->secondsLeft;
    const int64_t threshold = Norvex::ILowTimeProvider::LowTimeThreshold(time->durationSeconds * 1000);
    // The threshold is in milliseconds: with 3600 seconds left and a threshold of 600000, the
    // delay is 3000 seconds.
    return std::max<int64_t>(0, time->secondsLeft - threshold / 1000);
}

}
