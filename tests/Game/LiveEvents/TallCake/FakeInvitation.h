/*
 * A fake challenge invitation that answers from facts written as text, except for its subquests,
 * which a test sets directly.
 */
#pragma once

#include "Game/EventKit/EventOfFacts.h"

#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"

namespace Tarrowby {

struct FakeInvitation : QuestOfFacts, ITierChallengeOptInQuestModel {
    std::vector<IEventModel *> GetSubQuests() const override { return subQuests; }
    FACT(bool, OptedIn)
    FACT(bool, StartNotificationSent)
    void SetStartNotificationSent(bool sent) override { Facts::Of("StartNotificationSent") = sent; }

    /* Not owned: the listed events must outlive their use here. */
    std::vector<IEventModel *> subQuests;
};

}
