/*
 * Turns a pressed icon button into a loaded sprite and passes it on with the name of the screen
 * state that it was chosen in.
 */
#include "Game/Teams/Founding/ClubsSetTeamIconBindable.h"

#include "Game/Teams/TeamIcons.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ClubsSetTeamIconBindable::OnIconButtonSelected(int32_t position) {
    // A negative position becomes a huge size_t, so this one test rejects it too.
    if (size_t(position) >= iconSpriteNames.size())
        return;
    // The context is taken at the press, since the state may change before the sprite arrives.
    const Delegate<void(Sprite *)> onLoaded(this, [this, context = GetPopupCd("Clubs")](Sprite *sprite) {
        teamIconSprite = sprite;
        SelectIconCallback.Raise(sprite, context);
    });
    TeamIcons::Load(iconSpriteNames[size_t(position)], true, onLoaded);
}

std::string ClubsSetTeamIconBindable::GetPopupCd(std::string_view prefix) const {
    const Norvex::DataId *state = animatorState ? animatorState->CurrentState() : nullptr;
    return std::string(prefix) + "_" + (state ? state->Name() : "None");
}

void ClubsSetTeamIconBindable::Describe(TypeDescription<ClubsSetTeamIconBindable> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&ClubsSetTeamIconBindable::iconSpriteNames, &ClubsSetTeamIconBindable::animatorState>()
        .Methods<&ClubsSetTeamIconBindable::OnIconButtonSelected>();
}
DESCRIBED_TYPE(ClubsSetTeamIconBindable, "Tarrowby.ClubsSetTeamIconBindable")

}
