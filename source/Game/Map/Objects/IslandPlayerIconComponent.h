#pragma once

#include "Game/Map/Objects/IslandObject.h"
#include "Game/Profile/IPlayerWidgets.h"

namespace Tarrowby {

// A framed picture of a player on the map: a friend beside the button of his level, or the player himself on the island
// of the walk event.
class IslandPlayerIconComponent final : public IslandObject {
public:
    void SetVisible(bool isVisible);
    // The next three functions choose whose picture is shown, and make it visible.
    void SetupWithLocalPlayer();
    void SetupWithPlayerId(const std::string &playerId);
    void SetupWithEmptyPlayer();
    // Stops waiting for profiles: those that are still loading won't be shown.
    void Cleanup();

    static void Describe(TypeDescription<IslandPlayerIconComponent> type);

private:
    std::vector<IPlayerWidget *> Widgets() const;

    Ref<SceneObject> container;
    Ref<IPlayerWidget> playerImage;
    Ref<IPlayerWidget> playerFrame;
};

}
