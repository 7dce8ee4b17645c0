#pragma once

#include "Game/EventKit/RecurringTasks/AnsweringQuestModels.h"

// The baking class: each win brings an ingredient of a recipe, and a question about it.
namespace Tarrowby {

class PastryClassEventQuestModel final : public AnsweringEventQuestModel {
public:
    PastryClassEventQuestModel() : AnsweringEventQuestModel("PastryClassTicket", "PastryClassBonusTicket") {}

    int32_t PastryClassTickets() const { return Tickets(ticketReward); }
    void SetPastryClassTickets(int32_t count) { SetStateData(ticketReward, count); }
    int32_t PastryClassBonusTickets() const { return Tickets(bonusTicketReward); }
    void SetPastryClassBonusTickets(int32_t count) { SetStateData(bonusTicketReward, count); }

    // Without a prize draw the end screen is skipped once all rewards have been shown.
    bool ShouldShowEndScreen(bool incrementIfTrue) override {
        return AnsweringEventQuestModel::ShouldShowEndScreen(incrementIfTrue) &&
               (SweepstakesActive() || HasEventEndRewards());
    }

    static void Describe(TypeDescription<PastryClassEventQuestModel> type);
};

class PastryClassRecipeQuestModel final : public AnsweringTaskQuestModel {
public:
    static void Describe(TypeDescription<PastryClassRecipeQuestModel> type);
};

}
