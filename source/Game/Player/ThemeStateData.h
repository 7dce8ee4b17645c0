#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// The theme that was chosen last for this player.
class ThemeStateData final : public StateComponent {
public:
    ThemeStateData() : StateComponent("themeStateData") {}

    STORED_KEY(ThemeName, "themeName", std::string, "default", WriteBack);
    // In Unix seconds.
    STORED_KEY(LastKnownThemeStart, "lastKnownThemeStart", int32_t, 0, WriteBack);
};

}
