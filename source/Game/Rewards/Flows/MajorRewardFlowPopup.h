#pragma once

#include "Game/Rewards/Flows/MajorRewardFlowContainers.h"
#include "Game/Rewards/Flows/RewardItem.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/UI/BasePopup.h"

#include "Hostside/Canvas/FlowLayoutGroup.h"

namespace Tarrowby {

// The grid for a certain number of rewards.
struct RewardLayoutSetting {
    static void Describe(TypeDescription<RewardLayoutSetting> type);

    Vector2Int rewardMinSize;
    int32_t maxColumns = 0;
    Vector2 spacing;
};

// The big reward screen. The first tap opens a chest of rewards, the second sends them to their counters. A single
// reward usually comes without a chest. Without taps, the popup goes on by itself.
class MajorRewardFlowPopup : public BasePopup<MajorRewardFlowPopupConfig> {
public:
    using VFXLevel = Norvex::RewardSetData::VFXLevel;
    using Arguments = Norvex::RewardSetData::Arguments;
    using RewardList = Norvex::UnifiedRewardPopupConfig::RewardList;

    static constexpr size_t MAX_REWARDS = 24;
    static constexpr float MAX_WAIT_TIME_SECONDS = 150;

    static VFXLevel GetVfxLevel(const Norvex::RewardSetData &data, size_t rewardCount);
    // The data of the popup's configuration, or the default.
    const Norvex::RewardSetData &RewardSetData() const;

    void OnButtonTap();
    void OpenContainer();
    // Called by the chest while it opens.
    void ShowContainerVfx();
    void TweenRewards();
    void OnOpenContainerAnimComplete();
    // Called by the clip that shows the popup.
    void TweenContainer();
    void SetInputEnabled(bool value);

    void Display() override;
    void OnShowComplete() override;
    // Lets the rewards fly to their counters before the popup closes.
    void Close() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<MajorRewardFlowPopup> type);

protected:
    bool Setup() override;
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;
    // Does what a tap would do.
    void OnAndroidBackButton() override;

private:
    using Effects = std::vector<Ref<SceneObject>>;

    void SetupRewards(const Norvex::RewardModels &rewards, bool fadeIn);
    void SetupContainerScreen(const Norvex::RewardSetData &data);
    void SetupRewardsScreen(const Norvex::RewardSetData &data);
    static void SetText(Label &label, std::string_view defaultKey, const std::string &overrideKey,
                        const Arguments &args);
    void SetSubtitleText(const std::string &key, const Arguments &args);
    // Names the rewards that could not be granted, and were replaced.
    void ShowDisclaimerIfNeeded(const RewardList &rewards);
    void DestroyDisclaimerItems();
    void SetupAutoContinue(std::optional<float> seconds);
    void CleanupAutoContinue() { autoContinueRoutine.Stop(); }
    const Transform &HudTargetOf(const std::string &rewardKey) const;
    void FinishClosing();
    void ResetContainerVfx();

    Ref<Label> titleText;
    Ref<Label> subtitleText;
    Ref<Label> buttonText;
    Ref<Button> tapToContinueButton;
    Ref<SceneObject> disclaimerPanel;
    Ref<RewardItem> defaultSwappedRewardItem;
    Ref<Label> disclaimerText;

    Ref<RectTransform> rewardContainer;
    Ref<CanvasGroup> rewardCanvasGroup;
    // The positions without and with a subtitle.
    Vector2 rewardContainerDefaultPos;
    Vector2 rewardContainerSubtitlePos;
    std::vector<Ref<RewardItem>> rewardViews;
    Ref<RewardItem> rewardViewTemplate;
    // In seconds. rewardTweenDelay is the time between two rewards.
    float rewardTweenDuration = 0.4f;
    float rewardTweenToHudDuration = 0.4f;
    float rewardTweenDelay = 0.05f;
    Ref<FlowLayoutGroup> rewardsFlowLayout;
    RewardLayoutSetting defaultLayoutSettings;
    // The grid for one reward, for two, and so on.
    std::vector<RewardLayoutSetting> rewardLayoutSettings;
    Ref<Transform> genericRewardTarget;
    Ref<Transform> coinRewardTarget;
    Ref<Transform> heartRewardTarget;

    Ref<MajorRewardFlowContainerManager> containerManager;
    Ref<MajorRewardFlowCustomVfxManager> customVfxManager;
    Ref<RectTransform> childContainer;
    VFXLevel vfxLevelOverride = VFXLevel::None;
    std::vector<Ref<CanvasGroup>> VfxCanvasGroups;
    Effects LargeVfx;
    Effects MediumVfx;
    Effects SmallVfx;
    Effects TinyVfx;
    Effects SingleVfx;
    Effects SaleVfx;
    Ref<Norvex::SoundDefinition> mediumSfx;
    Ref<Norvex::SoundDefinition> bigSfx;
    Ref<Norvex::SoundDefinition> saleSfx;
    Ref<Norvex::SoundDefinition> smallSfx;
    EventList onSetupWithConfig;
    EventList onGiftOpen;
    EventList onHideComplete;

    // Whether the rewards are out of the chest.
    bool opened = false;
    bool isFlyingOff = false;
    VFXLevel vfxLevel = VFXLevel::Tiny;
    size_t numRewardsToDisplay = 0;
    bool skipContainer = false;
    bool useContainerTween = false;
    std::optional<float> openGiftAutoDelay;
    Routine autoContinueRoutine;
    std::vector<Ref<RewardItem>> activeDisclaimerItems;
    // The rewards, where those with the same key are merged into one.
    RewardList mergedRewards;
};

}
