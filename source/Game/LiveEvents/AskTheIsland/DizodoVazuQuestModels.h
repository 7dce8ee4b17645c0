#pragma once

#include "Game/EventKit/RecurringTasks/AnsweringQuestModels.h"

namespace Tarrowby {

class QuestFtue;

// Ask the Island, a survey: what have people answered? Each win lets the player guess one more of their answers.
class DizodoVazuEventQuestModel final : public AnsweringEventQuestModel {
public:
    DizodoVazuEventQuestModel() : AnsweringEventQuestModel("DizodoVazuTicket", "DizodoVazuBonusTicket") {}

    int32_t DizodoVazuTickets() const { return Tickets(ticketReward); }
    void SetDizodoVazuTickets(int32_t count) { SetStateData(ticketReward, count); }
    int32_t DizodoVazuBonusTickets() const { return Tickets(bonusTicketReward); }
    void SetDizodoVazuBonusTickets(int32_t count) { SetStateData(bonusTicketReward, count); }

    // Whether to hint at what the tickets are for. With incrementIfTrue, the answer "true" is counted as a showing.
    bool ShouldShowBubbleFtue(bool incrementIfTrue);

    static void Describe(TypeDescription<DizodoVazuEventQuestModel> type);

private:
    // May be null.
    Ref<QuestFtue> bubbleFtue;
};

class DizodoVazuSurveyQuestModel final : public AnsweringTaskQuestModel {
public:
    static void Describe(TypeDescription<DizodoVazuSurveyQuestModel> type);
};

}
