#pragma once

#include "Game/Rewards/RewardHolderView.h"

#include "Engine/UI/Screens/CanvasViews.h"

namespace Tarrowby {

class GenericRewardTooltip;
struct IslandCanvasShowEvent;

// The interface over the map of an island. The island hides and shows it, and the things on the island share its
// tooltip for rewards.
class IslandCanvasView final : public Norvex::AutoRotatableCanvasView {
public:
    using Rewards = std::vector<RewardHolderView::ViewData>;

    // The first view that was made, or null.
    static IslandCanvasView *Instance();

    void HideView() override;
    // Fades in from the current alpha, at the usual speed.
    void FadeIn();
    void StopFade() { fade.Stop(); }

    void ShowRewardToolTipAtWorldPosition(const Vector3 &position, const Rewards &rewards);
    void ShowRewardToolTipAtIslandCanvasPosition(float x, float y, const Rewards &rewards);

    static void Describe(TypeDescription<IslandCanvasView> type);

protected:
    void OnCreated() override;
    void OnDisabled() override { StopFade(); }

private:
    void OnIslandCanvasShowEvent(IslandCanvasShowEvent &event);
    Routine Fade();
    void ShowWhole();

    Ref<GenericRewardTooltip> rewardTooltip;
    // The seconds for fading in from nothing.
    float CanvasFadeInDuratrion = 1;

    Routine fade;
};

}
