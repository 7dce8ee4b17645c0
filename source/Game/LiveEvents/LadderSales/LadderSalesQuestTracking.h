#pragma once

#include "Game/EventKit/Quests/BaseQuestTracking.h"

namespace Tarrowby {

class LadderSalesQuestModel;

// Tells analytics of every bundle that the player takes, and of nothing else.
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
