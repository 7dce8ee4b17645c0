#pragma once

#include "Game/UI/BasePopup.h"

namespace Tarrowby {

class ClubsBindable;

// The teams' hub as a popup. Its opening counts as a visit to the team.
class ClubsPopup final : public BasePopup<> {
public:
    void Display() override;

    static void Describe(TypeDescription<ClubsPopup> type);

private:
    // May be missing.
    Ref<ClubsBindable> clubBindable;
};

}
