#pragma once

#include "Game/Leagues/Tab/LeaguesBenefitsList.h"

namespace Tarrowby {

// The list of benefits as a panel of the leagues' tab, which the tab's animator opens and closes.
class LeaguesBenefitsBindable final : public Norvex::AbstractBindableComponent, public LeaguesBenefitsList {
public:
    // Raised by CleanUp. If the panel is still open then, a listener closes it by resetting the tab's animator.
    Signal<LeaguesBenefitsBindable> ManualHideSubPopupAction;

    void Bind() override {}
    void Unbind() override { CleanUp(); }
    void Setup();
    void CleanUp();

    // --- Buttons of the tab ---

    void TriggerBenefitPopupShow();
    void TriggerBenefitPopupHide();
    void ManualHideSubPopup();

    static void Describe(TypeDescription<LeaguesBenefitsBindable> type);

protected:
    LeaguesModel *Leagues() const override;

private:
    friend LeaguesBenefitsList;

    void OnLateUpdate() override { FollowSizes(); }
    LeaguesBindable *Tab() const { return GetComponent<LeaguesBindable>(); }
};

}
