#pragma once

#include "Hostside/Canvas/Toggle.h"

namespace Norvex {

// Uses the toggles below its object as tabs, of which one is on.
class TabBar final : public Component {
public:
    // Raised with the index of the tab that the player has chosen.
    Signal<TabBar, int32_t> Chosen;

    static void Describe(TypeDescription<TabBar> type);

private:
    void OnStart() override;
    void OnChosen(const Toggle &tab, int32_t number);
};

}
