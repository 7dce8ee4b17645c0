#pragma once

#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

// Shows whose tasks are rows of questions. Each pays tickets when it is finished, and a few more for every right
// answer.
namespace Tarrowby {

class EventSettings;

// It has two counters of tickets, which rewards of their names raise.
class AnsweringEventQuestModel : public RecurringTaskEventQuestModel {
public:
    int32_t MilestoneRewardCurrency() const override { return Tickets(ticketReward) + Tickets(bonusTicketReward); }

    // What the present task will pay for the right answers so far. It stands in the event's own copy of the schedule.
    int32_t CurrentBonusRewardAmount() const;
    void SetCurrentBonusRewardAmount(int32_t amount);

protected:
    AnsweringEventQuestModel(std::string_view ticketReward, std::string_view bonusTicketReward)
        : ticketReward(ticketReward), bonusTicketReward(bonusTicketReward) {}

    // What its tasks set besides the settings that all shows know, and each of their items.
    static EventSettings TaskSettings(EventSettings item);

    int32_t Tickets(std::string_view reward) const { return GetStateData<int32_t>(reward, 0); }

    const std::string_view ticketReward;
    const std::string_view bonusTicketReward;

private:
    static constexpr std::string_view currentBonusRewardAmountPath = "rewards.r3.amount";
};

class AnsweringTaskQuestModel : public RecurringTaskBonusQuestModel {
public:
    // Of the last answer; not stored.
    bool DidAnswerCorrect() const { return didAnswerCorrect; }
    void SetDidAnswerCorrect(bool value) { didAnswerCorrect = value; }

    // Spends an attempt. The quests have to be checked afterwards.
    void CountAnswer(bool isRight);
    // Tickets for a right one; 0 where nothing says so.
    int32_t CorrectAnswerBonus() const;
    // What is asked for; none where there is nothing.
    List Items() const;

private:
    bool didAnswerCorrect = false;
};

}
