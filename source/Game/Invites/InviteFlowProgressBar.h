#pragma once

#include "Game/Invites/IInviteFlowProgressBar.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class Label;
class LayoutElement;
}

namespace Tarrowby {

class FillSlicedImageWithOffsets;
class GenericRewardTooltip;
class InviteFlowModel;
class RewardHolderView;

// The bar on the panel of friends that counts invited friends towards the next rewards. If it is full when it is shown,
// the player gets these rewards.
class InviteFlowProgressBar final : public Norvex::AbstractBindableComponent, public IInviteFlowProgressBar {
public:
    void Bind() override;
    void Unbind() override {}

    // Pays a full tier and shows what it gave, then the next one if that is full too.
    void TryShowRewards();

    void SetShown(bool isShown) override;

    void OnTooltipButtonClicked();
    void OnInfoButtonClicked();

    static void Describe(TypeDescription<InviteFlowProgressBar> type);

private:
    // Returns the current model, or null. Call this each time, since the model is replaced when the backend has
    // answered.
    static InviteFlowModel *Model();
    void ShowPresentTier();

    Ref<RewardHolderView> rewardIconView;
    Ref<SceneObject> giftBoxObject;
    Ref<FillSlicedImageWithOffsets> progressSlider;
    Ref<Label> progressText;
    Ref<GenericRewardTooltip> genericRewardTooltip;
    Ref<LayoutElement> layoutElement;
};

}
