/*
 * Loads the frame around a player's picture and, if wanted, the background of his name, and puts
 * them on canvas images or on sprites in the world. A player, a key or a default frame all lead to
 * LoadFrame, which drops the placeholder and asks PlayerFrameService for the references. The
 * loaded sprites come back through SetSprite and SetNameBackingSprite, which the two concrete
 * classes implement for their kind of renderer.
 */
#include "Game/Profile/PlayerFrameComponent.h"

#include "Game/Profile/PlayerIconServices.h"
#include "Game/Profile/PlayerImageComponent.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using FrameService = Norvex::ServiceRef<PlayerFrameService>;

void AbstractPlayerFrameComponent::LoadPlaceholder() {
    const FrameService frames;
    if (!frames)
        return;
    Load(frames->GetSpriteReference("", true), ForPlaceholder());
    if (showNameBacking)
        Load(frames->GetNameBackingSpriteReference("", true),
             ForPlaceholder([this](Sprite *sprite) { SetNameBackingSprite(sprite); }));
}

// A player without a chosen frame gets a default one by the hash of his id.
// PlayerIconCatalogue::TryAssignDefault uses the same rule for the local player, so both agree as
// long as the defaults are the same. Without an id there is nothing to hash, and the empty key
// leads to the fallback. A null player completes the setup with no frame loaded.
void AbstractPlayerFrameComponent::Show(const PlayerPtr &player) {
    Reset();
    if (!player)
        return CompleteSetup();
    const FrameService frames;
    const bool hasDefault = frames && player->FrameId.empty() && !player->Id.empty();
    LoadFrame(hasDefault ? frames->GetDefaultFrameIdByIndex(PlayerProfileUtil::HashOfId(player->Id)) : player->FrameId);
}

// Loading from an earlier setup is cancelled first, or a slow old frame could arrive late and
// replace the new one.
void AbstractPlayerFrameComponent::SetupWithFrameId(const std::string &key) {
    CleanupListeners();
    LoadFrame(key);
}

void AbstractPlayerFrameComponent::LoadFrame(const std::string &key) {
    const FrameService frames;
    DropPlaceholder();
    if (!frames)
        return;
    // Each picture falls back by itself, so a frame can appear with its own sprite and the
    // fallback name background.
    if (showNameBacking)
        Load(frames->GetNameBackingSpriteReference(key, true),
             {CurrentSetup(), [this](Sprite *sprite) { SetNameBackingSprite(sprite); }});
    Load(frames->GetSpriteReference(key, true), ForResult());
}

// Without the service, the empty key still cancels the earlier setup and drops the placeholder.
void AbstractPlayerFrameComponent::SetupWithDefaultFrameByIndex(int32_t index) {
    const FrameService frames;
    SetupWithFrameId(frames ? frames->GetDefaultFrameIdByIndex(index) : "");
}

void AbstractPlayerFrameComponent::SetupWithRandomDefaultFrame() {
    const FrameService frames;
    SetupWithFrameId(frames ? frames->GetRandomDefaultFrameId() : "");
}

void PlayerFrameComponent::SetVisible(bool isVisible) {
    if (playerFrame)
        playerFrame->SetEnabled(isVisible);
    // Showing the widget must not switch on a name background that this widget is set up to leave
    // out.
    if (playerNameBacking)
        playerNameBacking->SetEnabled(isVisible && showNameBacking);
}

// Null keeps the sprite that is there and returns false. An arriving sprite makes the widget
// visible, so hiding it during loading lasts only if CleanupListeners() is called too.
bool PlayerFrameComponent::SetSprite(Sprite *sprite) {
    if (!playerFrame || !sprite)
        return false;
    SetVisible(true);
    playerFrame->SetSprite(sprite);
    return true;
}

void PlayerFrameComponent::SetNameBackingSprite(Sprite *sprite) {
    if (!playerNameBacking || !sprite)
        return;
    // Switches on the frame as well, whichever of the two sprites arrives first.
    SetVisible(true);
    playerNameBacking->SetSprite(sprite);
}

void PlayerFrameSpriteComponent::SetVisible(bool isVisible) {
    if (playerFrame)
        playerFrame->SetEnabled(isVisible);
    if (playerNameBacking)
        playerNameBacking->SetEnabled(isVisible && showNameBacking);
}

bool PlayerFrameSpriteComponent::SetSprite(Sprite *sprite) {
    if (!playerFrame || !sprite)
        return false;
    SetVisible(true);
    // The width has to survive the change of sprite, so the sprite isn't simply assigned as on a
    // canvas.
    SetSpriteKeepingWidth(*playerFrame, *sprite);
    return true;
}

void PlayerFrameSpriteComponent::SetNameBackingSprite(Sprite *sprite) {
    if (!playerNameBacking || !sprite)
        return;
    SetVisible(true);
    SetSpriteKeepingWidth(*playerNameBacking, *sprite);
}

void AbstractPlayerFrameComponent::Describe(TypeDescription<AbstractPlayerFrameComponent> type) {
    type.Base<PlayerPictureWidget>().Fields<&AbstractPlayerFrameComponent::showNameBacking>();
}
void PlayerFrameComponent::Describe(TypeDescription<PlayerFrameComponent> type) {
    type.Base<AbstractPlayerFrameComponent>()
        .Fields<&PlayerFrameComponent::playerFrame, &PlayerFrameComponent::playerNameBacking>();
}
void PlayerFrameSpriteComponent::Describe(TypeDescription<PlayerFrameSpriteComponent> type) {
    type.Base<AbstractPlayerFrameComponent>()
        .Fields<&PlayerFrameSpriteComponent::playerFrame, &PlayerFrameSpriteComponent::playerNameBacking>();
}
DESCRIBED_TYPE(AbstractPlayerFrameComponent, "Tarrowby.AbstractPlayerFrameComponent")
DESCRIBED_TYPE(PlayerFrameComponent, "Tarrowby.PlayerFrameComponent")
DESCRIBED_TYPE(PlayerFrameSpriteComponent, "Tarrowby.PlayerFrameSpriteComponent")

}
