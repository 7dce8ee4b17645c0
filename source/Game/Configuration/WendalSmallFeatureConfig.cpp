/*
 * Reads the root "wendalSmallFeature" into one flat object of switches, limits and nested
 * settings. The nested types read themselves through their own FromObject, while the settings for
 * blocks, doobers, effects, gameplay and haptics are held as shared pointers to const objects.
 * Engine code can reach those through the provider interfaces that Describe registers, without
 * knowing this class. Apart from the reading, the only logic is the lookup of pet animations by
 * key.
 */
#include "Game/Configuration/WendalSmallFeatureConfig.h"

#include "Engine/Services/Configuration/OfferingRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

// One replacement of a chosen speed: with configSpeed 2 and actualSpeed 1.5, a player who picks 2
// gets 1.5.
void WendalSmallFeatureConfig::AnimationSpeed::optionsOverride::FromObject(const Value &value) {
    ConfigReader(value).Read("configSpeed", configSpeed).Read("actualSpeed", actualSpeed);
}

// The key "optionsOverride" fills optionsOverrideList, because the nested type already has the
// name of the key.
void WendalSmallFeatureConfig::AnimationSpeed::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("defaultValue", defaultValue)
        .Read("options", options)
        .Read("optionsOverride", optionsOverrideList);
}

// The key is converted to text because IsNewPetAnimationActive compares it with a text.
void WendalSmallFeatureConfig::NewPetAnimation::FromObject(const Value &value) {
    ConfigReader(value).Read("key", key, As::ConvertedText).Read("active", active);
}

// Any value that is not a dictionary is ignored, and the names stay as they were.
void WendalSmallFeatureConfig::PGBGeneric::FromObject(const Value &value) {
    if (value.IsDictionary())
        ConfigReader::Into(value, genericPGBs);
}

// The keys are the contract with the configuration and don't always match the fields: "block"
// fills blockConfig, and "doober" fills dooberConfig. A field can be renamed freely, but a changed
// key no longer finds its setting. Where ReadEither is used, two keys lead to the same field, so
// configurations with either name work.
void WendalSmallFeatureConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("animationSpeed", animationSpeed)
        .Read("doober", dooberConfig)
        .Read("gsNumFailuresToShowFirstReloadPopup", gsNumFailuresToShowFirstReloadPopup)
        .Read("gsNumFailuresToShowSecondReloadPopup", gsNumFailuresToShowSecondReloadPopup)
        .Read("vibrationDefaultValue", vibrationDefaultValue)
        .Read("chatServiceEnabled", chatServiceEnabled)
        .Read("cleanUpOldEventState", cleanUpOldEventState)
        .Read("useCRMStore", useCRMStore)
        .Read("postFlowV2", postFlowV2)
        .Read("disableMapPan", disableMapPan)
        .Read("grantRewardsForOOMAdWatchFail", grantRewardsForOOMAdWatchFail)
        .Read("tapToSkipLevelWinFlow", tapToSkipLevelWinFlow)
        .ReadEither("enableGameCenter", "enableCrossPlay", enableCrossPlay)
        .Read("enableAutoLoginCrossPlay", enableAutoLoginCrossPlay)
        .Read("autoLoginMaxAttempts", autoLoginMaxAttempts)
        .Read("autoCrossPlayLoginFailures", autoCrossPlayLoginFailures)
        .ReadEither("allowDebugWithGameCenter", "allowDebugWithCrossPlay", allowDebugWithCrossPlay)
        .Read("inviteShareEnabled", inviteShareEnabled)
        .Read("friendsTabEnabled", friendsTabEnabled)
        .Read("playLevelButtonSkipMapIdleAnimations", playLevelButtonSkipMapIdleAnimations)
        .Read("badgeShowSkipMapIdleAnimations", badgeShowSkipMapIdleAnimations)
        .Read("useShortUrl", useShortUrl)
        .Read("saveProgressMinLevel", saveProgressMinLevel)
        .Read("inLevelBannerEnabled", inLevelBannerEnabled)
        .Read("hideUnattributedFriends", hideUnattributedFriends)
        .Read("removeFriendsEnabled", removeFriendsEnabled)
        .Read("switchAccountEnabled", switchAccountEnabled)
        .Read("accelerator", acceleratorConfig)
        .Read("enableOutOfLivesV1", enableOutOfLivesV1)
        .Read("enablePreGameScreenPostLevelFlow", enablePreGameScreenPostLevelFlow)
        .Read("enableStandardBadgeViewOverrides", enableStandardBadgeViewOverrides)
        .Read("oolButtonsOrder", oolButtonsOrder, As::ConvertedText)
        .Read("badgeTriggerExecutionTime", badgeTriggerExecutionTime)
        .Read("badgeSliderExecutionTime", badgeSliderExecutionTime)
        .Read("block", blockConfig)
        .Read("playLevelButtonDifficulty", playLevelButtonDifficulty)
        .Read("gameplay", gameplayConfig)
        .Read("effect", effectConfig)
        .Read("neutralPayerTypeValue", neutralPayerTypeValue)
        .Read("enableRainbowRunIslandTransitions", enableRainbowRunIslandTransitions)
        .Read("avgSRCWinStreakHistoryLimit", avgSRCWinStreakHistoryLimit)
        .Read("oomBannerEnable", oomBannerEnable)
        .Read("oomGoalRemainBannerPercent", oomGoalRemainBannerPercent)
        .Read("oomBannerOnlyDelay", oomBannerOnlyDelay)
        .Read("oomBannerGoalDelay", oomBannerGoalDelay)
        .Read("haptics", hapticsConfig)
        .Read("pgbGeneric", pgbGeneric)
        .Read("showDailyPageBannerCheckBoxes", showDailyPageBannerCheckBoxes)
        .Read("newPetAnimation", newPetAnimation);
}

// The first entry with the key decides, even if a later one differs: with "cat" inactive and then
// "cat" active, the answer is false. An unknown key also gives false.
bool WendalSmallFeatureConfig::IsNewPetAnimationActive(std::string_view animationKey) const {
    const auto found = std::ranges::find(newPetAnimation, animationKey, &NewPetAnimation::key);
    // An entry without a key keeps an empty one, so an empty request could match it; the first
    // test rules that out. The test against end() must come before the entry is read.
    return !animationKey.empty() && found != newPetAnimation.end() && found->active;
}

// The interfaces here are the same six that the handler below lists and the class derives from. A
// new provider interface belongs in all three places.
void WendalSmallFeatureConfig::Describe(TypeDescription<WendalSmallFeatureConfig> type) {
    type.Interface<IBlockConfigProvider>()
        .Interface<IDooberConfigProvider>()
        .Interface<INewPetAnimationConfigProvider>()
        .Interface<IEffectConfigProvider>()
        .Interface<IGameplayConfigProvider>()
        .Interface<IHapticsConfigProvider>()
        .Mark(ConfigRootAttribute{"wendalSmallFeature"});
}
using WendalSmallFeatureConfigHandler =
    OfferingRootHandler<WendalSmallFeatureConfig, IBlockConfigProvider, IDooberConfigProvider,
                        INewPetAnimationConfigProvider, IEffectConfigProvider, IGameplayConfigProvider,
                        IHapticsConfigProvider>;
DESCRIBED_TYPE(WendalSmallFeatureConfig, "Tarrowby.WendalSmallFeatureConfig")
DESCRIBED_TYPE(WendalSmallFeatureConfigHandler, "Tarrowby.WendalSmallFeatureConfigHandler")

}
