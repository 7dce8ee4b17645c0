/*
 * Ties the validity of an achievement popup's configuration to a lookup by its ID, so the answer
 * can change as models come and go.
 */
#include "Game/Achievements/AchievementPopupConfig.h"

#include "Game/Achievements/IAchievementModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool AchievementPopupConfig::Valid() const { return IAchievementModelManager::HasModelOf(ID); }

void AchievementPopupConfig::Describe(TypeDescription<AchievementPopupConfig> type) { type.Base<EventPopupConfig>(); }
DESCRIBED_TYPE(AchievementPopupConfig, "Tarrowby.AchievementPopupConfig")

}
