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

// Implemented by configurations of events whose rewards come in a box of their own.
class IUnifiedRewardBoxOverrideConfig {
public:
    virtual ~IUnifiedRewardBoxOverrideConfig() = default;
    // Whether even a single reward comes in the box.
    virtual bool AlwaysShowBox() const = 0;
    virtual WeakReference OpenedBoxSprite() const = 0;
    virtual WeakReference ClosedBoxSprite() const = 0;
};

// Shows what the player has just been given: one reward after the other out of a box, or a single one by itself.
class UnifiedRewardPopup final : public BasePopup<Norvex::UnifiedRewardPopupConfig> {
public:
    bool SingleReward() const;
    // Shows the next reward, or closes the popup after the last one.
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
    // Shows the sprite only if the request number is still the same once it has loaded.
    void LoadSprite(const WeakReference &reference, const uint32_t &request, Delegate<void(const Ref<Sprite> &)> show);

    Ref<Animator> claimedItemsAnimator;
    Ref<Label> mainTitleText;
    Ref<Label> subTitleText;
    // The buttons to go on: openButton if there are several rewards, claimButton if there is a single one.
    Ref<SceneObject> openButton;
    Ref<SceneObject> claimButton;
    // Shows the text "next", or "claim" for the last reward.
    Ref<Label> openButtonText;
    // The number of rewards left in the box. Hidden when the box is empty.
    Ref<SceneObject> rewardCount;
    Ref<Label> rewardCountText;
    Ref<Image> rewardItemImage;
    Ref<Label> rewardItemAmountText;
    // Only timed rewards show their name.
    Ref<Label> rewardItemNameText;
    Ref<Image> openRewardBoxImage;
    Ref<Image> closedRewardBoxImage;
    Ref<Norvex::SoundDefinition> rewardFlySoundDefinition;
    Ref<ClipPlayer> backgroundSpinnerAnimation;

    Ref<Sprite> defaultOpenRewardBoxSprite;
    Ref<Sprite> defaultClosedRewardBoxSprite;
    Norvex::UnifiedRewardPopupConfig::RewardList rewardsToDisplay;
    // The index of the next reward, not of the shown one.
    size_t currentRewardIndex = 0;
    uint32_t boxRequest = 0;
    uint32_t iconRequest = 0;
};

}
