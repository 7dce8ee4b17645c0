#pragma once

#include "Game/EventKit/Quests/BaseQuestTracking.h"

namespace Tarrowby {

// Reports the magic bowl event to analytics. A new run begins whenever the bowl's portal opens or closes:
// "closed_run0", "open_run0", "closed_run1".
class NewMechanicsRevealQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override { return model.Id(); }
    // The portal's state with a running number, such as "open_run0". Empty for events without a portal.
    std::string GetSubEventId(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    void ForceTrackStart(Norvex::IEventModel &model) { TrackStart(model); }
    void ForceTrackProgress(Norvex::IEventModel &model) { TrackProgress(model); }

    static void Describe(TypeDescription<NewMechanicsRevealQuestTracking> type);

protected:
    // Reports the progress if it has changed, and always while the magic bowl's portal is open.
    void TrackProgress(Norvex::IEventModel &model) override;
};

}
