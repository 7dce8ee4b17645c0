#pragma once

#include "Game/EventKit/Quests/ISideWorldQuestModel.h"

namespace Tarrowby {

// The quest by which the player joins the baking challenge. The challenge itself is its sub-quest.
class ITierChallengeOptInQuestModel : public virtual Norvex::IQuestModel {
public:
    // Returns only sub-quests of the class TierChallengeQuestModel.
    virtual std::vector<Norvex::IEventModel *> GetSubQuests() const = 0;
    virtual bool OptedIn() const = 0;
    // Whether the player has been reminded that the challenge has begun. Saved with the quest.
    virtual bool StartNotificationSent() const { return false; }
    virtual void SetStartNotificationSent(bool) {}
};

class ITierChallengeQuestModel : public virtual ISideWorldQuestModel {
public:
    // The tier that was completed last, from 1.
    virtual int32_t CompletedTier() const = 0;
    // The number of the current attempt, from 1.
    virtual int32_t AttemptCount() const { return 1; }
};

}
