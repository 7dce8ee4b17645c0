/*
 * Ties a streak's progression bar to the time in which the banner is active. Activate asks the
 * derived class for the coordinator, hands it to the bar and then starts one of two warnings;
 * Deactivate undoes this in reverse order, with the base class last.
 */
#pragma once

#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// A banner with the streak of wins that multiplies an event's score, and that a loss would end.
template <typename T>
class MultiplierDesperateBuyPopupsBanner : public DesperateBuyPopupsBanner<T> {
public:
    void Activate() override {
        DesperateBuyPopupsBanner<T>::Activate();
        // The base class goes first. Without a model or a coordinator, the bar is neither
        // initialized nor given a warning.
        MultiplierWinStreakProgressCoordinator *coordinator = this->Model ? Coordinator(*this->Model) : nullptr;
        if (!coordinator)
            return;
        progressionBarView->Initialize(*coordinator);
        // IsAnimated chooses between the repeated warning and a red highlight on the next key.
        if (IsAnimated(*this->Model))
            progressionBarView->AnimatePossibleProgressionLoss();
        else
            progressionBarView->HighlightNextWinStreakKeyRed();
    }
    void Deactivate() override {
        progressionBarView->StopPossibleProgressionLoss();
        progressionBarView->Cleanup();
        DesperateBuyPopupsBanner<T>::Deactivate();
    }

    static void Describe(TypeDescription<MultiplierDesperateBuyPopupsBanner> type) {
        type.template Base<Norvex::AbstractModelBindableObject<>>()
            .template Field<&MultiplierDesperateBuyPopupsBanner::progressionBarView>("progressionBarView");
    }

protected:
    // The coordinator that counts the streak; null if the event has none.
    virtual MultiplierWinStreakProgressCoordinator *Coordinator(T &model) const = 0;
    // Override this to return false for events that should get the highlight instead.
    virtual bool IsAnimated(const T &) const { return true; }

private:
    Ref<StandardizedMultiplierProgressionBarView> progressionBarView;
};

}
