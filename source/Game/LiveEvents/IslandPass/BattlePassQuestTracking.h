#pragma once

#include "Game/EventKit/Quests/BaseQuestTracking.h"

namespace Tarrowby {

class BattlePassMainQuestModel;

// Tells analytics how far the player has come towards the next tier, separately for each reward track.
class BattlePassQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override { return model.Id(); }
    void StartTrackingTier(const BattlePassMainQuestModel &pass) const;
    // Tells analytics which tiers a win has completed, and the progress towards the next one.
    void TrackingTier(const BattlePassMainQuestModel &pass) const;

    static void TierTrackStart(const std::string &eventId, const std::string &trackId, int32_t tier, int32_t current,
                               int32_t required, const std::string &trackType);
    // Reports nothing while the progress is below one percent.
    static void TierTrackProgress(const std::string &eventId, const std::string &trackId, int32_t tier, int32_t current,
                                  int32_t required, const std::string &trackType);

    static void Describe(TypeDescription<BattlePassQuestTracking> type);

protected:
    void TrackStart(Norvex::IEventModel &model) override;
    void TrackProgress(Norvex::IEventModel &model) override;

private:
    int32_t lastProgressTracked = -1;
};

}
