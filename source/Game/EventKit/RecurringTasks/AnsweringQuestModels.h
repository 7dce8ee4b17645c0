#pragma once

#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

// Game shows whose tasks are series of questions. Each task pays tickets when it is finished, and a few more for every
// right answer.
namespace Tarrowby {

class EventSettings;

// A game show with two counters of tickets. A reward with the name of a counter adds to it.
class AnsweringEventQuestModel : public RecurringTaskEventQuestModel {
public:
    int32_t MilestoneRewardCurrency() const override { return Tickets(ticketReward) + Tickets(bonusTicketReward); }

    // The tickets that the current task will pay for the right answers so far. They are stored in the event's own copy
    // of the schedule.
    int32_t CurrentBonusRewardAmount() const;
    void SetCurrentBonusRewardAmount(int32_t amount);

protected:
    AnsweringEventQuestModel(std::string_view ticketReward, std::string_view bonusTicketReward)
        : ticketReward(ticketReward), bonusTicketReward(bonusTicketReward) {}

    // Describes what a task can set about its questions: the tickets for a right answer, and the questions. `item`
    // describes the settings of one question.
    static EventSettings TaskSettings(EventSettings item);

    int32_t Tickets(std::string_view reward) const { return GetStateData<int32_t>(reward, 0); }

    const std::string_view ticketReward;
    const std::string_view bonusTicketReward;

private:
    static constexpr std::string_view currentBonusRewardAmountPath = "rewards.r3.amount";
};

class AnsweringTaskQuestModel : public RecurringTaskBonusQuestModel {
public:
    // Whether the last answer was right; not stored.
    bool DidAnswerCorrect() const { return didAnswerCorrect; }
    void SetDidAnswerCorrect(bool value) { didAnswerCorrect = value; }

    // Counts an answer. Afterwards, the caller must call QuestStateController::Check.
    void CountAnswer(bool isRight);
    // Tickets for a right answer; 0 if the task names none.
    int32_t CorrectAnswerBonus() const;
    // The task's questions; null if there are none.
    List Items() const;

private:
    bool didAnswerCorrect = false;
};

}
