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

static void ReadNames(const ConfigReader &root, std::string_view key, std::vector<std::string> &names) {
    if (const std::optional<List> list = ListUnder(root, key)) {
        names.clear();
        for (const Value &name : *list)
            names.push_back(TextOf(&name));
    }
}

// Those that the dictionary says true of.
static void ReadChosenNames(const ConfigReader &root, std::string_view key, std::set<std::string, std::less<>> &names) {
    const Value *choices = root.Find(key);
    if (!choices)
        return;
    names.clear();
    for (const auto &[name, isChosen] : choices->IsDictionary() ? choices->AsDictionary() : Dictionary()) {
        if (ConfigReader::To<bool>(isChosen))
            names.emplace(name);
    }
}

static void ReadPetAnimations(const ConfigReader &root, std::string_view key,
                              std::vector<WendalSmallFeatureConfig::NewPetAnimation> &animations) {
    if (const std::optional<List> list = ListUnder(root, key)) {
        animations.clear();
        for (const Value &entry : *list) {
            const ConfigReader reader(entry);
            animations.push_back({TextOf(reader.Find("key"))});
            reader.Read("active", animations.back().active);
        }
    }
}

// The order counts: a value that makes no sense ends the reading, and of two keys for one field the later holds.
void WendalSmallFeatureConfig::FromObject(const Value &value) {
    const ConfigReader root(value);
    Read(root, "animationSpeed", animationSpeed);
    Read(root, "doober", dooberConfig);
    root.Read("gsNumFailuresToShowFirstReloadPopup", gsNumFailuresToShowFirstReloadPopup)
        .Read("gsNumFailuresToShowSecondReloadPopup", gsNumFailuresToShowSecondReloadPopup)
        .Read("vibrationDefaultValue", vibrationDefaultValue)
        .Read("chatServiceEnabled", chatServiceEnabled)
        .Read("cleanUpOldEventState", cleanUpOldEventState)
        .Read("timedRewardUnlockLevelOverride", timedRewardUnlockLevelOverride)
        .Read("useCRMStore", useCRMStore)
        .Read("postFlowV2", postFlowV2)
        .Read("disableMapPan", disableMapPan)
        .Read("grantRewardsForOOMAdWatchFail", grantRewardsForOOMAdWatchFail)
        .Read("tapToSkipLevelWinFlow", tapToSkipLevelWinFlow)
        .Read("enableGameCenter", enableCrossPlay)
        .Read("enableCrossPlay", enableCrossPlay)
        .Read("enableAutoLoginCrossPlay", enableAutoLoginCrossPlay)
        .Read("autoLoginMaxAttempts", autoLoginMaxAttempts)
        .Read("autoCrossPlayLoginFailures", autoCrossPlayLoginFailures)
        .Read("allowDebugWithGameCenter", allowDebugWithCrossPlay)
        .Read("allowDebugWithCrossPlay", allowDebugWithCrossPlay)
        .Read("inviteShareEnabled", inviteShareEnabled)
        .Read("friendsTabEnabled", friendsTabEnabled)
        .Read("playLevelButtonSkipMapIdleAnimations", playLevelButtonSkipMapIdleAnimations)
        .Read("badgeShowSkipMapIdleAnimations", badgeShowSkipMapIdleAnimations)
        .Read("useShortUrl", useShortUrl)
        .Read("saveProgressMinLevel", saveProgressMinLevel)
        .Read("inLevelBannerEnabled", inLevelBannerEnabled)
        .Read("hideUnattributedFriends", hideUnattributedFriends)
        .Read("removeFriendsEnabled", removeFriendsEnabled)
        .Read("switchAccountEnabled", switchAccountEnabled);
    Read(root, "accelerator", acceleratorConfig);
    root.Read("enableOutOfLivesV1", enableOutOfLivesV1)
        .Read("enablePreGameScreenPostLevelFlow", enablePreGameScreenPostLevelFlow)
        .Read("enableStandardBadgeViewOverrides", enableStandardBadgeViewOverrides);
    ReadNames(root, "oolButtonsOrder", oolButtonsOrder);
    root.Read("badgeTriggerExecutionTime", badgeTriggerExecutionTime)
        .Read("badgeSliderExecutionTime", badgeSliderExecutionTime);
    Read(root, "block", blockConfig);
    root.Read("playLevelButtonDifficulty", playLevelButtonDifficulty);
    Read(root, "gameplay", gameplayConfig);
    Read(root, "effect", effectConfig);
    root.Read("neutralPayerTypeValue", neutralPayerTypeValue)
        .Read("enableRainbowRunIslandTransitions", enableRainbowRunIslandTransitions)
        .Read("avgSRCWinStreakHistoryLimit", avgSRCWinStreakHistoryLimit)
        .Read("oomBannerEnable", oomBannerEnable)
        .Read("oomGoalRemainBannerPercent", oomGoalRemainBannerPercent)
        .Read("oomBannerOnlyDelay", oomBannerOnlyDelay)
        .Read("oomBannerGoalDelay", oomBannerGoalDelay);
    Read(root, "haptics", hapticsConfig);
    ReadChosenNames(root, "pgbGeneric", genericPGBs);
    root.Read("showDailyPageBannerCheckBoxes", showDailyPageBannerCheckBoxes);
    ReadPetAnimations(root, "newPetAnimation", newPetAnimation);
}

bool WendalSmallFeatureConfig::IsNewPetAnimationActive(std::string_view animationKey) const {
    const auto found = std::ranges::find(newPetAnimation, animationKey, &NewPetAnimation::key);
    return !animationKey.empty() && found != newPetAnimation.end() && found->active;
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
