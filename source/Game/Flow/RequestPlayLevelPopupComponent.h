#pragma once

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// What the play buttons of other features' popups call.
class RequestPlayLevelPopupComponent final : public Component {
public:
    // The card of the next level comes as soon as the map waits for the player.
    void RequestPlayLevelPopup();
    // As the map's own play button does.
    void GameControllerPlayLevel();

    static void Describe(TypeDescription<RequestPlayLevelPopupComponent> type);
};

}
