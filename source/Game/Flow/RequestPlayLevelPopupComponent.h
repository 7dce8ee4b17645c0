#pragma once

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// What the play buttons of other features' popups call.
class RequestPlayLevelPopupComponent final : public Component {
public:
    // Opens the card of the next level as soon as the map waits for the player.
    void RequestPlayLevelPopup();
    // Does the same as the map's own play button.
    void GameControllerPlayLevel();

    static void Describe(TypeDescription<RequestPlayLevelPopupComponent> type);
};

}
