#include "Game/Teams/ClubsPopup.h"

#include "Game/Teams/ClubsBindable.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ClubsPopup::Display() {
    BasePopup::Display();
    if (!clubBindable)
        return;
    clubBindable->SetClubsLoginTimestamp();
    clubBindable->CheckLanguage();
}

void ClubsPopup::Describe(TypeDescription<ClubsPopup> type) {
    type.Base<BasePopup>().Fields<&ClubsPopup::clubBindable>();
}
DESCRIBED_TYPE(ClubsPopup, "Tarrowby.ClubsPopup")

}
