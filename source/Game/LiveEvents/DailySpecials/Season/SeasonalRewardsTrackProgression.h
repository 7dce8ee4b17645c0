#pragma once

#include "Game/LiveEvents/DailySpecials/Season/ISeasonalQuestItems.h"
#include "Game/Rewards/Tracks/IRewardTrack.h"

namespace Tarrowby {

// How many items the player has gathered in the daily specials' season, without those that are still to be shown to
// him. 0 until SetSeason or SetModel has been called.
class SeasonalRewardsTrackProgression final : public IRewardTrackProgression {
public:
    void Initialize(const std::string &dailySpecialId) override;
    int32_t CurrentProgress() const override;

    // The model that was set, or otherwise the first one that exists. May be null.
    IDailySpecialsV2MainQuestModel *DailySpecialsModel();
    void SetModel(Norvex::IQuestModel *questModel);
    void SetSeason(const ISeasonalQuestItems &season) { seasonalQuestModel = &season; }

    static void Describe(TypeDescription<SeasonalRewardsTrackProgression> type);

private:
    Ref<IDailySpecialsV2MainQuestModel> dailySpecialsModel;
    Ref<const ISeasonalQuestItems> seasonalQuestModel;
};

}
