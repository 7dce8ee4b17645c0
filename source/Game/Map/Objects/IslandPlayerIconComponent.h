#pragma once

#include "Game/Map/Objects/IslandObject.h"

namespace Tarrowby {

class IPlayerWidget;

// A player's picture in its frame: a friend beside a button, or a rival on the walk.
class IslandPlayerIconComponent final : public IslandObject {
public:
    void SetVisible(bool isVisible);
    // These three also show it.
    void SetupWithLocalPlayer();
    void SetupWithPlayerId(const std::string &playerId);
    void SetupWithEmptyPlayer();
    // No profile that is still on its way will be shown.
    void Cleanup();

    static void Describe(TypeDescription<IslandPlayerIconComponent> type);

private:
    std::vector<IPlayerWidget *> Widgets() const;

    Ref<SceneObject> container;
    // Both are an IPlayerWidget.
    Ref<Component> playerImage;
    Ref<Component> playerFrame;
};

}
