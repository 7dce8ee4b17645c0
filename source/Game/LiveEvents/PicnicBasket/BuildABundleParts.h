#pragma once

#include "Game/Rewards/Flows/RewardItem.h"

#include "Foundation/Signal.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
}

namespace Tarrowby {

class BuildABundleBasket final : public Component {
public:
    Signal<BuildABundleBasket> onBasketAnimComplete;

    // Called at the end of the basket's clip.
    void AnimComplete() { onBasketAnimComplete.Raise(); }

    static void Describe(TypeDescription<BuildABundleBasket> type);
};

// A place in the basket: empty, or with a reward that the player has chosen.
class BuildABundleSelectionSlot final : public RewardItem {
public:
    bool IsFilled() const { return isFilled; }
    // Shows the reward in the slot, and plays the slot's clip.
    void UpdateSlot(const Norvex::RewardModel &reward);
    void Deselect();

    static void Describe(TypeDescription<BuildABundleSelectionSlot> type);

private:
    void SetFilled(bool filled);

    Ref<ClipPlayer> anim;
    Ref<AnimationClip> choiceMade;
    Ref<SceneObject> emptyBacking, rewardBacking, sparkleObject;

    bool isFilled = false;
};

}
