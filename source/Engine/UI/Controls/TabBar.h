#pragma once

#include "Hostside/Canvas/Toggle.h"

namespace Norvex {

// Makes tabs of the toggles below it: one of them is on, and choosing another one is heard.
class TabBar final : public Component {
public:
    // The number of the tab that the player has chosen.
    Signal<TabBar, int32_t> Chosen;

    static void Describe(TypeDescription<TabBar> type);

private:
    void OnStart() override;
    void OnChosen(const Toggle &tab, int32_t number);
};

}
