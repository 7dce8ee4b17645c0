#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Screens/PopupAnimatorStates.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

// The choice of a team's icon, for several forms. Each takes only what was chosen in its own state of the screen.
class ClubsSetTeamIconBindable final : public Norvex::AbstractBindableComponent {
public:
    Signal<ClubsSetTeamIconBindable, Sprite *, const std::string &> SelectIconCallback;

    Sprite *TeamIconSprite() const { return teamIconSprite.Get(); }
    // By the number of its button.
    void OnIconButtonSelected(int32_t position);
    // With the state of the screen: "Clubs_ChooseIconCreateClub".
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
