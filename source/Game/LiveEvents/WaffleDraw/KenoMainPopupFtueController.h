#pragma once

#include "Game/UI/Guides/FtueBuilder.h"

#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

class KenoMainPopup;

// The four guides of the waffle stall: what tickets do, how a waffle is handed in, where treats go, and what was marked
// before.
class KenoMainPopupFtueController final : public FtueBuilder {
public:
    void Initialize() const;

    static void Describe(TypeDescription<KenoMainPopupFtueController> type);

protected:
    int32_t FtueStepCount() const override;
    void SetupFtueStep(const std::string &ftueId, int32_t stepIndex) override;
    void CleanupFtueStep(const std::string &ftueId, int32_t stepIndex) override;

private:
    void Say(const Ref<SceneObject> &tooltip);
    void HideAll() const;

    Ref<KenoMainPopup> popup;
    Ref<SceneObject> card;
    Ref<SceneObject> tokensContainer;
    Ref<SceneObject> useTicketsTooltip;
    Ref<Button> autoSelectButton;
    Ref<SceneObject> autoPickTooltip;
    Ref<Button> submitCardButton;
    Ref<SceneObject> pointerHand;
    Ref<Animator> pointerHandAnimator;
    Ref<SceneObject> bonusRewardsChest;
    Ref<SceneObject> bonusRewardsTooltip;
    Ref<SceneObject> previousSubmissionsTooltip;
};

}
