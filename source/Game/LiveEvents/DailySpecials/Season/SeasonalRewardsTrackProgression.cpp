/*
 * Supplies a reward track with the player's progress in the season. The daily quest and the
 * season's item counter are held separately: finding the quest doesn't set the counter, and only
 * the counter decides the progress.
 */
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsTrackProgression.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Takes the first active quest only if it is valid and has the given id; otherwise the earlier
// model stays.
void SeasonalRewardsTrackProgression::Initialize(const std::string &dailySpecialId) {
    const ServiceRef<IQuestModelManager> quests;
    auto *model = quests ? quests->GetFirstActiveQuest<IDailySpecialsV2MainQuestModel>() : nullptr;
    if (model && model->IsValid() && model->Id() == dailySpecialId)
        dailySpecialsModel = model;
}

int32_t SeasonalRewardsTrackProgression::CurrentProgress() const {
    // 12 items with 3 unseen give 9.
    return seasonalQuestModel
               ? seasonalQuestModel->SeasonalQuestItems() - seasonalQuestModel->GrantedSeasonalQuestItems()
               : 0;
}

IDailySpecialsV2MainQuestModel *SeasonalRewardsTrackProgression::DailySpecialsModel() {
    // Searches only while no model is held, and keeps the result.
    if (const ServiceRef<IQuestModelManager> quests; !dailySpecialsModel && quests) {
        const auto models = quests->GetByType<IDailySpecialsV2MainQuestModel>();
        dailySpecialsModel = models.empty() ? nullptr : models.front();
    }
    return dailySpecialsModel.Get();
}

void SeasonalRewardsTrackProgression::SetModel(IQuestModel *questModel) {
    auto *model = dynamic_cast<IDailySpecialsV2MainQuestModel *>(questModel);
    dailySpecialsModel = model;
    // An invalid quest is still kept as the model but supplies no season, so the progress is 0.
    // Null clears both.
    seasonalQuestModel = model && model->IsValid() ? model->SeasonalQuestModel() : nullptr;
}

void SeasonalRewardsTrackProgression::Describe(TypeDescription<SeasonalRewardsTrackProgression> type) {
    type.Interface<IRewardTrackProgression>();
}
DESCRIBED_TYPE(SeasonalRewardsTrackProgression, "Tarrowby.SeasonalRewardsTrackProgression")

}
