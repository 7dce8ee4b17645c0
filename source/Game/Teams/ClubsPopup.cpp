/*
 * Opens the teams popup and, if teams are enabled and the hub is there, reports the visit and has
 * the team's language checked.
 */
#include "Game/Teams/ClubsPopup.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Teams/ClubsBindable.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ClubsPopup::Display() {
    BasePopup::Display();
    if (!clubBindable || !ClubsBindable::Config().Enabled())
        return;
    clubBindable->SetClubsLoginTimestamp();
    clubBindable->CheckLanguage();
}

void ClubsPopup::Describe(TypeDescription<ClubsPopup> type) {
    type.Base<BasePopup>().Fields<&ClubsPopup::clubBindable>();
}
DESCRIBED_TYPE(ClubsPopup, "Tarrowby.ClubsPopup")

}
