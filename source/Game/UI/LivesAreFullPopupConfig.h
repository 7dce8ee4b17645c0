#pragma once

#include "Engine/UI/Screens/Popup.h"

namespace Tarrowby {

// Tells a player who has all his lives that he can't get another one.
struct LivesAreFullPopupConfig : Norvex::PopupConfig {
    LivesAreFullPopupConfig();
    static void Describe(TypeDescription<LivesAreFullPopupConfig> type);
};

}
