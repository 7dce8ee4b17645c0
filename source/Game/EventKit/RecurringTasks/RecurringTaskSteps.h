#pragma once

#include "Game/EventKit/Milestones/IMilestoneReward.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"

// The quests for the milestones and the attempts of an event with recurring tasks.
namespace Tarrowby {

// One milestone of the event: it is complete with enough tickets.
class RecurringTaskRewardQuestModel final : public BaseTBQuestModel, public IMilestoneRewardRewardQuest {
public:
    int32_t CurrencyThreshold() const override { return GetVarsData<int32_t>("ticketsNeeded", 0); }

    static void Describe(TypeDescription<RecurringTaskRewardQuestModel> type);
};

// A quest that is in progress while the player has attempts that he has not played yet.
class RecurringTaskAttemptQuestModel final : public BaseTBQuestModel {
public:
    static void Describe(TypeDescription<RecurringTaskAttemptQuestModel> type);
};

// Pays attempts for a won level.
class RecurringTaskCurrencyQuestModel final : public BaseTBQuestModel {
public:
    static void Describe(TypeDescription<RecurringTaskCurrencyQuestModel> type);
};

}
