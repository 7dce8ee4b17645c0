#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Screens/PopupAnimatorStates.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

// Lets the player choose a team's icon, both in the form that founds a team and in the one that edits it. Each form
// ignores icons that were chosen in the other.
class ClubsSetTeamIconBindable final : public Norvex::AbstractBindableComponent {
public:
    Signal<ClubsSetTeamIconBindable, Sprite *, const std::string &> SelectIconCallback;

    Sprite *TeamIconSprite() const { return teamIconSprite.Get(); }
    // Loads the icon, then raises SelectIconCallback.
    void OnIconButtonSelected(int32_t position);
    // Returns the prefix and the screen's state, such as "Clubs_ChooseIconCreateClub" for "Clubs".
    std::string GetPopupCd(std::string_view prefix) const;

    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<ClubsSetTeamIconBindable> type);

private:
    std::vector<std::string> iconSpriteNames;
    Ref<Norvex::PopupAnimatorStateTracker> animatorState;

    Ref<Sprite> teamIconSprite;
};

}
