#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Tarrowby {

class ClubsBindable;

// The base of the panels that open over the information about a team. A panel that is still open when the screen closes
// resets the screen's animator.
class TeamSubPanel : public Norvex::AbstractBindableComponent {
public:
    Signal<TeamSubPanel> ManualHideSubPopupAction;

    void ManualHideSubPopup();

    void Bind() override {}
    void Unbind() override { ManualHideSubPopupAction.Raise(); }

    static void Describe(TypeDescription<TeamSubPanel> type);

protected:
    void OnCreated() override;
    ClubsBindable &Hub() const { return *clubsBindable; }

    void OnShown();
    void OnHidden() { ManualHideSubPopupAction.Remove(Action(this, &TeamSubPanel::ManualHideSubPopup)); }

private:
    Ref<ClubsBindable> clubsBindable;
};

}
