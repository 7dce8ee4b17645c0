#include "Game/Configuration/SmallFeatureConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

void SmallFeatureConfig::FromObject(const Value &value) {
    const Norvex::ConfigReader reader(value);
    if (reader.Find("cooldownConstants")) {
        CooldownConstants &pauses = cooldownConstants.emplace();
        reader.Section("cooldownConstants")
            .Read("signInPopupDays", pauses.signInPopupDays)
            .Read("signInPopupCooldownMultiplier", pauses.signInPopupCooldownMultiplier)
            .Read("signInPopupMaxSurfaceCount", pauses.signInPopupMaxSurfaceCount);
    }
    reader.Read("facebookConnectEnabled", facebookConnectEnabled);
    reader.Read("purchaseDisclaimerText", purchaseDisclaimerText);
    reader.Read("disableHourGlassAnimation", disableHourGlassAnimation);
    levelTopHudProgressBarConfig = {};
    reader.Section("levelTopHudProgressBar")
        .Read("enabled", levelTopHudProgressBarConfig.enabled)
        .Read("colorSwapThresholdPercent", levelTopHudProgressBarConfig.colorSwapThresholdPercent);
    reader.Read("petChargeScale", petChargeScale);
    reader.Read("levelTopHudABTest", levelTopHudABTest);
    reader.Read("levelCanvasABTest", levelCanvasABTest);
}

void SmallFeatureConfig::Describe(TypeDescription<SmallFeatureConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"smallFeature"});
}
DESCRIBED_TYPE(SmallFeatureConfig, "Tarrowby.SmallFeatureConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<SmallFeatureConfig>, "Tarrowby.SmallFeatureConfigHandler")

}
