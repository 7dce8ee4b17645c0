/*
 * Registers the popup configurations for returning players, with AchievementPopupConfig as their
 * described base.
 */
#include "Game/Retention/RetentionPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void LapsedUserPopupConfig::Describe(TypeDescription<LapsedUserPopupConfig> type) {
    type.Base<AchievementPopupConfig>();
}
void LapsedPlayerV2DailyPagePopupConfig::Describe(TypeDescription<LapsedPlayerV2DailyPagePopupConfig> type) {
    type.Base<AchievementPopupConfig>();
}
// The registered names are plain strings that nothing compares with the C++ names, so renaming a
// type leaves its string as it was.
DESCRIBED_TYPE(LapsedUserPopupConfig, "Tarrowby.LapsedUserPopupConfig")
DESCRIBED_TYPE(LapsedPlayerV2DailyPagePopupConfig, "Tarrowby.LapsedPlayerV2DailyPagePopupConfig")
DESCRIBED_TYPE(ScriptableEventPopupConfig<LapsedUserPopupConfig>, "Tarrowby.ScriptableLapsedUserPopupCongfig")

}
