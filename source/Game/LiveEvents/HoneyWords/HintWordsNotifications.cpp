/*
 * Works out in how many seconds to remind the player of a bonus's start or end, or gives nothing
 * without an active event and a fitting bonus.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"

namespace Tarrowby {

REMINDER(HintWordsBonusStartNotification) {
    const auto *words = FindFirstActiveQuest<IHintWordsQuestModel>();
    if (!words || words->BonusAvailable() || !words->HasUpcomingBonus())
        return std::nullopt;
    // A bonus that starts in 600 seconds and lasts 300 is over in 900.
    secondsUntilOver = words->SecondsUntilUpcomingBonus() + words->UpcomingBonusDurationSeconds();
    return words->SecondsUntilUpcomingBonus();
}
REMINDER(HintWordsBonusEndNotification) {
    const auto *words = FindFirstActiveQuest<IHintWordsQuestModel>();
    if (!words || !words->BonusActivated())
        return std::nullopt;
    secondsUntilOver = words->TimeLeft() / 1000;
    return words->BonusTimeLeftSeconds();
}

}
