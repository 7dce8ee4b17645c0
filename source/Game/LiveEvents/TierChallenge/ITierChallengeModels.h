#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The quest by which the player joins the baking challenge. The challenge itself is its sub-quest.
class ITierChallengeOptInQuestModel : public virtual Norvex::IQuestModel {
public:
    // Those of the class TierChallengeQuestModel.
    virtual std::vector<Norvex::IEventModel *> GetSubQuests() const = 0;
    // As they are configured.
    virtual std::vector<std::string> SubQuestIds() const = 0;
};

}
