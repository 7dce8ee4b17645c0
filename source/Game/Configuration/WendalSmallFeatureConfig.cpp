#include "Game/Configuration/WendalSmallFeatureConfig.h"

namespace Tarrowby {

using namespace Norvex;

// A new one each time: whoever holds the old one keeps its values.
template <typename Section>
static void Read(const ConfigReader &root, std::string_view key, std::shared_ptr<const Section> &section) {
    const Value *value = root.Find(key);
    if (!value)
        return;
    const auto changed = std::make_shared<Section>();
    changed->FromObject(*value);
    section = changed;
}

static std::string TextOf(const Value *value) { return value && !value->IsNull() ? Convert<std::string>(*value) : ""; }

// None where the key holds no list.
static std::optional<List> ListUnder(const ConfigReader &reader, std::string_view key) {
    const Value *value = reader.Find(key);
    return value && value->IsList() ? std::optional(value->AsList()) : std::nullopt;
}

void WendalSmallFeatureConfig::AnimationSpeed::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("defaultValue", defaultValue);
    for (const Value &speed : ListUnder(reader, "options").value_or(List()))
        options.push_back(ConfigReader::To<float>(speed));
    for (const Value &entry : ListUnder(reader, "optionsOverride").value_or(List())) {
        optionsOverride &read = optionsOverrideList.emplace_back();
        ConfigReader(entry).Read("configSpeed", read.configSpeed).Read("actualSpeed", read.actualSpeed);
    }
}

void WendalSmallFeatureConfig::ReadPlainValues(const ConfigReader &root) {
    // Older names, which give way to the present ones.
    root.Read("enableGameCenter", enableCrossPlay).Read("allowDebugWithGameCenter", allowDebugWithCrossPlay);
    root.Read("gsNumFailuresToShowFirstReloadPopup", gsNumFailuresToShowFirstReloadPopup)
        .Read("gsNumFailuresToShowSecondReloadPopup", gsNumFailuresToShowSecondReloadPopup)
        .Read("vibrationDefaultValue", vibrationDefaultValue)
        .Read("cleanUpOldEventState", cleanUpOldEventState)
        .Read("enableCrossPlay", enableCrossPlay)
        .Read("enableAutoLoginCrossPlay", enableAutoLoginCrossPlay)
        .Read("allowDebugWithCrossPlay", allowDebugWithCrossPlay)
        .Read("autoLoginMaxAttempts", autoLoginMaxAttempts)
        .Read("autoCrossPlayLoginFailures", autoCrossPlayLoginFailures)
        .Read("saveProgressMinLevel", saveProgressMinLevel)
        .Read("switchAccountEnabled", switchAccountEnabled)
        .Read("chatServiceEnabled", chatServiceEnabled)
        .Read("inviteShareEnabled", inviteShareEnabled)
        .Read("friendsTabEnabled", friendsTabEnabled)
        .Read("useShortUrl", useShortUrl)
        .Read("hideUnattributedFriends", hideUnattributedFriends)
        .Read("removeFriendsEnabled", removeFriendsEnabled)
        .Read("disableMapPan", disableMapPan)
        .Read("playLevelButtonSkipMapIdleAnimations", playLevelButtonSkipMapIdleAnimations)
        .Read("playLevelButtonDifficulty", playLevelButtonDifficulty)
        .Read("badgeShowSkipMapIdleAnimations", badgeShowSkipMapIdleAnimations)
        .Read("enableStandardBadgeViewOverrides", enableStandardBadgeViewOverrides)
        .Read("enableRainbowRunIslandTransitions", enableRainbowRunIslandTransitions)
        .Read("showDailyPageBannerCheckBoxes", showDailyPageBannerCheckBoxes)
        .Read("badgeTriggerExecutionTime", badgeTriggerExecutionTime)
        .Read("badgeSliderExecutionTime", badgeSliderExecutionTime)
        .Read("inLevelBannerEnabled", inLevelBannerEnabled)
        .Read("postFlowV2", postFlowV2)
        .Read("tapToSkipLevelWinFlow", tapToSkipLevelWinFlow)
        .Read("enablePreGameScreenPostLevelFlow", enablePreGameScreenPostLevelFlow)
        .Read("avgSRCWinStreakHistoryLimit", avgSRCWinStreakHistoryLimit)
        .Read("oomBannerEnable", oomBannerEnable)
        .Read("oomGoalRemainBannerPercent", oomGoalRemainBannerPercent)
        .Read("oomBannerOnlyDelay", oomBannerOnlyDelay)
        .Read("oomBannerGoalDelay", oomBannerGoalDelay)
        .Read("grantRewardsForOOMAdWatchFail", grantRewardsForOOMAdWatchFail)
        .Read("enableOutOfLivesV1", enableOutOfLivesV1)
        .Read("useCRMStore", useCRMStore)
        .Read("neutralPayerTypeValue", neutralPayerTypeValue);
}

void WendalSmallFeatureConfig::ReadLists(const ConfigReader &root) {
    if (const std::optional<List> names = ListUnder(root, "oolButtonsOrder")) {
        oolButtonsOrder.clear();
        for (const Value &name : *names)
            oolButtonsOrder.push_back(TextOf(&name));
    }
    if (const std::optional<List> animations = ListUnder(root, "newPetAnimation")) {
        newPetAnimation.clear();
        for (const Value &entry : *animations) {
            const ConfigReader reader(entry);
            newPetAnimation.push_back({TextOf(reader.Find("key"))});
            reader.Read("active", newPetAnimation.back().active);
        }
    }
}

bool WendalSmallFeatureConfig::IsNewPetAnimationActive(std::string_view animationKey) const {
    const auto found = std::ranges::find(newPetAnimation, animationKey, &NewPetAnimation::key);
    return !animationKey.empty() && found != newPetAnimation.end() && found->active;
}

void WendalSmallFeatureConfig::FromObject(const Value &value) {
    const ConfigReader root(value);
    ReadPlainValues(root);
    ReadLists(root);
    Read(root, "animationSpeed", animationSpeed);
    Read(root, "accelerator", acceleratorConfig);
    Read(root, "block", blockConfig);
    Read(root, "doober", dooberConfig);
    Read(root, "effect", effectConfig);
    Read(root, "gameplay", gameplayConfig);
    Read(root, "haptics", hapticsConfig);
    if (const Value *generic = root.Find("pgbGeneric"); generic && generic->IsDictionary()) {
        genericPGBs.clear();
        for (const auto &[name, isGeneric] : generic->AsDictionary())
            if (ConfigReader::To<bool>(isGeneric))
                genericPGBs.emplace(name);
    }
}

void WendalSmallFeatureConfig::Describe(TypeDescription<WendalSmallFeatureConfig> type) {
    type.Interface<IBlockConfigProvider>()
        .Interface<IDooberConfigProvider>()
        .Interface<INewPetAnimationConfigProvider>()
        .Interface<IEffectConfigProvider>()
        .Interface<IGameplayConfigProvider>()
        .Interface<IHapticsConfigProvider>()
        .Mark(ConfigRootAttribute{"wendalSmallFeature"});
}
void WendalSmallFeatureConfigHandler::Describe(TypeDescription<WendalSmallFeatureConfigHandler> type) {
    type.Base<ConfigRootHandler<WendalSmallFeatureConfig>>();
}
DESCRIBED_TYPE(WendalSmallFeatureConfig, "Tarrowby.WendalSmallFeatureConfig")
DESCRIBED_TYPE(WendalSmallFeatureConfigHandler, "Tarrowby.WendalSmallFeatureConfigHandler")

}
