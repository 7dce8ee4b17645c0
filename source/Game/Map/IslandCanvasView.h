#pragma once

#include "Game/Rewards/RewardHolderView.h"

#include "Engine/UI/Screens/CanvasViews.h"

namespace Tarrowby {

class GenericRewardTooltip;
struct IslandCanvasShowEvent;

// What lies over the map of an island. The island has it vanish and come back, and the island's things share its
// tooltip for rewards.
class IslandCanvasView final : public Norvex::AutoRotatableCanvasView {
public:
    using Rewards = std::vector<RewardHolderView::ViewData>;

    // The first one that was made, or none.
    static IslandCanvasView *Instance();

    void HideView() override;
    // From where it is, at the usual speed.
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
    // In seconds, from nothing.
    float CanvasFadeInDuratrion = 1;

    Routine fade;
};

}
