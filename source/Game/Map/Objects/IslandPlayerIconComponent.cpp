/*
 * Shows a player's picture and frame as one unit. Each set-up function first makes the container
 * and the widgets visible, then passes the same request to both widgets. Cleanup stops their
 * listeners but leaves the visibility as it is.
 */
#include "Game/Map/Objects/IslandPlayerIconComponent.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void IslandPlayerIconComponent::SetVisible(bool isVisible) {
    Show(container, isVisible);
    for (IPlayerWidget *widget : Widgets()) {
        widget->SetVisible(isVisible);
        // The widget interface gives no access to the scene object, so this casts sideways to
        // Component. Every widget assigned here must therefore also be a Component, or the cast
        // gives null.
        dynamic_cast<Component *>(widget)->Host()->SetActive(isVisible);
    }
}

void IslandPlayerIconComponent::SetupWithLocalPlayer() {
    SetVisible(true);
    for (IPlayerWidget *widget : Widgets())
        widget->SetupWithLocalPlayer();
}

void IslandPlayerIconComponent::SetupWithPlayerId(const std::string &playerId) {
    SetVisible(true);
    for (IPlayerWidget *widget : Widgets())
        widget->SetupWithPlayerId(playerId);
}

void IslandPlayerIconComponent::SetupWithEmptyPlayer() {
    SetVisible(true);
    for (IPlayerWidget *widget : Widgets())
        widget->SetupWithEmptyPlayer();
}

void IslandPlayerIconComponent::Cleanup() {
    for (IPlayerWidget *widget : Widgets())
        widget->CleanupListeners();
}

// Drops unassigned widgets, so callers can loop without null checks and an icon may have a picture
// but no frame.
std::vector<IPlayerWidget *> IslandPlayerIconComponent::Widgets() const {
    std::vector<IPlayerWidget *> widgets{playerImage.Get(), playerFrame.Get()};
    std::erase(widgets, nullptr);
    return widgets;
}

void IslandPlayerIconComponent::Describe(TypeDescription<IslandPlayerIconComponent> type) {
    using Self = IslandPlayerIconComponent;
    type.Base<IslandObject>().Fields<&Self::container, &Self::playerImage, &Self::playerFrame>();
}
DESCRIBED_TYPE(IslandPlayerIconComponent, "Tarrowby.IslandPlayerIconComponent")

}
