/*
 * Fills the event's banner with the progress to the next reward before the base class activates
 * it. The model decides which of two layouts is visible, and the progress bars of both get the
 * same numbers.
 */
#include "Game/Cards/LevelGoalsBanner.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentThemeParts.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Shows how far the player is from the next reward. A reward that this very level would bring has a layout of its own.
class FlexibleSideContentDesperateBuyPopupsBanner final : public DesperateBuyPopupsBanner<FlexibleSideContentGemModel> {
public:
    void Activate() override {
        // Without a model the layouts and bars keep their state, and only the base class's
        // activation runs.
        if (Model)
            ShowProgress();
        DesperateBuyPopupsBanner::Activate();
    }

    static void Describe(TypeDescription<FlexibleSideContentDesperateBuyPopupsBanner> type) {
        using Self = FlexibleSideContentDesperateBuyPopupsBanner;
        type.Base<Norvex::AbstractModelBindableObject<>>()
            .Fields<&Self::progressBar, &Self::progressBarVariant, &Self::mainIcon, &Self::layoutA, &Self::layoutB,
                    &Self::goalsBannerComponent>();
    }

private:
    void ShowProgress() {
        goalsBannerComponent->SetupView(true);
        if (mainIcon)
            mainIcon->BindModel(Model.Get());
        const bool hasReward = Model->DoesCurrentLevelHasReward();
        // Exactly one layout is active: layoutB if this level brings a reward, otherwise layoutA.
        layoutA->SetActive(!hasReward);
        layoutB->SetActive(hasReward);
        int32_t progress = 0, target = 0;
        Model->GetCurrentProgressToNextReward(progress, target);
        // Both bars are set, whichever layout is visible. With a progress of 2 and a target of 5,
        // each one that exists gets (2, 5).
        for (const Ref<ProgressBarWithFillAnimation> &bar : {progressBar, progressBarVariant}) {
            if (bar)
                bar->SetInitialState(progress, target);
        }
    }

    // One bar for each layout. The bars and the icon may be null.
    Ref<ProgressBarWithFillAnimation> progressBar;
    Ref<ProgressBarWithFillAnimation> progressBarVariant;
    Ref<FlexibleSideContentMainIcon> mainIcon;
    // The two layouts and goalsBannerComponent are used without a null check, so they must be
    // assigned before Activate runs with a model.
    Ref<SceneObject> layoutA;
    Ref<SceneObject> layoutB;
    Ref<LevelGoalsBannerComponent> goalsBannerComponent;
};
DESCRIBED_TYPE(FlexibleSideContentDesperateBuyPopupsBanner, "Tarrowby.FlexibleSideContentDesperateBuyPopupsBanner")

}
