#pragma once

#include "Engine/UI/Screens/Popup.h"

namespace Tarrowby {

// Tells the player that no further life fits.
struct LivesAreFullPopupConfig : Norvex::PopupConfig {
    LivesAreFullPopupConfig();
    static void Describe(TypeDescription<LivesAreFullPopupConfig> type);
};

}
