/*
 * Counts a player's answers and turns the right ones into tickets, which are added to a reward
 * amount in the event's current task.
 */
#include "Game/EventKit/RecurringTasks/AnsweringQuestModels.h"

#include "Game/EventKit/EventSettings.h"

#include "GameServices/data/Data.h"

namespace Tarrowby {

EventSettings AnsweringEventQuestModel::TaskSettings(EventSettings item) {
    return EventSettings().Has<int32_t>("correctAnswerBonus").Has<List>("items", std::move(item));
}

int32_t AnsweringEventQuestModel::CurrentBonusRewardAmount() const {
    return gs::data::Data::Opt<int32_t>(currentTask(), currentBonusRewardAmountPath, 0);
}

// Does nothing if the event has no current task.
void AnsweringEventQuestModel::SetCurrentBonusRewardAmount(int32_t amount) {
    if (const Dictionary task = currentTask()) {
        gs::data::Data::Set(task, currentBonusRewardAmountPath, amount);
        // Writes the stored list, since the task within it has changed.
        SetStateData(TASKS, tasks());
    }
}

void AnsweringTaskQuestModel::CountAnswer(bool isRight) {
    // Wrong answers count as attempts too, so this comes before the early return.
    SetTotalAttempts(totalAttempts() + 1);
    didAnswerCorrect = isRight;
    if (!isRight)
        return;
    SetSuccessfulAttempts(successfulAttempts() + 1);
    // With a bonus of 5, two right answers take the amount from 0 to 5 and then to 10.
    if (auto *const event = MainQuestAs<AnsweringEventQuestModel>())
        event->SetCurrentBonusRewardAmount(event->CurrentBonusRewardAmount() + CorrectAnswerBonus());
}

int32_t AnsweringTaskQuestModel::CorrectAnswerBonus() const {
    return Lenient<int32_t>(CurrentTask(), "correctAnswerBonus").value_or(0);
}
List AnsweringTaskQuestModel::Items() const {
    // A setting that isn't a list counts as no questions.
    const Value items = ValueAt(CurrentTask(), "items");
    return items.IsList() ? items.AsList() : List(nullptr);
}

}
