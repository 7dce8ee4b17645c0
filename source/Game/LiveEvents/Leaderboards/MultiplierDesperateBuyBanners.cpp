/*
 * Shows a win streak's multiplier bar in a banner, so that the player sees what a loss would take.
 * The template drives the bar, and the concrete banners tell it where their event keeps the
 * streak's coordinator. Activate binds the bar to that coordinator and starts one of two displays;
 * Deactivate stops the display, cleans up the bar and then leaves the rest to the base class.
 */
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/EventKit/Level/IStandardizedMultiplierProgressionBarView.h"
#include "Game/LiveEvents/Keno/IKenoGemModel.h"
#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The streak of wins that multiplies an event's score, and that a loss would end.
template <typename T>
class MultiplierDesperateBuyPopupsBanner : public DesperateBuyPopupsBanner<T> {
public:
    void Activate() override {
        DesperateBuyPopupsBanner<T>::Activate();
        // Without a model or a streak, the base banner is still active but its bar is left
        // untouched.
        MultiplierWinStreakProgressCoordinator *coordinator = this->Model ? Coordinator(*this->Model) : nullptr;
        if (!coordinator)
            return;
        // The bar gets its coordinator before it is asked to show a possible loss, since that
        // display depends on the streak.
        progressionBarView->Initialize(*coordinator);
        if (IsAnimated(*this->Model))
            progressionBarView->AnimatePossibleProgressionLoss();
        else
            progressionBarView->HighlightNextWinStreakKeyRed();
    }
    void Deactivate() override {
        // The animation stops before the bar is cleaned up. This also runs after an Activate that
        // found no coordinator, so a bar must accept both calls without an earlier Initialize.
        progressionBarView->StopPossibleProgressionLoss();
        progressionBarView->Cleanup();
        DesperateBuyPopupsBanner<T>::Deactivate();
    }

    static void Describe(TypeDescription<MultiplierDesperateBuyPopupsBanner> type) {
        type.template Base<Norvex::AbstractModelBindableObject<>>()
            .template Field<&MultiplierDesperateBuyPopupsBanner::progressionBarView>("progressionBarView");
    }

protected:
    // None where the event has no such streak.
    virtual MultiplierWinStreakProgressCoordinator *Coordinator(T &model) const = 0;
    // The loss is animated unless a subclass decides otherwise; the Keno banner keeps this
    // default.
    virtual bool IsAnimated(const T &) const { return true; }

private:
    Ref<IStandardizedMultiplierProgressionBarView> progressionBarView;
};

class DesperateBuyPopupsKenoBanner final : public MultiplierDesperateBuyPopupsBanner<IKenoGemModel> {
public:
    static void Describe(TypeDescription<DesperateBuyPopupsKenoBanner> type) {
        type.Base<MultiplierDesperateBuyPopupsBanner>();
    }

private:
    MultiplierWinStreakProgressCoordinator *Coordinator(IKenoGemModel &model) const override {
        return model.ProgressCoordinator();
    }
};

class DesperateBuyPopupsLeaderboardMultiplierBanner final
    : public MultiplierDesperateBuyPopupsBanner<ILeaderboardMultiplierGemPvpModel> {
public:
    static void Describe(TypeDescription<DesperateBuyPopupsLeaderboardMultiplierBanner> type) {
        type.Base<MultiplierDesperateBuyPopupsBanner>();
    }

private:
    MultiplierWinStreakProgressCoordinator *Coordinator(ILeaderboardMultiplierGemPvpModel &model) const override {
        // The model returns a general component, and a ranking may use another kind of
        // coordinator. The cast then gives null, and Activate stops before it touches the bar.
        return dynamic_cast<MultiplierWinStreakProgressCoordinator *>(
            model.TryGetLeaderboardProgressCoordinatorComponent());
    }
    // Leaves the choice to the model: false gives the red highlight on the next key in place of
    // the animation.
    bool IsAnimated(const ILeaderboardMultiplierGemPvpModel &model) const override {
        return model.AnimateDesperateBuyBanner();
    }
};

DESCRIBED_TYPE(DesperateBuyPopupsKenoBanner, "Tarrowby.DesperateBuyPopupsKenoBanner")
DESCRIBED_TYPE(DesperateBuyPopupsLeaderboardMultiplierBanner, "Tarrowby.DesperateBuyPopupsLeaderboardMultiplierBanner")

}
