/*
 * Times two reminders about the bonus of the active hint words quest, one for its start and one
 * for its end.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/HintWords/IHintWordsQuestModel.h"

namespace Tarrowby {

REMINDER(HintWordsBonusStartNotification) {
    const auto *words = FindFirstActiveQuest<IHintWordsQuestModel>();
    // While a bonus is available, a further upcoming one is not announced.
    const bool isAhead = words && !words->BonusAvailable() && words->HasUpcomingBonus();
    return isAhead ? Seconds(words->SecondsUntilUpcomingBonus()) : std::nullopt;
}
REMINDER(HintWordsBonusEndNotification) {
    const auto *words = FindFirstActiveQuest<IHintWordsQuestModel>();
    return words && words->BonusActivated() ? Seconds(words->BonusTimeLeftSeconds()) : std::nullopt;
}

}
