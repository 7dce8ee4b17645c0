#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Screens/PopupAnimatorStates.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

// The choice of a team's icon, which several forms share. Each form takes only icons that were chosen in its own state
// of the screen.
class ClubsSetTeamIconBindable final : public Norvex::AbstractBindableComponent {
public:
    Signal<ClubsSetTeamIconBindable, Sprite *, const std::string &> SelectIconCallback;

    Sprite *TeamIconSprite() const { return teamIconSprite.Get(); }
    // Chooses the icon with this index.
    void OnIconButtonSelected(int32_t position);
    // The prefix with the state of the screen, such as "Clubs_ChooseIconCreateClub".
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
