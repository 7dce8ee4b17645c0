#pragma once

#include "Game/UI/BasePopup.h"

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Foundation/Asset.h"

namespace Hostside {
class ClipPlayer;
class Image;
class Label;
class Sprite;
}

namespace Norvex {
struct RewardModel;
}

namespace Tarrowby {

// For the configuration of an event whose rewards come in a box of its own.
class IUnifiedRewardBoxOverrideConfig {
public:
    virtual ~IUnifiedRewardBoxOverrideConfig() = default;
    // Also for a single reward.
    virtual bool AlwaysShowBox() const = 0;
    virtual WeakReference OpenedBoxSprite() const = 0;
    virtual WeakReference ClosedBoxSprite() const = 0;
};

// Shows what the player has just been given: one reward after the other out of a box, or a single one by itself.
class UnifiedRewardPopup final : public BasePopup<Norvex::UnifiedRewardPopupConfig> {
public:
    bool SingleReward() const;
    // After the last reward it closes.
    void Next();

    void Display() override;
    void Close() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<UnifiedRewardPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;
    // Does what a tap would do.
    void OnAndroidBackButton() override;

private:
    void SetupBoxArt();
    const Norvex::RewardModel *GetNextReward();
    void ShowWhatIsLeft(size_t count) const;
    void UpdateTextAndIcon(const Norvex::RewardModel &reward);
    void ShowIcon(const Ref<Sprite> &icon);
    // Not if the number has changed by the time that it comes.
    void LoadSprite(const WeakReference &reference, const uint32_t &request, Delegate<void(const Ref<Sprite> &)> show);

    Ref<Animator> claimedItemsAnimator;
    Ref<Label> mainTitleText;
    Ref<Label> subTitleText;
    // For several rewards, and for one.
    Ref<SceneObject> openButton;
    Ref<SceneObject> claimButton;
    // The last of several is claimed.
    Ref<Label> openButtonText;
    // How many are still in the box. The whole is hidden when it is empty.
    Ref<SceneObject> rewardCount;
    Ref<Label> rewardCountText;
    Ref<Image> rewardItemImage;
    Ref<Label> rewardItemAmountText;
    // Only of what has a time.
    Ref<Label> rewardItemNameText;
    Ref<Image> openRewardBoxImage;
    Ref<Image> closedRewardBoxImage;
    Ref<Norvex::SoundDefinition> rewardFlySoundDefinition;
    Ref<ClipPlayer> backgroundSpinnerAnimation;

    Ref<Sprite> defaultOpenRewardBoxSprite;
    Ref<Sprite> defaultClosedRewardBoxSprite;
    Norvex::UnifiedRewardPopupConfig::RewardList rewardsToDisplay;
    // How many have been taken from the list.
    size_t currentRewardIndex = 0;
    uint32_t boxRequest = 0;
    uint32_t iconRequest = 0;
};

}
