/*
 * Reads the root "smallFeature", a collection of settings for many features. The outer
 * FromObject() hands each group to the FromObject() of its own record, while simple switches go
 * straight into fields. Check() is a separate step that looks at the hearts alone and rejects
 * numbers that contradict each other. The class is also described as an IFacebookLoginConfig,
 * through which the login setting can be read.
 */
#include "Game/Configuration/SmallFeatureConfig.h"

#include "Engine/Services/Configuration/OfferingRootHandler.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

void SmallFeatureConfig::Urls::FromObject(const Value &value) {
    ConfigReader(value).Read("support", support).Read("deleteAppleAccount", deleteAppleAccount);
}

void SmallFeatureConfig::IncentivizedUpdate::Version::FromObject(const Value &value) {
    ConfigReader(value).Read("required", required).Read("optional", optional).Read("url", url);
}

void SmallFeatureConfig::IncentivizedUpdate::FromObject(const Value &value) {
    // Each platform has its own optional Version, so the required versions and links can differ
    // between them.
    ConfigReader(value)
        .ReadAnew("rewards", rewards)
        .Read("isUpdateRewardEnabled", isUpdateRewardEnabled)
        .Read("android", android)
        .Read("amazon", amazon)
        .Read("ios", ios)
        .Read("flexion", flexion);
}

void SmallFeatureConfig::CooldownConstants::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("sendMessages", sendMessages)
        .Read("signInPopupDays", signInPopupDays)
        .Read("signInPopupCooldownMultiplier", signInPopupCooldownMultiplier)
        .Read("signInPopupMaxSurfaceCount", signInPopupMaxSurfaceCount)
        .Read("useDynamicMapBadgeTimeout", useDynamicMapBadgeTimeout);
}

// The record itself is the map: its members go straight into loggers, with no key in between.
void SmallFeatureConfig::Logging::FromObject(const Value &value) { ConfigReader::Into(value, loggers); }

void SmallFeatureConfig::FreeUnlimitedLivesOnPurchase::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("enabled", enabled)
        .Read("amount", amount)
        .Read("cooldown", cooldown)
        .Read("minPrice", minPrice);
}

void SmallFeatureConfig::HeartConfig::FromObject(const Value &value) {
    // maxRegen starts at 0, which Check() rejects, so a new heartConfig has to name it.
    ConfigReader(value)
        .Read("heartCooldown", heartCooldown)
        .Read("maxHearts", maxHearts)
        .Read("maxRegen", maxRegen)
        .Read("canPurchasePastSoftCap", canPurchasePastSoftCap)
        .Read("consumeHeartOnEnterLevel", consumeHeartOnEnterLevel);
}

void SmallFeatureConfig::StoreUtilConfig::FromObject(const Value &value) {
    ConfigReader(value).Read("entryPointToProductType", entryPointToProductType);
}

void SmallFeatureConfig::TopHudProgressBarConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .ReadDefaulted("enabled", enabled)
        .ReadDefaulted("colorSwapThresholdPercent", colorSwapThresholdPercent);
}

void SmallFeatureConfig::FromObject(const Value &value) {
    // The keys belong to the configuration's format and don't always match the fields: "storeUtil"
    // fills storeUtilConfig, and "levelTopHudProgressBar" fills levelTopHudProgressBarConfig. A
    // field can be renamed without touching the configuration, a key can't.
    ConfigReader(value)
        .Read("urls", urls)
        .Read("incentivizedUpdate", incentivizedUpdate)
        .Read("cooldownConstants", cooldownConstants)
        .Read("logging", logging)
        .Read("freeUnlimitedLivesOnPurchase", freeUnlimitedLivesOnPurchase)
        .Read("heartConfig", heartConfig)
        .Read("facebookConnectEnabled", facebookConnectEnabled)
        .Read("googleSignInEnabled", googleSignInEnabled)
        .ReadDefaulted("fbAutoLoginOnOAuthException", fbAutoLoginOnOAuthException, false)
        .Read("timedRewardUnlockLevelOverride", timedRewardUnlockLevelOverride)
        .Read("disableUnlimitedRewardBadge", disableUnlimitedRewardBadge)
        .Read("disableWelcomeScreen", disableWelcomeScreen)
        .Read("disablePreLevelGoodLuckBanner", disablePreLevelGoodLuckBanner)
        .Read("disableHourGlassAnimation", disableHourGlassAnimation)
        .ReadInPlace("storeUtil", storeUtilConfig)
        .Read("purchaseDisclaimerText", purchaseDisclaimerText)
        .Read("petChargeScale", petChargeScale)
        .Read("alternateIcon", alternateIcon, As::TextOnly)
        .Read("levelTopHudABTest", levelTopHudABTest)
        .Read("levelCanvasABTest", levelCanvasABTest)
        .ReadAnew("levelTopHudProgressBar", levelTopHudProgressBarConfig);
}

void SmallFeatureConfig::Check() const {
    // Without a heartConfig, both tests are skipped and nothing is thrown.
    if (heartConfig && heartConfig->maxRegen < 1)
        throw FormatError("heartConfig.maxRegen has to be at least 1: a new player would have no hearts");
    // A maxHearts below 1 means no limit, so there is nothing to compare. With maxHearts 5, a
    // maxRegen of 5 passes and 6 throws; with maxHearts 0, a maxRegen of 6 passes.
    if (heartConfig && heartConfig->maxHearts > 0 && heartConfig->maxRegen > heartConfig->maxHearts)
        throw FormatError(Format("heartConfig.maxRegen is {0}, but there can only be {1} hearts", heartConfig->maxRegen,
                                 heartConfig->maxHearts));
}

void SmallFeatureConfig::Describe(TypeDescription<SmallFeatureConfig> type) {
    type.Interface<IFacebookLoginConfig>().Mark(ConfigRootAttribute{"smallFeature"});
}
using SmallFeatureConfigHandler = OfferingRootHandler<SmallFeatureConfig, IFacebookLoginConfig>;
// The handler is registered through its alias, because the comma between its template arguments
// would split the macro's first argument in two.
DESCRIBED_TYPE(SmallFeatureConfig, "Tarrowby.SmallFeatureConfig")
DESCRIBED_TYPE(SmallFeatureConfigHandler, "Tarrowby.SmallFeatureConfigHandler")

}
