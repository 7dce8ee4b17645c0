/*
 * Runs the benefits list as a panel that the tab's animator shows and hides. Showing it builds the
 * rows if needed and registers a listener on ManualHideSubPopupAction, and hiding it removes the
 * listener. CleanUp destroys the rows and raises the signal, which resets the animator if the
 * listener is still there.
 */
#include "Game/Leagues/Tab/LeaguesBenefitsBindable.h"

#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/Tab/LeaguesDividerItem.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

LeaguesModel *LeaguesBenefitsBindable::Leagues() const { return Tab() ? Tab()->LeaguesModel() : nullptr; }

void LeaguesBenefitsBindable::Setup() {
    AddOnce(ManualHideSubPopupAction, {this, &LeaguesBenefitsBindable::ManualHideSubPopup});
    // The rows are still there from an earlier call, so scrolling is enough.
    if (initialized)
        return StartScrollToTier();
    // Build dereferences the model, so it must exist by now.
    if (Leagues())
        return Build();
    Norvex::Services::GetLogger<LeaguesBenefitsBindable>().Error("LeaguesModel invalid!");
}

void LeaguesBenefitsBindable::CleanUp() {
    Clear();
    ManualHideSubPopupAction.Raise();
}

void LeaguesBenefitsBindable::TriggerBenefitPopupShow() {
    Setup();
    Tab()->SetAnimatorTrigger("TierBenefits_Show");
}

void LeaguesBenefitsBindable::TriggerBenefitPopupHide() {
    Tab()->SetAnimatorTrigger("TierBenefits_Hide");
    // Once the panel is hidden this way, a later CleanUp must not reset the animator.
    ManualHideSubPopupAction.Remove(Delegate(this, &LeaguesBenefitsBindable::ManualHideSubPopup));
}

void LeaguesBenefitsBindable::ManualHideSubPopup() {
    ManualHideSubPopupAction.Remove(Delegate(this, &LeaguesBenefitsBindable::ManualHideSubPopup));
    Tab()->AnimatorReset();
}

void LeaguesBenefitsBindable::Describe(TypeDescription<LeaguesBenefitsBindable> type) {
    type.Base<AbstractBindableComponent>();
    DescribeList(type);
    // The standings on the same object have a method TriggerBenefitPopupShow, too, so this one gets another name.
    type.Method<&LeaguesBenefitsBindable::TriggerBenefitPopupShow>("TriggerBenefitPanelShow")
        .Methods<&LeaguesBenefitsBindable::TriggerBenefitPopupHide>();
}
DESCRIBED_TYPE(LeaguesBenefitsBindable, "Tarrowby.LeaguesBenefitsBindable")

}
