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

// How many invited friends the current tier of rewards still needs, on the panel of friends. It also pays full tiers.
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
    // May be null. Call this each time, as another model takes its place when the backend has answered.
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
