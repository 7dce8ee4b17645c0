#pragma once

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Has the methods that the play buttons in other features' popups call.
class RequestPlayLevelPopupComponent final : public Component {
public:
    // Opens the popup before the next level as soon as the map waits for the player.
    void RequestPlayLevelPopup();
    // Does the same as the map's own play button.
    void GameControllerPlayLevel();

    static void Describe(TypeDescription<RequestPlayLevelPopupComponent> type);
};

}
