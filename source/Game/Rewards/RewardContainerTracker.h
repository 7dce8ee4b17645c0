#pragma once

#include "Game/Rewards/RewardSets.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
}
namespace Norvex {
struct PopupConfig;
}

// A strip of chests that shows how far the player has come.
namespace Tarrowby {

class RewardContainerProvider;

class RewardContainerTrackerGift final : public Component {
public:
    void Setup(const IContainerTrackerRewardSetData::ContainerData &data, bool completed);
    void PlayOpenAnimation();
    // Called by the opening clip.
    void SwitchToOpenSprite() { containerImage->SetSprite(openSprite.Get()); }

    static void Describe(TypeDescription<RewardContainerTrackerGift> type);

private:
    Ref<ClipPlayer> animator;
    Ref<AnimationClip> openAnimationClip;
    Ref<Image> containerImage;
    Ref<SceneObject> checkmark;
    Ref<CanvasGroup> canvasGroup;
    Ref<RewardContainerProvider> containerProvider;

    Ref<Sprite> openSprite;
};

class RewardContainerTracker final : public Component {
public:
    // Hides the strip if there are fewer than two chests.
    void Setup(const Norvex::PopupConfig &popupConfig);
    void Setup(const std::vector<IContainerTrackerRewardSetData::ContainerData> &giftData, int32_t progress);
    // Calls Setup for content files, which pass the PopupConfig in a Value.
    void SetupFor(const Value &popupConfig);
    void Hide();
    // Opens the next chest.
    void OpenGift();

    static void Describe(TypeDescription<RewardContainerTracker> type);

private:
    std::vector<Ref<RewardContainerTrackerGift>> gifts;
    int32_t currGift = 0;
};

}
