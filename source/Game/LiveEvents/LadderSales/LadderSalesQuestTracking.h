#pragma once

#include "Game/EventKit/Quests/BaseQuestTracking.h"

namespace Tarrowby {

class LadderSalesQuestModel;

// Reports to analytics every bundle that the player takes, and nothing else.
class LadderSalesQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override;
    // Must be called before the sale goes on to the next bundle.
    void TierCollected(LadderSalesQuestModel &sale) const;

    static void Describe(TypeDescription<LadderSalesQuestTracking> type);

private:
    void TrackProgress(Norvex::IEventModel &) override {}
};

}
