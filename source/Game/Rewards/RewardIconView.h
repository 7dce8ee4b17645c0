#pragma once

#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/Rewards/RewardModel.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Scene/SceneObject.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// The icon and amount of a reward, with effects such as a shine.
class RewardIconView final : public Component {
public:
    struct ViewData {
        Ref<Hostside::Sprite> Sprite;
        int32_t Amount = 0;
    };

    void UpdateViewData(const ViewData &viewData);
    // Sets the reward's icon and amount, or hides the view if the reward has no icon.
    void UpdateViewData(const Norvex::RewardModel &reward);
    void SetIconSprite(Sprite *sprite);

    void Display() { Host()->SetActive(true); }
    void Dismiss() { Host()->SetActive(false); }
    void PlayRewardShine() const;
    void PlaySparklePfx() const;

    static void Describe(TypeDescription<RewardIconView> type);

private:
    Ref<Image> rewardImage;
    Ref<Label> rewardAmountText;
    // All of these may be null.
    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> rewardShineAnimationClip;
    Ref<ParticleSystem> sparkleParticleSystem;

    LatestSprite icon;
};

}
