/*
 * Keeps a handler on the panel's signal while it is open, so that Unbind, which raises the signal,
 * resets the hub's animator.
 */
#include "Game/Teams/Info/TeamSubPanel.h"

#include "Game/Teams/ClubsBindable.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void TeamSubPanel::OnCreated() {
    AbstractBindableComponent::OnCreated();
    if (!clubsBindable)
        clubsBindable = GetComponent<ClubsBindable>();
}

void TeamSubPanel::OnShown() {
    // Removes an earlier registration first, so that showing an open panel again doesn't add a
    // second handler.
    OnHidden();
    ManualHideSubPopupAction.Add(Action(this, &TeamSubPanel::ManualHideSubPopup));
}

void TeamSubPanel::ManualHideSubPopup() {
    Hub().AnimatorReset();
    OnHidden();
}

void TeamSubPanel::Describe(TypeDescription<TeamSubPanel> type) {
    type.Base<AbstractBindableComponent>().Fields<&TeamSubPanel::clubsBindable>();
}
DESCRIBED_TYPE(TeamSubPanel, "Tarrowby.TeamSubPanel")

}
