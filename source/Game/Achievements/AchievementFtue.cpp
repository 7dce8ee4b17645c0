/*
 * Decides whether an achievement's guide may appear by comparing a counter in the model's state
 * with a limit. The limit comes from the achievement's own configuration or else from this asset,
 * so one asset can serve many achievements while each keeps its own count.
 */
#include "Game/Achievements/AchievementFtue.h"

#include "Game/Achievements/BaseAchievementModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool AchievementFtue::ShouldShow(AbstractAchievementModel &model, bool incrementIfTrue) const {
    // With a limit of 1 and a count of 0, the first call returns true and raises the count to 1;
    // the next finds 1 < 1 and returns false. A limit of 0 never shows the guide.
    const bool should = GetShownCount(model) < MaxShowCount(model);
    if (should && incrementIfTrue)
        IncrementShown(model);
    return should;
}

void AchievementFtue::IncrementShown(AbstractAchievementModel &model) const {
    SetShownCount(model, GetShownCount(model) + 1);
}

int32_t AchievementFtue::MaxShowCount(const AbstractAchievementModel &model) const {
    return model.ConfigData<int32_t>(showCountConfigOverride, showCount);
}
int32_t AchievementFtue::GetShownCount(const AbstractAchievementModel &model) const {
    return model.GetStateData<int32_t>(stateDataId, defaultShownCount);
}
void AchievementFtue::SetShownCount(AbstractAchievementModel &model, int32_t count) const {
    model.SetStateData(stateDataId, count);
}

void AchievementFtue::Describe(TypeDescription<AchievementFtue> type) {
    type.Base<DataAsset>()
        .Fields<&AchievementFtue::stateDataId, &AchievementFtue::showCountConfigOverride, &AchievementFtue::showCount,
                &AchievementFtue::defaultShownCount>();
}
DESCRIBED_TYPE(AchievementFtue, "Tarrowby.AchievementFtue")

}
